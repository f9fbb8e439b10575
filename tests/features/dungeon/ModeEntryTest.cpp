#include "AlertHand.h"
#include "app/GameMgr.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "features/GrownTest.h"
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
	const struct {
		std::function<void()> enter;
		std::function<int()> asked;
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
	const auto stands = [](bool town) {
		return the<Game>().isTown() == town && the<SceneEntry>().isEnterSceneCompleted();
	};
	for(auto &mode : modes) {
		mode.enter();
		mode.enter();
		ASSERT_TRUE(wait([&] { return stands(false); })) << &mode - modes;
		EXPECT_EQ(mode.asked(), 1);
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait([&] { return stands(true); }));
	}
}

TEST_F(ModeEntryTest, DrillScreenDoesNotReopenAfterARefusedEntry)
{
	constexpr ObjId NEXT_TOWN{40010002};
	bool refuses = true;
	server().answer<EnterScene>([&](Player &player, const EnterScene &asked) {
		refuses ? player.push(SceneEntered{.ret = 1}) : enterScene(player, asked.scene_id);
	});
	the<Screens>().show("ExpDungeonUI");
	tick(1);
	tap("btnChallenge");
	tick(1);
	EXPECT_EQ(server().countReceived<EnterScene>(), 1);

	const auto arrive = [this] {
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
		tick(1);
		EXPECT_FALSE(the<Screens>().findScreen("ExpDungeonUI"));
	};

	enterScene(player(), NEXT_TOWN);
	ASSERT_TRUE(wait([=] { return the<Game>().getSceneID() == NEXT_TOWN.value(); }));
	arrive();
	refuses = false;
	enterBarrier(41000201);
	the<GameMgr>().returnToMainScene();
	arrive();
}

