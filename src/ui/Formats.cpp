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
	const int64_t whole = seconds;
	return {whole / DAY, whole % DAY / HOUR, whole % HOUR / MINUTE, std::fmod(seconds, MINUTE)};
}

TimeParts seconds_to_HMS(double seconds)
{
	const int64_t whole = seconds;
	return {0, whole / HOUR, whole / MINUTE % 60, static_cast<double>(whole % MINUTE)};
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
	const int tenths = (seconds - std::trunc(seconds)) * 10;
	return format_time1(seconds) + fillPlaceholders(":%.2d", {tenths});
}

std::string format_currency_num(int64_t amount)
{
	constexpr int64_t TEN_THOUSAND = 10000, HUNDRED_MILLION = 100000000;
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
	return quality >= 0 && quality < static_cast<int>(std::size(COLORS)) ? COLORS[quality] : Color::WHITE;
}

int get_equip_cell(int subtype)
{
	return subtype >= 20 && subtype <= 93 ? subtype / 10 : 0;
}

std::vector<int> value_to_digit_table(double number, int width)
{
	std::vector<int> digits;
	for(int64_t left = number; width > 0 ? static_cast<int>(digits.size()) < width : left > 0 || digits.empty();
		left /= 10)
		digits.push_back(left % 10);
	std::reverse(digits.begin(), digits.end());
	return digits;
}

std::string_view truncateUTF8String(std::string_view text, size_t bytes)
{
	if(text.size() <= bytes)
		return text;
	while(bytes > 0 && (text[bytes] & 0xC0) == 0x80)
		bytes--;
	return text.substr(0, bytes);
}

TimeSpan timediff(int64_t later, int64_t earlier)
{
	const std::time_t ends[] = {later, earlier};
	std::tm to{}, from{};
	localtime_r(&ends[0], &to);
	localtime_r(&ends[1], &from);
	to.tm_hour += (from.tm_isdst > 0) - (to.tm_isdst > 0);
	const auto month = std::chrono::year(from.tm_year + 1900) / (from.tm_mon + 1) / std::chrono::last;
	int borrowed = 0;
	const auto field = [&](int high, int low, int base) {
		int left = high - low - borrowed;
		borrowed = left < 0;
		return borrowed ? left + base : left;
	};
	TimeSpan span;
	span.sec = field(to.tm_sec, from.tm_sec, 60);
	span.min = field(to.tm_min, from.tm_min, 60);
	span.hour = field(to.tm_hour, from.tm_hour, 24);
	span.day = field(to.tm_mday, from.tm_mday, static_cast<unsigned>(month.day()));
	span.month = field(to.tm_mon, from.tm_mon, 12);
	span.year = field(to.tm_year, from.tm_year, 0);
	return span;
}
