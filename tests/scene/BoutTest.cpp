/*
 * Tests the life of a Bout, the object that runs one fight, from entering the scene until it is
 * destroyed. The fixture registers a factory for one scene type, and the scene changes when the
 * server pushes a message. TestBout appends a word to a string of the fixture at each step, so
 * comparing that string checks both which steps happened and their order.
 */
#include "scene/Bout.h"
#include "AlertHand.h"
#include "GameTest.h"
#include "features/login/LoginEvents.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int64_t TOWN_SCENE = 40010001, BARRIER = 41000201, SPARRING = 5000013;

// The string belongs to the fixture, so the word written by the destructor can still be read when
// the bout is gone.
struct TestBout : Bout {
	explicit TestBout(std::string &events) : events(events) {}
	~TestBout() override { events += "over "; }
	void onHeroEntered() override
	{
		events += "entered ";
		// "begun" needs two steps in a row, the wait for the other players and then the start
		// sign. A bout that is destroyed before both are over must never write it.
		waitForOtherPlayers([this] { showStartSign([this] { events += "begun "; }); });
	}
	void giveUp() override { events += "given up "; }
	std::string &events;
};

class BoutTest : public GameTest {
protected:
	BoutTest()
	{
		enterGame();
		the<SceneFeatures>().registerMode({SceneType::stQiecuo}, [this] { return std::make_shared<TestBout>(events); });
	}
	void enterScene(int64_t scene)
	{
		server().onlinePlayers()[0]->push(SceneEntered{.scene = ObjId(scene), .self = DATA_SCENE_SELF{400, 90}});
		// Gives the message time to arrive. Without it, the wait below could succeed at once
		// because the previous scene is complete.
		tick(0.1);
		ASSERT_TRUE(wait([=] { return the<SceneEntry>().isEnterSceneCompleted(); }));
		EXPECT_EQ(the<Game>().getSceneID(), scene);
	}
	TestBout &startFight()
	{
		enterScene(SPARRING);
		// Compares only the end, since the string may still begin with "over " from an earlier
		// fight.
		EXPECT_TRUE(wait([this] { return events.ends_with("begun "); }));
		events.clear();
		return *the<SceneFeatures>().getCurrentBout<TestBout>();
	}
	MainRole &hero() { return *the<Scene>().hero(); }
	std::string events;
};
}

TEST_F(BoutTest, FightCancelledDuringTheStartSignNeverBegins)
{
	// Entering the same scene again must end the old bout and start a new one, hence "over "
	// before "entered begun ".
	const struct {
		std::function<void()> cancel;
		const char *events;
	} cases[] = {{[&] { enterScene(TOWN_SCENE); }, "over "},
				 {[&] { enterScene(SPARRING); }, "over entered begun "},
				 {[] { the<Event>().Trigger(ON_SOCKET_DISCONNECTED); }, "over "}};
	for(auto &testCase : cases) {
		enterScene(SPARRING);
		tick(0.5);
		EXPECT_TRUE(the<ScreenLock>().isLocked());

		events.clear();
		testCase.cancel();
		tick(5);
		EXPECT_EQ(events, testCase.events);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
	}
}

TEST_F(BoutTest, ScreenReopensOnlyAfterAFightOfItsOwnMode)
{
	int reopenCount = 0;
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::arena, {SceneType::stQiecuo}, [&] { reopenCount++; });
	struct Fight {
		int64_t scene;
		int reopenCount; // after this fight
	};
	// The count adds up over the fights: 0 after the barrier, 1 after the sparring, and still 1
	// after another barrier.
	for(const Fight &fight : {Fight{BARRIER, 0}, {SPARRING, 1}, {BARRIER, 1}}) {
		enterScene(fight.scene);
		enterScene(TOWN_SCENE);
		EXPECT_EQ(reopenCount, fight.reopenCount) << fight.scene;
	}
}

TEST_F(BoutTest, EverybodyStopsWhenTheFightIsDecided)
{
	TestBout &bout = startFight();
	const auto monster = the<SceneController>().createMon({.instance_id = ObjId(900), .mid = 42000001});
	the<Scene>().objJoinScene(monster);
	monster->brain->start();
	hero().AIStart();

	bout.askWhetherToLeave();
	tapAlertButton("btnOk");
	// Agreeing only calls giveUp(), which just takes a note in TestBout. The fight goes on, so the
	// question can be asked again below.
	EXPECT_EQ(events, "given up ");
	tick(0.5);

	bout.askWhetherToLeave();
	EXPECT_TRUE(isAlertActive());

	EXPECT_TRUE(bout.stopFight());
	// Only the first call decides the fight. The result tells the caller whether it was the one.
	EXPECT_FALSE(bout.stopFight());
	tick(0.5);
	EXPECT_FALSE(isAlertActive() || monster->brain->isActive() || hero().isAIActive());

	// Once the fight is decided, there is nothing to ask: the player leaves at once, with a single
	// request to the server.
	bout.askWhetherToLeave();
	tick(0.1);
	EXPECT_FALSE(isAlertActive());
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);
	EXPECT_EQ(events, "given up over ");
}

TEST_F(BoutTest, ResultShowsOnceAndNotWhileThePlayerLeaves)
{
	server().ignoreMessage<LeaveDungeon>(); // leaving takes long: the server doesn't answer

	const auto onResultSeen = [&] { events += "seen "; };
	const struct {
		const char *name;
		std::function<void(TestBout &)> end;
		const char *eventsAtOnce, *eventsLater;
	} cases[] = {
		{"at once", [&](TestBout &bout) { bout.finish(onResultSeen); }, "seen ", "seen "},
		{"after the hero's pose", [&](TestBout &bout) { bout.win(onResultSeen); }, "", "seen "},
		{"while the hero lies on the ground",
		 [&](TestBout &bout) {
			 // A hero without hit points can't pose, so win() reports the result immediately.
			 hero().attr.hp = 0;
			 bout.win(onResultSeen);
		 },
		 "seen ", "seen "},
		{"twice",
		 [&](TestBout &bout) {
			 bout.win(onResultSeen);
			 // The win already has its result to show, so this second callback is dropped and
			 // "again " never appears.
			 bout.finish([&] { events += "again "; });
		 },
		 "", "seen "},
		{"while the player leaves",
		 [&](TestBout &bout) {
			 bout.leave();
			 bout.finish(onResultSeen);
		 },
		 "", ""},
		{"the player leaves during the pose",
		 [&](TestBout &bout) {
			 bout.win(onResultSeen);
			 bout.leave();
		 },
		 "", ""},
	};
	for(auto &expected : cases) {
		SCOPED_TRACE(expected.name);
		expected.end(startFight());
		// Checked before any tick, to tell an immediate result from one that waits for the pose.
		EXPECT_EQ(events, expected.eventsAtOnce);
		tick(5);
		EXPECT_EQ(events, expected.eventsLater);
		// Ends the bout even where the server ignored the request to leave. Its "over " comes
		// after the checks, and the next startFight() clears it.
		enterScene(TOWN_SCENE);
	}
}
