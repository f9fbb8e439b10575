/*
 * Lets a test play the trials: the clock is set to a known weekday, the list of trials is opened,
 * a trial and a difficulty are picked by their rows, and the test goes on once the fight has
 * begun. startTrial builds on openTrials, which in turn ends with waitForTrials, so a test that
 * comes back to the list by another way can call the latter alone.
 */
#pragma once
#include "features/GrownTest.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierUI.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"

// Starts on a Thursday: the trial of the toad is open, and that of the cart is closed.
template <class Test> class TrialPlayer : public Grown<Test> {
protected:
	using Test::tap, Test::tapRow, Test::tick, Test::wait;
	using Grown<Test>::player;

	// The values double as row numbers in nodeBarrierList, to which startTrial passes them
	// unchanged, so they must follow the order of the list.
	enum Trial { TOAD = 1, CART, RUNNER, SURVIVAL };
	enum Difficulty { EASY = 1, MEDIUM, HARD };

	explicit TrialPlayer(int level) : Grown<Test>(level)
	{
		constexpr double THURSDAY = 1783000000; // in seconds since 1970
		constexpr int VIP_FOR_ALL_BONUSES = 6;
		the<WallClock>().setTime(THURSDAY);
		// Client and server keep separate VIP levels, so both are set here.
		player().role.ga.vip = the<RoleController>().getRoleInfo().vip = VIP_FOR_ALL_BONUSES;
		tick(0.1);
	}

	void advanceDays(int days) { the<WallClock>().advance(days * 24 * 3600); }

	void openTrials()
	{
		TrialBarrierUI::showDlg();
		waitForTrials();
	}
	void waitForTrials()
	{
		ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
		tick(1); // until no tap is ignored
	}

	void startTrial(Trial trial, Difficulty difficulty)
	{
		openTrials();
		tapRow("nodeBarrierList", trial);
		tick(0.5);
		tapRow("nodeDungeonList", difficulty);
		ASSERT_TRUE(wait([] { return isFighting(); }));
	}

	static bool isFighting()
	{
		return the<Game>().getSceneType() == SceneType::stTrialDungeon && the<SceneEntry>().isEnterSceneCompleted();
	}
	static MainRole &hero() { return *the<Game>().getMainRole(); }

	std::string shownAttempts(Trial trial)
	{
		return this->findList("nodeBarrierList").get_item(trial)->layout().template node<Label>("ttfEnterTimes").text();
	}
	static bool isScreenOpen(const char *screen) { return the<Screens>().findScreen(screen); }
};
