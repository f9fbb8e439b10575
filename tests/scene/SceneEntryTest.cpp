/*
 * Checks how the client moves between towns, levels and battle modes, with a test server whose
 * messages the tests control. The fixture enters the game and then records two traces: the scenes
 * announced by ON_ENTER_SCENE, and the names of the requests whose callback ran. A test starts a
 * change by a client request or by a SceneEntered message from the server, lets time pass, and
 * checks these traces or the state of hero, story and alerts. Tests that provoke errors count them
 * and then clear the list.
 */
#include "scene/SceneEntry.h"
#include "AlertHand.h"
#include "GameTest.h"
#include "app/GameMgr.h"
#include "battle/fighter/Acts.h"
#include "config/GameCfg.h"
#include "features/dungeon/DungeonController.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"

namespace {
constexpr int TOWN = 40010001, ARENA = 5000000, RING = 5000005, CAMP_WAR = 5000008, TWO_MAPS = 41000209;

class SceneEntryTest : public GameTest {
protected:
	SceneEntryTest()
	{
		enterGame();
		// Registered after enterGame(), so the first town is not in the list and a test starts
		// with no recorded scenes.
		subscription = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t scene) { enteredScenes.push_back(scene); });
	}

	MainRole &hero() { return *the<Game>().getMainRole(); }
	void requestScene(int64_t scene, std::string name = "")
	{
		the<SceneEntry>().enterScene(scene, {}, [this, name] { createdScenes += name; });
	}
	bool waitForScene()
	{
		return wait([] { return the<SceneEntry>().isEnterSceneCompleted(); });
	}

	std::vector<int64_t> enteredScenes;
	std::string createdScenes; // the names of the requests whose callback has run
	Subscription subscription;
};
}

TEST_F(SceneEntryTest, HeroEntersALevelWinsAndReturnsToTown)
{
	EXPECT_EQ(the<Game>().getSceneID(), TOWN);
	EXPECT_EQ(the<Scene>().hero(), &hero());
	hero().startWalk(WalkPlan{.velocity = {200, 0}});
	tick();
	EXPECT_EQ(server().lastReceived<ReportWalkVelocity>()->speed_x, 200);

	int reopenCount = 0;
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::tower, [&] { reopenCount++; });
	enterBarrier(TWO_MAPS);
	const int64_t firstMap = the<Game>().getSceneID();

	EXPECT_NEAR(hero().attr.hp, hero().attr.hpLim, 0);
	EXPECT_GT(hero().attr.hp, 0);
	hero().setHp(5);
	the<BattleCourse>().nextDungeon();
	EXPECT_TRUE(the<BattleCourse>().isPendingNextDungeon());
	// The barrier's first map was entry 1, its second is entry 2, and the town after the result
	// screen will be entry 3.
	ASSERT_TRUE(wait([&] { return enteredScenes.size() == 2; }));
	EXPECT_FALSE(the<BattleCourse>().isPendingNextDungeon());
	EXPECT_NE(the<Game>().getSceneID(), firstMap);
	EXPECT_EQ(hero().attr.hp, 5); // health carries over to the barrier's next map

	// This barrier has no third map, so the same call now ends it and brings up the result screen.
	the<BattleCourse>().nextDungeon();
	ASSERT_TRUE(wait([&] { return the<Screens>().findScreen("DungeonResultUI"); }, 20));
	EXPECT_EQ(server().lastReceived<RequestBarrierRewards>()->barrier_id, TWO_MAPS);
	EXPECT_EQ(the<DungeonController>().getDungeonScore().grade, DungeonEvaluation::eThirdGrade);

	hero().isVanished = true; // as in the middle of a leap
	the<DungeonController>().leaveDungeon();
	ASSERT_TRUE(wait([&] { return the<Game>().isTown() && enteredScenes.size() == 3; }));
	EXPECT_EQ(reopenCount, 1);
	EXPECT_FALSE(hero().isVanished);
}

