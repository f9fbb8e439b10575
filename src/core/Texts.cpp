#include "core/Texts.h"

std::vector<std::string> split(std::string_view text, std::string_view separators)
{
	std::vector<std::string> fields;
	for(size_t start = text.find_first_not_of(separators); start != text.npos;) {
		const size_t end = text.find_first_of(separators, start);
		fields.emplace_back(text.substr(start, end - start));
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
	for(size_t end; (end = text.find(separator, start)) != text.npos; start = end + separator.size())
		fields.emplace_back(text.substr(start, end - start));
	fields.emplace_back(text.substr(start));
	return fields;
}

std::string trim(std::string_view text)
{
	constexpr std::string_view BLANKS = " \t\r\n\v\f";
	const size_t first = text.find_first_not_of(BLANKS);
	return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(BLANKS) - first + 1));
}

std::string unescapeLineBreaks(std::string text)
{
	for(size_t at = text.find("\\n"); at != text.npos; at = text.find("\\n", at + 1))
		text.replace(at, 2, 1, '\n');
	return text;
}

namespace {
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
	constexpr std::string_view HARMLESS = "-._~+,:!*@$()";
	std::string out;
	for(size_t i = 0; i < text.size(); i++) {
		const unsigned char byte = text[i];
		const bool stays = (byte < 128 && std::isalnum(byte)) || HARMLESS.find(text[i]) != HARMLESS.npos;
		out += stays || isEscaped(text.substr(i)) ? std::string(1, text[i]) : percentEncode(byte);
	}
	return out;
}

std::string urlencode(std::string_view text)
{
	std::string out;
	for(const char c : text) {
		const unsigned char byte = c;
		if(c == ' ')
			out += '+';
		else if(c == '\n')
			out += "%0D%0A";
		else if((byte < 128 && std::isalnum(byte)) || c == '.' || c == '-')
			out += c;
		else
			out += percentEncode(byte);
	}
	return out;
}

std::string urldecode(std::string_view text)
{
	std::string out;
	for(size_t i = 0; i < text.size(); i++) {
		const bool code = isEscaped(text.substr(i));
		if(code)
			out += static_cast<char>(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16));
		else
			out += text[i] == '+' ? ' ' : text[i];
		if(code)
			i += 2;
	}
	for(size_t at = out.find("\r\n"); at != out.npos; at = out.find("\r\n", at))
		out.erase(at, 1);
	return out;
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
	return std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; });
}
