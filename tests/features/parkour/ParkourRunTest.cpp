/*
 * Checks the rules of a run without scene or server: power drains by one each second, hits and
 * scores change it from outside, and the run is over without power or at the last chest.
 */
#include "features/parkour/ParkourRun.h"
#include "config/tables/ParkourCfg.h"
#include "core/GameClock.h"
#include "engine/Runtime.h"
#include <gtest/gtest.h>

namespace {
class ParkourRunTest : public testing::Test {
protected:
	Runtime runtime;
	const std::vector<ParkourScoreRow> chests{
		{10, 300, {{2, 30, 0}}}, {10, 200, {{2, 20, 0}}}, {10, 100, {{2, 10, 0}}}};
	ParkourRun run{50, &chests};
};
}

TEST_F(ParkourRunTest, ProtectedPowerIgnoresHitsButStillDrains)
{
	// 900 a second for 2 seconds is 1800, which counts as a distance of 18, so 100 units make one.
	run.advance(2, 900);
	EXPECT_DOUBLE_EQ(run.getPower(), 48);
	EXPECT_DOUBLE_EQ(run.getDistance(), 18);

	run.powerChange(+10);
	EXPECT_EQ(run.getPower(), 50) << "the power never exceeds its limit";

	run.blockPowerLoss(the<GameClock>().timeSinceAppStart() + 4);
	run.powerChange(-15);
	run.advance(1, 900);
	EXPECT_EQ(run.getPower(), 49) << "a hit costs nothing while the power is held";

	the<GameClock>().tick(5);
	run.powerChange(-60);
	EXPECT_TRUE(run.isOver());

	run.restorePower();
	EXPECT_FALSE(run.isOver());
}

TEST_F(ParkourRunTest, RunEndsWhenTheScoreOpensTheLastChest)
{
	// A negative score must not count: with it, 94 + 101 = 195 would miss the chest at 200 below.
	run.addScore(-5);
	run.addScore(99);
	EXPECT_TRUE(run.getRewards().empty());

	run.addScore(101); // opens two chests at once
	ASSERT_EQ(run.getRewards().size(), 2u);
	EXPECT_EQ(run.getRewards()[0].num, 10) << "the lowest chest opens first";
	EXPECT_FALSE(run.isOver());

	run.addScore(1000);
	EXPECT_EQ(run.getScore(), 300);
	EXPECT_TRUE(run.isOver());

	ParkourRun bare(50, nullptr);
	bare.addScore(5000);
	EXPECT_EQ(bare.getScore(), 1000);
	EXPECT_TRUE(bare.isOver() && bare.getRewards().empty());
}