// While a scene loads, only the newest of the later requests is kept. It then replaces the loading scene.
TEST_F(SceneEntryTest, LatestSceneRequestReplacesTheLoadingScene)
{
	// Scene a starts to load, b waits, c takes the place of b, and c then replaces a. So only the
	// callback of c runs.
	requestScene(41000201, "a");
	requestScene(41000202, "b");
	requestScene(41000203, "c");
	requestScene(41000201, "d"); // ignored: this scene is already loading
	ASSERT_TRUE(waitForScene());
	EXPECT_EQ(createdScenes, "c");
	EXPECT_EQ(enteredScenes, std::vector<int64_t>{41000203});
	EXPECT_EQ(errors.size(), 2);
	errors.clear();
}

// The server may send the player to another scene in the middle of a story.
TEST_F(SceneEntryTest, StoryEndsWhenTheSceneChanges)
{
	setLatency(0); // no latency, or the story would be over before the message arrives
	enterBarrier(TWO_MAPS);
	the<StoryMgr>().playStory(41000202, {StoryMoment::areaCleared, 1},
							  [] { FAIL() << "the callback of the interrupted story runs"; });
	ASSERT_TRUE(the<StoryMgr>().isPlayingStory());

	// The flag is read inside the event, so the story has to be over by the time listeners hear of
	// the new scene. It starts as true, so a listener that never runs fails the test.
	bool isStoryPlaying = true;
	const auto arrival =
		the<Event>().Register(ON_ENTER_SCENE, [&](int64_t) { isStoryPlaying = the<StoryMgr>().isPlayingStory(); });
	server().findPlayerByName("灯影")->push(SceneEntered{.scene = ObjId(TOWN)});
	ASSERT_TRUE(wait([&] { return enteredScenes.back() == TOWN; }));
	EXPECT_FALSE(isStoryPlaying);
}

TEST_F(SceneEntryTest, StoryAlsoPlaysInPrivateCopiesOfAScene)
{
	// This is 3000000000 + 41000201. It is above 2147483647, the maximum of a signed 32-bit
	// integer, so the scene number needs int64_t.
	constexpr int64_t BARRIER = 3041000201; // the server numbers the copies of a scene
	requestScene(BARRIER);
	EXPECT_TRUE(wait([] { return the<StoryMgr>().isPlayingStory(); }));
}

TEST_F(SceneEntryTest, RequestForAnUnknownSceneIsIgnored)
{
	// The unknown scene comes once as the client's own request and once as a message from the
	// server. Neither may replace the town or its hero.
	requestScene(77);
	server().findPlayerByName("灯影")->push(SceneEntered{.scene = ObjId(77)});
	tick(1);
	EXPECT_EQ(the<Game>().getSceneID(), TOWN);
	EXPECT_EQ(the<Scene>().hero(), &hero());
	EXPECT_TRUE(enteredScenes.empty());
	EXPECT_EQ(errors.size(), 2);
	errors.clear();
}

// Uses GameTest directly, because the constructor of SceneEntryTest would already have entered the
// game with a role.
TEST_F(GameTest, SceneReceivedBeforeTheRoleIsIgnored)
{
	the<GameCfg>().loadAllTablesAtOnce();
	the<GameMgr>().gotoLoginScene();
	the<GameSocket>().dispatchMessage(SceneEntered{.scene = ObjId(CREATE_ROLE_DUNGEON_ID)});
	tick(3);
	EXPECT_EQ(errors.size(), 1);
	errors.clear();
}

