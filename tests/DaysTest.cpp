#include "GameTest.h"
#include "core/Enums.h"
#include "gameserver/Modes.h"

TEST_F(GameTest, ServerDayCanBeShortenedToMinutes)
{
	enterGame();
	auto &clock = the<WallClock>();
	auto &days = the<Days>();
	const auto fights = [&]() -> uint8_t & {
		return server().findPlayerByName("灯影")->dailyData<ModeTimes>().remaining[FunctionIDS::Ring];
	};
	const uint8_t all = fights()--;
	days.setDayLength(10);
	const double midnight = days.realSecondsUntil(0);
	EXPECT_LE(midnight, 600);
	EXPECT_NEAR(std::fmod(days.realSecondsUntil(12) - midnight + 600, 600), 300, 1);
	clock.advance(midnight - 1);
	EXPECT_EQ(fights(), all - 1);
	const int before = days.date().tm_wday;
	clock.advance(2);
	EXPECT_EQ(fights(), all);
	EXPECT_EQ(days.date().tm_wday, (before + 1) % 7);
	EXPECT_EQ(days.date().tm_hour, 0);
}

TEST_F(GameTest, DayNumbersContinueOverTheNewYear)
{
	constexpr int MONDAY = 1798459200, DAY = 86400; // the last Monday of 2026; seconds per day
	const auto &days = the<Days>();
	the<WallClock>().setTime(MONDAY);
	const int monday = days.dayNumber();
	EXPECT_EQ(monday % 7, 0);
	for(int day = 0; day < 7; day++) {
		the<WallClock>().setTime(MONDAY + day * DAY);
		EXPECT_EQ(days.dayNumber(), monday + day);
	}
}
