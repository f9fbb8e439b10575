/*
 * Pins down how durations, amounts, digits and combat power become the texts and numbers that are
 * shown. Many values lie on both sides of a limit, where the form of the result changes. The tests
 * share nothing but the game's files, which the fixture selects.
 */
#include "ui/Formats.h"
#include "net/messages/pt_12.h"
#include "ui/ArtNum.h"
#include "ui/CombatPower.h"
#include "ui/UiFiles.h"
#include <gtest/gtest.h>

class FormatsTest : public testing::Test {
protected:
	// `run` is a member and therefore exists before this body selects the files.
	FormatsTest() { useGameFiles(); }
	Runtime run;
};

TEST_F(FormatsTest, FormatsDurations)
{
	const double duration = 3600 + 2 * 60 + 5;
	EXPECT_EQ(format_time(duration), "01:02:05");
	EXPECT_EQ(format_time(360000), "100:00:00");
	EXPECT_EQ(format_time1(duration), "02:05");
	// 65.37 seconds are 1 minute, 5 seconds and 3 whole tenths, so the last field holds tenths.
	EXPECT_EQ(format_time_millsec(65.37), "01:05:03");
	const TimeParts parts = seconds_to_DHMS(2 * 86400 + duration + 0.5);
	EXPECT_EQ(parts.days, 2);
	EXPECT_EQ(parts.hours, 1);
	EXPECT_EQ(parts.minutes, 2);
	EXPECT_EQ(parts.seconds, 5.5);
}

// From 29 February 09:00:10 to 1 May 08:00:05, so that each field has to borrow from the next.
TEST_F(FormatsTest, CalculatesTheDifferenceBetweenDates)
{
	// Takes its own copy, since `mktime` writes normalized fields back through the pointer.
	const auto toTime = [](std::tm fields) { return std::mktime(&fields); };
	const auto start = toTime({.tm_sec = 10, .tm_hour = 9, .tm_mday = 29, .tm_mon = 1, .tm_year = 124});
	const auto end = toTime({.tm_sec = 5, .tm_hour = 8, .tm_mday = 1, .tm_mon = 4, .tm_year = 124});
	const TimeSpan span = timediff(end, start);
	EXPECT_EQ(span.sec, 55);
	EXPECT_EQ(span.min, 59);
	EXPECT_EQ(span.hour, 22);
	// 1 - 29, less the day that the hours borrowed, gives -29, and the 29 days of February 2024
	// raise it to 0.
	EXPECT_EQ(span.day, 0);
	EXPECT_EQ(span.month, 2);
	EXPECT_EQ(span.year, 0);
}

TEST_F(FormatsTest, LargeAmountsAreAbbreviated)
{
	EXPECT_EQ(format_currency_num(0), "0");
	EXPECT_EQ(format_currency_num(100000), "100000");
	// A unit is used only above its limit, and the rest is cut off: 100001 / 10000 gives 10.
	EXPECT_EQ(format_currency_num(100001), "10万");
	EXPECT_EQ(format_currency_num(1000000000), "100000万");
	EXPECT_EQ(format_currency_num(1000000001), "10亿");
}

TEST_F(FormatsTest, SplitsNumbersIntoDigitsAndShortensTexts)
{
	using Digits = std::vector<int>;
	EXPECT_EQ(value_to_digit_table(0), Digits{0});
	EXPECT_EQ(value_to_digit_table(7.9), Digits{7});
	EXPECT_EQ(value_to_digit_table(5, 2), (Digits{0, 5}));
	EXPECT_EQ(value_to_digit_table(123, 2), (Digits{2, 3}));
	// The text has just two characters and is still cut, so the limit doesn't count characters.
	// One that doesn't fit is dropped whole.
	EXPECT_EQ(truncateUTF8String("a影", 2), "a");
	EXPECT_EQ(truncateUTF8String("hello", 10), "hello");
	EXPECT_EQ(truncateUTF8String("\x80\x80\x80", 2), ""); // invalid UTF-8: no character begins here
	EXPECT_EQ(getArtNum("common_zhandouli", 12)->children().size(), 2);
}

TEST_F(FormatsTest, CombatPowerRoundsEachAttributeUp)
{
	using namespace BattleAttribute;
	// Each 15 is rounded up to 2 on its own, and the incomplete "7" adds nothing.
	EXPECT_EQ(count_ba_attr_list_power(parsePairs<AttrValue>("1,15;1,15;7")), 4);
	EXPECT_EQ(count_ba_attr_list_power(std::map<int, int>{{crit, 3}, {force, 500}, {99, 1}}), 6);
	const auto list = parse_ba_list(DATA_BATTLE_ATTR{.hp = 10, .dodge = -1, .cursing = 2});
	ASSERT_EQ(list.size(), 2);
	EXPECT_EQ(count_ba_attr_list_power(list), 1 + 4);
	EXPECT_EQ(count_ba_attr_list_power3(parseAttrList2("hp 15, luck 9, crit 3, ap")), 2 + 6);
}
