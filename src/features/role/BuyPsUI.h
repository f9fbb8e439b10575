#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_13.h"
#include "ui/Screen.h"
#include <optional>

class PushButton;

// Two views of stamina: a dialog that sells stamina, and a panel with the time until stamina recovers. The panel is
// visible while the player presses the stamina display.
class BuyPsUI : public Screen<BuyPsUI> {
public:
	static constexpr const char *NAME = "BuyPsUI";

	static void showDlg(const std::string &title = {}); // the dialog that sells stamina
	static void showDlg(Vec2 besidePoint); // the panel about recovery, beside a point in world coordinates
	static void closeDlgWithAnimate();
	// Shows the panel while the player presses this display of stamina.
	static void showStaminaRecoveryWhileHeld(PushButton &button);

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
	void updateNodeCheck(const StaminaTerms &data);
	void updateTime();
	void showRecoveryTimes();
	std::string getVipBonusText() const;

	const std::optional<Vec2> panelAnchor;
	const std::string title;
	bool isClosing = false;
	int timeToNextPoint = 0, timeToLastPoint = 0, timePerPoint = 0; // in seconds
	bool isRecovering = false;
	Timer clock;
};

// The panel's position: beside the given point, shifted towards the middle, and away from the edges.
Vec2 getRecoveryPanelPosition(Vec2 anchor, Size windowSize);
