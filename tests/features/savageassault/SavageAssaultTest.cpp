/*
 * Plays the guild's savage assault from the town to the ranking. A fixture prepares a strong hero
 * in a guild, and the tests enter the assault through its controller. Messages then come from the
 * server's own course of the fight, from answers that a test installs, or from receive(), which
 * hands them straight to the client. The progress is held in the controller's run, which several
 * tests read or overwrite to reach a certain state.
 */
#include "Shown.h"
#include "app/GameMgr.h"
#include "config/tables/MonsterCfg.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonController.h"
#include "features/login/LoginEvents.h"
#include "features/savageassault/GuildSavageAssaultController.h"
#include "features/savageassault/SavageAssaultFight.h"
#include "features/savageassault/SavageAssaultResultUI.h"
#include "gameserver/Activities.h"
#include "gameserver/Guilds.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"

namespace {
const Shown panels([] {
	const auto fight = std::make_shared<SavageAssaultFight>();
	fight->addHudPanels(the<GameMgr>().getGameScene()->addNew<FightingUI>());
});
const Shown result([] { SavageAssaultResultUI::showDlg(SavageAssaultRanking{1, {{.rank = 1}, {.rank = 2}}, {}}); });

GuildSavageAssaultController &assault()
{
	return the<GuildSavageAssaultController>();
}

// Puts a level 42 hero into a guild and opens the activities. The attributes are updated before
// the scene is entered, because the hero takes his strength over at that moment. The parameter
// lets normal tests and picture tests share this setup.
template <class Test> class AssaultDay : public Grown<Test> {
protected:
	AssaultDay() : Grown<Test>(42)
	{
		updateAndSendAttributes(this->player());
		for(auto &guild : guilds(this->server()))
			if(guild->name == "松风寨")
				joinGuild(guild, this->player(), 6);
		the<ActivityCalendar>().allOpen = true;
		enterScene(this->player(), TOWN); // a new scene gives the hero his new strength
		this->tick(2);
	}
	// Waits first for the loading to begin, as the flag still says "completed" for the town right
	// after the request, and a single wait would end at once. A failed ASSERT leaves just this
	// helper, and the test itself goes on.
	void enterAssault()
	{
		assault().enterSavageAssault();
		ASSERT_TRUE(this->wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(this->wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
		this->tick(0.3);
	}
	static std::vector<Monster *> savages() { return the<Scene>().getAreaMonsters(true); }
	// Skips the server, so a test can send refusals or an order of messages that the server's
	// normal course would not produce.
	template <ServerMessage M> void receive(const M &message)
	{
		the<GameSocket>().dispatchMessage(message);
		this->tick(0.1);
	}
};
using SavageAssaultTest = AssaultDay<GameTest>;
using SavageAssaultPictureTest = AssaultDay<GamePictureTest>;
}

TEST_F(SavageAssaultTest, AssaultIsAnnouncedOnlyToGuildsThatCanTakePart)
{
	EXPECT_TRUE(assault().isOpen());
	// The level is lowered on the server's guild, so the client needs a moment before its answer
	// changes.
	Guild::of(player())->level = 2;
	tick(0.5);
	EXPECT_FALSE(assault().isOpen());
}

TEST_F(SavageAssaultTest, ResultDoesNotCoverAnotherFight)
{
	enterAssault();
	// The hero is in another fight when the assault ends, so the ranking must not open on top of
	// it. The long wait lets the assault run out by itself.
	enterScene(player(), FIRST_DUNGEON);
	ASSERT_TRUE(wait([] { return !assault().isOpen(); }, 400));
	tick(1);
	EXPECT_FALSE(SavageAssaultResultUI::getBuiltInstance());
}

TEST_F(SavageAssaultTest, FightContinuesAtTheReachedWaveAfterAVisitToTown)
{
	EXPECT_TRUE(assault().isOpen());
	enterAssault();
	EXPECT_TRUE(savages().empty()) << "the savages only arrive after the preparation";

	ASSERT_TRUE(wait([] { return !savages().empty(); }, 40));
	EXPECT_EQ(the<Huds>().get<FightingUI>()->node<Label>("ttfCountDownTimeInfo").text(), "距结束");
	const auto readWave = [this] { return dynamic_cast<Label *>(findVisibleNode("labelWave"))->text(); };
	// The label shows the wave being fought, which is finish_wave + 1: "1/12" with none finished,
	// and "6/12" further below after five.
	EXPECT_EQ(readWave(), "1/12");
	EXPECT_FALSE(findVisibleNode("btnExit") || findVisibleNode("menuAutoBattle"));

	for(int cleared = 1; cleared <= 5; cleared++) {
		// savages() returns a list of its own, so the loop does not depend on the scene's list
		// while monsters die.
		for(Monster *savage : savages())
			savage->forceDeath();
		// Waits for the next wave as well as for the count, since the next round of the loop needs
		// living savages to defeat.
		ASSERT_TRUE(wait([=] { return assault().run.finish_wave == cleared && !savages().empty(); }, 20));
	}

	tick(0.2);
	EXPECT_EQ(server().lastReceived<ReportSavageAssaultWave>()->wave, 5);
	EXPECT_TRUE(the<DungeonController>().getDungeonCollections().empty())
		<< "monsters drop nothing, as the server wouldn't credit it";

	// The player returns to town, and the client forgets the state, as a restart would.
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 20));
	// With finish_wave wiped on the client, the "6/12" below can come only from the server's
	// reply.
	assault().run = {};
	enterAssault();
	ASSERT_TRUE(wait([] { return !savages().empty(); }, 20));
	EXPECT_EQ(readWave(), "6/12");

