/*
 * Runs scripts of timed input against the engine and records what arrives, to check the order and
 * time of steps, waiting for conditions, and lines added while a script runs.
 */
#include "engine/Script.h"
#include "core/Format.h"
#include "engine/EngineTest.h"
#include <stdexcept>

TEST_F(EngineTest, ScriptTapsDragsAndTypes)
{
	// An eighth of a second is exact in binary, so the summed time meets 0.5 or 2.5 exactly.
	constexpr double FRAME = 0.125;
	double time = 0;
	std::string calls;
	int moves = 0;
	const auto note = [&](const std::string &what) { calls += fillPlaceholders("%.3f %s\n", {time, what}); };
	const auto touch = [&](const char *what, const Touch &touch) {
		note(fillPlaceholders("%s %d,%d", {what, int(touch.at.x), int(touch.at.y)}));
	};
	stage().addTouchListener({.began = [&](const Touch &at) { return touch("down", at), true; },
							  .moved = [&](const Touch &) { moves++; },
							  .ended = [&](const Touch &at) { touch("up", at); }});
	const auto key = the<Input>().onKeyReleased.connect(note), text = the<Input>().onText.connect(note);
	Script script(
		"# in any order\n2 text 影 战\n0.5 tap 10 20\n\n1 drag 0 0 120 60\n1.5 key keypad 9\n2.5 shot town\n");
	script.onScreenshot = note;
	while(!script.isFinished()) {
		time += FRAME;
		script.tick(FRAME);
		tick(FRAME);
	}
	// Sorted by time. Taps and keys are released one frame after they start, so the key of 1.5 is
	// noted at 1.625.
	EXPECT_EQ(calls, "0.500 down 10,20\n0.625 up 10,20\n"
					 "1.000 down 0,0\n1.375 up 120,60\n"
					 "1.625 keypad 9\n2.000 影 战\n2.500 town\n");
	EXPECT_EQ(moves, 12);

	for(const char *bad : {"tap 1", "1 tap 2", "1 jump 2 3", "1 drag 1 2 3", "1 text", "1 shot "})
		EXPECT_THROW(Script{bad}, std::runtime_error) << bad;
}

TEST_F(EngineTest, ScriptWaitsUntilItsConditionIsMet)
{
	std::string calls;
	int asked = 0;
	// The condition is asked once per tick, so "until 3" is met in the third. "never" returns
	// before std::stoi, which would throw on it.
	Script script("shot a\nuntil 3\n1 shot b\nshot c\nuntil never",
				  {{"until", [&](const std::string &what) { return what != "never" && ++asked == std::stoi(what); }}});
	script.onScreenshot = [&](const std::string &what) { calls += what; };
	for(int i = 0; i < 3; i++)
		script.tick(1);
	EXPECT_EQ(calls, "a"); // the delay of 1 s starts when the condition is met
	script.tick(1);
	EXPECT_EQ(calls, "abc");
	EXPECT_FALSE(script.isFinished());
	// Waiting an hour in vain is an error.
	EXPECT_THROW(script.tick(3600), std::runtime_error);
}

TEST_F(EngineTest, ScriptContinuesWithLinesThatAreAddedLater)
{
	std::string calls;
	Script script("to greet\nshot hello");
	script.onScreenshot = [&](const std::string &what) { calls += what + " "; };
	// This completes the definition of "greet", which runs nothing by itself.
	script.addLines("end");
	EXPECT_TRUE(script.isFinished());
	// Idle time doesn't count towards the delay of lines added afterwards.
	script.tick(60); // no new lines yet
	script.addLines("greet");
	script.addLines("1 shot bye");
	script.tick(0.5);
	EXPECT_EQ(calls, "hello ");
	script.tick(0.5);
	EXPECT_EQ(calls, "hello bye ");
	EXPECT_TRUE(script.isFinished());
}
