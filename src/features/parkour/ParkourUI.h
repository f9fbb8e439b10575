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
	void updateChests();
	void showChestRewards(int positionFromTop);
	void showPower();
	void showGainedPoints(int points, const Obj &collectedObj);
	void askToLeave();
	void pauseRun();
	void offerRetryOrFinish();
	void finishRun();
	void continueRun();
	void showResult();

	ParkourRun run;
	bool mRunning = false, isExitAlertOpen = false, isFinished = false;
	int shownPower = -1, shownDistance = 0;
	Joystick *mJoystick = nullptr;
	Gauge *mRoleForceProgress = nullptr, *mRoleScoreProgress = nullptr;
	std::vector<Sprite *> chests; // in the order of run.getChests()
	SpeedLines *speedLines = nullptr;
	Label *gainLabel = nullptr; // the sum of points collected in quick succession
	int gainedPoints = 0;
	std::weak_ptr<Alert> chestAlert;
	Subscription mountSubscription, disconnectSubscription;
};
