#include "scene/Bout.h"
#include "GameTest.h"
#include "features/login/LoginEvents.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int64_t HOME = 40010001, BARRIER = 41000201, SPARRING = 5000013;

struct TestBout : Bout {
	explicit TestBout(std::string &diary) : diary(diary) {}
	~TestBout() override { diary += "over "; }
	void entered() override
	{
		diary += "entered ";
		awaitOthers([this] { showSign([this] { diary += "begun "; }); });
	}
	std::string &diary;
};

class BoutTest : public GameTest {
protected:
	BoutTest()
	{
		enterGame();
		the<SceneFeatures>().enter({SceneType::stQiecuo}, [this] { return std::make_shared<TestBout>(diary); });
	}
	void enter(int64_t scene)
	{
		server().players()[0]->push(SCMD12002{.scene = ObjId(scene), .self = DATA_SCENE_SELF{400, 90}});
		tick(0.1);
		ASSERT_TRUE(wait([=] { return the<SceneEntry>().isEnterSceneCompleted(); }));
		EXPECT_EQ(the<Game>().getSceneID(), scene);
	}
	std::string diary;
};
}

// Each time the sign shows already.
TEST_F(BoutTest, NothingOfAFightComesAfterItsEnd)
{
	const std::pair<const char *, std::function<void()>> ends[] = {
		{"over ", [&] { enter(HOME); }},
		{"over entered begun ", [&] { enter(SPARRING); }},
		{"over ", [] { the<Event>().Trigger(ON_SOCKET_DISCONNECTED); }}};
	for(auto &[after, end] : ends) {
		enter(SPARRING);
		tick(0.5);
		EXPECT_TRUE(the<ScreenLock>().locked());
		diary.clear();
		end();
		tick(5);
		EXPECT_EQ(diary, after);
		EXPECT_FALSE(the<ScreenLock>().locked());
	}
}

TEST_F(BoutTest, AScreenComesBackOnlyAfterItsOwnFights)
{
	int returns = 0;
	the<SceneFeatures>().onReturn(ReturnTo::qiecuo, {SceneType::stQiecuo}, [&] { returns++; });
	for(auto [scene, expected] : {std::pair{BARRIER, 0}, {SPARRING, 1}, {BARRIER, 1}}) {
		enter(scene);
		enter(HOME);
		EXPECT_EQ(returns, expected) << scene;
	}
}
