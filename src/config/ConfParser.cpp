/*
 * Splits INI text into sections of unconverted values and converts a value only when it is asked
 * for. load reads a file and passes it to parse, which cuts the text into lines, lets split
 * separate key and value, and stores them by section. The getters look a text up with findRawText,
 * and except for getRawText they try asNumber on it, so the same entry can be read as a number, a
 * flag or a text. The dialect matters only while parsing.
 */
#include "config/ConfParser.h"
#include "core/Format.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include <charconv>

namespace {
bool isControl(char c)
{
	return static_cast<unsigned char>(c) < 32 || c == 127;
}

bool isKeyChar(char c)
{
	return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-';
}

bool isBlank(char c)
{
	return c == ' ' || c == '\t';
}

std::string_view withoutBlanks(std::string_view text)
{
	while(!text.empty() && isBlank(text.front()))
		text.remove_prefix(1);
	while(!text.empty() && isBlank(text.back()))
		text.remove_suffix(1);
	return text;
}

// Accepts blanks around the number, one sign, and decimal or 0x notation: " -0x10 " gives -16. The
// number must reach the end of the text, so "12px" gives nothing, and neither does a number that
// overflows.
std::optional<double> asNumber(std::string_view text)
{
	text = withoutBlanks(text);
	const bool isNegative = text.starts_with('-');
	if(isNegative || text.starts_with('+'))
		text.remove_prefix(1);
	// std::from_chars would also accept "inf", "nan" and a second minus sign, so the number must
	// start with a digit or a point.
	if(text.empty() || !(std::isdigit(static_cast<unsigned char>(text.front())) || text.front() == '.'))
		return {};

	double number = 0;
	const char *end = text.data() + text.size();
	std::from_chars_result result;
	if(text.starts_with("0x") || text.starts_with("0X")) {
		uint64_t hexadecimal = 0;
		result = std::from_chars(text.data() + 2, end, hexadecimal, 16);
		number = hexadecimal;
	} else {
		result = std::from_chars(text.data(), end, number);
	}
	if(result.ec != std::errc() || result.ptr != end)
		return {};
	return isNegative ? -number : number;
}

ConfParser::Value converted(std::string_view text)
{
	// The words must match exactly: "true" becomes a bool, but "true " stays a text, including its
	// blank.
	if(const auto number = asNumber(text))
		return *number;
	if(text == "true" || text == "false")
		return text == "true";
	return std::string(text);
}

struct KeyLine {
	std::string_view key, value;
};

// Returns the length of the key at the beginning of a line.
size_t findKeyEnd(std::string_view line, ConfParser::Dialect dialect)
{
	size_t end = 0;
	if(dialect == ConfParser::Dialect::client) {
		while(end < line.size() && isKeyChar(line[end]))
			end++;
		return end;
	}

	// Only the text before the first blank can belong to the key. If this text contains a "=", the key ends before the
	// last "=". A "=" at the end of the line doesn't count.
	while(end < line.size() && !isBlank(line[end]))
		end++;
	// In "a=b=c d" the blank is at 5 and the last "=" before it at 3, so the key is "a=b" and the
	// value "c d". In an empty line, size() - 1 wraps around to a huge number, and std::min picks
	// `end`, which is 0.
	const size_t equalsSign = line.substr(0, std::min(end, line.size() - 1)).rfind('=');
	const bool hasEqualsSign = equalsSign != line.npos && equalsSign > 0;
	return hasEqualsSign ? equalsSign : end;
}

// Returns an empty key if the line has no key or no value.
KeyLine split(std::string_view line, ConfParser::Dialect dialect)
{
	const size_t keyEnd = findKeyEnd(line, dialect);
	const auto isSkipped = [&](char c) {
		return c == ' ' || (c == '\t' && dialect == ConfParser::Dialect::battleServer);
	};
	size_t equalsSign = keyEnd;
	while(equalsSign < line.size() && isSkipped(line[equalsSign]))
		equalsSign++;

	const bool hasEqualsSign = equalsSign < line.size() && line[equalsSign] == '=';
	// A line such as "x=" has no value, so it neither adds an entry nor replaces an earlier one.
	const bool hasValue = hasEqualsSign && equalsSign + 1 < line.size();
	if(keyEnd == 0 || !hasValue)
		return {};
	return {line.substr(0, keyEnd), line.substr(equalsSign + 1)};
}
}

ConfParser ConfParser::load(const std::string &path)
{
	const auto text = the<Files>().read(path);
	return text ? parse(*text, the<ConfDialect>().used) : ConfParser();
}

ConfParser ConfParser::parse(std::string_view text, Dialect dialect)
{
	ConfParser parser;
	Section *section = nullptr;
	const auto endsLine = [&](char c) { return dialect == Dialect::client ? isControl(c) : c == '\n'; };
	while(!text.empty()) {
		const size_t length = std::find_if(text.begin(), text.end(), endsLine) - text.begin();
		std::string_view line = text.substr(0, length);
		text.remove_prefix(std::min(text.size(), length + 1));
		if(dialect == Dialect::battleServer && line.ends_with('\r'))
			line.remove_suffix(1);

		// The first "]" must be the last character. "[]" and "[a] " are no sections, so keys after
		// them still go to the previous section.
		const bool isSection = line.size() > 2 && line.front() == '[' && line.find(']') == line.size() - 1;
		if(isSection) {
			const std::string name(line.substr(1, line.size() - 2));
			// A repeated section continues the existing one and is listed once. `section` stays
			// valid because a std::map doesn't move its entries.
			const auto [entry, isNew] = parser.data.try_emplace(name);
			if(isNew)
				parser.sectionNames.push_back(name);
			section = &entry->second;
		}

		const KeyLine parts = split(line, dialect);
		// Keys before the first section are dropped. A repeated key takes the later value, on
		// which GameCfg::load relies.
		if(section && !parts.key.empty())
			section->insert_or_assign(std::string(parts.key), parts.value);
	}
	return parser;
}

const std::string *ConfParser::findRawText(std::string_view section, std::string_view key) const
{
	const auto keys = data.find(section);
	if(keys == data.end())
		return nullptr;
	const auto value = keys->second.find(key);
	return value == keys->second.end() ? nullptr : &value->second;
}

std::optional<ConfParser::Value> ConfParser::getValue(std::string_view section, std::string_view key) const
{
	const std::string *text = findRawText(section, key);
	if(!text)
		return {};
	return converted(*text);
}

std::string ConfParser::getString(std::string_view section, std::string_view key, std::string_view defaultValue) const
{
	const std::string *text = findRawText(section, key);
	if(!text)
		return std::string(defaultValue);
	const auto number = asNumber(*text);
	return number ? numberToText(*number) : *text;
}

std::string ConfParser::getRawText(std::string_view section, std::string_view key) const
{
	const std::string *text = findRawText(section, key);
	return text ? std::string(withoutBlanks(*text)) : std::string();
}

double ConfParser::getNumber(std::string_view section, std::string_view key, double defaultValue) const
{
	const std::string *text = findRawText(section, key);
	// A text that isn't a number gives the default, just like a missing key.
	return text ? asNumber(*text).value_or(defaultValue) : defaultValue;
}

bool ConfParser::getBool(std::string_view section, std::string_view key, bool defaultValue) const
{
	const std::string *text = findRawText(section, key);
	if(!text)
		return defaultValue;
	// An empty optional is unequal to 0, so "no" gives true, while "0", "0x0" and " 0.0" give
	// false.
	return *text != "false" && asNumber(*text) != 0; // any other text counts as true
}
