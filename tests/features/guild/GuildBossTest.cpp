/*
 * Plays the guild boss fight on client and server: the call, the fight, the ranking, the rewards
 * and the return to town. GuildBossTestBase makes one player the deputy of a guild and serves both
 * ordinary tests and tests that save pictures, while GuildBossTwoClientsTest prepares two clients
 * in the same guild. The server's Guild and player records are read and changed directly, and the
 * client is observed through its controllers, labels and screens. A deputy's call succeeds only
 * after bossOption has been set on the server. Some tests play a real fight, others hand single
 * messages to the client with receive().
 */
#include "Shown.h"
#include "app/GameMgr.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/GrownTest.h"
#include "features/chat/TwoClients.h"
#include "features/dungeon/DungeonFailUI.h"
#include "features/guild/GuildBossRankUI.h"
#include "features/guild/GuildBossUI.h"
#include "features/guild/GuildController.h"
#include "features/login/LoginEvents.h"
#include "features/role/RoleController.h"
#include "gameserver/Battle.h"
#include "gameserver/Guilds.h"
#include "gameserver/Mail.h"
#include "gameserver/Raid.h"
#include "gameserver/Strength.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/Bout.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/UIMgr.h"

namespace {
// The second entry has a goods_id and the first has none, so the ranking appears with both kinds
// of row.
const Shown ranks([] {
	GuildBossRankUI::showDlg(GuildBossResult{.rank_list = {{.rank = 1}, {.rank = 2, .goods_id = 91270001}}});
});

// Whether this label of the ranking beside the fight shows any damage.
bool showsDamage(const Node *label)
{
	// The cast also gives null for a null node, so the result of findVisibleNode() can be passed
	// in while the label doesn't exist yet.
	const auto *damage = dynamic_cast<const Label *>(label);
	return damage && damage->text() != "0";
}

// The player is the deputy of a small guild and has the level for its boss fight.
template <class Test> class GuildBossTestBase : public Grown<Test> {
protected:
	GuildBossTestBase() : Grown<Test>(42)
	{
		updateAndSendAttributes(this->player());
		// The guild is found by its name. If none had it, the player would stay without a guild,
		// and serverGuild() would have nothing to refer to.
		for(auto &guild : guilds(this->server()))
			if(guild->name == "半月楼")
				joinGuild(guild, this->player(), 2);
		// A call costs 1000, so this is plenty for every test here.
		serverGuild().wealth = 100000;
		this->tick(0.5);
		// The guild was changed directly on the server, so the client asks for its data, and the
		// tick below lets the replies arrive.
		the<GuildController>().query_basic_info();
		the<GuildController>().query_members();
		this->tick(0.5);
	}

	// Valid only while the player is in a guild, because it dereferences the result of
	// Guild::of().
	Guild &serverGuild() { return *Guild::of(this->player()); }

	void openBossScreen()
	{
		GuildBossUI::showDlg();
		ASSERT_TRUE(this->wait([] { return GuildBossUI::getBuiltInstance(); }));
		this->tick(0.8);
	}

	void waitForScene()
	{
		// The flag is still true from the scene that is being left. Without waiting for false
		// first, the second wait could succeed at once in the old scene.
		ASSERT_TRUE(this->wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(this->wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
		this->tick(0.5);
	}

	// Goes straight to the client's dispatcher. The server knows nothing of the message and its
	// state stays as it was.
	template <ServerMessage M> void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }
	// The seconds on the clock of the current fight, empty without a fight.
	std::string shownTime()
	{
		const Bout *fight = the<SceneFeatures>().getCurrentBout<Bout>();
		return fight ? std::to_string(fight->getDisplayedSeconds()) : "";
	}
};

// Two clients whose players are in the same guild.
class GuildBossTwoClientsTest : public TwoClientsTest {
protected:
	GuildBossTwoClientsTest()
	{
		// Both players get the same level and post in the same guild, so either of them could call
		// the boss. The option below is set once, since they share one Guild.
		for(auto &player : server().onlinePlayers()) {
			player->role.ga.lv = 42;
			updateAndSendAttributes(*player);
			for(auto &guild : guilds(server()))
				if(guild->name == "半月楼")
					joinGuild(guild, *player, 2);
		}
		Guild::of(*server().onlinePlayers()[0])->bossOption = Guild::CHIEF_AND_VICE_CHIEF;
		tickBoth(1);
	}
	void waitForFightAndStart()
	{
		// Leaving town is part of the condition because the scene flag alone is already true in
		// town. Unlike waitForScene(), this also works when the change of scene is already over.
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 60));
		the<Game>().getMainRole()->AIStart();
	}
};
using GuildBossTest = GuildBossTestBase<GameTest>;
using GuildBossPictureTest = GuildBossTestBase<GamePictureTest>;
}

