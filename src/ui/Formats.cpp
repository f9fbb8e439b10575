/*
 * Turns raw seconds, amounts, type numbers and timestamps into parts, texts and colours for
 * display, and keeps no state between calls. The clock texts share one split: `seconds_to_MS`
 * clears the hours of `seconds_to_HMS`, and the format functions build on these two, so a change
 * to the split shows in all of them. Numbers outside the known careers, qualities or equipment
 * slots get a neutral fallback instead of an error.
 */
#include "ui/Formats.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include <chrono>
#include <ctime>

namespace {
constexpr int64_t MINUTE = 60, HOUR = 3600, DAY = 86400;
}

TimeParts seconds_to_DHMS(double seconds)
{
	// Cuts off the fraction for the integer divisions; the seconds use the original value to keep
	// it. 90061.5 gives 1 day, 1 hour, 1 minute and 1.5 seconds.
	const int64_t wholeSeconds = seconds;
	return {.days = wholeSeconds / DAY,
			.hours = wholeSeconds % DAY / HOUR,
			.minutes = wholeSeconds % HOUR / MINUTE,
			.seconds = std::fmod(seconds, MINUTE)};
}

TimeParts seconds_to_HMS(double seconds)
{
	const int64_t wholeSeconds = seconds;
	// The hours have no upper limit, as nothing is carried into days: 90000 gives 25 hours.
	return {.hours = wholeSeconds / HOUR,
			.minutes = wholeSeconds / MINUTE % 60,
			.seconds = static_cast<double>(wholeSeconds % MINUTE)};
}

TimeParts seconds_to_MS(double seconds)
{
	TimeParts parts = seconds_to_HMS(seconds);
	parts.hours = 0;
	return parts;
}

std::string format_time(double seconds)
{
	const TimeParts time = seconds_to_HMS(seconds);
	return fillPlaceholders("%.2d:%.2d:%.2d", {time.hours, time.minutes, static_cast<int>(time.seconds)});
}

std::string format_time1(double seconds)
{
	const TimeParts time = seconds_to_MS(seconds);
	return fillPlaceholders("%.2d:%.2d", {time.minutes, static_cast<int>(time.seconds)});
}

std::string format_time_millsec(double seconds)
{
	// Truncated, not rounded: 9.99 gives 9 tenths. Rounding could give 10, which nothing carries
	// into the seconds.
	const int tenths = (seconds - std::trunc(seconds)) * 10;
	return format_time1(seconds) + fillPlaceholders(":%.2d", {tenths});
}

std::string format_currency_num(int64_t amount)
{
	constexpr int64_t TEN_THOUSAND = 10000, HUNDRED_MILLION = 100000000;
	// The limits are exclusive and the division drops the rest: 100000 stays in digits, while
	// 199999 becomes 19 and the unit.
	if(amount > 10 * HUNDRED_MILLION)
		return std::to_string(amount / HUNDRED_MILLION) + text("common.one_hundred_million");
	if(amount > 10 * TEN_THOUSAND)
		return std::to_string(amount / TEN_THOUSAND) + text("common.ten_thousand");
	return std::to_string(amount);
}

std::string levelText(int level)
{
	return std::to_string(level) + text("common.level");
}

std::string getCareerStr(int career)
{
	switch(career) {
	case Career::eSpear: return text("career.eSpear");
	case Career::eSword: return text("career.eSword");
	case Career::eFefan: return text("career.eFefan");
	default: return text("career.unknown");
	}
}

Rgb getRGBColorByQuality(int quality)
{
	constexpr Rgb COLORS[] = {Color::WHITE,	 Color::GREEN, Color::BLUE,	  Color::PURPLE,
							  Color::GOLDEN, Color::RED,   Color::DARKRED};
	// The quality is the index into the table, so the order of the colours matters.
	const bool isKnown = quality >= 0 && quality < static_cast<int>(std::size(COLORS));
	return isKnown ? COLORS[quality] : Color::WHITE;
}

int get_equip_cell(int subtype)
{
	constexpr int FIRST_HAT = 20, LAST_BELT = 93; // the tens digit is the slot
	// For example, 35 gives slot 3, while 19 and 94 give 0.
	return subtype >= FIRST_HAT && subtype <= LAST_BELT ? subtype / 10 : 0;
}

std::vector<int> value_to_digit_table(double number, int width)
{
	std::vector<int> digits; // the lowest first
	int64_t rest = number;
	const auto isComplete = [&] {
		if(width > 0)
			return static_cast<int>(digits.size()) >= width;
		// At least one digit is needed, so that 0 gives {0} and not an empty list.
		return rest <= 0 && !digits.empty();
	};
	while(!isComplete()) {
		digits.push_back(rest % 10);
		rest /= 10;
	}
	std::reverse(digits.begin(), digits.end());
	return digits;
}

std::string_view truncateUTF8String(std::string_view text, size_t bytes)
{
	if(text.size() <= bytes)
		return text;
	// Bytes of the form 10xxxxxx continue a character. The test looks at the first byte to be
	// dropped: with two characters of 3 bytes and a limit of 4, the cut moves back to 3.
	const auto isInsideCharacter = [&](size_t position) { return (text[position] & 0xC0) == 0x80; };
	while(bytes > 0 && isInsideCharacter(bytes))
		bytes--;
	return text.substr(0, bytes);
}

TimeSpan timediff(int64_t later, int64_t earlier)
{
	const std::time_t laterTime = later, earlierTime = earlier;
	std::tm end{}, start{};
	localtime_r(&laterTime, &end);
	localtime_r(&earlierTime, &start);
	// From noon in summer time to noon in winter time, one hour more has passed than the clocks
	// show.
	end.tm_hour += (start.tm_isdst > 0) - (end.tm_isdst > 0); // correct for a change of daylight saving time

	const auto startMonth = std::chrono::year(start.tm_year + 1900) / (start.tm_mon + 1) / std::chrono::last;
	const int daysInStartMonth = static_cast<unsigned>(startMonth.day());

	// Subtracts one unit after the other, the smallest first. A negative difference borrows from the next larger unit.
	int borrowed = 0;
	const auto subtract = [&](int endValue, int startValue, int unitsInNextLarger) {
		const int difference = endValue - startValue - borrowed;
		borrowed = difference < 0 ? 1 : 0;
		return borrowed ? difference + unitsInNextLarger : difference;
	};
	TimeSpan span;
	span.sec = subtract(end.tm_sec, start.tm_sec, 60);
	span.min = subtract(end.tm_min, start.tm_min, 60);
	span.hour = subtract(end.tm_hour, start.tm_hour, 24);
	// A borrowed month counts as long as the start month: from January 31 to March 1, the days are
	// 1 - 31 + 31 = 1 and the months 2 - 0 - 1 = 1.
	span.day = subtract(end.tm_mday, start.tm_mday, daysInStartMonth);
	span.month = subtract(end.tm_mon, start.tm_mon, 12);
	// No larger unit is left to borrow from, so the year turns negative if `later` is before
	// `earlier`.
	span.year = subtract(end.tm_year, start.tm_year, 0);
	return span;
}