	// The defeated hero respawns where he fell.
	MainRole &hero = *the<Scene>().hero();
	hero.setHp(0);
	hero.forceDeath();
	ASSERT_TRUE(wait([this] { return findVisibleNode("sprCD1"); }, 5));
	ASSERT_TRUE(wait([&] { return hero.attr.hp > 0; }, 20));
	tick(0.2);
	EXPECT_EQ(hero.attr.hp, hero.attr.hpLim);
	EXPECT_FALSE(findVisibleNode("sprCD1"));

	// The client reports the hero's damage. At the end comes the ranking, and closing it leads back to town.
	hero.AIStart();
	// The hero now fights by himself, and the wait is long enough for the fight to run to its end.
	ASSERT_TRUE(wait([] { return SavageAssaultResultUI::getBuiltInstance(); }, 400));
	EXPECT_GT(server().lastReceived<ReportSavageAssaultDamage>()->hurt, 0);
	EXPECT_EQ(assault().run.damageDealt, 0);
	EXPECT_EQ(readLabel("labelMyName"), "松风寨");

	tick(0.5);
	SavageAssaultResultUI::closeDlg();
	EXPECT_TRUE(wait([] { return the<Game>().isTown(); }, 20));
}

TEST_F(SavageAssaultTest, SavagesAreAsStrongAsTheServerSays)
{
	enterAssault();
	struct {
		int coefficient; // in percent
		double tableLife, expectedLife;
	} const cases[] = {{150, 101, 152}, {50, 7, 4}, {100, 101, 101}, {110, 100, 110}};
	// Halves are rounded up: 150% of 101 is 151.5 and gives 152, and 50% of 7 is 3.5 and gives 4.
	// The last case guards against rounding errors, as 100 * 1.1 is slightly more than 110 in
	// floating point and must not become 111.
	for(auto &testCase : cases) {
		assault().run.coeff = testCase.coefficient;
		Monster monster(*the<MonsterCfg>().get(42000001));
		monster.attr.hp = testCase.tableLife;
		// The event is raised by hand for a monster that is not in the scene. Its handler scales
		// the life in place, using the coefficient set above.
		the<Event>().Trigger(ON_SCENE_MON_ADDED, monster);
		EXPECT_EQ(monster.attr.hp, testCase.expectedLife);
	}
}

TEST_F(SavageAssaultTest, RefusedRequestChangesNothing)
{
	// The 7 is a marker. A refused entry carries a default token, which must not overwrite it, and
	// must not start a change of scene either.
	assault().run.token = 7;
	receive(SavageAssaultEntered{.ret = 1});
	tick(1);
	EXPECT_EQ(assault().run.token, 7);
	EXPECT_TRUE(the<Game>().isTown());
	enterAssault();
	// The refusal still carries 9 seconds, but ret decides, so no countdown may appear.
	receive(SavageAssaultDefeatReported{.ret = 1, .remain_reborn_sec = 9});
	EXPECT_FALSE(findVisibleNode("sprCD1"));
}

TEST_F(SavageAssaultTest, RepeatedTapsEnterOnlyOnce)
{
	// Entering the town has already sent requests of this kind, so the test compares with the
	// earlier count.
	const int requestsBefore = server().countReceived<EnterScene>();
	setLatency(0.3);
	for(int i = 0; i < 2; i++) {
		assault().enterSavageAssault();
		// The second tap follows 0.9 seconds after the first, when the first request is already
		// under way at this latency.
		tick(0.9);
	}
	tick(2);
	EXPECT_EQ(server().countReceived<EnterScene>(), requestsBefore + 1);
}

