/*
 * Plays the arena from its screen to the return to town, and checks the ladder behind it. Fight
 * tests open the screen, challenge an opponent, wait for a stage of the duel and usually end it
 * with forceDeath, so they don't depend on who would win. Replaced server answers create refusals,
 * missing replies and fixed numbers, and have to be set before the step that triggers the request.
 * Tests of daily limits move the wall clock, then tick so that open screens can react. Others use
 * Ladder directly, where finishFight needs the key returned by challenge.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "config/tables/ArenaCfg.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "features/Books.h"
#include "features/arena/ArenaController.h"
#include "features/arena/ArenaResultUI.h"
#include "features/arena/ArenaReward.h"
#include "features/arena/ArenaUI.h"
#include "features/arena/ArenaWorship.h"
#include "features/duel/LadderTest.h"
#include "features/role/RoleController.h"
#include "features/system/SystemUI.h"
#include "gameserver/Strength.h"
#include "net/GameSocket.h"
#include "net/messages/pt_16.h"
#include "scene/SceneController.h"
#include "scene/actors/Mount.h"
#include "ui/UIMgr.h"

namespace {
const Shown arenaWon([] {
	ArenaResultUI::showDlg(true, 50, 20, RewardItems{{RewardType::eCoin, 3000}, {RewardType::eArenaPoint, 60}});
});

class ArenaTest : public LadderTest<ArenaUI, FunctionIDS::Arena> {
protected:
	void startFight() override { tap(*ArenaUI::getBuiltInstance()->findTutorialTarget("")); }
};
}

TEST_F(ArenaTest, RankedPlayersAreAsStrongAsTheirHeroes)
{
	const auto mate = server().createRole("another", "阿九", 1, 1);
	// The level is written directly into the role, so the attributes have to be recalculated
	// before they are compared with the ladder's.
	mate->role.ga.lv = 50;
	recalculateAttributes(*mate);
	const int rank = Ladder(*mate, FunctionIDS::Arena).rank();
	EXPECT_EQ(ladder().attributesAtRank(rank).power, mate->role.ba.power);
	// The neighbouring rank must differ, or the check above would also pass if all ranks had the
	// same power.
	EXPECT_NE(ladder().attributesAtRank(rank - 1).power, mate->role.ba.power);
}

TEST_F(ArenaTest, HeroesFightAutomatically)
{
	openUI();
	const int rankBefore = the<ArenaController>().getArenaInfo().rank;
	startFight();
	ASSERT_TRUE(wait([this] { return duel() && duel()->opponent(); }));
	// The challenge names a rank, not a player. Without a tap on another row it goes to the
	// opponent five places ahead, whose rank the hero takes over after winning.
	EXPECT_EQ(server().lastReceived<ChallengeArenaOpponent>()->rank, rankBefore - 5);
	const double maxLife = duel()->opponent()->attr.hpLim;
	// Arena fighters have three times their normal life.
	EXPECT_EQ(maxLife, 3 * ladder().attributesAtRank(rankBefore - 5).hp);

	// Both heroes ride in first. The AI starts after that, and by then the hero must have
	// dismounted.
	ASSERT_TRUE(wait([this] { return hero().riding.mount() && duel()->opponent()->riding.mount(); }));
	ASSERT_TRUE(wait([this] { return duel()->opponent()->isAIActive(); }, 20));
	EXPECT_FALSE(hero().riding.mount());

	the<Input>().padDown("buttonStart"); // This button toggles automatic fighting, but its HUD is hidden.
	tick(0.1);
	the<Input>().padUp("buttonStart");
	tick(0.1);
	EXPECT_TRUE(hero().isAIActive());
	// Dividing by the scale factor turns the visible width into scene units. The fighters should
	// stand half of it apart, with 60 units of tolerance because they are already moving.
	const float visibleWidth = the<Theatre>().visibleSize().width / the<GameMgr>().getScaleFactor();
	EXPECT_NEAR(duel()->opponent()->position().x - hero().position().x, visibleWidth / 2, 60);
	EXPECT_TRUE(duel()->askWhetherToLeave()) << "the player can't leave the arena";

	duel()->opponent()->forceDeath();
	ASSERT_TRUE(wait([] { return ArenaResultUI::getBuiltInstance(); }, 20));
	EXPECT_EQ(readLabel("labelRank"), std::to_string(rankBefore - 5));
	EXPECT_EQ(readLabel("ttfCoin"), "+3000");

	tap(ArenaResultUI::getBuiltInstance()->node("btnExit"));
	ASSERT_TRUE(wait([] { return ArenaUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfMyRank"), std::to_string(rankBefore - 5));
	EXPECT_EQ(readLabel("ttfLeftTimes"), "4");
	// The prefix accepts 04:50 to 04:59, so the few seconds spent on the result and the way back
	// don't matter.
	EXPECT_TRUE(readLabel("ttfCD").starts_with("04:5")) << readLabel("ttfCD");

	ArenaUI::closeDlg();
	tick(0.5);
	expectFightCleanedUp();
}

TEST_F(ArenaTest, FiveDigitRankDoesNotOverlapThePortrait)
{
	// Both the player's own rank and the one in the list have five digits, so one answer covers
	// both labels.
	server().answer<RequestArenaState>([](Player &, const RequestArenaState &) {
		return ArenaState{.rank = 98713, .arena_defenders = {{.rank = 98708, .career = 1, .gender = 1, .level = 30}}};
	});
	openUI();
	Layout &row = findList("nodeDefenders").get_item(1)->layout();
	const Node &portrait = row.node("nodeImage");
	// The picture is a child of the portrait node and its bounds are relative to that node. Adding
	// the node's x gives its left edge in the coordinates of the row, where the rank label is
	// measured too.
	EXPECT_LT(row.node("ttfRank").boundsInParent().right(),
			  portrait.position().x + portrait.children().front()->boundsInParent().x);
	EXPECT_GT(ArenaUI::getBuiltInstance()->node("ttfMyRank").boundsInParent().x, 0);
}

// The hero has a spear. He gets 5% more life against a fan.
TEST_F(ArenaTest, SpearFighterHasMoreLifeAgainstAFanFighter)
{
	for(const int career : {Career::eSpear, Career::eSword, Career::eFefan}) {
		server().answer<ChallengeArenaOpponent>([=, this](Player &, const ChallengeArenaOpponent &) {
			// The career number is also used as the rank to challenge. The reply's career and life
			// are then overwritten, so the ranked player's own values don't affect the result.
			auto reply = ladder().challenge<ArenaOpponentChallenged>(ladder().playerAtRank(career));
			reply.defender_career = career;
			reply.defender_battle_attr.hp = 101;
			return reply;
		});
		openUI();
		startFightAndWait();
		// The reply's 101 life is tripled to 303; the career bonus under test goes to the hero,
		// not to his opponent.
		EXPECT_EQ(duel()->opponent()->attr.hpLim, 303);
		const double normalLife = 3 * the<RoleController>().getRoleInfo().hpLim;
		// The bonus is applied after tripling and the result is rounded down: a normal life of 101
		// would give 303, then 318.15, then 318.
		EXPECT_EQ(hero().attr.hpLim, career == Career::eFefan ? std::floor(normalLife * 1.05) : normalLife);

		duel()->opponent()->forceDeath();
		ASSERT_TRUE(wait([] { return ArenaResultUI::getBuiltInstance(); }, 20));
		ArenaResultUI::closeDlg();
		ASSERT_TRUE(wait([] { return ArenaUI::getBuiltInstance(); }));
		// The fight just finished started a cooldown, which would block the challenge in the next
		// round of the loop.
		ladder().endCooldown();
		ArenaUI::closeDlg();
		tick(0.5);
	}
}

TEST_F(ArenaTest, DisconnectAtAnyMomentEndsTheFightCleanly)
{
	// The moments follow the course of one fight, from the opponent's arrival to the result
	// screen. The flag is true for the two that come after the fight has been decided.
	disconnectAtEach({
		{"entering", false, [this] { return duel() && duel()->opponent(); }},
		{"riding", false, [this] { return hero().riding.mount() && hero().getState() == ObjState::eWALK; }},
		{"leaping", false, [this] { return hero().getState() == ObjState::eJUMP; }},
		{"fighting", false, [this] { return hero().isAIActive(); }},
		{"in the winner's pose", true, [this] { return hero().isPlayingVictoryPose(); }},
		{"reading the result", true, [] { return ArenaResultUI::getBuiltInstance(); }},
	});
}

TEST_F(ArenaTest, FightersReachTheMiddleEvenIfOneMountIsSlow)
{
	openUI();
	startFight();
	ASSERT_TRUE(wait([this] { return duel() && duel()->opponent() && duel()->opponent()->riding.mount(); }));
	// The speed can be changed only once the mount exists, hence the wait for it above.
	duel()->opponent()->riding.mount()->mSpeed = 100;
	ASSERT_TRUE(wait([this] { return isFighting(); }, 12));
	const float visibleWidth = the<Theatre>().visibleSize().width / the<GameMgr>().getScaleFactor();
	// The fighters belong a quarter of the visible width to either side of the middle, 2016. With
	// a visible width of 960 that is 1776 for the hero and 2256 for the opponent, however slowly
	// one of them rode.
	EXPECT_NEAR(hero().position().x, 4032 / 2 - visibleWidth / 4, 30);
	EXPECT_NEAR(duel()->opponent()->position().x, 4032 / 2 + visibleWidth / 4, 30);
}

// The player can't leave before the fight, so he would be stuck if it never began.
TEST_F(ArenaTest, FightStartsEvenIfTheMountChangesDuringTheEntrance)
{
	constexpr int COMMON_MOUNT = 42000803;
	// The mount changes before the heroes mount, or while their mounts load.
	for(const auto &[mount, seconds] : {std::pair(COMMON_MOUNT, 0.1), std::pair(0, 0.25)}) {
		openUI();
		startFight();
		ASSERT_TRUE(wait([this] { return duel() && duel()->opponent(); }));
		tick(seconds);
		// The message goes straight into the client's socket, so it arrives at exactly this moment
		// of the entrance.
		the<GameSocket>().dispatchMessage(PlayerMountChanged{player().id, mount});
		ASSERT_TRUE(wait([this] { return isFighting(); }, 30)) << mount;
		winFight();
		ASSERT_TRUE(wait([] { return ArenaResultUI::getBuiltInstance(); }, 20));
		// The next round needs the hero back in town, the arena screen closed and another fight
		// allowed.
		ArenaResultUI::closeDlg();
		waitForTownAndCloseScreen();
		allowNextFight();
	}
}

TEST_F(ArenaTest, ARefusedChallengeCanBeTriedAgain)
{
	// After a refusal the screen must be unlocked and the button enabled again. The second call
	// depends on this, as it taps the same button.
	const auto challengeAndRefuse = [this](int code) {
		server().answer<ChallengeArenaOpponent>(
			[code](Player &, const ChallengeArenaOpponent &) { return ArenaOpponentChallenged{.ret = uint8_t(code)}; });
		tap(*ArenaUI::getBuiltInstance()->findTutorialTarget(""));
		tick(0.3);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_TRUE(dynamic_cast<MenuItem &>(*ArenaUI::getBuiltInstance()->findTutorialTarget("")).isEnabled());
	};

	openUI();
	challengeAndRefuse(3);
	challengeAndRefuse(2); // no fights left: the player is offered another one
	EXPECT_TRUE(alertText().starts_with("花费20元宝增加一次挑战次数")) << alertText();

	tapAlertButton("btnOk");
	tick(0.3);
	// Five daily fights plus the one just bought.
	EXPECT_EQ(readLabel("ttfLeftTimes"), "6");

	the<Scene>().hero()->forceDeath(); // A death in town isn't reported as an arena result.
	tick(0.5);
	EXPECT_EQ(server().countReceived<ReportArenaFight>(), 0);
}

TEST_F(ArenaTest, PlayerReturnsToTownIfTheOpponentIsRemoved)
{
	openUI();
	startFight();
	ASSERT_TRUE(wait([this] { return duel() && duel()->opponent(); }));
	// With the opponent gone nobody can win, so the duel has to end without a result.
	duel()->opponent()->removeSelf(); // while both heroes mount
	waitForTownAndCloseScreen();
	expectFightCleanedUp();
}

TEST_F(ArenaTest, PlayerReturnsToTownIfThereIsNoOpponent)
{
	openUI();
	// The reply is left at its defaults and describes no opponent, so the hero enters the arena
	// but has nobody to fight.
	server().answer<ChallengeArenaOpponent>(
		[](Player &, const ChallengeArenaOpponent &) { return ArenaOpponentChallenged{}; });
	startFight();
	tick(3);
	waitForTownAndCloseScreen();
	expectFightCleanedUp();
}

TEST_F(ArenaTest, OnlyOneOpponentIsSelectedAfterARefresh)
{
	openUI();
	// Choosing the second row moves the selection away from the one made on opening. A refresh
	// must not leave two rows marked.
	tapRow("nodeDefenders", 2);
	the<ArenaController>().refresh_defender_list();
	tick(0.5);
	EXPECT_EQ(selectedRows("nodeDefenders").size(), 1u);
}

// The remaining time is rounded down to full seconds.
TEST_F(ArenaTest, CooldownCountsDownAndDisappears)
{
	advanceToTuesdayEvening();
	server().answer<RequestArenaState>(
		[](Player &, const RequestArenaState &) { return ArenaState{.remain_cd = 125}; });
	ArenaUI::showDlg();
	ASSERT_TRUE(wait([] { return ArenaUI::getBuiltInstance(); }));
	// A little time has passed since the answer, so slightly less than 125 seconds remain and 124
	// full seconds are shown.
	EXPECT_EQ(readLabel("ttfCD"), "02:04");

	// The question rounds minutes up from full seconds. After the first 2.3 seconds about 122
	// remain, which makes 3 minutes; after the second pause 120 remain, which is exactly 2.
	for(const char *question : {"冷却还有3分钟", "冷却还有2分钟"}) {
		tick(2.3);
		tap("btnClearCD");
		EXPECT_TRUE(alertText().starts_with(question)) << alertText();
		hideAlert();
	}
	EXPECT_EQ(readLabel("ttfCD"), "02:00");

	tick(121);
	EXPECT_FALSE(findVisibleNode("nodeCD"));
}

TEST_F(ArenaTest, ChallengeButtonIsEnabledAgainIfEntryIsRefused)
{
	// Only the scene entry is refused; the challenge before it still succeeds. The button
	// therefore stays disabled while the entry is pending and comes back between four and six
	// seconds after the tap.
	server().answer<EnterScene>([](Player &, const EnterScene &) { return SceneEntered{.ret = 1}; });
	openUI();
	startFight();
	tick(4);
	EXPECT_FALSE(dynamic_cast<MenuItem &>(*ArenaUI::getBuiltInstance()->findTutorialTarget("")).isEnabled());
	tick(2);
	EXPECT_TRUE(dynamic_cast<MenuItem &>(*ArenaUI::getBuiltInstance()->findTutorialTarget("")).isEnabled());
	EXPECT_TRUE(the<Game>().isTown());
}

TEST_F(ArenaTest, PlayerReturnsToTownIfTheServerSendsNoResult)
{
	// The handler sends nothing back, so the client has to give up waiting by itself. It must
	// still be in the arena after 14 seconds, which leaves a slow server time to answer.
	server().answer<ReportArenaFight>([](Player &, const ReportArenaFight &) {});
	openUI();
	startFightAndWait();
	hero().forceDeath();
	tick(14);
	EXPECT_FALSE(the<Game>().isTown());

	waitForTownAndCloseScreen();
	expectFightCleanedUp();

	// Entering the arena scene without a challenge must not strand the player either: he leaves
	// town, is sent back and sees the arena screen again.
	the<SceneController>().enterScene(ARENA_SCENE_ID);
	ASSERT_TRUE(wait([] { return !the<Game>().isTown(); }));
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	ASSERT_TRUE(wait([] { return ArenaUI::getBuiltInstance(); }));
}

TEST_F(ArenaTest, RankRewardCanBeClaimedOnceADay)
{
	openUI();
	EXPECT_FALSE(the<ArenaController>().any_to_do() && the<ArenaController>().getNoticeInfo().reward_flag);

	the<WallClock>().advance(24 * 3600);
	tick(0.3);
	EXPECT_EQ(readLabel("ttfRemainTime"), "可领取");

	// Taken before the claim, so that the difference afterwards is exactly the reward configured
	// for rank 13.
	const Owned ownedBefore = ownedBy(player());
	ArenaReward::showDlg();
	ASSERT_TRUE(wait([] { return ArenaReward::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfMyRank"), "13");

	tap("btnGet");
	tick(0.3);
	EXPECT_EQ(ownedBy(player()) - ownedBefore,
			  countRewards(rewardsStrToRewardItems(*the<ArenaCfg>().getRewardByRank(13))));
	// The button is disabled after the claim, which keeps the reward from being taken twice in a
	// day.
	EXPECT_FALSE(isDialogButtonEnabled("btnGet"));
	EXPECT_EQ(readLabel("ttfState"), "已领取");

	ArenaReward::closeDlg();
	tick(0.5);
	EXPECT_NE(readLabel("ttfRemainTime"), "可领取");
	EXPECT_EQ(readLabel("ttfArenaPoint"), "180");
}

TEST_F(ArenaTest, RankAndItsRewardSurviveAServerRestart)
{
	const int newRank = ladder().rank() - 5;
	// Pays for the extra fight bought next.
	player().role.ga.gold = 500;
	ladder().buyExtraFight();
	const auto challenge = ladder().challenge<ArenaOpponentChallenged>(ladder().playerAtRank(newRank));
	ASSERT_TRUE(ladder().finishFight(challenge.cipher_key, true));
	// Remembered before the restart, because the restored ladder must continue from these values
	// rather than from fresh ones.
	const int cooldown = ladder().cooldownSeconds(), purchases = ladder().remainingPurchases();

	const auto newServer = restartServer(server());
	Ladder restoredLadder(*newServer->findPlayerByName("灯影"), FunctionIDS::Arena);
	EXPECT_EQ(restoredLadder.rank(), newRank);
	// Five daily fights, plus one bought, minus one fought. The changed number of purchases and
	// the cooldown show that this isn't just a reset.
	EXPECT_EQ(restoredLadder.remainingFights(), 5) << "the remaining fights of the day are kept";
	EXPECT_EQ(restoredLadder.remainingPurchases(), purchases);
	EXPECT_NEAR(restoredLadder.cooldownSeconds(), cooldown, 1) << "the cooldown is kept";

	// A day later the bought fight is gone and five are available again, while the rank is kept
	// and becomes the one that the daily reward is based on.
	the<WallClock>().advance(24 * 3600);
	EXPECT_EQ(restoredLadder.remainingFights(), 5);
	EXPECT_TRUE(restoredLadder.checkForNews(23));
	EXPECT_EQ(restoredLadder.dailyRewardRank(), newRank);
}

TEST_F(ArenaTest, RanksOfTwoPlayersSurviveAServerRestart)
{
	const auto other = server().createRole("zoe", "阿九", 1, 1);
	// Wins against the player at the given rank and so takes that rank. The key ties the result to
	// the challenge that was just made.
	const auto climb = [](Ladder ladder, int rank) {
		const auto challenge = ladder.challenge<ArenaOpponentChallenged>(ladder.playerAtRank(rank));
		ASSERT_TRUE(ladder.finishFight(challenge.cipher_key, true));
	};
	// The second player climbs past the first one to rank 3, which must leave the first at rank 5.
	climb(ladder(), 5);
	climb({*other, FunctionIDS::Arena}, 3);

	const auto newServer = restartServer(server());
	const Ladder firstPlayer(*newServer->findPlayerByName("灯影"), FunctionIDS::Arena);
	const Ladder secondPlayer(*newServer->findPlayerByName("阿九"), FunctionIDS::Arena);
	EXPECT_EQ(firstPlayer.rank(), 5);
	EXPECT_EQ(secondPlayer.rank(), 3);
	EXPECT_EQ(firstPlayer.rank(), 5) << "the first player's rank doesn't change when the second one is loaded";
}

TEST_F(ArenaTest, OpenScreenShowsTheNewDailyAttemptsAtMidnight)
{
	the<Days>().setDayLength(60);
	tick(0.5);
	player().dailyData<ModeTimes>().remaining[FunctionIDS::Arena] = 0;
	player().dailyData<ModeTimes>().remaining[FunctionIDS::Pvp] = 0;
	openUI();
	EXPECT_EQ(readLabel("ttfLeftTimes"), "0");

	// The extra tenth of a second carries the clock just past midnight; the screen stays open and
	// must update by itself.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_EQ(readLabel("ttfLeftTimes"), "5");

	ArenaReward::showDlg();
	ASSERT_TRUE(wait([] { return ArenaReward::getBuiltInstance(); }));
	tick(0.5);
	// The daily reward becomes available at 23 o'clock, not at midnight, and the open reward
	// screen must notice it.
	the<WallClock>().advance(the<Days>().realSecondsUntil(23) + 0.1);
	tick(0.5);
	EXPECT_TRUE(isDialogButtonEnabled("btnGet"));
}

TEST_F(ArenaTest, PlayerCanWorshipOneHeroADay)
{
	ArenaWorship::showDlg();
	ASSERT_TRUE(wait([] { return ArenaWorship::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfMobyTimes2"), "膜拜次数：96");

	tap("menuItemMoby2");
	tick(0.3);
	EXPECT_EQ(readLabel("ttfMobyTimes2"), "膜拜次数：97");
	EXPECT_EQ(readLabel("ttfMoby1"), "已膜拜");
	// One worship uses up the day for all three heroes, not just for the chosen one. Midnight
	// makes the buttons available again.
	for(const char *button : {"menuItemMoby1", "menuItemMoby2", "menuItemMoby3"})
		EXPECT_FALSE(isDialogButtonEnabled(button));
	EXPECT_FALSE(findVisibleNode("nodeThanks")) << "a player without worshippers gets no thanks";

	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_TRUE(isDialogButtonEnabled("menuItemMoby2"));
	EXPECT_EQ(readLabel("ttfMoby2"), "膜拜");
}

TEST_F(ArenaTest, OfflinePlayersDoNotChallengeOthers)
{
	const auto away = server().createRole("zoe", "阿九", 1, 1);
	const int mine = ladder().rank();
	// The other player stands directly behind the hero, so a challenge from him would be likely to
	// hit the hero and leave an unread report.
	ASSERT_EQ(Ladder(*away, FunctionIDS::Arena).rank(), mine + 1);
	tick(0.3);
	the<WallClock>().advance(24 * 3600);
	tick(0.3);
	EXPECT_EQ(ladder().unreadReports(), 0);
}

TEST_F(ArenaTest, NewTopPlayerHasNoWorshippers)
{
	Ladder his(*server().createRole("zoe", "阿九", 1, 1), FunctionIDS::Arena);
	// The newcomer takes rank 2, whose previous holder had worshippers. The count belongs to the
	// player and must not pass to him with the rank.
	ASSERT_TRUE(his.finishFight(his.challenge<ArenaOpponentChallenged>(his.playerAtRank(2)).cipher_key, true));
	ArenaWorship::showDlg();
	ASSERT_TRUE(wait([] { return ArenaWorship::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfMobyTimes2"), "膜拜次数：0");
}

// The board game sends the player to the arena and opens again when he closes it.
TEST_F(ArenaTest, PreviousScreenReopensWhenTheArenaCloses)
{
	the<ArenaController>().setReturnUI("SystemUI");
	openUI();
	startFightAndWait();
	// The way back must wait until the arena screen is closed by the player. Neither the start of
	// the fight nor the return from it may open the previous screen.
	EXPECT_FALSE(SystemUI::getInstance());

	duel()->opponent()->forceDeath();
	ASSERT_TRUE(wait([] { return ArenaResultUI::getBuiltInstance(); }, 20));
	ArenaResultUI::closeDlg();
	ASSERT_TRUE(wait([] { return ArenaUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_FALSE(SystemUI::getInstance());

	ArenaUI::closeDlg();
	ASSERT_TRUE(wait([] { return SystemUI::getBuiltInstance(); }));
	SystemUI::closeDlg();
	// The second half sets the way back again, but leaves for another scene before closing the
	// arena.
	the<ArenaController>().setReturnUI("SystemUI");
	openUI();
	enterScene(player(), ObjId(5000005)); // Entering another scene cancels the way back.
	tick(3);
	enterScene(player(), TOWN);
	tick(3);
	// Clears whatever opened on the way, so that the check below depends only on closing a newly
	// opened arena screen.
	the<UIMgr>().closeAllDlg();
	openUI();
	ArenaUI::closeDlg();
	// Gives the previous screen time to appear, since an immediate check could pass too early.
	tick(1);
	EXPECT_FALSE(SystemUI::getInstance());
}
