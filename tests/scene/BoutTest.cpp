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
constexpr int64_t HOME = 40010001, BARRIER = 41000201, SPARRING = 5000013;

struct TestBout : Bout {
	explicit TestBout(std::string &diary) : events(diary) {}
	~TestBout() override { events += "over "; }
	void onHeroEntered() override
	{
		events += "entered ";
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
		tick(0.1);
		ASSERT_TRUE(wait([=] { return the<SceneEntry>().isEnterSceneCompleted(); }));
		EXPECT_EQ(the<Game>().getSceneID(), scene);
	}
	TestBout &startFight()
	{
		enterScene(SPARRING);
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
	const std::pair<const char *, std::function<void()>> ends[] = {
		{"over ", [&] { enterScene(HOME); }},
		{"over entered begun ", [&] { enterScene(SPARRING); }},
		{"over ", [] { the<Event>().Trigger(ON_SOCKET_DISCONNECTED); }}};
	for(auto &[after, end] : ends) {
		enterScene(SPARRING);
		tick(0.5);
		EXPECT_TRUE(the<ScreenLock>().isLocked());
		events.clear();
		end();
		tick(5);
		EXPECT_EQ(events, after);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
	}
}

TEST_F(BoutTest, ScreenReopensOnlyAfterAFightOfItsOwnMode)
{
	int returns = 0;
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::arena, {SceneType::stQiecuo}, [&] { returns++; });
	for(auto [scene, expected] : {std::pair{BARRIER, 0}, {SPARRING, 1}, {BARRIER, 1}}) {
		enterScene(scene);
		enterScene(HOME);
		EXPECT_EQ(returns, expected) << scene;
	}
}

TEST_F(BoutTest, EverybodyStopsWhenTheFightIsDecided)
{
	TestBout &bout = startFight();
	const auto beast = the<SceneController>().createMon({.instance_id = ObjId(900), .mid = 42000001});
	the<Scene>().objJoinScene(beast);
	beast->brain->start();
	hero().AIStart();
	bout.askWhetherToLeave();
	tapAlertButton("btnOk");
	EXPECT_EQ(events, "given up ");
	tick(0.5);
	bout.askWhetherToLeave();
	EXPECT_TRUE(isAlertActive());
	EXPECT_TRUE(bout.stopFight());
	EXPECT_FALSE(bout.stopFight());
	tick(0.5);
	EXPECT_FALSE(isAlertActive() || beast->brain->isActive() || hero().isAIActive());
	bout.askWhetherToLeave();
	tick(0.1);
	EXPECT_FALSE(isAlertActive());
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);
	EXPECT_EQ(events, "given up over ");
}

TEST_F(BoutTest, ResultShowsOnceAndNotWhileThePlayerLeaves)
{
	server().ignoreMessage<LeaveDungeon>(); // leaving takes long: the server doesn't answer
	const struct {
		const char *when;
		std::function<void(TestBout &)> ends;
		const char *atOnce, *later;
	} cases[] = {
		{"at once", [&](TestBout &it) { it.finish([&] { events += "seen "; }); }, "seen ", "seen "},
		{"after his pose", [&](TestBout &it) { it.win([&] { events += "seen "; }); }, "", "seen "},
		{"when he lies there",
		 [&](TestBout &it) {
			 hero().attr.hp = 0;
			 it.win([&] { events += "seen "; });
		 },
		 "seen ", "seen "},
		{"twice",
		 [&](TestBout &it) {
			 it.win([&] { events += "seen "; });
			 it.finish([&] { events += "again "; });
		 },
		 "", "seen "},
		{"while he leaves",
		 [&](TestBout &it) {
			 it.leave();
			 it.finish([&] { events += "seen "; });
		 },
		 "", ""},
		{"he leaves in his pose",
		 [&](TestBout &it) {
			 it.win([&] { events += "seen "; });
			 it.leave();
		 },
		 "", ""},
	};
	for(auto &it : cases) {
		SCOPED_TRACE(it.when);
		it.ends(startFight());
		EXPECT_EQ(events, it.atOnce);
		tick(5);
		EXPECT_EQ(events, it.later);
		enterScene(HOME);
	}
}
