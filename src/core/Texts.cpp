/*
 * Takes texts apart, cleans them and converts them for URLs, byte by byte and without shared
 * state. urlencode and urldecode belong together: encoding a text and decoding the result gives
 * the text back. encodeUrlValue is for values that may be partly encoded already, so it lets
 * existing escapes through.
 */
#include "core/Texts.h"

std::vector<std::string> split(std::string_view text, std::string_view separators)
{
	std::vector<std::string> fields;
	size_t start = text.find_first_not_of(separators);
	while(start != text.npos) {
		const size_t end = text.find_first_of(separators, start);
		fields.emplace_back(text.substr(start, end - start));
		// After the last field `end` is npos: the substr above took the rest of the text, and this
		// search finds nothing, which ends the loop.
		start = text.find_first_not_of(separators, end);
	}
	return fields;
}

std::vector<std::string> split_2(std::string_view text, std::string_view separator)
{
	std::vector<std::string> fields;
	if(separator.empty())
		return fields;

	size_t start = 0;
	size_t end = text.find(separator);
	while(end != text.npos) {
		fields.emplace_back(text.substr(start, end - start));
		start = end + separator.size();
		end = text.find(separator, start);
	}
	// The rest counts as a field even if it is empty: "a,,b," split at "," gives "a", "", "b" and
	// "", and an empty text gives one empty field.
	fields.emplace_back(text.substr(start));
	return fields;
}

std::string trim(std::string_view text)
{
	constexpr std::string_view BLANKS = " \t\r\n\v\f";
	const size_t first = text.find_first_not_of(BLANKS);
	if(first == text.npos)
		return "";
	const size_t last = text.find_last_not_of(BLANKS);
	return std::string(text.substr(first, last - first + 1));
}

std::string unescapeLineBreaks(std::string text)
{
	size_t position = text.find("\\n");
	while(position != text.npos) {
		text.replace(position, 2, 1, '\n');
		position = text.find("\\n", position + 1);
	}
	return text;
}

namespace {
bool isLetterOrDigit(unsigned char byte) // of the English alphabet
{
	// std::isalnum depends on the locale, so bytes from 128 up, which are parts of longer UTF-8
	// characters, are ruled out first.
	return byte < 128 && std::isalnum(byte);
}

std::string percentEncode(unsigned char byte)
{
	constexpr char HEX[] = "0123456789ABCDEF";
	return {'%', HEX[byte >> 4], HEX[byte & 15]};
}

bool isEscaped(std::string_view text) // whether the text begins with an encoded byte, such as %20
{
	const auto isHex = [](char c) { return std::isxdigit(static_cast<unsigned char>(c)); };
	return text.size() > 2 && text[0] == '%' && isHex(text[1]) && isHex(text[2]);
}
}

std::string encodeUrlValue(std::string_view text)
{
	constexpr std::string_view HARMLESS_SYMBOLS = "-._~,:!*@$()"; // servers read a plus as a blank
	std::string encoded;
	for(size_t i = 0; i < text.size(); i++) {
		const bool isHarmless = isLetterOrDigit(text[i]) || HARMLESS_SYMBOLS.find(text[i]) != HARMLESS_SYMBOLS.npos;
		// A percent sign stays if two hex digits follow, otherwise it is encoded: "%20" is kept,
		// "5%" becomes "5%25".
		if(isHarmless || isEscaped(text.substr(i)))
			encoded += text[i];
		else
			encoded += percentEncode(text[i]);
	}
	return encoded;
}

std::string urlencode(std::string_view text)
{
	std::string encoded;
	for(const char c : text) {
		if(c == ' ')
			encoded += '+';
		else if(c == '\n')
			encoded += "%0D%0A";
		else if(isLetterOrDigit(c) || c == '.' || c == '-')
			encoded += c;
		else
			encoded += percentEncode(c);
	}
	return encoded;
}

std::string urldecode(std::string_view text)
{
	std::string decoded;
	for(size_t i = 0; i < text.size(); i++) {
		// isEscaped has checked both digits, so stoi can't throw: "%41" gives 65, the letter A. A
		// percent sign without two hex digits is kept.
		if(isEscaped(text.substr(i))) {
			const std::string digits(text.substr(i + 1, 2));
			decoded += static_cast<char>(std::stoi(digits, nullptr, 16));
			i += 2;
		} else {
			decoded += text[i] == '+' ? ' ' : text[i];
		}
	}

	// Line breaks become a single character.
	size_t position = decoded.find("\r\n");
	while(position != decoded.npos) {
		decoded.erase(position, 1);
		position = decoded.find("\r\n", position);
	}
	return decoded;
}

std::string table_to_url_string(const std::vector<std::pair<std::string, std::string>> &entries)
{
	std::string query;
	for(auto &[key, value] : entries)
		query += (query.empty() ? "" : "&") + key + "=" + value;
	return query;
}

std::string dirname(std::string path)
{
	const size_t slash = path.find_last_of('/');
	path.erase(slash == path.npos ? 0 : slash);
	return path.empty() ? "." : path;
}

int UTF8WordCount(std::string_view text)
{
	// Bytes of the form 10xxxxxx continue a character and aren't counted: "é" is C3 A9, and just
	// C3 counts.
	const auto beginsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
	return std::count_if(text.begin(), text.end(), beginsCharacter);
}
