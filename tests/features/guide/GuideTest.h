#pragma once
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "features/GrownTest.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideTable.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "scene/SceneEntry.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

// For tests of the tutorial: looks where the finger points, and taps there.
class GuideTest : public GameTest {
protected:
	using enum GuideId::Value;

	static GuideManager &guides() { return the<GuideManager>(); }
	static int runningGuide() { return guides().getCurGuideInfo().guide; } // 0 for none
	static int runningStep() { return guides().getCurGuideInfo().step; }
	static bool isPointing() { return guides().getHighlightedArea().width > 0; }
	static Vec2 fingerPosition() { return guides().getHighlightedArea().middle(); }

	// These two wait until the finger shows this step.
	bool waitForStep(int step, double seconds = 10)
	{
		return wait([=] { return runningStep() == step && isPointing(); }, seconds);
	}
	bool waitForGuideStep(int guide, int step, double seconds = 10)
	{
		return wait([=] { return runningGuide() == guide && runningStep() == step && isPointing(); }, seconds);
	}
	void tapWhereFingerPoints()
	{
		ASSERT_TRUE(wait(isPointing, 15)) << "guide " << runningGuide() << ", step " << runningStep();
		tap(fingerPosition());
	}

	// Starts the guide that is due in town.
	void arriveInTown()
	{
		guides().onArrivedInTown();
		tick(0.1);
	}
	// Leaves the scene, as when the player is called into a fight, and closes all screens.
	void interruptGuide()
	{
		guides().leaveScene();
		the<UIMgr>().closeAllDlg();
		tick(1);
	}
	// Restarts the game and logs in again.
	void restartGame()
	{
		const ObjId role = the<RoleController>().getRoleID();
		the<GameMgr>().reset();
		tick(1);
		the<GameCfg>().loadAllTablesAtOnce();
		the<GameCfg>().tutorial = true;
		the<GameMgr>().gotoLoginScene();
		the<RoleController>().setRoleID(role);
		logInWhenConnected("tester", {});
		the<GameSocket>().connect();
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
		tick(GameMgr::FADE);
	}
	Player &player() { return *server().onlinePlayers()[0]; }
};

// A new player with the tutorial.
class NewcomerGuideTest : public GuideTest {
protected:
	NewcomerGuideTest()
	{
		enterGame();
		the<GameCfg>().tutorial = true;
	}
};

// A player for whom all functions are open, but who hasn't seen any guide.
class GrownGuideTest : public Grown<GuideTest> {
protected:
	GrownGuideTest() { the<GameCfg>().tutorial = true; }

	// Starts the first of these guides, and taps where the finger points for as long as one of them runs.
	void followGuides(const std::vector<int> &guideIds, int maxTaps)
	{
		guides().showGuide(guideIds[0]);
		for(int taps = 0; taps < maxTaps && std::ranges::count(guideIds, runningGuide()); taps++) {
			tapWhereFingerPoints();
			tick(1);
		}
	}
	void followGuide(int guide, int maxTaps) { followGuides({guide}, maxTaps); }
	// Finished guides are stored for each role, so they begin again.
	void forgetFinishedGuides()
	{
		forgottenTimes++;
		the<RoleController>().setRoleID(ObjId(70 + forgottenTimes));
	}
	void receiveGoods(int goods, int count)
	{
		putIntoBag(player(), goods, count);
		tick(1);
	}

	static constexpr int GENERALS_SPIRIT = 87010001; // ten of them win the first general
	static constexpr int BELL = 30901, BELL_SOUL = 89020001; // a sacred weapon; ten of its souls activate it

private:
	int forgottenTimes = 0;
};