TEST_F(GuildBossTest, DeputyCanCallBossOnlyIfTheGuildAllowsIt)
{
	openBossScreen();
	EXPECT_FALSE(findVisibleNode("btnSetting")) << "only the chief can change the setting";
	EXPECT_EQ(readLabel("bossLv"), "1");
	EXPECT_EQ(readLabel("ttfBossExp"), "0/1000");

	// A refused call shows in two ways: no request to enter the fight follows, and the guild keeps
	// its wealth.
	tap("btnCall");
	tick(0.5);
	EXPECT_EQ(server().countReceived<EnterGuildBossFight>(), 0);
	EXPECT_EQ(serverGuild().wealth, 100000);

	// The option changes in the server's record, and the same open screen is used again without a
	// refresh.
	serverGuild().bossOption = Guild::CHIEF_AND_VICE_CHIEF;
	tap("btnCall");
	waitForScene();
	EXPECT_EQ(serverGuild().wealth, 99000);
	EXPECT_GT(the<Scene>().findObjsByType(ObjType::eRole).size(), 3u) << "other members take part";
	EXPECT_EQ(the<GuildController>().getPlayerUnionInfo().boss_info.game_status, 2);
	ASSERT_TRUE(wait([] { return !the<Scene>().findObjsByType(ObjType::eMonster).empty(); }, 20));

	// After the victory everybody who damaged the boss gets a reward, and the boss gains experience.
	the<Game>().getMainRole()->AIStart();
	// Rewards go only to those who damaged the boss, so the fight mustn't be ended before some
	// damage is shown.
	ASSERT_TRUE(wait([this] { return showsDamage(findVisibleNode("ttfMyHurt")); }, 60));
	const int coinsBefore = player().role.ga.coin,
			  contributionBefore = *currencyAmount(player(), RewardType::eGuildDonate);
	// Takes the boss's life through the battle's host, so the victory doesn't depend on how well
	// the heroes fight.
	Battle::of(player())->sendToHost(SetFighterLife{Raid::BOSS, 1, 0});
	ASSERT_TRUE(wait([] { return GuildBossRankUI::getBuiltInstance(); }, 200));
	tick(0.5);
	EXPECT_FALSE(the<Game>().getMainRole()->isAIActive());
	EXPECT_EQ(findList("nodePlayerInfo").get_item(1)->find<Label>("ttfName")->text(), player().role.ga.name);
	EXPECT_GE(player().role.ga.coin, coinsBefore + 5000); // more if the hero picked up coins during the fight
	EXPECT_EQ(*currencyAmount(player(), RewardType::eGuildDonate), contributionBefore + 50);
	// The screen showed 0/1000 at the start, so all of this experience comes from this one fight.
	EXPECT_GT(serverGuild().beast.exp, 400);
	EXPECT_EQ(the<GuildController>().getPlayerUnionInfo().boss_info.game_status, 1);

	// The status is back at 1, yet another call must fail. The count below includes the first
	// fight, so 1 means that no second request followed.
	the<GuildController>().call_guildboss();
	tick(0.5);
	EXPECT_EQ(server().countReceived<EnterGuildBossFight>(), 1) << "the boss can be called only once a day";
	EXPECT_TRUE(wait([] { return the<Game>().isTown(); }, 40)) << "all players return to town";
}

