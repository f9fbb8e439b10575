/*
 * Checks that the bar takes its new value at once, limited to 0 at least, while a pale gauge waits
 * a moment before sinking to it.
 */
#include "battle/show/HPBarMove.h"
#include "engine/EngineTest.h"

TEST_F(EngineTest, HealthBarShowsLostHealthForAMoment)
{
	auto &bar = stage().addNew<HPBarMove>("");
	const auto pale = [&] { return std::lround(dynamic_cast<Gauge *>(bar.children()[0])->percent()); };
	bar.setPercentage(40, true);
	EXPECT_EQ(bar.getPercentage(), 40);
	tick(0.05, 3);
	EXPECT_EQ(pale(), 100);
	tick(0.05, 6);
	// Halfway from 100 to 40.
	EXPECT_NEAR(pale(), 70, 8);
	bar.setPercentage(-20, true); // the pale bar restarts from the current value
	EXPECT_EQ(pale(), 40);
	tick(0.05, 20);
	EXPECT_EQ(pale(), 0);
}
