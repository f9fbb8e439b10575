/*
 * Tests the world boss from the list in town through the fight to revival, ranking and reward
 * mail. Many tests let the server run the fight and move the WallClock or a fighter's life to
 * reach the interesting moment; others hand messages straight to the client's socket to get an
 * exact order or answer. All activities are open by default, and tests about opening times turn
 * that off and set the hour. With two clients, lookups and helpers refer to the one that
 * switchClient() made current, so the order of switches decides whose view is checked.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/chat/TwoClients.h"
#include "features/role/RoleController.h"
#include "features/worldboss/WorldBossBattleFailUI.h"
#include "features/worldboss/WorldBossController.h"
#include "features/worldboss/WorldBossRankUI.h"
#include "features/worldboss/WorldBossUI.h"
#include "gameserver/Activities.h"
#include "gameserver/Battle.h"
#include "gameserver/Company.h"
#include "gameserver/Mail.h"
#include "gameserver/Raid.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"

namespace {
// The result is delivered first, so that the dialog has a ranking to show when it opens.
const Shown ranking([] {
	the<GameSocket>().dispatchMessage(WorldBossResult{.player_info = {.rank = 1}});
	WorldBossRankUI::showDlg();
});
const Shown fallen([] { WorldBossBattleFailUI::showDlg(); });

class WorldBossTest : public Grown<GameTest> {
protected:
	WorldBossTest() : Grown(46) { the<ActivityCalendar>().allOpen = true; }

	WorldBossController &bosses() { return the<WorldBossController>(); }
	MainRole &hero() { return *the<Game>().getMainRole(); }

	template <ServerMessage M> void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }

	// A failed ASSERT leaves only this helper, not the test that called it; the same holds for the
	// other helpers below.
	void openBossList()
	{
		WorldBossUI::showDlg();
		ASSERT_TRUE(wait([] { return WorldBossUI::getBuiltInstance(); }));
		tick(0.5);
	}

	// Enters twice before the server can answer and expects a single request, so each test that
	// uses this helper also checks that a double tap is harmless.
	void enterFight(int grade)
	{
		const int requestsBefore = server().countReceived<EnterWorldBossFight>();
		for(int tap = 0; tap < 2; tap++) // before the answer
			bosses().enter(grade);
		// Right after the request the flag is still true from the town. Waiting for false first
		// makes sure that the second wait sees the end of this loading and not of an earlier one.
		ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
		tick(0.2);
		EXPECT_EQ(server().countReceived<EnterWorldBossFight>(), requestsBefore + 1);
	}

	void attackBoss()
	{
		// Otherwise the hero may be defeated before his first attack.
		setAttributesFrom(player(), "worn", {{BattleAttribute::hp, 100000}});
		enterFight(45);
		ASSERT_TRUE(wait([this] { return findBoss(); }, 20));
		hero().AIStart();
		// Eight seconds of automatic fighting give the reward tests a player who has taken part.
		tick(8);
	}

	// Hands the boss to the client without the server, in whatever scene is current. The message
	// takes effect during the call, so tests can check the countdown and the boss's life without a
	// tick.
	void receiveEarlyBoss()
	{
		constexpr ObjId BOSS{5200009}; // the server let the player in before this boss existed
		receive(MonsterAddedToScene{
			.scene_id = ObjId(the<Game>().getSceneID()),
			.mon = {.instance_id = BOSS, .mid = 42000943, .x = 900, .y = 100, .battle_attr = {{.hp = 500}}}});
	}

	// Returns the first monster of the scene, or null before one has arrived. This is the boss
	// only as long as no other monster is there; the test with a summoned monster looks that one
	// up by its id.
	Obj *findBoss()
	{
		const auto monsters = the<Scene>().findObjsByType(ObjType::eMonster);
		return monsters.empty() ? nullptr : monsters.front();
	}

	// The title reads "距开战" while the countdown runs to the start of the fight and "距结束" while it
	// runs to its end.
	std::string countdownTitle() { return the<Huds>().get<FightingUI>()->node<Label>("ttfCountDownTimeInfo").text(); }
	// List items count from 1, whereas the vector of getWorldBossInfo() counts from 0: the boss of
	// grade 45 is item 3 in the list and index 2 in the vector.
	Label &labelInFirstRow(const char *name) { return *findList("nodeBossList").get_item(1)->find<Label>(name); }
};

class TwoAgainstTheBossTest : public TwoClientsTest {
protected:
	TwoAgainstTheBossTest()
	{
		// The values are changed on the server and then sent, so that both clients know them. The
		// gold covers the price of a revival.
		for(auto &player : server().onlinePlayers()) {
			player->role.ga.lv = 46;
			player->role.ga.gold = 1000;
			updateAndSendAttributes(*player);
		}
		// Each client has its own calendar. Two switches also lead back to the client that was
		// current before.
		for(int player = 0; player < 2; player++) {
			the<ActivityCalendar>().allOpen = true;
			switchClient();
		}
		tickBoth(1);
	}

	void enterFight()
	{
		the<WorldBossController>().enter(45);
		// Asking for a scene other than the town keeps the completed flag of the town from ending
		// the wait too early.
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	}

	// A missing object gives -1, so 0 means a fighter who is present but defeated.
	double getLife(ObjId id)
	{
		const Obj *obj = the<Scene>().findObj(id);
		return obj ? obj->attr.hp : -1;
	}
};
}

TEST_F(WorldBossTest, DefeatedPlayerCanPayToReviveAndGoesOnFighting)
{
	openBossList();
	EXPECT_EQ(labelInFirstRow("ttfOpenTime").text(), "12:00:00");

	findList("nodeBossList").set_page(1);
	tap(*findList("nodeBossList").get_item(3)->find("btnEnter"));
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	// The third row has to ask for the boss of grade 45, the same one that the other tests enter
	// directly.
	EXPECT_EQ(server().lastReceived<EnterWorldBossFight>()->boss_lv, 45);
	// The own hero isn't among these 49: the same search finds nobody once the other players are
	// hidden.
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 49u);

	tick(0.1);
	EXPECT_EQ(countdownTitle(), "距开战");

	ASSERT_TRUE(wait([this] { return findBoss(); }, 20));
	EXPECT_EQ(countdownTitle(), "距结束");
	EXPECT_TRUE(bosses().isBossActive());

	hero().AIStart();
	tick(1.5);

	player().role.ba.hpLim *= 100; // so that the hero survives the next attacks after his revival
	// Leaves the hero one point of life in the running battle, so the next hit defeats him and the
	// defeat takes its usual way from the battle to the dialog.
	Battle::of(player())->sendToHost(SetFighterLife{player().id, 1, 0});
	ASSERT_TRUE(wait([] { return WorldBossBattleFailUI::getBuiltInstance(); }, 120));
	EXPECT_FALSE(hero().isAIActive());
	EXPECT_EQ(readLabel("ttfPrice"), "20");

	tick(0.5);
	const int goldBefore = player().role.ga.gold;
	tap("btnRevive");
	tap("btnRevive"); // a double tap
	tick(1);
	EXPECT_EQ(server().countReceived<ReviveAtWorldBoss>(), 1);
	// The price is taken once: two taps cost 20 gold, not 40.
	EXPECT_EQ(player().role.ga.gold, goldBefore - 20);
	EXPECT_FALSE(WorldBossBattleFailUI::getInstance());
	EXPECT_GT(hero().attr.hp, 0);
	// Automatic fighting was on before the defeat, which stopped it, so the revival has to turn it
	// on again.
	EXPECT_TRUE(hero().isAIActive());
}

TEST_F(WorldBossTest, FightStartsWhenTheBossArrivesEarly)
{
	// The helper returns 0.2 seconds after loading, before the server's own boss is due, so the
	// change of the countdown comes from the message below.
	enterFight(45);
	EXPECT_EQ(countdownTitle(), "距开战");
	receiveEarlyBoss();
	EXPECT_EQ(countdownTitle(), "距结束");
	EXPECT_EQ(findBoss()->attr.hp, 500);
}

TEST_F(WorldBossTest, SummonedMonsterIsNotMistakenForTheBoss)
{
	constexpr int LIFE_BARS = 2000, BOSS_BAR = 2, HELPER_LIFE = 30, ROBBER = 42000001;
	constexpr ObjId HELPER{5200010};
	enterFight(45);
	receiveEarlyBoss();
	receive(WorldBossDamageRanking{.boss_hp = 400});

	// The helper arrives by a different message than the boss. Its life of 30 is far from the 400
	// and 300 reported for the boss, so a mix-up of the two would be noticeable.
	receive(MonsterSummoned{
		.scene_id = ObjId(the<Game>().getSceneID()),
		.mon_info = {.instance_id = HELPER, .mid = ROBBER, .x = 800, .y = 100, .battle_attr = {{.hp = HELPER_LIFE}}}});
	ASSERT_TRUE(the<Scene>().findObj(HELPER));
	EXPECT_EQ(the<Scene>().findObj(HELPER)->attr.hp, HELPER_LIFE);

	tick(1);
	receive(WorldBossDamageRanking{.boss_hp = 300});
	EXPECT_TRUE(the<Huds>().get<FightingUI>()->blockWithTag(LIFE_BARS).requireChild(BOSS_BAR).visible())
		<< "the boss's life bar stays visible";
}

TEST_F(WorldBossTest, BossArrivalDuringLoadingStartsTheFight)
{
	bosses().enter(45);
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	// The boss arrives between the start and the end of loading, so the client must remember it
	// and show the second countdown as soon as the scene is ready.
	receiveEarlyBoss();
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	EXPECT_EQ(countdownTitle(), "距结束");
}

TEST_F(WorldBossTest, FightThatEndsDuringLoadingIsShownAsOver)
{
	bosses().enter(45);
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	// State 2 ends the fight. It comes before the scene is ready, so the life bars must not appear
	// afterwards.
	receive(WorldBossState{2});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	tick(0.2);
	EXPECT_FALSE(the<Huds>().get<FightingUI>()->blockWithTag(2000).visible());
}

TEST_F(WorldBossTest, DefeatDuringLoadingIsShownAfterLoading)
{
	bosses().enter(45);
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	// A life of 0 reaches the client while the scene isn't ready. The limit has to cover the rest
	// of the loading and the opening of the dialog.
	receive(FighterLifeChanged{ObjType::eRole, player().id, 0, 0});
	EXPECT_TRUE(wait([] { return WorldBossBattleFailUI::getBuiltInstance(); }, 8));
}

TEST_F(WorldBossTest, NoRevivalIsOfferedWhenTheFightEndsDuringLoading)
{
	bosses().enter(45);
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	receive(FighterLifeChanged{ObjType::eRole, player().id, 0, 0});
	receive(WorldBossState{2});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	// Gives a postponed dialog time to open. Unlike in the test before, the end of the fight came
	// after the defeat and has to cancel it.
	tick(4);
	EXPECT_FALSE(WorldBossBattleFailUI::getInstance());
}

TEST_F(WorldBossTest, RankingOpensWhenTimeIsUpBeforeThePlayerReturnsToTown)
{
	enterFight(45);
	ASSERT_TRUE(wait([this] { return findBoss(); }, 20));
	hero().AIStart();
	// A fight lasts eight minutes, which are 480 seconds. The hour doesn't matter here, since all
	// activities are open.
	the<WallClock>().advance(480);
	ASSERT_TRUE(wait([] { return WorldBossRankUI::getBuiltInstance(); }));
	EXPECT_FALSE(hero().isAIActive());

	bosses().queryWorldBossInfo();
	tick(0.2);
	EXPECT_FALSE(bosses().getWorldBossInfo()[2].is_open) << "the fight is closed after its end";

	// The players stay for 30 seconds after the end, then the server brings them back to town, and
	// the ranking has to close with the fight.
	the<WallClock>().advance(30);
	EXPECT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	EXPECT_FALSE(WorldBossRankUI::getInstance());
}

TEST_F(WorldBossTest, BossIsStillThereAfterAVisitToTown)
{
	the<ActivityCalendar>().allOpen = false;
	// One minute before the fight at 20:00, which explains the limit of 70 seconds in the wait for
	// the boss.
	the<WallClock>().advance(the<Days>().realSecondsUntil(19, 59));
	tick(0.2);
	enterFight(45);
	ASSERT_TRUE(wait([this] { return findBoss(); }, 70));
	the<GameMgr>().returnToMainScene(); // no other player is in the fight
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	// More than a minute passes without any player in the fight; it must go on nevertheless.
	tick(61);
	EXPECT_TRUE(bosses().isBossActive());

	enterFight(45);
	// No wait is needed: the start has passed, so the boss must be there when the scene has
	// loaded.
	EXPECT_TRUE(findBoss());
}

TEST_F(WorldBossTest, BossWaitsForTheFirstPlayerUntilTheTimeIsOver)
{
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().advance(the<Days>().realSecondsUntil(20, 9));
	bosses().enter(45);
	tick(0.5);
	EXPECT_TRUE(the<Game>().isTown()) << "the fight would have ended a minute ago";

	the<WallClock>().advance(the<Days>().realSecondsUntil(20, 6));
	// Nobody has entered since 20:00, yet six of the eight minutes are over. The boss has to be
	// present at once, and the remaining time is 120 seconds rather than a full fight.
	enterFight(45);
	EXPECT_TRUE(findBoss());

	the<WallClock>().advance(120);
	ASSERT_TRUE(wait([] { return WorldBossRankUI::getBuiltInstance(); }));
	// One second more than the 30 seconds that players stay after the end.
	the<WallClock>().advance(31);
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }, 60));
	bosses().queryWorldBossInfo();
	tick(0.2);
	EXPECT_FALSE(bosses().getWorldBossInfo()[2].is_open);
}

TEST_F(WorldBossTest, PlayerWhoLeftTheFightGetsTheRewardByMail)
{
	attackBoss();
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	the<WallClock>().advance(480);
	tick(0.5);
	// Asks for the rewards as the ranking displays them, to compare them with the server's mail:
	// the coins are the first attachment and the goods the second.
	bosses().queryRankInfo(45);
	tick(0.2);
	const auto &displayedRewards = bosses().getBossRankInfo().player_info;
	const auto &mails = player().data<MailBox>().mails;
	const auto mail = std::ranges::find(mails, "首领之战", &OpenedMail::title);
	ASSERT_NE(mail, mails.end());
	const auto &receivedRewards = mail->attachment;
	ASSERT_EQ(receivedRewards.size(), 2u);
	EXPECT_GT(displayedRewards.coin, 0);
	EXPECT_EQ(receivedRewards[0].num, displayedRewards.coin);
	EXPECT_EQ(receivedRewards[1].goods_id, displayedRewards.goods_id);
}

TEST_F(WorldBossTest, DisconnectedPlayerFindsTheRewardMailAfterReconnect)
{
	attackBoss();
	the<GameSocket>().forceDisconnect();
	// Lets the loss of the connection take effect, so that the fight ends while the player is
	// away.
	tick(0.5);
	the<WallClock>().advance(480); // no other player is in the fight
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	// Exactly one mail: neither lost because the player was offline nor sent again when he came
	// back.
	EXPECT_EQ(std::ranges::count(player().data<MailBox>().mails, "首领之战", &OpenedMail::title), 1);
}

TEST_F(WorldBossTest, RewardMailArrivesOnceDespiteServerRestarts)
{
	attackBoss();
	// The player leaves during the fight, so his reward is still due when the server stops. It has
	// to survive two restarts, the first of which he never notices.
	player().line->disconnect();
	const auto secondServer = restartServer(server());
	const auto lastServer = restartServer(*secondServer); // the player wasn't online between the two restarts
	// The first login must find the mail, and the second must not bring another one.
	for(int login = 0; login < 2; login++) {
		the<GameSocket>().connect();
		ASSERT_TRUE(wait([&] { return !lastServer->onlinePlayers().empty(); }));
		tick(1);
		const auto &mails = lastServer->onlinePlayers()[0]->data<MailBox>().mails;
		EXPECT_EQ(std::ranges::count(mails, "首领之战", &OpenedMail::title), 1);
	}
}

TEST_F(WorldBossTest, BossDoesNotPayAgainAfterAServerRestart)
{
	// The lead has to stay below the 20 seconds for which attackBoss() waits for the boss.
	constexpr int HOUR = 20, SECONDS_BEFORE_THE_FIGHT = 15;
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().advance(the<Days>().realSecondsUntil(HOUR) - SECONDS_BEFORE_THE_FIGHT);
	attackBoss();
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	tick(1);
	// The scheduled time of this fight isn't over yet, but the restarted server must not begin it
	// anew, or the boss could be rewarded twice.
	EXPECT_FALSE(bosses().isBossActive());
}

TEST_F(WorldBossTest, BossKeepsItsRemainingLifeAfterAReconnect)
{
	// Sends the scene with a boss of the given life directly, so the test decides what the server
	// reports before and after the reconnect.
	const auto enterWithBossLife = [this](int64_t life) {
		enterScene(player(), ObjId(5000002), 300, 100,
				   {{.instance_id = Raid::BOSS, .mid = 42000943, .x = 900, .y = 100, .battle_attr = {{.hp = life}}}});
		ASSERT_TRUE(wait([this] { return !the<Game>().isTown() && findBoss(); }, 60));
	};

	receive(WorldBossFightEntered{.boss_hp = 500, .remain_end_time = 600});
	enterWithBossLife(500);
	// Brings the boss from 500 down to 200 on the client. After the reconnect the scene reports
	// 200 as well, and the client must show just that, without taking the loss off again.
	receive(WorldBossDamageRanking{.boss_hp = 200});
	player().line->disconnect();
	tick(0.5);
	hideAlert();
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }, 60));
	enterWithBossLife(200);
	EXPECT_EQ(findBoss()->attr.hp, 200);
}

TEST_F(WorldBossTest, ServerCanReviveADefeatedPlayer)
{
	setLatency(0); // the test checks a countdown in seconds
	enterFight(45);
	WorldBossBattleFailUI::showDlg();
	tick(0.5);
	EXPECT_EQ(readLabel("ttfCountDown"), "19");

	// Only the client's figure is set to 0. The grant then has to set the life to the 800 of the
	// message, fill up the force and close the dialog.
	hero().attr.hp = 0;
	receive(WorldBossRevivalGranted{800});
	tick(0.5);
	EXPECT_EQ(hero().attr.hp, 800);
	EXPECT_EQ(hero().attr.force, hero().attr.forceLim);
	EXPECT_FALSE(WorldBossBattleFailUI::getInstance());

	// This time nobody reacts, so the countdown runs out. The dialog must close without asking the
	// server for a revival, which would cost gold.
	WorldBossBattleFailUI::showDlg();
	tick(19);
	EXPECT_EQ(readLabel("ttfCountDown"), "0");

	tick(2);
	EXPECT_FALSE(WorldBossBattleFailUI::getInstance()) << "the dialog closes when the countdown ends";
	EXPECT_EQ(server().countReceived<ReviveAtWorldBoss>(), 0);
}

TEST_F(WorldBossTest, RevivalDialogStaysOpenOnlyIfTheRefusalIsDueToMissingGold)
{
	enterFight(45);
	// Reason 1 stands for missing gold and keeps the dialog open, so that the player can try
	// again; reason 2 has to close it.
	for(const uint8_t reason : {1, 2}) {
		WorldBossBattleFailUI::showDlg();
		tick(0.5);
		receive(RevivedAtWorldBoss{reason});
		tick(0.5);
		EXPECT_EQ(WorldBossBattleFailUI::getBuiltInstance() != nullptr, reason == 1);
	}
}

TEST_F(WorldBossTest, RankingOpensByItselfOnlyInTheFight)
{
	// The ranks arrive in the wrong order, 2 before 1, so the client has to sort them for "甲" to
	// be in the first row. The rate is in hundredths of a percent: 1250 is shown as 12.5.
	const WorldBossResult ranking{.rank_list = {{.rank = 2, .player_name = "乙"}, {.rank = 1, .player_name = "甲"}},
								  .player_info = {.rank = 12, .hurt = 300, .hurt_rate = 1250}};
	receive(ranking);
	receive(WorldBossState{2});
	tick(0.2);
	EXPECT_FALSE(WorldBossRankUI::getInstance()) << "the ranking doesn't open in town";

	enterFight(45);
	// The end of the fight hides the life bars at once, but the ranking waits for the result that
	// follows.
	receive(WorldBossState{2});
	EXPECT_FALSE(the<Huds>().get<FightingUI>()->blockWithTag(2000).visible());

	receive(ranking);
	ASSERT_TRUE(wait([] { return WorldBossRankUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(findList("nodeRankList").get_item(1)->find<Label>("ttfName")->text(), "甲");
	EXPECT_EQ(findList("nodePlayerInfo").get_item(1)->find<Label>("ttfHarmRate")->text(), "12.5");
}

TEST_F(WorldBossTest, EachBossShowsWhetherItCanBeFought)
{
	openBossList();
	struct {
		DATA_WORLDBOSS_UI_DATA info;
		// The cases differ in the last two values and the boss id. With 1 and 75 the cooldown
		// replaces the button; with 0 and 75 the button is visible but disabled. The last case has
		// an id without a name, and neither button nor cooldown may appear.
		bool hasEnterButton, isEnabled, hasCooldown;
	} const cases[] = {{{15, 42000941, 9, 30, 1, 0}, true, true, false},
					   {{15, 42000941, 9, 30, 1, 75}, false, true, true},
					   {{15, 42000941, 9, 30, 0, 75}, true, false, false},
					   {{15, 7, 9, 30, 1, 75}, false, true, false}};
	for(auto &testCase : cases) {
		receive(WorldBosses{{testCase.info}});
		tick(0.1);
		ListItem &cell = *findList("nodeBossList").get_item(1);
		EXPECT_EQ(cell.find("btnEnter")->visible(), testCase.hasEnterButton);
		EXPECT_EQ(cell.find<MenuItem>("btnEnter")->isEnabled(), testCase.isEnabled);
		EXPECT_EQ(cell.find("nodeCD")->visible(), testCase.hasCooldown);

		if(testCase.hasCooldown) {
			// 75 seconds are one minute and 15 seconds. The 76 seconds below outlast them, and the
			// button has to return without a new message.
			EXPECT_EQ(labelInFirstRow("ttfCD").text(), "01:15");
			tick(76);
			EXPECT_TRUE(cell.find("btnEnter")->visible());
		}
	}
	// The list still shows the last case, whose boss id 7 has no name.
	EXPECT_EQ(labelInFirstRow("ttfBossName").text(), "");
}

TEST_F(WorldBossTest, TownShowsWhenTheBossCanBeFought)
{
	the<ActivityCalendar>().allOpen = false;
	// The first fight of the day starts at 12:00. Ten minutes before it the town must not announce
	// it yet, three minutes before it must.
	for(const auto &[minute, isOpen] : {std::pair(50, false), std::pair(57, true)}) {
		the<WallClock>().advance(the<Days>().realSecondsUntil(11, minute));
		tick(0.2);
		EXPECT_EQ(the<Functions>().hasLiveEvent(FunctionIDS::WorldBoss), isOpen) << minute;
	}
}

TEST_F(WorldBossTest, EnterButtonIsEnabledInTheOpenListWhenTheFightOpens)
{
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().advance(the<Days>().realSecondsUntil(11, 50));
	openBossList();
	// Looks the button up on each call, because the row may be rebuilt when the list changes.
	const auto enterButton = [this]() -> MenuItem & {
		return *findList("nodeBossList").get_item(1)->find<MenuItem>("btnEnter");
	};
	EXPECT_FALSE(enterButton().isEnabled());

	the<WallClock>().advance(the<Days>().realSecondsUntil(11, 57));
	tick(0.5);
	EXPECT_TRUE(enterButton().isEnabled());
}

TEST_F(WorldBossTest, BossStillUsesSkillsWhenOtherPlayersAreHidden)
{
	enterFight(45);
	ASSERT_TRUE(wait([this] { return findBoss(); }, 20));
	tap("btnHideOther");
	tick(0.5);
	// Hidden players are no longer found in the scene, but the boss must still choose targets and
	// use skills.
	EXPECT_TRUE(the<Scene>().findObjsByType(ObjType::eRole).empty());
	EXPECT_TRUE(wait([this] { return findBoss()->getState() == ObjState::eSKILL; }, 20));

	tap("btnShowOther");
	tick(0.5);
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 49u);
	EXPECT_FALSE(the<SceneController>().areOtherPlayersHidden());
}

TEST_F(TwoAgainstTheBossTest, LatecomerSeesTheCurrentLifeOfBossAndPlayers)
{
	// The id is read while the first client is current; after a switch the same call would give
	// the other player's id.
	const ObjId firstPlayerId = the<RoleController>().getRoleID();
	enterFight();
	ASSERT_TRUE(wait([this] { return getLife(Raid::BOSS) > 0; }, 20));
	the<Game>().getMainRole()->AIStart();
	tick(10);
	switchClient();
	tick(0.2);
	EXPECT_TRUE(the<WorldBossController>().isBossActive());

	enterFight();
	tickAlternately(0.5);
	const double bossLife = getLife(Raid::BOSS);
	switchClient();
	// The two values are read one after the other during a running fight, so a difference of one
	// percent is allowed, for example 500 for a life of 50000.
	EXPECT_NEAR(bossLife, getLife(Raid::BOSS), bossLife / 100);

	// The next attack defeats the hero.
	Battle::of(*server().onlinePlayers()[0])->sendToHost(SetFighterLife{firstPlayerId, 1, 0});
	ASSERT_TRUE(wait([] { return WorldBossBattleFailUI::getBuiltInstance(); }, 120));
	switchClient();
	tick(0.2);
	// The other client must see 0, not -1: the defeated hero stays in the scene.
	EXPECT_EQ(getLife(firstPlayerId), 0);

	switchClient();
	// Calls the controller directly instead of tapping the button; the revived life then has to
	// reach both clients.
	the<WorldBossController>().revive();
	tickBoth(0.5);
	EXPECT_GT(the<Game>().getMainRole()->attr.hp, 0);

	switchClient();
	EXPECT_GT(getLife(firstPlayerId), 0);
}

// A player who enters sees heroes that were defeated before, and may have been defeated on an earlier visit himself.
TEST_F(TwoAgainstTheBossTest, DefeatedHeroLiesOnTheGroundUntilThePlayerEntersAgain)
{
	const ObjId firstPlayerId = the<RoleController>().getRoleID();
	enterFight();
	ASSERT_TRUE(wait([this] { return getLife(Raid::BOSS) > 0; }, 20));
	Battle &battle = *Battle::of(*findPlayerById(server(), firstPlayerId));
	battle.sendToHost(SetFighterLife{firstPlayerId, 1, 0}); // the next attack defeats the hero
	the<Game>().getMainRole()->AIStart();
	ASSERT_TRUE(wait([] { return WorldBossBattleFailUI::getBuiltInstance(); }, 120));
	switchClient();
	tick(0.2);
	// The second player enters after the defeat, so his client never saw it happen and has to show
	// the hero lying from what it gets on entry.
	enterFight();
	// Waits, since the hero may just have been hit.
	const auto reachesState = [&](ObjState::Value state) {
		return wait([&] { return the<Scene>().findObj(firstPlayerId)->getState() == state; });
	};
	tickBoth(1);
	EXPECT_EQ(getLife(firstPlayerId), 0);
	EXPECT_TRUE(reachesState(ObjState::eLAY));

	switchClient();
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 20));
	tickBoth(1);
	// Entering again gives the hero a new life without a paid revival, and the other client has to
	// replace the lying figure's state as well.
	enterFight();
	tickBoth(1);
	EXPECT_GT(the<Game>().getMainRole()->attr.hp, 0);

	switchClient();
	EXPECT_GT(getLife(firstPlayerId), 0);
	EXPECT_TRUE(reachesState(ObjState::eIDLE));
}

TEST_F(TwoAgainstTheBossTest, SecondPlayerJoinsTheFightOfADisconnectedOne)
{
	enterFight();
	ASSERT_TRUE(wait([this] { return getLife(Raid::BOSS) > 0; }, 20));
	// Cuts off the only participant without a regular return to town, so the fight has to outlive
	// the lost connection for the second player to join it.
	the<GameSocket>().forceDisconnect();
	tick(0.5);
	switchClient();
	tick(0.2);
	enterFight();
	EXPECT_TRUE(wait([this] { return getLife(Raid::BOSS) > 0; }, 2)) << "a new fight would begin later";
}
