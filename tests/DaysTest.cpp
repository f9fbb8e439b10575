/*
 * Moves the wall clock and checks that the server's calendar follows: daily counts and weekday
 * change at midnight, and day numbers have no gap at New Year.
 */
#include "GameTest.h"
#include "core/Enums.h"
#include "gameserver/Modes.h"

TEST_F(GameTest, ServerDayCanBeShortenedToMinutes)
{
	enterGame();
	auto &clock = the<WallClock>();
	auto &days = the<Days>();
	const auto fightsLeft = [&]() -> uint8_t & {
		return server().findPlayerByName("灯影")->dailyData<ModeTimes>().remaining[FunctionIDS::Ring];
	};
	const uint8_t fightsPerDay = fightsLeft();
	fightsLeft()--;

	days.setDayLength(10);
	const double secondsToMidnight = days.realSecondsUntil(0);
	EXPECT_LE(secondsToMidnight, 600);
	// Noon is 300 s before or after the next midnight, whichever comes first. Adding 600 makes
	// both cases positive: 900 and 300 both leave 300.
	EXPECT_NEAR(std::fmod(days.realSecondsUntil(12) - secondsToMidnight + 600, 600), 300, 1);

	clock.advance(secondsToMidnight - 1);
	EXPECT_EQ(fightsLeft(), fightsPerDay - 1);
	const int oldWeekday = days.date().tm_wday;
	clock.advance(2);
	EXPECT_EQ(fightsLeft(), fightsPerDay);
	EXPECT_EQ(days.date().tm_wday, (oldWeekday + 1) % 7);
	EXPECT_EQ(days.date().tm_hour, 0);
}

TEST_F(GameTest, DayNumbersContinueOverTheNewYear)
{
	constexpr int MONDAY = 1798459200, DAY = 86400; // the last Monday of 2026; seconds per day
	const auto &days = the<Days>();
	the<WallClock>().setTime(MONDAY);
	const int monday = days.dayNumber();
	EXPECT_EQ(monday % 7, 0);
	// Monday is December 28, so day 4 is already January 1.
	for(int day = 0; day < 7; day++) {
		the<WallClock>().setTime(MONDAY + day * DAY);
		EXPECT_EQ(days.dayNumber(), monday + day);
	}
}