TEST_F(ModeEntryTest, DoubleTapSendsEachRequestOnce)
{
	const ObjId general = giveGeneral(player(), 1).id;
	const struct {
		std::function<void()> ask;
		std::function<int()> asked;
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
	for(auto &it : requests)
		for(int answered : {0, 1}) {
			it.ask();
			it.ask();
			tick(0.2);
			EXPECT_EQ(it.asked(), answered + 1) << &it - requests;
		}
}

TEST_F(ModeEntryTest, ExtraAttemptToGuardTheLampCostsTheConfirmedPrice)
{
	player().role.ga.vip = 8;
	GuardBarrierEntry::showDlg();
	ASSERT_TRUE(wait([] { return GuardBarrierEntry::getBuiltInstance(); }));
	setLatency(0.4);
	const auto ask = [this] {
		tick(0.5);
		tap("btnBuy");
		tick(0.5);
		return alertText();
	};

	const std::string price = ask();
	tapAlertButton("btnOk");
	EXPECT_EQ(ask(), price) << "the price stays the same until the reply arrives";

	tick(1);
	tapAlertButton("btnOk");
	EXPECT_NE(alertText(), price);

	tick(0.5);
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
	const struct {
		std::function<void()> show;
		const char *button;
		std::function<int()> asked;
	} sweeps[] = {
		{[] { GuardBarrierEntry::showDlg(); }, "btnSweep",
		 [this] { return server().countReceived<SweepGuardedLampLevel>(); }},
		{[] { ExpeditionUI::showDlg(); }, "btnSweep", [this] { return server().countReceived<SweepExpedition>(); }},
		{[] { DungeonSweepUI::showDlg({.number = 41000201}); }, "btnStartSweep",
		 [this] { return server().countReceived<StartBarrierSweep>() + server().countReceived<StopBarrierSweep>(); }},
	};
	for(auto &it : sweeps) {
		setLatency(0);
		the<UIMgr>().closeAllDlg();
		tick(1);
		it.show();
		tick(1);
		setLatency(0.3);
		tap(it.button);
		tick(0.65); // The reply has just arrived.
		tap(it.button);
		tick(1);
		EXPECT_EQ(it.asked(), 1) << &it - sweeps;
	}
}

TEST_F(ModeEntryTest, ServerTellsRemainingEliteFightsAndDiceRolls)
{
	const auto left = [this](int function) {
		the<PlayingMethodController>().requestTimes();
		tick(0.2);
		return the<PlayingMethodController>().getTimesLeft(function);
	};

	int elites = 0;
	for(const BarrierRow *row : getBarriersByType(DungeonType::eElite))
		elites += getBarrierInfoOrDefault(row->id).enable * getBarrierInfoOrDefault(row->id).remain_times;
	EXPECT_EQ(left(FunctionIDS::EliteDungeon), elites);

	player().dailyData<BoardDay>().dice = 1;
	EXPECT_EQ(left(FunctionIDS::DailyTask), 1);
	the<GameSocket>().send(ThrowBoardDice{});
	EXPECT_EQ(left(FunctionIDS::DailyTask), player().dailyData<BoardDay>().dice);
}

// All entries of the day before are used up.
TEST_F(ModeEntryTest, OpenScreensShowTheNewDailyAttemptsAtMidnight)
{
	constexpr struct {
		const char *screen, *times;
	} modes[] = {{"TowerUI", "ttfLeftReset"},
				 {"ExpeditionUI", "ttfResetTimes"},
				 {"TrialBarrierUI", "ttfEnterTimes"},
				 {"GuardBarrierEntry", "ttfTimes"},
				 {"Team3v3Entry", "ttfRemainTimes"}};
	for(auto &mode : modes) {
		SCOPED_TRACE(mode.screen);
		const auto anyLeft = [&] { return dynamic_cast<Label &>(*findVisibleNode(mode.times)).text().front() != '0'; };
		advanceToTuesdayEvening();
		for(auto &[function, left] : player().dailyData<ModeTimes>().remaining)
			left = 0;
		the<Screens>().show(mode.screen);
		tick(1);
		player().push(TrialList{});
		player().push(ExpeditionProgress{});
		tick(0.2);
		EXPECT_FALSE(anyLeft());

		the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
		tick(0.5);
		EXPECT_TRUE(anyLeft());

		the<UIMgr>().closeAllDlg();
		tick(1);
	}
}

TEST_F(ModeEntryTest, EliteLevelAttemptsAreResetAtMidnight)
{
	advanceToTuesdayEvening();
	the<Screens>().show("EliteDungeonUI");
	tick(1);
	const auto entries = [this] { return dynamic_cast<Label &>(*findVisibleNode("ttfTimes")).text(); };
	const std::string usual = entries();
	the<Campaign>().buy_elite_dungeon_times(getBarriersByType(DungeonType::eElite)[0]->id);
	tick(0.2);
	EXPECT_NE(entries(), usual);

	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_EQ(entries(), usual);
}

TEST_F(ModeEntryTest, RewardsAndCooldownsSurviveAServerRestart)
{
	constexpr int GUAN = 1;
	const DATA_REWARD_ITEM coins{RewardType::eCoin, 700, 0};
	player().data<TowerClimb>().sweepRewards = {coins};
	auto &march = player().data<ExpeditionState>();
	march.barriers[1] = {
		.defenderLife = {{42000001, 0}}, .box = ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE, .randomReward = coins};
	march.wounds[GUAN] = {.remainingShare = 0.25, .skillCooldown = 7};
	const double soon = the<WallClock>().now() + 200;
	player().data<TowerClimb>().floorSweptAt = soon;
	player().data<LampGuardProgress>().levels[11] = {.bestWave = 4, .cooldownEnd = soon};
	player().data<TrialRecord>().cooldownEnds[TrialType::WU_SHEN] = soon;
	const auto next = restartServer(server());
	Player &again = *next->rolesInAccount("tester").at(0);
	ASSERT_EQ(again.data<TowerClimb>().sweepRewards.size(), 1u);
	EXPECT_EQ(again.data<TowerClimb>().sweepRewards[0].num, coins.num);
	EXPECT_NEAR(again.data<TowerClimb>().floorSweptAt, soon, 1) << "a running sweep continues";
	auto &his = again.data<ExpeditionState>();
	EXPECT_EQ(his.barriers[1].box, ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE);
	EXPECT_EQ(his.barriers[1].randomReward.num, coins.num);
	EXPECT_EQ(his.barriers[1].defenderLife, march.barriers[1].defenderLife);
	EXPECT_NEAR(his.wounds[GUAN].remainingShare, 0.25, 0.001);
	EXPECT_EQ(his.wounds[GUAN].skillCooldown, 7);
	EXPECT_NEAR(again.data<LampGuardProgress>().levels[11].cooldownEnd, soon, 1) << "the cooldown is kept";
	EXPECT_NEAR(again.data<TrialRecord>().cooldownEnds[TrialType::WU_SHEN], soon, 1);
}
