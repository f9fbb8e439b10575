/*
 * Starts the whole client, restarts it and checks what has to survive or disappear, how its clocks
 * run, how it fits the window and what it reports to the server. RunTest gets a running client
 * from its fixture, while the GameMgr tests build their own in order to choose the window size or
 * replace services before the start.
 */
#include "GameTest.h"
#include "MemoryHttp.h"
#include "PhoneRecorder.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "core/GameClock.h"
#include "engine/Audio.h"
#include "engine/Theatre.h"
#include "engine/Timers.h"
#include "features/login/LoginController.h"

namespace {
class RunTest : public GameTest {};

class MisspeltSimulatorTest : public GameTest {
protected:
	// The name is wrong on purpose: an unknown mode must not keep the game from starting.
	MisspeltSimulatorTest() : GameTest(nullptr, {{"simulator_mode", "areena"}}) {}
};
}

TEST_F(RunTest, RestartingTheGameFreesAllObjects)
{
	for(int i = 0; i < 100; i++) {
		const std::weak_ptr<Node> stage = the<Theatre>().stage()->weak_from_this();
		auto capture = std::make_shared<int>();
		const std::weak_ptr<int> weakCapture = capture;
		// The delay is far longer than any tick here, so the capture can only be freed by the
		// reset and not by the timer running out.
		the<Timers>().after(99, [capture = std::move(capture)] {});

		tick(i % 10 == 0 ? 3 : 0.1); // some runs get beyond the title screen
		the<GameMgr>().reset();
		tick();

		// Weak pointers don't keep the objects alive, so they expire only if nothing else still
		// holds the stage or the timer.
		ASSERT_TRUE(stage.expired());
		ASSERT_TRUE(weakCapture.expired());
		ASSERT_TRUE(the<Theatre>().stage());
	}
	EXPECT_TRUE(client->bootRecord().booted);
}

TEST_F(RunTest, TitleScreenShowsForTwoSeconds)
{

	const Stage *title = the<Theatre>().stage();
	tick(1.9);
	EXPECT_EQ(the<Theatre>().stage(), title);
	tick(0.2);
	EXPECT_NE(the<Theatre>().stage(), title);

	the<Audio>().playMusic("sound/scene/login.mp3");
	the<GameMgr>().reset();
	EXPECT_EQ(the<Audio>().currentMusic(), "");
}

TEST_F(RunTest, PauseStopsTheGameClockButNotTheEngineClock)
{
	auto &theatre = the<Theatre>();
	auto &clock = the<GameClock>();
	const double engineStart = theatre.engineTime(), gameStart = clock.timeSinceAppStart();
	// The slowdown lasts as long as this handle: 3 s become 3 * 0.15 = 0.45 s on both clocks.
	auto slowMotion = theatre.scaleTime(0.15);

	tick(3);
	EXPECT_NEAR(theatre.engineTime() - engineStart, 0.45, 1e-6);
	EXPECT_NEAR(clock.timeSinceAppStart() - gameStart, 0.45, 1e-6);
	slowMotion.reset();

	clock.appTimerPause();
	tick(1);
	EXPECT_NEAR(theatre.engineTime() - engineStart, 1.45, 1e-6);
	EXPECT_NEAR(clock.timeSinceAppStart() - gameStart, 0.45, 1e-6);
}

TEST_F(MisspeltSimulatorTest, GameStartsNormallyWithAnUnknownSimulatorName)
{
	EXPECT_TRUE(wait([] { return the<GameMgr>().getGameScene() != nullptr; }));
}

TEST(GameMgr, ScalesScreensToTheWindow)
{
	// The scale equals the smaller of visible width / 960 and visible height / 640. For 1280 x 720
	// that is the smaller of 1.33 and 1.125. A frame of 800 x 480 is first enlarged to a height of
	// 640.
	struct {
		Size frame, visible;
		float scale;
	} const cases[] = {{{1136, 640}, {1136, 640}, 1},
					   {{1024, 768}, {1024, 768}, 1024 / 960.0f},
					   {{2048, 1536}, {1024, 768}, 1024 / 960.0f},
					   {{800, 480}, {1066.67f, 640}, 1},
					   {{1280, 720}, {1280, 720}, 1.125f}};
	Runtime outer;
	const TestFiles files;
	for(auto &expected : cases) {
		const Client client({.package = SOURCE_ROOT, .data = files.path("d"), .frame = expected.frame});
		EXPECT_NEAR(the<Theatre>().visibleSize().width, expected.visible.width, 0.01);
		EXPECT_EQ(the<Theatre>().visibleSize().height, expected.visible.height);
		EXPECT_FLOAT_EQ(the<GameMgr>().getScaleFactor(), expected.scale);
	}
}

TEST(GameMgr, ReportsTheDeviceToTheOperationsServer)
{
	// Declared first, so it is destroyed last, after the client.
	Runtime outer;
	const TestFiles files;
	const auto http = std::make_shared<MemoryHttp>();
	Client client({.package = SOURCE_ROOT,
				   .data = files.path("d"),
				   .settings = {{"operations_server", "http://ops"}, {"clientChannel", "a&b"}},
				   .prepare = [&] {
					   const auto phone = std::make_shared<PhoneRecorder>(TargetPlatform::android);
					   phone->returnValues = {{"get_device_id", "'phone 1'"}, {"get_jpush_registration_id", "'push'"}};
					   Runtime::current()->provide<NativeLayer>(phone);
					   Runtime::current()->provide<Http>(http);
				   }});
	the<LoginController>().notifyDeviceActivation(); // ignored, as the first report is still under way
	ASSERT_EQ(http->requests.size(), 1u);
	// The space and the "&" have to be encoded, or the channel "a&b" would split into two
	// parameters.
	EXPECT_EQ(http->requests[0].url,
			  "http://ops/omintf/device_activation.php?device_id=phone+1&jpush_registration_id=push&platform=desktop"
			  "&channel=a%26b");
	// Lets the first request finish, after which a new report is accepted.
	client.tick(0.03);
	the<LoginController>().notifyDeviceActivation();
	EXPECT_EQ(http->requests.size(), 2u);
}
