#include "AlertHand.h"
#include "Shown.h"
#include "config/tables/TrialBarrierCfg.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonController.h"
#include "features/login/LoginEvents.h"
#include "features/trial/TrialBarrierController.h"
#include "features/trial/TrialBarrierInfoUI.h"
#include "features/trial/TrialBarrierOneKeyUI.h"
#include "features/trial/TrialBarrierUI.h"
#include "features/trial/TrialDungeonUI.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "gameserver/Trials.h"
#include "net/messages/pt_13.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneFeature.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "ui/Functions.h"
#include "ui/Screens.h"

namespace {
const Shown rings([] { TrialDungeonUI::showDlg(*the<TrialBarrierCfg>().get_barrier(1)); });
const Shown lock([] { TrialBarrierOneKeyUI::showDlg(1); });
const Shown booklet([] { TrialBarrierInfoUI::showDlg(); });
// Seconds since 1970; on this day the trial of the toad is open and that of the cart is closed.
constexpr double THURSDAY = 1783000000;

class TrialPictureTest : public Grown<GamePictureTest> {
protected:
	explicit TrialPictureTest(int level = 30) : Grown(level)
	{
		the<WallClock>().setTime(THURSDAY);
		constexpr int VIP = 39;
		player().role.ga.vip = 6;
		player().push(HeroAttributesChanged{{{VIP, 6}}});
		tick(0.1);
	}

	void setAttack(int attack)
	{
		setAttributesFrom(
			player(), "test",
			{{BattleAttribute::hp, 90000}, {BattleAttribute::total_attack, attack}, {BattleAttribute::hit, 9000}});
		tick(0.1);
	}

	void openTrials()
	{
		TrialBarrierUI::showDlg();
		ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
		tick(1);
	}
	// Opens a trial and starts it at this difficulty.
	void startTrial(int trial, int difficulty)
	{
		openTrials();
		tapRow("nodeBarrierList", trial);
		tick(0.5);
		tapRow("nodeDungeonList", difficulty);
		ASSERT_TRUE(wait([] { return isFighting(); }));
	}
	// Reconnects. As after every login, the player first enters the town, and then returns to the trial.
	void reconnect()
	{
		const ObjId trial = player().scene;
		the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
		for(const ObjId scene : {TOWN, trial}) {
			enterScene(player(), scene);
			ASSERT_TRUE(wait([=] {
				return the<Game>().getSceneID() == scene.value() && the<SceneEntry>().isEnterSceneCompleted();
			}));
		}
	}

	static bool isFighting()
	{
		return the<Game>().getSceneType() == SceneType::stTrialDungeon && the<SceneEntry>().isEnterSceneCompleted();
	}
	static MainRole &hero() { return *the<Game>().getMainRole(); }

	std::string shownAttempts(int trial)
	{
		return findList("nodeBarrierList").get_item(trial)->layout().node<Label>("ttfEnterTimes").text();
	}
	static bool isScreenOpen(const char *screen) { return the<Screens>().findScreen(screen); }
	static Monster &toad() { return *the<Scene>().getAreaMonsters(true).at(0); }
};

class GrownTrialPictureTest : public TrialPictureTest {
protected:
	GrownTrialPictureTest() : TrialPictureTest(28) {}
};

class OldTrialPictureTest : public TrialPictureTest {
protected:
	OldTrialPictureTest() : TrialPictureTest(52) {}
};
}

TEST_F(TrialPictureTest, ToadTrialPaysCoins)
{
	setAttack(9000);
	the<Screens>().show("MainUIEntry");
	tick(0.6);

	the<Screens>().show("TrialBarrierUI");
	ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
	tick(1);
	savePicture("trials");
	tapRow("nodeBarrierList", 2); // closed today: only shows a note with the opening days
	EXPECT_FALSE(isScreenOpen("TrialDungeonUI"));

	savePicture("trials_shut");
	tapRow("nodeBarrierList", 1); // closes the note
	tapRow("nodeBarrierList", 1);
	tick(1);
	EXPECT_EQ(readLabel("ttfBarrierName"), "天禄关");
	EXPECT_EQ(readLabel("ttfEnterTimes"), "2");

	savePicture("trials_rings");
	tapRow("nodeDungeonList", 1);
	ASSERT_TRUE(wait([] { return isFighting(); }));
	tick(2);
	hero().brain->start();
	ASSERT_TRUE(wait([] { return toad().attr.hp < toad().attr.hpLim * 0.9; }, 60));
	EXPECT_EQ(toad().ownIdleMovement, "stand90Hp");

	savePicture("trials_toad");
	const int coinsBefore = player().role.ga.coin;
	ASSERT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }, 100));
	EXPECT_EQ(player().role.ga.coin - coinsBefore, 450 * 16 * 3 / 2)
		<< "the easiest toad pays for 16 levels, and VIP adds half";

	tick(5);
	savePicture("trials_won");
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
	tick(1);
	savePicture("trials_rest");
	EXPECT_EQ(shownAttempts(1), "1/2");

	tap("btnClearCD");
	EXPECT_NE(alertText().find("17元宝"), std::string::npos) << alertText();

	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_FALSE(findVisibleNode("nodeCD"));
}

TEST_F(TrialPictureTest, TimeoutOrLeavingCostsNoAttempt)
{
	startTrial(1, 1);
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	ASSERT_TRUE(wait([] { return isScreenOpen("DungeonFailUI"); }, 125));
	EXPECT_EQ(server().lastReceived<ReportTrialResult>()->result, 0);

	tick(1);
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
	EXPECT_EQ(shownAttempts(1), "2/2");

	TrialBarrierUI::closeDlg();
	tick(1);
	startTrial(1, 1);
	tap("btnExit");
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
	EXPECT_EQ(server().countReceived<ReportTrialResult>(), 1);
}