TEST_F(SavageAssaultTest, DefeatedPlayerContinuesAfterTheRespawn)
{
	// Describes a player who comes back to a running fight with two finished waves and 30 seconds
	// to go until his respawn.
	server().answer<EnterSavageAssault>([](Player &player, const EnterSavageAssault &) {
		player.push(SavageAssaultEntered{.token = 1, .coeff = 100, .finish_wave = 2, .remain_reborn_sec = 30});
		player.push(SavageAssaultStarted{200});
	});
	enterAssault();
	EXPECT_FALSE(the<Scene>().hero()->visible());
	// Revives the hero at once instead of waiting out the 30 seconds. He has to become visible,
	// and the fight has to go on with new savages.
	receive(RevivedInSavageAssault{});
	EXPECT_TRUE(the<Scene>().hero()->visible());
	EXPECT_TRUE(wait([] { return !savages().empty(); }, 10));
}

TEST_F(SavageAssaultTest, MessagesThatArriveDuringLoadingTakeEffect)
{
	server().answer<EnterSavageAssault>([](Player &player, const EnterSavageAssault &) {
		player.push(SavageAssaultEntered{.token = 1, .coeff = 100, .remain_prepare_sec = 2, .remain_reborn_sec = 30});
	});
	assault().enterSavageAssault();
	// Makes sure that the next two messages arrive while the scene is still loading. The start and
	// the revival must then be remembered, or no savages would appear once the loading is done.
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	receive(SavageAssaultStarted{200});
	receive(RevivedInSavageAssault{});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	EXPECT_TRUE(wait([] { return !savages().empty(); }, 10));
}

TEST_F(SavageAssaultTest, NoMonstersAppearAfterTheEnd)
{
	enterAssault();
	receive(SavageAssaultStarted{200});
	receive(SavageAssaultRanking{1, {}, {}}); // while the sign for the start still shows
	// Leaves enough time for a first wave to show up if the start were still carried out after the
	// end.
	tick(5);
	EXPECT_TRUE(savages().empty());
}

TEST_F(SavageAssaultTest, PlayerCanEnterAgainAfterAConnectionLoss)
{
	enterAssault();
	// Raises the event as a lost connection would. The second entry must load the scene again and
	// bring back the wave label.
	the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
	enterAssault();
	ASSERT_TRUE(wait([] { return !savages().empty(); }, 40));
	EXPECT_TRUE(findVisibleNode("labelWave"));
	// The list of ranks is empty, so the player's own rank has to come from the separate last
	// entry.
	receive(SavageAssaultRanking{0, {}, {.rank = 3, .guild_name = "松风寨"}});
	EXPECT_EQ(dynamic_cast<Label *>(findVisibleNode("ttfMyRank"))->text(), "3");
}

TEST_F(SavageAssaultTest, ReturnsToTownWhenTheServerStaysSilent)
{
	server().ignoreMessage<ReportSavageAssaultDamage>(); // a damage report would register the player again
	for(const int preparationSeconds : {2, 0}) { // first the server never reports the start, then never the end
		server().answer<EnterSavageAssault>([=](Player &player, const EnterSavageAssault &) {
			player.push(SavageAssaultEntered{.token = 1, .coeff = 100, .remain_prepare_sec = preparationSeconds});
			if(!preparationSeconds)
				player.push(SavageAssaultStarted{10});
		});
		enterAssault();
		// In both rounds the client must hold out for these 25 seconds and then go back to town by
		// itself within 20 more. Waiting for the loading to finish lets the second round start
		// from a settled town.
		tick(25);
		EXPECT_FALSE(the<Game>().isTown());
		EXPECT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 20));
	}
}

TEST_F(SavageAssaultTest, ClosingTheRankingInTownDoesNotChangeTheScene)
{
	receive(SavageAssaultRanking{1, {{.rank = 1, .guild_name = "甲"}}, {}});
	ASSERT_TRUE(wait([] { return SavageAssaultResultUI::getBuiltInstance(); }));
	// The second ranking arrives while the dialog is open and must replace the first row, which
	// has index 1.
	receive(SavageAssaultRanking{1, {{.rank = 1, .guild_name = "乙"}}, {}});
	EXPECT_EQ(findList("nodeList").get_item(1)->find<Label>("labelName")->text(), "乙");
	SavageAssaultResultUI::closeDlg();
	tick(1);
	// The player never left the town, so closing the dialog must not ask the server to leave a
	// dungeon.
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 0);
}

TEST_F(SavageAssaultPictureTest, FightDefeatAndResult)
{
	enterAssault();
	ASSERT_TRUE(wait([] { return !savages().empty(); }, 40));
	tap("ttfRankViewStatus");
	the<Scene>().hero()->AIStart();
	tick(10);
	savePicture("savage_assault");

	the<Scene>().hero()->forceDeath();
	tick(2);
	savePicture("savage_assault_fallen");

	// The rest of the fight runs without further input until the server sends the ranking.
	ASSERT_TRUE(wait([] { return SavageAssaultResultUI::getBuiltInstance(); }, 400));
	tick(1);
	savePicture("savage_assault_result");
}
