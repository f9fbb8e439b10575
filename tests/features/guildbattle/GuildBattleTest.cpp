/*
 * Tests the guild battle from the application to the change of a city's owner, with the real
 * client and a server in the same process. Some tests move the server's war through its phases and
 * play or wait; others hand the client made-up messages and look at its screens, HUD and replies.
 * A message given to receive() goes straight into the client's socket and leaves the server's
 * state alone, while player().push() sends from the server's side. Phases have an order to keep:
 * points have to be added before FINAL_END, which decides the owner.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "config/tables/GuildBattleCfg.h"
#include "features/guildbattle/BattleDay.h"
#include "features/guildbattle/GuildBattleController.h"
#include "features/guildbattle/GuildBattleEntry.h"
#include "features/guildbattle/GuildBattleFinalFightingUI.h"
#include "features/guildbattle/GuildBattleMatchingUI.h"
#include "features/guildbattle/GuildBattleResults.h"
#include "features/guildbattle/GuildFinalFight.h"
#include "gameserver/Battle.h"
#include "gameserver/Raid.h"
#include "gameserver/Town.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"

namespace {
using enum GUILD_BATTLE_STATE::Value;

// These constants hand Shown a function that opens a screen of the guild battle, with the least
// data that the screen takes.
const Shown city([] { GuildBattleCityDetailUI::showDlg(5); });
const Shown rewards([] { GuildBattleRewardUI::showDlg(*the<GuildBattleCfg>().get_conf(5)); });
const Shown locked([] { GuildBattleLockedUI::showDlg(); });
const Shown rules([] { GuildBattleIntroductionUI::showDlg(); });
const Shown matching([] { GuildBattleMatchingUI::showDlg(); });
const Shown qualified([] {
	GuildBattleQualifyResultUI::showDlg(GuildQualifyingResult{{{.rank = 1, .guild_name = "夜航社"}}});
});
const Shown fought([] { GuildBattleFinalSingleResultUI::showDlg(GuildBattleMatchResult{.result = 1}); });
// The strip isn't a dialog but is added to the game scene, so it is created there. Both camps get
// the same two players.
const Shown strip([] {
	const std::vector<DATA_GUILD_BATTLE_PLAYER> two{{.player_id = ObjId(1)}, {.player_id = ObjId(2)}};
	the<GameMgr>().getGameScene()->addNew<GuildBattleFinalFightingUI>().showFighters(
		GuildFinalFight({.playerLists = {two, two}}));
});
const Shown decided([] { GuildBattleFinalResultUI::showDlg(GuildBattleResult{}); });

GuildBattleController &battle()
{
	return the<GuildBattleController>();
}

class GuildBattleTest : public BattleDay<GameTest> {
protected:
	// Bypasses the server, so a test can show the client a state that the server isn't in. The
	// short tick lets the screens react before the next check.
	template <ServerMessage M> void receive(const M &message)
	{
		the<GameSocket>().dispatchMessage(message);
		tick(0.1);
	}

	FightingUI &hud() { return *the<Huds>().get<FightingUI>(); }

	// The overlay exists during a fight of the final, so enterFinal() or a real match has to come
	// first; the pointer isn't checked here.
	std::string overlayText(const char *name)
	{
		return the<Huds>().get<GuildBattleFinalFightingUI>()->node<Label>(name).text();
	}

	// The name contains the power, so a label tells which fighter a panel shows: power 90 gives
	// "第90". The life of 500 out of 1000 is easy to recognise when a test checks that the hero
	// took over the server's values.
	DATA_GUILD_BATTLE_PLAYER makeFighter(ObjId id, int power) const
	{
		return {.player_id = id,
				.name = "第" + std::to_string(power),
				.career = 1,
				.gender = 1,
				.lv = 40,
				.battle_attr = {.hp = 500, .hpLim = 1000, .force = 50, .forceLim = 100, .power = power}};
	}
	// Enters a fight of the final between these players.
	void enterFinal(std::vector<DATA_GUILD_BATTLE_PLAYER> defenders, std::vector<DATA_GUILD_BATTLE_PLAYER> attackers)
	{
		// The match is sent before the scene, so that the client knows the teams while it loads.
		// Defenders come first in the message, and 125 is the remaining time in seconds.
		player().push(GuildBattleMatchFound{std::move(defenders), std::move(attackers), 0, 125});
		enterScene(player(), ObjId(5000007));
		waitForScene();
		// Stands for the server's signal that the other players have finished loading too.
		receive(AllPlayersLoaded{});
	}
};
}

TEST_F(GuildBattleTest, WholeDayFromTheApplicationToTheVictory)
{
	// The deputy leader applies for the battle.
	GuildBattleEntry::showDlg();
	ASSERT_TRUE(wait([] { return GuildBattleEntry::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(findList("nodeCityList").get_item(1)->find<Label>("ttfCityName")->text(), "灯影城")
		<< "today's city comes first";

	tapRow("nodeCityList", 1);
	tick(0.8);
	tap("btnApply");
	// The question names the price before anything is sent to the server.
	EXPECT_NE(alertText().find("6000"), std::string::npos);

	tapAlertButton("btnOk");
	tick(0.3);
	EXPECT_TRUE(war().mayAttack(Guild::of(player())));
	EXPECT_FALSE(isDialogButtonEnabled("btnApply"));
	EXPECT_EQ(readLabel("ttfApply"), "已报名");
	EXPECT_FALSE(battle().checkMainUIEntryNotice());

	// The qualification is a fight against the city's guard. The player arrives before it begins.
	enterPhase(QUALIFY);
	EXPECT_TRUE(the<Functions>().hasLiveEvent(FunctionIDS::GuildBattle));

	tap("btnEnterGame");
	waitForScene();
	// Before the guard appears, the timer counts down to the start. The first monster in the scene
	// marks the beginning, after which the same label counts down to the end.
	EXPECT_EQ(hud().node<Label>("ttfCountDownTimeInfo").text(), "距开战");
	EXPECT_EQ(hud().node("nodeTopCenter").children().size(), 1u) << "the HUD shows how many guilds reach the final";

	ASSERT_TRUE(wait([] { return !the<Scene>().findObjsByType(ObjType::eMonster).empty(); }, 20));
	EXPECT_EQ(hud().node<Label>("ttfCountDownTimeInfo").text(), "距结束");
	EXPECT_TRUE(hud().node("nodeTopCenter").children().empty());

	the<Game>().getMainRole()->AIStart();
	tick(8);
	// Eight seconds of automatic fighting give the hero some damage for the result. Then the
	// guard's life is cut down, so that the fight ends within the wait however strong the hero is.
	Battle::of(player())->sendToHost(SetFighterLife{Raid::BOSS, 1, 0});
	ASSERT_TRUE(wait([] { return GuildBattleQualifyResultUI::getBuiltInstance(); }, 100));
	tick(0.5);
	EXPECT_GT(std::stoi(readLabel("ttfTotalHurt")), 0);
	EXPECT_FALSE(the<Game>().getMainRole()->isAIActive());

	tap("btnLeave");
	ASSERT_TRUE(wait([this] { return isInTown(); }, 20));

	// In the final the guild's members fight those of the city's owner until the evening is over.
	war().addQualifyingResult(Guild::of(player()), {1, 60});
	enterPhase(FINAL_PREPARE);
	enterPhase(FINAL);
	openCity(6);
	tap("btnEnterGame");
	ASSERT_TRUE(wait([] { return GuildBattleMatchingUI::getBuiltInstance(); }));
	waitForScene();
	// The search screen closes by itself when opponents are found, and this must not count as
	// cancelling. The tap on btnCancel further down is the one that sends the message, which
	// brings the count to 1.
	EXPECT_EQ(server().countReceived<StopGuildBattleMatching>(), 0) << "the search ended with opponents";
	const MainRole &hero = *the<Scene>().hero();
	EXPECT_EQ(hero.side.camp, CampType::ATTACKER);
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 5u);

	ASSERT_TRUE(wait([] { return GuildBattleFinalSingleResultUI::getBuiltInstance(); }, 120));
	tick(0.5);
	// Continuing leads to a new search and not straight into a fight, so it can still be
	// cancelled.
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return GuildBattleMatchingUI::getBuiltInstance(); }));
	tick(0.5);
	tap("btnCancel");
	ASSERT_TRUE(wait([this] { return isInTown(); }, 20));
	EXPECT_EQ(server().countReceived<StopGuildBattleMatching>(), 1);
	tick(1);

	// Enough points to win whatever the matches brought. They have to be there before FINAL_END
	// compares the camps.
	war().addFinalPoints(Guild::of(player()), 1000);
	enterPhase(FINAL_END);
	ASSERT_TRUE(wait([] { return GuildBattleFinalResultUI::getBuiltInstance(); }));
	// Checks the client's copy of the owner first, then the server's.
	EXPECT_EQ(battle().top_city_owner_guild_name, "松风寨");
	EXPECT_EQ(war().owner(), Guild::of(player()));
	EXPECT_FALSE(serverGuild().battleWelfare.empty());
}

TEST_F(GuildBattleTest, QualifyingGuildsAreRankedByTheirShareOfTheGuardsLife)
{
	constexpr int GUARD_LIFE = 1000;
	war().applyForCity(player());
	war().addQualifyingResult(Guild::of(player()), {.damageShare = 0.9, .seconds = 75});
	const auto ranking = war().makeQualifyingRanking(GUARD_LIFE).rank_list;
	EXPECT_EQ(ranking[0].guild_id, Guild::of(player())->id);
	// A share of 0.9 of the guard's 1000 life is 900 damage. The best bots reach 840, so the
	// player's guild has to come first.
	EXPECT_EQ(ranking[0].total_hurt, 900);
	EXPECT_EQ(ranking[1].total_hurt, 840) << "the best guild of bots";
}

TEST_F(GuildBattleTest, PlayerWhoLosesHisGuildDuringAFightCanFinishIt)
{
	war().applyForCity(player());
	war().addQualifyingResult(Guild::of(player()), {1, 60});
	enterPhase(FINAL_PREPARE);
	enterPhase(FINAL);
	battle().enter_game();
	waitForScene();
	// The player leaves when the scene is already loaded, so the match has to reach its result
	// without a guild to look up for him.
	leaveGuild(player());
	EXPECT_TRUE(wait([] { return GuildBattleFinalSingleResultUI::getBuiltInstance(); }, 120));
}

TEST_F(GuildBattleTest, ConqueredCityIsKeptButNotRewardedAgainAfterAServerRestart)
{
	constexpr int CITY_OF_TUESDAY = 2;
	advanceToTuesdayEvening(); // the battle of the day is over
	war().startDay(CITY_OF_TUESDAY);
	war().applyForCity(player());
	war().addFinalPoints(Guild::of(player()), 1000);
	enterPhase(FINAL_END);
	ASSERT_EQ(war().owner(), Guild::of(player()));

	const int goldBefore = player().role.ga.gold;
	// The old connection is closed before the new server starts, so the client can then connect to
	// that one and log in again.
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	tick(1);
	// The player is taken from the new server, because the test is about what that server has
	// restored.
	Player &returnedPlayer = *newServer->onlinePlayers()[0];
	EXPECT_EQ(GuildWar::of(*newServer).owner(CITY_OF_TUESDAY), Guild::of(returnedPlayer));
	// Unchanged gold shows that the restart didn't pay the victory a second time.
	EXPECT_EQ(returnedPlayer.role.ga.gold, goldBefore);
}

TEST_F(GuildBattleTest, ApplicationIsKeptAfterAServerRestart)
{
	constexpr int NOON = 12, CITY_OF_WEDNESDAY = 3;
	advanceToTuesdayEvening();
	// Moves from Tuesday evening to the next noon, which is on Wednesday, so the clock agrees with
	// the city chosen below.
	the<WallClock>().advance(the<Days>().realSecondsUntil(NOON));
	war().startDay(CITY_OF_WEDNESDAY);
	ASSERT_EQ(war().applyForCity(player()), 0);

	player().line->disconnect();
	const auto newServer = restartServer(server());
	auto &newWar = GuildWar::of(*newServer);
	EXPECT_EQ(newWar.city(), CITY_OF_WEDNESDAY);
	// No client connects again here. The player is found by name among the restored data, and his
	// guild must still have its application.
	EXPECT_TRUE(newWar.mayAttack(Guild::of(*newServer->findPlayerByName(player().role.ga.name))));
}

TEST_F(GuildBattleTest, BattleOfADayWithoutPlayersBringsNothing)
{
	constexpr int NOON = 12, CITY_OF_TUESDAY = 2;
	constexpr double SECONDS_FOR_ALL_PHASES = 320;
	advanceToTuesdayEvening();
	war().startDay(CITY_OF_TUESDAY);
	ASSERT_EQ(war().applyForCity(player()), 0);
	player().line->disconnect();
	tick(0.5);
	// The clock jumps while nobody is online, so the battle that the guild applied for passes
	// without players.
	the<WallClock>().advance(the<Days>().realSecondsUntil(NOON));
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([this] { return !server().onlinePlayers().empty(); }));
	// The new day has brought another city, so the old application is no longer for today's
	// battle.
	EXPECT_NE(war().city(), CITY_OF_TUESDAY);

	const int goldBefore = player().role.ga.gold;
	// Long enough for the new day's battle to run through its phases, in case one of them would
	// still pay something.
	tick(SECONDS_FOR_ALL_PHASES);
	EXPECT_EQ(player().role.ga.gold, goldBefore);
}

TEST_F(GuildBattleTest, GuildWithTwoCitiesGetsTheRewardOfTheGreaterOne)
{
	constexpr int SMALLEST_CITY = 1;
	// Plays a whole day for one city in short: application, enough points to win, and the end that
	// hands over the city. The phases between are skipped.
	const auto conquer = [this](int cityId) {
		war().startDay(cityId);
		war().applyForCity(player());
		war().addFinalPoints(Guild::of(player()), 1000);
		enterPhase(FINAL_END);
		ASSERT_EQ(war().owner(), Guild::of(player()));
	};
	conquer(6);
	const auto rewardOfGreatCity = serverGuild().battleWelfare;
	conquer(SMALLEST_CITY);
	// The smaller city is conquered last, so the reward would differ here if the latest conquest
	// simply replaced the earlier one.
	EXPECT_EQ(serverGuild().battleWelfare.at(0).num, rewardOfGreatCity.at(0).num);
}

TEST_F(GuildBattleTest, PhasesFollowTheClockIfNobodyFights)
{
	advanceToTuesdayEvening();
	// A day of 4 minutes takes 240 seconds, so 400 seconds are enough for any phase to come round.
	constexpr double MINUTES_PER_DAY = 4, MAX_SECONDS_PER_PHASE = 400;
	the<Days>().setDayLength(MINUTES_PER_DAY);
	// Waiting for the end of one battle and then for INIT puts the test at the start of a day. The
	// loop below can then expect the phases in their order without missing the first.
	ASSERT_TRUE(wait([this] { return war().phase() == FINAL_END; }, MAX_SECONDS_PER_PHASE));
	const int cityBefore = war().city();
	ASSERT_TRUE(wait([this] { return war().phase() == INIT; }, MAX_SECONDS_PER_PHASE));
	EXPECT_NE(war().city(), cityBefore);

	for(const int phase : {QUALIFY, FINAL_PREPARE, FINAL, FINAL_END}) {
		ASSERT_TRUE(wait([&] { return war().phase() == phase; }, MAX_SECONDS_PER_PHASE)) << phase;
		tick(0.2);
		// The main screen calls for attention while there is something to fight for, which ends
		// with FINAL_END.
		EXPECT_EQ(battle().checkMainUIEntryNotice(), phase != FINAL_END);
	}
}

TEST_F(GuildBattleTest, EachPhaseShowsTheButtonsThatItAllows)
{
	const ObjId ownGuild = serverGuild().id, otherGuild{77};
	// In the last row the open city isn't today's, so earlier results are shown although the phase
	// is FINAL and the own guild is the owner. In the third row the owner's members also get the
	// button for the hero mode.
	struct {
		uint8_t state;
		ObjId owner;
		int city;
		const char *title;
		bool hasApply, hasEnter, hasHeroMode;
	} const cases[] = {{INIT, otherGuild, 6, "报名联盟", true, false, false},
					   {QUALIFY, otherGuild, 6, "报名联盟", false, true, false},
					   {FINAL_PREPARE, ownGuild, 6, "攻城联盟", false, true, true},
					   {FINAL, otherGuild, 6, "攻城联盟", false, true, false},
					   {FINAL_END, ownGuild, 6, "往届战果", false, false, false},
					   {FINAL, ownGuild, 2, "往届战果", false, false, false}};
	// The client needs the list of cities before a single city is opened.
	battle().request_city_list();
	tick(0.3);
	for(auto &testCase : cases) {
		openCity(testCase.city);
		// Post 3 may not apply. The button is still shown in INIT, but a tap on it must not lead
		// to the question about the price.
		receive(GuildBattleCity{
			.level = 6, .owner_guild_id = testCase.owner, .guild_position = 3, .battle_state = testCase.state});
		EXPECT_EQ(readLabel("ttfListTitle"), testCase.title);
		EXPECT_EQ(bool(findVisibleNode("btnApply")), testCase.hasApply);
		EXPECT_EQ(bool(findVisibleNode("btnEnterGame")), testCase.hasEnter);
		EXPECT_EQ(bool(findVisibleNode("btnHeroMode")), testCase.hasHeroMode);

		if(testCase.hasApply) {
			tap("btnApply");
			EXPECT_FALSE(isAlertActive()) << "the player's post doesn't allow it";
		}
	}
}

TEST_F(GuildBattleTest, ApplyButtonAppearsWhenTheDayOfTheCityBegins)
{
	enterPhase(FINAL_END);
	GuildBattleEntry::showDlg();
	ASSERT_TRUE(wait([] { return GuildBattleEntry::getBuiltInstance(); }));
	tick(0.5);
	// Today's city 6 stands at the top and the others follow from 1, so row 3 is city 2.
	tapRow("nodeCityList", 3);
	tick(0.8);
	EXPECT_EQ(readLabel("ttfCityName"), the<GuildBattleCfg>().get_conf(2)->city_name);
	EXPECT_FALSE(findVisibleNode("btnApply"));

	// The screen stays open, so the button has to appear through the server's message about the
	// new day.
	war().startDay(2);
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("btnApply"));
}

TEST_F(GuildBattleTest, GuildCanApplyAgainForACityItFoughtFor)
{
	battle().request_city_list();
	tick(0.3);
	openCity(6);
	// The first message shows the own guild in the list of the finished battle. The second has no
	// guilds, and the button must follow it and not the remembered list.
	receive(GuildBattleCity{
		.level = 6, .battle_state = FINAL_END, .guild_items = {{.rank = 1, .guild_id = serverGuild().id}}});
	receive(GuildBattleCity{.level = 6, .battle_state = INIT});
	EXPECT_TRUE(isDialogButtonEnabled("btnApply"));
	EXPECT_EQ(readLabel("ttfApply"), "报名") << "last week's battle doesn't count as an application";
}

TEST_F(GuildBattleTest, ClosedBattleShowsTheTimeUntilItOpens)
{
	struct {
		int seconds;
		// The time runs on before the label is read, so exactly one day already shows 23:59:59.
		// With one second more, a full day is still left: 1 day and 0 hours. 190800 seconds are 2
		// days and 5 hours, of which 4 full hours remain.
		const char *expectedText;
	} const cases[] = {{86400, "23:59:59"}, {86401, "1天0小时"}, {190800, "2天4小时"}, {0, "00:00:00"}};
	for(auto &testCase : cases) {
		receive(GuildBattleState{.open_remain_time = testCase.seconds});
		the<Screens>().show("GuildBattleEntry");
		// The limit of one second matters: a slower screen would let 86401 seconds fall below a
		// full day.
		ASSERT_TRUE(wait([] { return GuildBattleLockedUI::getBuiltInstance(); }, 1));
		EXPECT_EQ(readLabel("ttfRemainTime"), testCase.expectedText);
		GuildBattleLockedUI::closeDlg();
		tick(0.6);
	}

	GuildBattleLockedUI::showDlg();
	ASSERT_TRUE(wait([] { return GuildBattleLockedUI::getBuiltInstance(); }));
	// Opening the battle has to replace the waiting screen by the list without a tap of the
	// player.
	receive(GuildBattleState{.is_open = 1});
	EXPECT_TRUE(wait([] { return GuildBattleEntry::getBuiltInstance() && !GuildBattleLockedUI::getInstance(); }));
}

TEST_F(GuildBattleTest, HudOfTheFinalShowsBothCamps)
{
	const ObjId ownId = player().id;
	auto weakerEnemy = makeFighter(ObjId(11), 50), strongestEnemy = makeFighter(ObjId(12), 90);
	// The strongest enemy is second in the list, so a panel that simply took the first one would
	// show "第50".
	enterFinal({weakerEnemy, strongestEnemy}, {makeFighter(ownId, 10), makeFighter(ObjId(13), 5)});
	EXPECT_EQ(overlayText("ttfMainEnemyName"), "第90") << "the strongest enemy has the main panel";
	EXPECT_EQ(overlayText("ttfMainRoleHp"), "500/1000");
	EXPECT_EQ(the<Scene>().hero()->attr.hpLim, 1000) << "the server sets the hero's life";
	EXPECT_EQ(overlayText("ttfSelfCamp"), "攻城");
	const std::string timeLeft = overlayText("ttfRemainTime"); // such as 02:05
	// For 02:05 this is 2 * 60 + 5 = 125. The lower bound of 100 leaves 25 seconds for loading the
	// scene.
	const int secondsLeft = std::stoi(timeLeft.substr(0, 2)) * 60 + std::stoi(timeLeft.substr(3));
	EXPECT_GT(secondsLeft, 100);
	EXPECT_LE(secondsLeft, 125);

	receive(GuildBattlePlayerScore{12, 34, 5});
	// The defenders' score comes first. The hero attacks, so his own camp has 300 and the other
	// 100.
	receive(GuildBattleCampScores{100, 300});
	EXPECT_EQ(overlayText("ttfSelfScore"), "12");
	EXPECT_EQ(overlayText("ttfSelfTotalScore"), "34");
	EXPECT_EQ(overlayText("ttfSelfCampTotalScore"), "300");
	EXPECT_EQ(overlayText("ttfPeerCampTotalScore"), "100");

	the<Scene>().hero()->setHp(0);
	// The overlay follows the display of life, so setting the life isn't enough.
	the<Scene>().hero()->updateHpDisplay();
	tick(0.1);
	EXPECT_TRUE(findVisibleNode("sprMainRoleBeKilled"));
	EXPECT_FALSE(findVisibleNode("sprMainEnemyBeKilled"));

	// Leaving has to be confirmed only if the player would lose a winning streak.
	receive(GuildBattleMatchResult{.result = 1, .win_streak = 3});
	ASSERT_TRUE(wait([] { return GuildBattleFinalSingleResultUI::getBuiltInstance(); }));
	tick(0.5);
	tap("btnLeave");
	EXPECT_EQ(server().countReceived<LeaveGuildBattleFinal>(), 0);

	tapAlertButton("btnCancel");
	EXPECT_TRUE(GuildBattleFinalSingleResultUI::getBuiltInstance());

	tap("btnLeave");
	tapAlertButton("btnOk");
	tick(1);
	EXPECT_EQ(server().countReceived<LeaveGuildBattleFinal>(), 1);
}

TEST_F(GuildBattleTest, PlayerMissingFromBothTeamListsKeepsHisTeam)
{
	// This first message puts the player among the attackers. The second, sent by enterFinal(),
	// doesn't name him at all, so his camp and his life of 1000 must come from the first.
	player().push(GuildBattleMatchFound{{}, {makeFighter(player().id, 10)}, 0, 60});
	enterFinal({makeFighter(ObjId(11), 50)}, {});
	EXPECT_EQ(the<Scene>().hero()->side.camp, CampType::ATTACKER);
	EXPECT_EQ(the<Scene>().hero()->attr.hpLim, 1000);
	receive(GuildBattleMatchFound{.remain_time = 10});
	EXPECT_EQ(overlayText("ttfRemainTime"), "00:10") << "the timer follows the server";
}

TEST_F(GuildBattleTest, AutomaticFightingContinuesInTheNextMatch)
{
	const auto startMatch = [this] {
		enterFinal({makeFighter(ObjId(11), 50)}, {makeFighter(player().id, 10)});
		tick(4); // until the start signal is over
	};
	startMatch();
	EXPECT_FALSE(the<Scene>().hero()->isAIActive());

	// Switched on by hand in the first match. The result stops it, but the choice has to be
	// remembered for the next one.
	the<Scene>().hero()->AIStart();
	receive(GuildBattleMatchResult{.result = 1});
	EXPECT_FALSE(the<Scene>().hero()->isAIActive());

	receive(GuildBattleEntered{.battle_state = FINAL});
	startMatch();
	// The hero is fetched again, since the second match has loaded the scene anew.
	EXPECT_TRUE(the<Scene>().hero()->isAIActive());
}

TEST_F(GuildBattleTest, ResultIsShownAfterLoadingIfTheFightIsAlreadyDecided)
{
	// enterFinal() isn't used here, because the result has to arrive between the change of scene
	// and the end of loading.
	player().push(GuildBattleMatchFound{{makeFighter(ObjId(11), 50)}, {makeFighter(player().id, 10)}, 0, 125});
	enterScene(player(), ObjId(5000007));
	player().push(GuildBattleMatchResult{.result = 1});
	waitForScene();
	receive(AllPlayersLoaded{});
	EXPECT_TRUE(GuildBattleFinalSingleResultUI::getBuiltInstance());
	// Loading and the early result must not leave the screen locked, or the player couldn't tap
	// the result away.
	EXPECT_FALSE(the<ScreenLock>().isLocked());
}

TEST_F(GuildBattleTest, CityWithoutDefendersIsGuardedByAMonster)
{
	enterFinal({}, {makeFighter(player().id, 10)});
	// Without defenders the enemy's block stays hidden until there is a guard to show.
	EXPECT_FALSE(the<Huds>().get<GuildBattleFinalFightingUI>()->blockWithTag(2000).visible());

	player().push(MonsterAddedToScene{.scene_id = player().scene,
									  .mon = {.instance_id = Raid::BOSS, .mid = 42000101, .x = 700, .y = 100}});
	tick(0.5);
	Obj *guard = the<Scene>().findObj(Raid::BOSS);
	ASSERT_TRUE(guard);

	// Half of the guard's life is taken away, and refreshing its display makes the overlay show
	// its name.
	guard->setHp(guard->attr.hpLim / 2);
	guard->updateHpDisplay();
	tick(0.1);
	EXPECT_EQ(overlayText("ttfEnemyName"), "牛首将军");
}

TEST_F(GuildBattleTest, ResultsAreIgnoredOutsideTheirFights)
{
	receive(GuildQualifyingResult{});
	receive(GuildBattleMatchResult{});
	tick(0.5);
	EXPECT_FALSE(GuildBattleQualifyResultUI::getInstance());
	EXPECT_FALSE(GuildBattleFinalSingleResultUI::getInstance());

	receive(GuildBattleEntered{.ret = 1});
	receive(GuildBattleResult{7, 9});
	ASSERT_TRUE(wait([] { return GuildBattleFinalResultUI::getBuiltInstance(); }));
	// As with the camps' scores, the defenders' 7 comes first and the attackers' 9 second. This
	// result, unlike the two above, is also shown in town.
	EXPECT_EQ(readLabel("ttfAttackerScore"), "9");

	enterBarrier(41000201);
	receive(GuildBattleEntered{.battle_state = FINAL});
	tick(0.5);
	EXPECT_FALSE(GuildBattleMatchingUI::getInstance()) << "the search doesn't open during another fight";
	// The client answers by ending the search on the server, so that no opponents are found for a
	// player who is busy. A count of 1 also shows that the refused entry above sent nothing.
	EXPECT_EQ(server().countReceived<StopGuildBattleMatching>(), 1);
}
