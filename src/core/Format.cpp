/*
 * Builds texts from patterns without ever handing a pattern itself to `snprintf`.
 * `fillPlaceholders` walks through the pattern, lets `findPlaceholder` cut out each placeholder
 * and passes it to the next value. The kind of the value, not the letter, then decides how it is
 * printed; the letter matters only for numbers.
 */
#include "core/Format.h"
#include <charconv>
#include <cstdio>

namespace {
bool isFlagOrDigit(char c)
{
	return (c >= '0' && c <= '9') || c == '.' || c == '-' || c == '+';
}

// Returns the placeholder that begins at this percent sign, for example "%.2f". Empty if there is none.
std::string_view findPlaceholder(std::string_view pattern, size_t percentSign)
{
	// Includes the percent sign, so at most 7 flags or digits fit.
	constexpr size_t MAX_LENGTH = 8; // without the letter at its end
	constexpr std::string_view LETTERS = "sdifu";
	size_t end = percentSign + 1;
	while(end < pattern.size() && end - percentSign < MAX_LENGTH && isFlagOrDigit(pattern[end]))
		end++;
	if(end >= pattern.size() || LETTERS.find(pattern[end]) == LETTERS.npos)
		return {};
	return pattern.substr(percentSign, end + 1 - percentSign);
}
}

void Value::appendTo(std::string &out, std::string_view placeholder) const
{
	if(kind == Kind::text) {
		out += text;
		return;
	}

	const std::string flags(placeholder.substr(1, placeholder.size() - 2)); // between the percent sign and the letter
	// Only "f" with flags forces decimals: "%.2f" turns the whole number 5 into "5.00", but "%f"
	// gives "5", and "%d" prints 2.5 as "2.5".
	const bool hasFixedDecimals = placeholder.back() == 'f' && !flags.empty();
	if(kind == Kind::real && !hasFixedDecimals) {
		out += numberToText(real);
		return;
	}

	char digits[400];
	int length = 0;
	if(hasFixedDecimals) {
		const double number = kind == Kind::real ? real : whole;
		length = std::snprintf(digits, sizeof digits, ("%" + flags + "f").c_str(), number);
	} else {
		length = std::snprintf(digits, sizeof digits, ("%" + flags + "lld").c_str(), static_cast<long long>(whole));
	}
	// `snprintf` returns the length that it needed, not what it wrote: "%500d" gives 500, but the
	// buffer holds only 399 characters. Failure gives a negative number, which appends nothing.
	out.append(digits, std::clamp<int>(length, 0, sizeof digits - 1));
}

std::string fillPlaceholders(std::string_view pattern, std::initializer_list<Value> values)
{
	std::string result;
	auto nextValue = values.begin();
	for(size_t i = 0; i < pattern.size(); i++) {
		if(pattern[i] != '%') {
			result += pattern[i];
			continue;
		}

		const std::string_view placeholder = findPlaceholder(pattern, i);
		if(pattern.substr(i, 2) == "%%") {
			result += '%';
			i++;
		} else if(!placeholder.empty() && nextValue != values.end()) {
			nextValue->appendTo(result, placeholder);
			nextValue++;
			// One less than the length, since the loop itself adds 1.
			i += placeholder.size() - 1;
		} else {
			// The rest of an unfilled placeholder follows as ordinary characters.
			result += '%';
		}
	}
	return result;
}

std::string numberToText(double number)
{
	// Enough for every finite double: at most 309 digits before the point, or about 325 after it.
	char digits[400];
	const auto end = std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed).ptr;
	return {digits, end};
}
