#pragma once
#include "engine/Signal.h"
#include "features/parkour/ParkourRun.h"
#include "hud/Hud.h"

class Alert;
class Gauge;
class Label;
class Obj;
class SpeedLines;
class Sprite;

// The HUD of a run. It also handles the end: it offers a revival, or shows the result.
class ParkourUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::parkour;
	ParkourUI();

	Joystick *getJoystick() override { return mJoystick; }
	void battleEventListener(const BattleEvent &event) override;
	void updateView(double dt) override;
	void updateGamepad(const std::set<std::string> &pressed) override;
	void setInLoopMap(bool on) override;

	const ParkourRun &getRun() const { return run; }

private:
	void placeChests();
	void openChests();
	void tellChest(int fromTop);
	void showPower();
	void showGain(int points, const Obj &found);
	void onExit();
	void stop();
	void ended();
	void giveUp();
	void revive();
	void showResult();

	ParkourRun run;
	bool mRunning = false, asks = false, over = false;
	int shownPower = -1, shownDistance = 0;
	Joystick *mJoystick = nullptr;
	Gauge *mRoleForceProgress = nullptr, *mRoleScoreProgress = nullptr;
	std::vector<Sprite *> chests; // the lowest first
	SpeedLines *wind = nullptr;
	Label *gain = nullptr; // the sum of points collected in quick succession
	int gained = 0;
	std::weak_ptr<Alert> chestTold;
	Subscription mounted, cut;
};
