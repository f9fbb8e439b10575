#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// How all screens write times, amounts and names of kinds.

struct TimeParts {
	int64_t days = 0, hours = 0, minutes = 0;
	double seconds = 0;
};
TimeParts seconds_to_DHMS(double seconds); // the seconds keep their fraction
TimeParts seconds_to_HMS(double seconds); // hours run past a day
TimeParts seconds_to_MS(double seconds); // whole hours are dropped

std::string format_time(double seconds); // 01:02:05
std::string format_time1(double seconds); // 02:05, without its hours
std::string format_time_millsec(double seconds); // 01:05:03, the last two the tenths

std::string format_currency_num(int64_t amount); // 100000, then 10万, above 1000000000 10亿

std::string levelText(int level); // 12级
std::string getCareerStr(int career);
Rgb getRGBColorByQuality(int quality); // pure; `onInk` and `onPaper` tell how labels show it
int get_equip_cell(int subtype); // the slot of equipment other than weapons, 0 for what is none

// Decimal digits, the highest first; with a width just as many, filled with zeros or cut in front.
std::vector<int> value_to_digit_table(double number, int width = 0);
std::string_view truncateUTF8String(std::string_view text, size_t bytes); // at most so many, of whole characters

// From the earlier second time to the first in calendar fields, by local time.
struct TimeSpan {
	int sec = 0, min = 0, hour = 0, day = 0, month = 0, year = 0;
};
TimeSpan timediff(int64_t later, int64_t earlier);
