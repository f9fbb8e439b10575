#pragma once
#include "features/role/StaminaRecovery.h"
#include "ui/Screen.h"
#include <optional>

class PushButton;

// A dialog that sells stamina. While the player presses a display of stamina, the same screen shows a small panel
// instead, which tells when stamina recovers.
class BuyPsUI : public Screen<BuyPsUI> {
public:
	static constexpr const char *NAME = "BuyPsUI";

	static void showDlg(const std::string &title = {}); // the dialog that sells stamina
	static void showDlg(Vec2 besidePoint); // the panel, beside a point in world coordinates
	static void closeDlgWithAnimate();
	enum class PressSound { none, click };
	// Shows the panel while the player presses this display of stamina.
	static void showStaminaRecoveryWhileHeld(PushButton &button, PressSound sound = PressSound::none);

	explicit BuyPsUI(std::string title) : title(std::move(title)) {}
	explicit BuyPsUI(Vec2 besidePoint) : panelAnchor(besidePoint) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;

private:
	static bool canOpen();
	bool isRecoveryPanel() const { return panelAnchor.has_value(); } // otherwise the dialog that sells stamina
	void initRecoveryPanel();

	const std::optional<Vec2> panelAnchor;
	const std::string title;
	StaminaRecovery recovery{*this}; // only used by the panel
	bool isClosing = false;
};

// The panel's position: beside the given point, shifted towards the middle, and away from the edges.
Vec2 getRecoveryPanelPosition(Vec2 anchor, Size windowSize);
