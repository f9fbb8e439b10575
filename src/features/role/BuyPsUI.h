#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_13.h"
#include "ui/Screen.h"
#include <optional>

class PushButton;

// Stamina in two ways: a dialog that sells it, and a panel that tells how it recovers while the player holds a finger
// on the display of his stamina.
class BuyPsUI : public Screen<BuyPsUI> {
public:
	static constexpr const char *NAME = "BuyPsUI";

	static void showDlg(const std::string &title = {}); // to buy
	static void showDlg(Vec2 besidePoint); // to check, beside a point of the world
	static void closeDlgWithAnimate();
	static void checkWhileHeld(PushButton &display); // of the player's stamina, on a screen

	explicit BuyPsUI(std::string title) : title(std::move(title)) {}
	explicit BuyPsUI(Vec2 besidePoint) : check(besidePoint) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;

private:
	static bool mayShow();
	void initCheck();
	void updateNodeCheck(const SCMD13041 &data);
	void updateTime();
	void showTimes();
	std::string extraPs() const;

	const std::optional<Vec2> check;
	const std::string title;
	bool shrinking = false;
	int next = 0, all = 0, interval = 0; // seconds to the next point and to the last
	bool recovering = false;
	Timer clock;
};

// Where the panel stands: away from the edges, and a little towards the middle from what it explains.
Vec2 checkPanelPlace(Vec2 beside, Size window);
