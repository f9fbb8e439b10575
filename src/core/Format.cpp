#include "core/Format.h"
#include <charconv>
#include <cstdio>

namespace {
bool isFlagOrDigit(char c)
{
	return (c >= '0' && c <= '9') || c == '.' || c == '-' || c == '+';
}

// Returns the placeholder that begins at this percent sign, for example "%.2f". Empty if there is none.
std::string_view findPlaceholder(std::string_view pattern, size_t sign)
{
	constexpr size_t LONGEST = 8;
	size_t end = sign + 1;
	while(end < pattern.size() && end - sign < LONGEST && isFlagOrDigit(pattern[end]))
		end++;
	if(end >= pattern.size() || std::string_view("sdifu").find(pattern[end]) == std::string_view::npos)
		return {};
	return pattern.substr(sign, end + 1 - sign);
}
}

void Value::appendTo(std::string &out, std::string_view placeholder) const
{
	const std::string flags(placeholder.substr(1, placeholder.size() - 2));
	const bool real = placeholder.back() == 'f';
	char digits[400];
	int length = 0;
	if(kind == Kind::text)
		out += text;
	else if(real && !flags.empty())
		length =
			std::snprintf(digits, sizeof digits, ("%" + flags + "f").c_str(), kind == Kind::real ? this->real : whole);
	else if(kind == Kind::whole)
		length = std::snprintf(digits, sizeof digits, ("%" + flags + "lld").c_str(), static_cast<long long>(whole));
	else
		out += numberToText(this->real);
	out.append(digits, std::clamp<int>(length, 0, sizeof digits - 1));
}

std::string fillPlaceholders(std::string_view pattern, std::initializer_list<Value> values)
{
	std::string out;
	auto value = values.begin();
	for(size_t i = 0; i < pattern.size(); i++) {
		if(pattern[i] != '%') {
			out += pattern[i];
			continue;
		}
		const std::string_view place = findPlaceholder(pattern, i);
		if(pattern.substr(i, 2) == "%%") {
			out += '%';
			i++;
		} else if(!place.empty() && value != values.end()) {
			value++->appendTo(out, place);
			i += place.size() - 1;
		} else {
			out += '%';
		}
	}
	return out;
}

std::string numberToText(double number)
{
	char digits[400];
	const auto end = std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed).ptr;
	return {digits, end};
}