TEST_F(TrialPictureTest, CartTrialIsWonIfTheCartSurvives)
{
	the<WallClock>().advance(24 * 3600);
	startTrial(2, 1);
	tick(3);
	savePicture("trials_cart");

	Obj *cart = nullptr;
	for(Obj *ally : the<Scene>().findObjsByType(ObjType::eAssistNPC))
		cart = ally;
	ASSERT_TRUE(cart);
	const auto isAttackingCart = [&](Monster *monster) { return monster->getTarget() == cart; };
	EXPECT_TRUE(std::ranges::all_of(the<Scene>().getAreaMonsters(), isAttackingCart));

	cart->changeHp(-cart->attr.hp + 1);
	ASSERT_TRUE(wait([] { return isScreenOpen("DungeonFailUI"); }, 60))
		<< "the trial is lost when the cart is destroyed";
	tick(1);
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
	TrialBarrierUI::closeDlg();
	tick(1);
	startTrial(2, 1);
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	for(Obj *ally : the<Scene>().findObjsByType(ObjType::eAssistNPC))
		ally->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	ASSERT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }, 155));
}

TEST_F(TrialPictureTest, SurvivalTrialIsWonWhenTimeIsUp)
{
	startTrial(4, 1);
	tick(3);
	savePicture("trials_blades");
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	ASSERT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }, 185));
	EXPECT_EQ(server().lastReceived<ReportTrialResult>()->result, 1);
}

TEST_F(TrialPictureTest, TrialCanBeWonAfterAReconnect)
{
	startTrial(1, 1);
	reconnect();
	the<SceneFeatures>().getCurrentFeature().onLastAreaCleared();
	EXPECT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }));
}

// The first report of the victory may get lost, since it takes a while to notice a dead connection.
TEST_F(TrialPictureTest, VictoryReportIsRepeatedWithTheSameKeyAfterAReconnect)
{
	startTrial(1, 1);
	server().ignoreMessage<ReportTrialResult>();
	the<SceneFeatures>().getCurrentFeature().onLastAreaCleared();
	tick(0.2);
	const int firstKey = server().lastReceived<ReportTrialResult>()->cipher_key;
	reconnect();
	the<SceneFeatures>().getCurrentFeature().onLastAreaCleared();
	tick(0.2);
	EXPECT_EQ(server().lastReceived<ReportTrialResult>()->cipher_key, firstKey);
}

// Each trial is won before its time is up. In the trial of the cart that means defeating all attackers.
TEST_F(GrownTrialPictureTest, HeroOfTheRightLevelWinsTheHardestTrials)
{
	constexpr int SUNDAY = 3; // days after Thursday; on Sundays all trials are open
	the<WallClock>().advance(SUNDAY * 24 * 3600);
	player().data<TrialRecord>().passed = {102, 202, 402};
	// Bonuses that a hero of this level usually has.
	setAttributesFrom(player(), "worn", {{BattleAttribute::total_attack, 178}, {BattleAttribute::hp, 620}});
	for(int trial : {1, 2, 4}) {
		startTrial(trial, 3);
		hero().brain->start();
		EXPECT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }, 119)) << trial;

		tick(5);
		EXPECT_TRUE(the<DungeonController>().getDungeonCollections().empty())
			<< "monsters drop nothing, as the server wouldn't credit it";

		tap("btnContinue");
		ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
		TrialBarrierUI::closeDlg();
		tick(1);
	}
}

TEST_F(GrownTrialPictureTest, VipBonusGrowsWithTheDifficulty)
{
	constexpr int HARDER_TRIAL = 302, FODDER = 88050001, FODDER_PER_BONUS = 5;
	const auto countRewardedFodder = [this](int vip) {
		player().role.ga.vip = vip;
		player().data<TrialRecord>().currentDungeon = the<TrialBarrierCfg>().get_dungeon_by_id(HARDER_TRIAL);
		const int fodderBefore = player().data<Bag>().count(FODDER);
		onRunnerGameEnded(player(), true);
		return player().data<Bag>().count(FODDER) - fodderBefore;
	};
	EXPECT_EQ(countRewardedFodder(4) - countRewardedFodder(0), 2 * FODDER_PER_BONUS);
}

TEST_F(OldTrialPictureTest, OneTapCompletesTheRemainingTrialsOfTheDay)
{
	player().data<TrialRecord>().passed = {101, 102};
	openTrials();
	savePicture("trials_old");
	tap("btnOneKey");
	ASSERT_TRUE(wait([] { return TrialBarrierOneKeyUI::getBuiltInstance(); }));
	tick(1);
	savePicture("trials_onekey");
	EXPECT_EQ(readLabel("ttfTargetBarrierInfo") + readLabel("ttfTimes") + readLabel("ttfCost"), "天禄关银蟾(lv.17)220");

	tap("btnOneKeyTrial");
	tick(1);
	EXPECT_FALSE(isScreenOpen("TrialBarrierOneKeyUI"));
	EXPECT_EQ(shownAttempts(1), "0/2");

	TrialBarrierInfoUI::showDlg();
	tick(1);
	savePicture("trials_booklet");
	the<Screens>().show("MainUIEntry");
	tick(1);
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::TrialBarrier), remainingTrialEntries(player()))
		<< "the icon shows the remaining trials";
}
