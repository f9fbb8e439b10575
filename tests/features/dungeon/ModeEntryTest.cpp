/*
 * Drives the client's controllers and screens against a server in the same process and checks how
 * game modes are entered, swept and reset. A typical test acts through a controller call or a tap,
 * lets simulated time pass with tick() or wait(), and then compares the requests that the server
 * has counted or the text of a label. Where a second tap or a price depends on a reply, the test
 * sets the latency itself. State is prepared on the server's player before the screen or request
 * that reads it, because the client learns of it through messages.
 */
#include "AlertHand.h"
#include "app/GameMgr.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "features/GrownTest.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/dungeon/DungeonWidgets.h"
#include "features/expedition/ExpeditionController.h"
#include "features/expedition/ExpeditionUI.h"
#include "features/general/GeneralController.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "features/guardbarrier/GuardBarrierEntry.h"
#include "features/main/PlayingMethodController.h"
#include "features/skill/SkillController.h"
#include "features/task/TaskController.h"
#include "features/tower/TowerController.h"
#include "features/trial/TrialBarrierController.h"
#include "gameserver/BoardGame.h"
#include "gameserver/Expedition.h"
#include "gameserver/Generals.h"
#include "gameserver/Guard.h"
#include "gameserver/Modes.h"
#include "gameserver/Tower.h"
#include "gameserver/Town.h"
#include "gameserver/Trials.h"
#include "net/GameSocket.h"
#include "net/messages/pt_21.h"
#include "net/messages/pt_30.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/UIMgr.h"

using ModeEntryTest = Grown<GameTest>;

TEST_F(ModeEntryTest, DoubleTapEntersAGameModeOnce)
{
	giveGeneral(player(), 1);
	// Pairs an action with a counter for the one message type it sends, so requests of the other
	// modes don't disturb the result. The counts add up over the whole test; expecting 1 works
	// because a mode has a single turn in the loop.
	const struct {
		std::function<void()> enter;
		std::function<int()> countRequests;
	} modes[] = {
		{[] { the<TowerController>().enterTowerBarrier(1); },
		 [this] { return server().countReceived<EnterTowerFloor>(); }},
		{[] { the<GuardBarrierController>().enter_dungeon(11); },
		 [this] { return server().countReceived<EnterGuardedLampLevel>(); }},
		{[] { the<ExpeditionController>().challenge(1, {1}); },
		 [this] { return server().countReceived<ChallengeExpeditionBarrier>(); }},
		{[] { the<TrialBarrierController>().enter_trial_dungeon(*the<TrialBarrierCfg>().get_dungeon_by_id(401)); },
		 [this] { return server().countReceived<EnterTrialDungeon>(); }},
	};
	// Both conditions also ask for a completed scene entry, so the loop neither counts requests
	// nor starts the next mode in the middle of a scene change.
	const auto isInTown = [] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); };
	const auto isInMode = [] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); };
	for(auto &mode : modes) {
		// No tick() separates the two calls, so the second one comes while the first entry is
		// still pending.
		mode.enter();
		mode.enter();
		// The pointer difference is the row's index: a failure with 2, for example, points to the
		// expedition.
		ASSERT_TRUE(wait(isInMode)) << &mode - modes;
		EXPECT_EQ(mode.countRequests(), 1);
		// Without the return to town, isInMode would already hold for the next mode, and its wait
		// would end before the entry has happened.
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait(isInTown));
	}
}