TEST_F(SceneEntryTest, MaximumHealthDependsOnTheGameMode)
{
	requestScene(41000201);
	ASSERT_TRUE(waitForScene());
	const double usualHealth = hero().attr.hpLim;
	// Each factor applies to the usual health, not to that of the scene before. If factors piled
	// up, CAMP_WAR would give 3 * 5 * 5 = 75 times the usual health instead of 5. The town at the
	// end shows that the increase goes away again.
	const struct {
		int scene;
		double factor;
	} cases[] = {{ARENA, 3}, {RING, 5}, {CAMP_WAR, 5}, {TOWN, 1}};
	for(auto &expected : cases) {
		requestScene(expected.scene);
		ASSERT_TRUE(waitForScene());
		EXPECT_EQ(hero().attr.hp, usualHealth * expected.factor) << expected.scene;
		EXPECT_EQ(hero().attr.hpLim, usualHealth * expected.factor) << expected.scene;
	}

	requestScene(5001001);
	ASSERT_TRUE(waitForScene());
}

TEST_F(SceneEntryTest, HeroRidesInTownAndFightsOnFoot)
{
	the<RoleController>().getRoleInfo().mount_id = 42000803;
	const struct {
		int scene;
		bool isRiding;
	} cases[] = {{TOWN, true}, {41000201, false}, {TOWN, true}};
	for(auto &expected : cases) {
		the<SceneController>().enterScene(expected.scene);
		ASSERT_TRUE(wait([&] { return enteredScenes.size() == 1; }));
		EXPECT_TRUE(wait([&] { return (hero().riding.mount() != nullptr) == expected.isRiding; })) << expected.scene;
		enteredScenes.clear();
	}
}

TEST_F(SceneEntryTest, EnteringTheFirstDungeonIsReportedOnce)
{
	const int oldCount = server().countReceived<ReportNewPlayerStep>();
	for(int i = 0; i < 2; i++) {
		server().onlinePlayers()[0]->push(SceneEntered{.scene = ObjId(CREATE_ROLE_DUNGEON_ID)});
		// Gives the message time to arrive. Without it, waitForScene() could return at once,
		// because the previous scene is already complete.
		tick(0.2);
		ASSERT_TRUE(waitForScene());
	}
	EXPECT_EQ(server().countReceived<ReportNewPlayerStep>(), oldCount + 1);
}

TEST_F(SceneEntryTest, LeavingCanBeRetriedIfTheServerDoesNotAnswer)
{
	the<SceneController>().leaveDungeon();
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 0); // from a town there is nothing to leave

	enterBarrier(41000201);
	server().ignoreMessage<LeaveDungeon>();
	// The second tap sends nothing while the first request is unanswered.
	for(int tap = 0; tap < 2; tap++)
		the<SceneController>().leaveDungeon();
	tick(9);
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);
	EXPECT_FALSE(isAlertActive());

	// Now 11 seconds have passed without an answer. The alert was still absent after 9, and its
	// button sends the request again.
	tick(2);
	tapAlertButton("btnOk");
	tick(1);
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 2);

	tick(10);
	EXPECT_TRUE(isAlertActive());
	server().findPlayerByName("灯影")->push(SceneEntered{.scene = ObjId(TOWN)});
	tick(1);
	EXPECT_FALSE(isAlertActive());
}

// Entering another scene closes a result screen, which asks to leave when it closes.
TEST_F(SceneEntryTest, DoesNotAskToLeaveWhileAnotherSceneLoads)
{
	enterBarrier(41000201);
	const auto subscription =
		the<Event>().Register(ON_ENTER_SCENE_PREPARE, [](int64_t) { the<SceneController>().leaveDungeon(); });
	for(const int scene : {41000202, int(TOWN)}) {
		server().findPlayerByName("灯影")->push(SceneEntered{.scene = ObjId(scene)});
		ASSERT_TRUE(wait([=] { return the<Game>().getSceneID() == scene; }));
		the<SceneController>().leaveDungeon(); // called by a screen that closes late
		ASSERT_TRUE(waitForScene());
	}
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 0);
	// Longer than the 9 to 11 seconds after which an unanswered request raises an alert, so a
	// request that is still pending would show up here.
	tick(11);
	EXPECT_FALSE(isAlertActive());
}