TEST_F(GuildBossTest, PlayerWhoLeftEarlyIsRewardedByMail)
{
	serverGuild().bossOption = Guild::CHIEF_AND_VICE_CHIEF;
	the<GuildController>().call_guildboss();
	waitForScene();
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(wait([this] { return showsDamage(findVisibleNode("ttfMyHurt")); }, 60));
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	// Read after the return to town, so the 50 points must have been added while the player was
	// away from the fight.
	const int contributionBefore = *currencyAmount(player(), RewardType::eGuildDonate);
	// Moves the clock on by five minutes in one step, so the server settles the fight without the
	// test playing the rest of it.
	the<WallClock>().advance(300);
	tick(0.5);
	EXPECT_EQ(*currencyAmount(player(), RewardType::eGuildDonate), contributionBefore + 50);
	const auto &mails = player().data<MailBox>().mails;
	// The contribution is credited directly, but the 5000 wait in the attachment of this mail.
	const auto mail = std::ranges::find(mails, "首领之战", &OpenedMail::title);
	ASSERT_NE(mail, mails.end());
	const auto &rewards = mail->attachment;
	ASSERT_FALSE(rewards.empty());
	EXPECT_EQ(rewards[0].num, 5000);
}

TEST_F(GuildBossTest, FightersAreVisibleAgainAfterRankingCloses)
{
	serverGuild().bossOption = Guild::CHIEF_AND_VICE_CHIEF;
	the<GuildController>().call_guildboss();
	waitForScene();
	// The death opens the fail screen first, so the result arrives while that is showing. Closing
	// the ranking must still bring the layer of the fighters back.
	the<Scene>().hero()->forceDeath();
	ASSERT_TRUE(wait([] { return DungeonFailUI::getBuiltInstance(); }));
	receive(GuildBossResult{.rank_list = {{.rank = 1}}});
	ASSERT_TRUE(wait([] { return GuildBossRankUI::getBuiltInstance(); }));
	tick(0.5);
	GuildBossRankUI::closeDlg();
	tick(0.5);
	EXPECT_TRUE(the<Game>().layer(LayerOrder::eObjLayer)->visible());
}

TEST_F(GuildBossTwoClientsTest, RankingListsBothPlayers)
{
	the<GuildController>().call_guildboss();
	waitForFightAndStart();
	// From here the<...>() refers to the other client, which has to know of the running fight
	// without having called the boss itself.
	switchClient();
	tick(0.5);
	EXPECT_EQ(the<GuildController>().getPlayerUnionInfo().boss_info.game_status, 2);

	GuildBossUI::showDlg();
	ASSERT_TRUE(wait([] { return GuildBossUI::getBuiltInstance(); }));
	tick(0.8);
	tap("btnEnter");
	waitForFightAndStart();
	// Both players must have done damage before the boss dies, since each is expected to have a
	// harm above 0. Two switches lead back to the client that was active before the loop.
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(wait([this] { return showsDamage(findVisibleNode("ttfMyHurt")); }, 100));
		switchClient();
	}

	Battle::of(*server().onlinePlayers()[0])->sendToHost(SetFighterLife{Raid::BOSS, 1, 0});
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(wait([] { return GuildBossRankUI::getBuiltInstance(); }, 100));
		tick(0.5);
		// This item holds the client's own player on both clients, whatever their ranks are.
		const ListItem &own = *findList("nodePlayerInfo").get_item(1);
		EXPECT_EQ(own.find<Label>("ttfName")->text(), the<RoleController>().get_name());
		EXPECT_GT(std::stoi(own.find<Label>("ttfHarm")->text()), 0);
		switchClient();
	}
}