TEST_F(ModeEntryTest, DrillScreenDoesNotReopenAfterARefusedEntry)
{
	constexpr ObjId NEXT_TOWN{40010002};
	// The handler captures this flag by reference, so changing it later turns refusals into
	// admissions without a second handler.
	bool isRefusing = true;
	server().answer<EnterScene>([&](Player &player, const EnterScene &request) {
		if(isRefusing)
			player.push(SceneEntered{.ret = 1});
		else
			enterScene(player, request.scene_id);
	});

	the<Screens>().show("ExpDungeonUI");
	tick(1);
	tap("btnChallenge");
	tick(1);
	// Proves that the tap reached the server. Otherwise the missing screen further down could be
	// due to a button that did nothing.
	EXPECT_EQ(server().countReceived<EnterScene>(), 1);

	// An ASSERT inside a lambda returns from the lambda alone, so after a timeout the test still
	// goes on with its next step. The extra tick gives a screen that reopens on arrival the time
	// to appear.
	const auto expectNoDrillScreenInTown = [this] {
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
		tick(1);
		EXPECT_FALSE(the<Screens>().findScreen("ExpDungeonUI"));
	};

	// Calls the function that the handler uses for admissions directly, so this move succeeds
	// although isRefusing is still true.
	enterScene(player(), NEXT_TOWN);
	ASSERT_TRUE(wait([=] { return the<Game>().getSceneID() == NEXT_TOWN.value(); }));
	expectNoDrillScreenInTown();

	// In the second round the player enters a barrier and comes back; the earlier refusal must not
	// bring up the screen then either.
	isRefusing = false;
	enterBarrier(41000201);
	the<GameMgr>().returnToMainScene();
	expectNoDrillScreenInTown();
}

TEST_F(ModeEntryTest, DoubleTapSendsEachRequestOnce)
{
	const ObjId general = giveGeneral(player(), 1).id;
	const struct {
		std::function<void()> send;
		std::function<int()> countReceived;
	} requests[] = {
		{[&] { the<GeneralController>().general_upgrade(general, {}); },
		 [this] { return server().countReceived<FeedGeneral>(); }},
		{[] { the<SkillController>().activate_skill(30101); }, [this] { return server().countReceived<LearnSkill>(); }},
		{[] { the<TaskController>().acceptTask(43000101); }, [this] { return server().countReceived<AcceptTask>(); }},
		{[] { the<TrialBarrierController>().onekey_trial(1); },
		 [this] { return server().countReceived<SweepTrial>(); }},
		{[] { the<TowerController>().fastSweep(); }, [this] { return server().countReceived<SweepTowerAtOnce>(); }},
		{[] { the<TowerController>().resetTowerBarrier(); }, [this] { return server().countReceived<ResetTower>(); }},
		{[] { the<GuardBarrierController>().buy_fight_times(11); },
		 [this] { return server().countReceived<BuyGuardedLampFight>(); }},
	};
	// In the first round two sends have to raise the count from 0 to 1, in the second from 1 to 2.
	// The second round shows that the protection against repeats ends with the reply and doesn't
	// block the request for good.
	for(auto &request : requests)
		for(int repliesBefore : {0, 1}) {
			request.send();
			request.send();
			tick(0.2);
			EXPECT_EQ(request.countReceived(), repliesBefore + 1) << &request - requests;
		}
}

TEST_F(ModeEntryTest, ExtraAttemptToGuardTheLampCostsTheConfirmedPrice)
{
	player().role.ga.vip = 8;
	GuardBarrierEntry::showDlg();
	ASSERT_TRUE(wait([] { return GuardBarrierEntry::getBuiltInstance(); }));
	// The latency counts once per direction, so a reply takes 0.8 seconds. The second tap on
	// btnBuy comes 0.5 seconds after the first confirmation, and its alert therefore still names
	// the old price.
	setLatency(0.4);
	const auto tapAndReadAlert = [this] {
		tick(0.5);
		tap("btnBuy");
		tick(0.5);
		return alertText();
	};

	const std::string price = tapAndReadAlert();
	tapAlertButton("btnOk");
	EXPECT_EQ(tapAndReadAlert(), price) << "the price stays the same until the reply arrives";

	tick(1);
	// The reply has arrived while this alert was open, so its price is out of date. Confirming it
	// has to lead to another alert with the new price instead of a purchase.
	tapAlertButton("btnOk");
	EXPECT_NE(alertText(), price);

	tick(0.5);
	// Half a second is enough for a request to cover the latency of 0.4, so a count of 1 means
	// that the outdated confirmation sent nothing.
	EXPECT_EQ(server().countReceived<BuyGuardedLampFight>(), 1);

	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_EQ(server().countReceived<BuyGuardedLampFight>(), 2);
}

