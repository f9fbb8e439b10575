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
	explicit TestBout(std::string &diary) : diary(diary) {}
	~TestBout() override { diary += "over "; }
	void onHeroEntered() override
	{
		diary += "entered ";
		waitForOtherPlayers([this] { showStartSign([this] { diary += "begun "; }); });
	}
	void giveUp() override { diary += "given up "; }
	std::string &diary;
};

class BoutTest : public GameTest {
protected:
	BoutTest()
	{
		enterGame();
		the<SceneFeatures>().registerMode({SceneType::stQiecuo}, [this] { return std::make_shared<TestBout>(diary); });
	}
	void enter(int64_t scene)
	{
		server().onlinePlayers()[0]->push(SCMD12002{.scene = ObjId(scene), .self = DATA_SCENE_SELF{400, 90}});
		tick(0.1);
		ASSERT_TRUE(wait([=] { return the<SceneEntry>().isEnterSceneCompleted(); }));
		EXPECT_EQ(the<Game>().getSceneID(), scene);
	}
	TestBout &fight()
	{
		enter(SPARRING);
		EXPECT_TRUE(wait([this] { return diary.ends_with("begun "); }));
		diary.clear();
		return *the<SceneFeatures>().getCurrentBout<TestBout>();
	}
	MainRole &hero() { return *the<Scene>().hero(); }
	std::string diary;
};
}

TEST_F(BoutTest, FightThatEndsDuringTheStartSignNeverBegins)
{
	const std::pair<const char *, std::function<void()>> ends[] = {
		{"over ", [&] { enter(HOME); }},
		{"over entered begun ", [&] { enter(SPARRING); }},
		{"over ", [] { the<Event>().Trigger(ON_SOCKET_DISCONNECTED); }}};
	for(auto &[after, end] : ends) {
		enter(SPARRING);
		tick(0.5);
		EXPECT_TRUE(the<ScreenLock>().isLocked());
		diary.clear();
		end();
		tick(5);
		EXPECT_EQ(diary, after);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
	}
}

TEST_F(BoutTest, ScreenReopensOnlyAfterItsOwnKindOfFight)
{
	int returns = 0;
	the<SceneFeatures>().reopenOnReturn(ReturnTo::arena, {SceneType::stQiecuo}, [&] { returns++; });
	for(auto [scene, expected] : {std::pair{BARRIER, 0}, {SPARRING, 1}, {BARRIER, 1}}) {
		enter(scene);
		enter(HOME);
		EXPECT_EQ(returns, expected) << scene;
	}
}

TEST_F(BoutTest, DecidedFightStopsEverybodyAndLetsThePlayerLeave)
{
	TestBout &bout = fight();
	const auto beast = the<SceneController>().createMon({.instance_id = ObjId(900), .mid = 42000001});
	the<Scene>().objJoinScene(beast);
	beast->brain->start();
	hero().AIStart();
	bout.askToLeave();
	answerAlert("btnOk");
	EXPECT_EQ(diary, "given up ");
	tick(0.5);
	bout.askToLeave();
	EXPECT_TRUE(isAlertActive());
	EXPECT_TRUE(bout.stopFight());
	EXPECT_FALSE(bout.stopFight());
	tick(0.5);
	EXPECT_FALSE(isAlertActive() || beast->brain->isActive() || hero().isAIActive());
	bout.askToLeave();
	tick(0.1);
	EXPECT_FALSE(isAlertActive());
	EXPECT_EQ(server().countReceived<CCMD12005>(), 1);
	EXPECT_EQ(diary, "given up over ");
}

TEST_F(BoutTest, OnlyTheFirstResultShowsAndNoneWhileLeaving)
{
	server().ignoreMessage<CCMD12005>(); // leaving takes long: the server doesn't answer
	const struct {
		const char *when;
		std::function<void(TestBout &)> ends;
		const char *atOnce, *later;
	} cases[] = {
		{"at once", [&](TestBout &it) { it.finish([&] { diary += "seen "; }); }, "seen ", "seen "},
		{"after his pose", [&](TestBout &it) { it.win([&] { diary += "seen "; }); }, "", "seen "},
		{"when he lies there",
		 [&](TestBout &it) {
			 hero().attr.hp = 0;
			 it.win([&] { diary += "seen "; });
		 },
		 "seen ", "seen "},
		{"twice",
		 [&](TestBout &it) {
			 it.win([&] { diary += "seen "; });
			 it.finish([&] { diary += "again "; });
		 },
		 "", "seen "},
		{"while he leaves",
		 [&](TestBout &it) {
			 it.leave();
			 it.finish([&] { diary += "seen "; });
		 },
		 "", ""},
		{"he leaves in his pose",
		 [&](TestBout &it) {
			 it.win([&] { diary += "seen "; });
			 it.leave();
		 },
		 "", ""},
	};
	for(auto &it : cases) {
		SCOPED_TRACE(it.when);
		it.ends(fight());
		EXPECT_EQ(diary, it.atOnce);
		tick(5);
		EXPECT_EQ(diary, it.later);
		enter(HOME);
	}
}