TEST_F(GuildBossTest, ScreenShowsStateAndExperienceOfBoss)
{
	openBossScreen();
	auto &callButton = GuildBossUI::getBuiltInstance()->node<MenuItem>("btnCall");
	auto &expBar = *dynamic_cast<Gauge *>(GuildBossUI::getBuiltInstance()->node("nodeExpBar").children().front());
	const Node &expText = GuildBossUI::getBuiltInstance()->node("ttfBossExp"); // centred on the bar
	// The middles of bar and text are converted to world coordinates, because positions within two
	// different nodes can't be compared.
	EXPECT_NEAR(expBar.localToWorld({expBar.size().width / 2, 0}).x,
				expText.localToWorld({expText.size().width / 2, 0}).x, 1);

	// The state consists of status, level and experience. Status 0 disables the call button, 1
	// enables it, and 2 replaces it with the button to enter. The bar shows the share of the
	// experience needed: 250 of 1000 is 25, and 53000 of 106000 is 50. With status 0 the
	// experience of 50 is ignored, the text is 0/0 and the bar is full.
	struct {
		GuildBossState state;
		bool canCall, isCallVisible;
		const char *exp;
		float percent;
	} const cases[] = {{{0, 3, 50}, false, true, "0/0", 100},
					   {{1, 1, 250}, true, true, "250/1000", 25}, // the button becomes enabled
					   {{2, 1, 250}, true, false, "250/1000", 25},
					   {{1, 10, 53000}, true, true, "53000/106000", 50}};
	for(auto &testCase : cases) {
		receive(testCase.state);
		tick(0.1);
		EXPECT_EQ(callButton.visible(), testCase.isCallVisible);
		EXPECT_EQ(findVisibleNode("btnEnter") != nullptr, !testCase.isCallVisible);
		EXPECT_EQ(callButton.isEnabled(), testCase.canCall);
		EXPECT_EQ(readLabel("ttfBossExp"), testCase.exp);
		EXPECT_FLOAT_EQ(expBar.percent(), testCase.percent);
	}
}

TEST_F(GuildBossTest, ClockCountsDownToStartThenToEnd)
{
	receive(GuildBossDamageRanking{.rank = 1}); // ignored while the player is in town
	receive(GuildBossResult{});
	tick(0.1);
	EXPECT_FALSE(GuildBossRankUI::getInstance());

	serverGuild().bossOption = Guild::CHIEF_AND_VICE_CHIEF;
	the<GuildController>().call_guildboss();
	waitForScene();
	// The first number is the time until the start, the second the time until the end. The clock
	// shows the second as soon as the first is 0.
	receive(GuildBossCountdown{30, 600});
	EXPECT_EQ(shownTime(), "30");

	receive(GuildBossCountdown{0, 600});
	EXPECT_EQ(shownTime(), "600");

	// The player's own rank 4 isn't in the list, so the panel gets one row for the single entry
	// and none for the player.
	receive(GuildBossDamageRanking{.rank = 4, .hurt = 300, .hurt_rate = 1234, .rank_list = {{1, "甲", 900, 5000}}});
	tick(0.1);
	EXPECT_EQ(the<Huds>().get<FightingUI>()->node("nodeWorldBossRank").children().size(), 1u);
	EXPECT_TRUE(findVisibleNode("btnHideOther"));

	// The connection is lost, and the player enters the fight again.
	the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
	the<GuildController>().enter_guildboss_scene();
	waitForScene();
	// The rank differs from the 4 received before, so a label left from the first visit can't pass
	// the check.
	receive(GuildBossDamageRanking{.rank = 5});
	EXPECT_EQ(dynamic_cast<Label *>(findVisibleNode("ttfMyRank"))->text(), "5");
}

TEST_F(GuildBossPictureTest, ScreensFromCallToRanking)
{
	serverGuild().bossOption = Guild::CHIEF_AND_VICE_CHIEF;
	openBossScreen();
	savePicture("guild_boss");

	tap("btnCall");
	waitForScene();
	the<Game>().getMainRole()->AIStart();
	tick(28);
	tap("ttfRankViewStatus");
	tick(1);
	savePicture("guild_boss_fight");

	// Here the fight is played to its end instead of being cut short, hence the long limit.
	ASSERT_TRUE(wait([] { return GuildBossRankUI::getBuiltInstance(); }, 400));
	tick(1);
	savePicture("guild_boss_ranking");
}