TEST_F(ModeEntryTest, SecondTapRightAfterALateReplyStartsNoSweep)
{
	player().role.ga.vip = 7;
	player().push(HeroAttributesChanged{{{39, 7}}});
	player().data<LampGuardProgress>().levels[11].bestWave = 10;
	player().dailyData<ModeTimes>().remaining[FunctionIDS::GuardBarrier] = 2;
	player().data<ExpeditionState>().everPassed = {1, 2};
	the<GameSocket>().send(ReportBarrierWon{.barrier_id = 41000201, .evaluation = 3});
	// The third row adds up starts and stops because btnStartSweep also cancels a running sweep: a
	// second tap that got through as a stop would raise the sum to 2.
	const struct {
		std::function<void()> showScreen;
		const char *button;
		std::function<int()> countRequests;
	} sweeps[] = {
		{[] { GuardBarrierEntry::showDlg(); }, "btnSweep",
		 [this] { return server().countReceived<SweepGuardedLampLevel>(); }},
		{[] { ExpeditionUI::showDlg(); }, "btnSweep", [this] { return server().countReceived<SweepExpedition>(); }},
		{[] { DungeonSweepUI::showDlg({.number = 41000201}); }, "btnStartSweep",
		 [this] { return server().countReceived<StartBarrierSweep>() + server().countReceived<StopBarrierSweep>(); }},
	};
	for(auto &sweep : sweeps) {
		setLatency(0);
		the<UIMgr>().closeAllDlg();
		tick(1);
		sweep.showScreen();
		tick(1);
		setLatency(0.3);
		tap(sweep.button);
		// With 0.3 seconds in either direction the reply is there after 0.6, which leaves 0.05
		// seconds before the second tap.
		tick(0.65); // The reply has just arrived.
		tap(sweep.button);
		tick(1);
		EXPECT_EQ(sweep.countRequests(), 1) << &sweep - sweeps;
	}
}

TEST_F(ModeEntryTest, ServerTellsRemainingEliteFightsAndDiceRolls)
{
	const auto requestTimesLeft = [this](int function) {
		the<PlayingMethodController>().requestTimes();
		tick(0.2);
		return the<PlayingMethodController>().getTimesLeft(function);
	};

	// Adds up the client's own barrier data as the expected value. Disabled barriers are left out
	// even if they have attempts.
	int eliteFightsLeft = 0;
	for(const BarrierRow *row : getBarriersByType(DungeonType::eElite)) {
		const auto &barrier = getBarrierInfoOrDefault(row->id);
		if(barrier.enable)
			eliteFightsLeft += barrier.remain_times;
	}
	EXPECT_EQ(requestTimesLeft(FunctionIDS::EliteDungeon), eliteFightsLeft);

	player().dailyData<BoardDay>().dice = 1;
	EXPECT_EQ(requestTimesLeft(FunctionIDS::DailyTask), 1);
	the<GameSocket>().send(ThrowBoardDice{});
	EXPECT_EQ(requestTimesLeft(FunctionIDS::DailyTask), player().dailyData<BoardDay>().dice);
}

// All entries of the day before are used up.
TEST_F(ModeEntryTest, OpenScreensShowTheNewDailyAttemptsAtMidnight)
{
	constexpr struct {
		const char *screen, *timesLabel;
	} modes[] = {{"TowerUI", "ttfLeftReset"},
				 {"ExpeditionUI", "ttfResetTimes"},
				 {"TrialBarrierUI", "ttfEnterTimes"},
				 {"GuardBarrierEntry", "ttfTimes"},
				 {"Team3v3Entry", "ttfRemainTimes"}};
	for(auto &mode : modes) {
		SCOPED_TRACE(mode.screen);
		// A text like 0/3 counts as none left. front() needs a text that isn't empty.
		const auto isAnyAttemptLeft = [&] { // the tower hides the label if none is left
			const auto *label = dynamic_cast<Label *>(findVisibleNode(mode.timesLabel));
			return label && label->text().front() != '0';
		};
		// The previous round has moved the clock past midnight, so the evening has to be set up
		// again.
		advanceToTuesdayEvening();
		for(auto &[function, timesLeft] : player().dailyData<ModeTimes>().remaining)
			timesLeft = 0;
		the<Screens>().show(mode.screen);
		tick(1);
		player().push(TrialList{});
		player().push(ExpeditionProgress{});
		tick(0.2);
		EXPECT_FALSE(isAnyAttemptLeft());

		// The additional 0.1 seconds put the clock just beyond midnight. The screen stays open
		// meanwhile and has to refresh itself.
		the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
		tick(0.5);
		EXPECT_TRUE(isAnyAttemptLeft());

		the<UIMgr>().closeAllDlg();
		tick(1);
	}
}

