/*
 * Plays the eating contest in simulated time and checks its guide, start, result, errors and
 * ranking. openContest() brings up the screen, startGame() also gets past the guide and waits for
 * the game to run, and playGame() plays to the end and returns the report that the server
 * received. Tests that need a second game or a refusal replace the server's answer before that
 * request is sent. Reported times are in hundredths of a second, so a full minute is 6000.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "features/GrownTest.h"
#include "features/eatinggame/EatingGameController.h"
#include "features/eatinggame/EatingGameUI.h"
#include "features/role/RoleController.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"

namespace {
const Shown reward([] { EatingGameUI::showReward(7); });

class EatingGamePictureTest : public Grown<GamePictureTest> {
protected:
	void openContest()
	{
		goToFunction(FunctionIDS::EatingGame);
		ASSERT_TRUE(wait([] { return EatingGameUI::getBuiltInstance(); }));
		tick(1);
	}
	void startGame()
	{
		setLatency(0); // Latency would change the measured time.
		openContest();
		// The guide comes up by itself on the first visit alone, so a second game finds nothing to
		// skip.
		if(findVisibleNode("btnSkip"))
			tap("btnSkip");
		tap("btnStart");
		ASSERT_TRUE(wait([] { return screen().isRunning(); }));
	}
	// True if any label below this node contains the text.
	static bool containsText(const std::string &text, const Node &parent)
	{
		// The cast gives null for nodes that aren't labels, but their children are searched all
		// the same.
		const auto *label = dynamic_cast<const Label *>(&parent);
		return (label && label->text().find(text) != std::string::npos) ||
			   std::ranges::any_of(parent.children(), [&](const Node *child) { return containsText(text, *child); });
	}
	// Dereferences the instance unchecked, so the screen has to be built first, as openContest()
	// ensures.
	static EatingGameUI &screen() { return *EatingGameUI::getBuiltInstance(); }
	// Plays until all is eaten, with this many frames a second, and shakes the device this many times.
	ReportBunContest playGame(int framesPerSecond, int shakes)
	{
		// The same seed gives the same random numbers in every game, without which two games
		// couldn't be compared.
		the<GameRandom>().seed(5);
		startGame();
		// A pass lasts a tenth of a second, so a game that doesn't end is given up after 70
		// seconds, ten more than a game without shaking takes.
		for(int tenth = 0; screen().isRunning() && tenth < 700; tenth++) {
			// Shakes fall on odd tenths, five a second, in alternating directions: 3 at tenth 1,
			// -3 at tenth 3, 3 at tenth 5. With 60 shakes the last one comes at tenth 119, after
			// about 12 seconds.
			if(tenth % 2 && tenth / 2 < shakes)
				the<Input>().shakeDevice(tenth % 4 == 1 ? 3 : -3, 0, 0);
			// The integer division needs a frame rate that is a multiple of ten: 30 gives 3 frames
			// per tenth, 120 gives 12.
			for(int i = 0; i < framesPerSecond / 10; i++)
				client->tick(1.0 / framesPerSecond);
		}
		return *server().lastReceived<ReportBunContest>();
	}
};
}

TEST_F(EatingGamePictureTest, NewcomerSeesTheGuideAndFinishesInAMinute)
{
	EXPECT_TRUE(the<Functions>().hasLiveEvent(FunctionIDS::EatingGame));
	openContest();
	for(const char *step : {"buns_guide1", "buns_guide2", "buns_guide3", "buns_guide4"}) {
		savePicture(step);
		tap("btnNext");
	}

	tick(1);
	savePicture("buns");
	const int staminaBefore = player().role.ga.ps;
	const ReportBunContest result = playGame(30, 0);
	EXPECT_EQ(result.used_time, 6000);
	EXPECT_EQ(result.addition_ps, 0);

	tick(1);
	EXPECT_EQ(player().role.ga.ps, staminaBefore + 50);
	// A game without any shake takes the full minute, which is too slow for the first three ranks.
	for(int rank = 1; rank <= 3; rank++)
		EXPECT_NE(the<EatingGameController>().getRankInfo(rank)->player_name, the<RoleController>().get_name());

	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return !EatingGameUI::getInstance(); }));
	EXPECT_TRUE(server().lastReceived<LeaveBunContest>()) << "the server learns that the player has left";
	EXPECT_FALSE(the<Functions>().hasLiveEvent(FunctionIDS::EatingGame));

	openContest();
	EXPECT_FALSE(findVisibleNode("btnSkip")) << "the guide isn't shown a second time";

	tap("btnStart");
	tick(1);
	EXPECT_FALSE(screen().isRunning()) << "only one game is allowed per meal";
}

TEST_F(EatingGamePictureTest, GuideClosesWhenTheGameStarts)
{
	openContest();
	tap("btnSkip");
	tick(1);
	// Opens a gap between the tap and the server's answer. After 0.2 seconds the game hasn't
	// started, so the guide can still be opened, and the late start has to close it.
	setLatency(0.5);
	tap("btnStart");
	tick(0.2);
	tap("btnGuide");
	tick();
	ASSERT_TRUE(findVisibleNode("btnSkip"));
	EXPECT_TRUE(wait([] { return screen().isRunning(); }));
	EXPECT_FALSE(findVisibleNode("btnSkip"));
}

TEST_F(EatingGamePictureTest, PlayerWhoLeavesBeforeTheStartCanTryAgain)
{
	openContest();
	tap("btnSkip");
	tick(1);
	tap("btnStart");
	EatingGameUI::closeDlg(); // before the server has answered
	ASSERT_TRUE(wait([] { return !EatingGameUI::getInstance(); }));
	tick(1);
	// Waits for a running game and so fails if the abandoned attempt had used up the one game per
	// meal.
	startGame();
}

TEST_F(EatingGamePictureTest, GameThatEndsAfterMidnightIsRewarded)
{
	advanceToTuesdayEvening();
	startGame();
	const int staminaBefore = player().role.ga.ps;
	// The clock jumps while the game is running, so its start and its result fall on different
	// days.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0));
	ASSERT_TRUE(wait([] { return !screen().isRunning(); }, 70));
	tick(1);
	// Asks for at least 50, so stamina gained in other ways meanwhile doesn't break the check.
	EXPECT_GE(player().role.ga.ps, staminaBefore + 50);
}

TEST_F(EatingGamePictureTest, OpenScreenShowsWhenTheContestBegins)
{
	using enum ContestStatus::Value;
	// A fixed answer keeps the contest closed whatever the simulated hour is.
	server().answer<RequestBunContestState>(
		[](Player &, const RequestBunContestState &) { return BunContestState{GAME_STATUS_NOT_IN_PERIOD}; });
	playGame(30, 150); // The first game can be played at any hour.
	tapAlertButton("btnOk");
	tick(1);
	openContest();
	EXPECT_EQ(readLabel("ttfGameStatus"), text("eatingGame.gameStatus.not_in_period"));

	player().push(BunContestStatusChanged{GAME_STATUS_NORMAL});
	tick(0.1);
	EXPECT_EQ(readLabel("ttfGameStatus"), text("eatingGame.gameStatus.normal"));
}

TEST_F(EatingGamePictureTest, ShakingGivesTheSameTimeBonusAtAnyFrameRate)
{
	const ReportBunContest at30Frames = playGame(30, 60);
	tapAlertButton("btnOk");
	tick(1);
	// Without shaking the time would be 6000, so the shakes have to save more than 15 seconds.
	EXPECT_LT(at30Frames.used_time, 4500);
	EXPECT_GE(at30Frames.addition_ps, 4);
	// Accepts another start, which the limit of one game per meal would otherwise prevent.
	server().answer<StartBunContest>([](Player &, const StartBunContest &) { return BunContestStarted{0, 1}; });
	const ReportBunContest at120Frames = playGame(120, 60);
	EXPECT_EQ(at120Frames.used_time, at30Frames.used_time);
	EXPECT_EQ(at120Frames.addition_ps, at30Frames.addition_ps);
}

TEST_F(EatingGamePictureTest, FastestPlayerLeadsTheRanking)
{
	playGame(30, 150);
	tick(1);
	EXPECT_EQ(the<EatingGameController>().getRankInfo(1)->player_name, the<RoleController>().get_name());
}

TEST_F(EatingGamePictureTest, RefusedOrUnansweredResultShowsAnErrorOnce)
{
	for(const bool serverAnswers : {true, false}) {
		server().answer<StartBunContest>([](Player &, const StartBunContest &) { return BunContestStarted{0, 1}; });
		// If serverAnswers is false, the report is swallowed and the client has to give up waiting
		// by itself.
		server().answer<ReportBunContest>([serverAnswers](Player &player, const ReportBunContest &) {
			if(serverAnswers)
				player.push(BunContestResult{1});
		});
		startGame();
		tap("btnQuitGame");
		tapAlertButton("btnOk");
		const std::string failure = text("eatingGame.finish_game_fail");
		// Searches the whole stage, because the error has to be looked for even after the screen
		// has closed.
		EXPECT_TRUE(wait([&] { return containsText(failure, *the<Theatre>().stage()); })) << serverAnswers;

		tapAlertButton("btnOk");
		EXPECT_TRUE(wait([] { return !EatingGameUI::getInstance(); })) << serverAnswers;
		EXPECT_TRUE(wait([&] { return !containsText(failure, *the<Theatre>().stage()); })) << serverAnswers;

		tick(7);
		EXPECT_FALSE(containsText(failure, *the<Theatre>().stage())) << "the error is shown only once";
	}
}

TEST_F(EatingGamePictureTest, PlayerCanQuitEarly)
{
	startGame();
	for(int i = 0; i < 60; i++) {
		the<Input>().keyDown("space");
		the<Input>().keyUp("space");
		tick(0.2);
	}

	savePicture("buns_eating");
	tap("btnQuitGame");
	tapAlertButton("btnCancel");
	EXPECT_TRUE(screen().isRunning());

	server().answer<ReportBunContest>([](Player &, const ReportBunContest &) { return BunContestResult{1}; });
	tap("btnQuitGame");
	tapAlertButton("btnOk");
	EXPECT_FALSE(screen().isRunning());

	tick(1);
	savePicture("buns_result");
	// Sixty strokes at 0.2 seconds make 12 seconds, or 1200, and the waits around them add a
	// little; values from 1190 to 1310 pass.
	EXPECT_NEAR(server().lastReceived<ReportBunContest>()->used_time, 1250, 60);

	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return !EatingGameUI::getInstance(); })) << "the screen closes after a refusal, too";
}
