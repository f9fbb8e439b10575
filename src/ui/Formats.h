#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Formats for times, amounts and type names, shared by all screens.

struct TimeParts {
	int64_t days = 0, hours = 0, minutes = 0;
	double seconds = 0;
};
TimeParts seconds_to_DHMS(double seconds); // the seconds keep their fraction
TimeParts seconds_to_HMS(double seconds); // hours may exceed 24
TimeParts seconds_to_MS(double seconds); // whole hours are dropped

std::string format_time(double seconds); // 01:02:05
std::string format_time1(double seconds); // 02:05; whole hours are dropped
std::string format_time_millsec(double seconds); // 01:05:03 for minutes, seconds and tenths

std::string format_currency_num(int64_t amount); // digits up to 100000, then 10万, and 10亿 above 1000000000

std::string levelText(int level); // 12级
std::string getCareerStr(int career);
Rgb getRGBColorByQuality(int quality); // a pure colour; for labels, convert it with `onInk` or `onPaper`
// The number of the equipment slot for a GoodsRow::subtype. 0 for weapons, and for goods that can't be worn.
int get_equip_cell(int subtype);

// The decimal digits, highest first. With a width, exactly that many digits: padded with zeros or cut off at the front.
std::vector<int> value_to_digit_table(double number, int width = 0);
// At most `bytes` long, without splitting a character.
std::string_view truncateUTF8String(std::string_view text, size_t bytes);

// The difference between two times in calendar units, by local time.
struct TimeSpan {
	int sec = 0, min = 0, hour = 0, day = 0, month = 0, year = 0;
};
TimeSpan timediff(int64_t later, int64_t earlier);