TEST_F(ModeEntryTest, EliteLevelAttemptsAreResetAtMidnight)
{
	advanceToTuesdayEvening();
	the<Screens>().show("EliteDungeonUI");
	tick(1);
	const auto readAttempts = [this] { return dynamic_cast<Label &>(*findVisibleNode("ttfTimes")).text(); };
	const std::string dailyAttempts = readAttempts();
	// Buying changes the number without a fight. Since the original text has to return at
	// midnight, bought attempts don't carry over to the next day.
	the<Campaign>().buy_elite_dungeon_times(getBarriersByType(DungeonType::eElite)[0]->id);
	tick(0.2);
	EXPECT_NE(readAttempts(), dailyAttempts);

	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_EQ(readAttempts(), dailyAttempts);
}

TEST_F(ModeEntryTest, RewardsAndCooldownsSurviveAServerRestart)
{
	constexpr int GUAN = 1;
	const DATA_REWARD_ITEM coins{RewardType::eCoin, 700, 0};
	player().data<TowerClimb>().sweepRewards = {coins};
	auto &expedition = player().data<ExpeditionState>();
	expedition.barriers[1] = {
		.defenderLife = {{42000001, 0}}, .box = ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE, .randomReward = coins};
	expedition.wounds[GUAN] = {.remainingShare = 0.25, .skillCooldown = 7};
	// This is a point in time and not a duration, so it has to come back unchanged however long
	// the restart takes.
	const double cooldownEnd = the<WallClock>().now() + 200;
	player().data<TowerClimb>().floorSweepEnds = cooldownEnd;
	player().data<LampGuardProgress>().levels[11] = {.bestWave = 4, .cooldownEnd = cooldownEnd};
	player().data<TrialRecord>().cooldownEnds[TrialType::WU_SHEN] = cooldownEnd;

	// The reference named expedition still points into the old server's player and supplies
	// expected values below, so that server has to outlive the checks.
	const auto newServer = restartServer(server());
	Player &restoredPlayer = *newServer->rolesInAccount("tester").at(0);
	ASSERT_EQ(restoredPlayer.data<TowerClimb>().sweepRewards.size(), 1u);
	EXPECT_EQ(restoredPlayer.data<TowerClimb>().sweepRewards[0].num, coins.num);
	// End times may differ by a second and the share by 0.001, which leaves room for rounding when
	// the data is saved; counts and box states must match exactly.
	EXPECT_NEAR(restoredPlayer.data<TowerClimb>().floorSweepEnds, cooldownEnd, 1) << "a running sweep continues";
	auto &restoredExpedition = restoredPlayer.data<ExpeditionState>();
	EXPECT_EQ(restoredExpedition.barriers[1].box, ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE);
	EXPECT_EQ(restoredExpedition.barriers[1].randomReward.num, coins.num);
	EXPECT_EQ(restoredExpedition.barriers[1].defenderLife, expedition.barriers[1].defenderLife);
	EXPECT_NEAR(restoredExpedition.wounds[GUAN].remainingShare, 0.25, 0.001);
	EXPECT_EQ(restoredExpedition.wounds[GUAN].skillCooldown, 7);
	EXPECT_NEAR(restoredPlayer.data<LampGuardProgress>().levels[11].cooldownEnd, cooldownEnd, 1)
		<< "the cooldown is kept";
	EXPECT_NEAR(restoredPlayer.data<TrialRecord>().cooldownEnds[TrialType::WU_SHEN], cooldownEnd, 1);
}
