#include "engine/TextLayout.h"
#include "engine/Fonts.h"
#include "engine/Runtime.h"

namespace {
constexpr char32_t REPLACEMENT = 0xFFFD;
constexpr std::u32string_view CLOSING = U"。，、！？：；）」』】》〉〕〗”’…—～·％℃,.!?:;)]}%々ー";
constexpr std::u32string_view OPENING = U"（「『【《〈〔〖“‘([{￥$#";

bool isAlphabetic(char32_t c)
{
	return c > ' ' && c < 0x2E80 && !(c >= 0x2000 && c < 0x2070); // letters, digits and symbols of alphabetic scripts
}

bool canBreakBetween(char32_t before, char32_t after)
{
	if(after == ' ' || CLOSING.find(after) != CLOSING.npos || OPENING.find(before) != OPENING.npos)
		return false;
	return before == ' ' || !isAlphabetic(before) || !isAlphabetic(after);
}

// Reads a character and advances the position, by a single byte if the character is invalid.
char32_t readCharacter(std::string_view text, size_t &at)
{
	const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
	const uint8_t head = byte(at);
	const int more = head < 0x80				   ? 0
					 : head >= 0xC2 && head < 0xE0 ? 1
					 : (head & 0xF0) == 0xE0	   ? 2
					 : (head & 0xF8) == 0xF0	   ? 3
												   : -1;
	char32_t code = more <= 0 ? head : head & (0x3F >> more);
	for(int i = 1; i <= more; i++) {
		if((byte(at + i) & 0xC0) != 0x80) {
			at++;
			return REPLACEMENT;
		}
		code = code << 6 | (byte(at + i) & 0x3F);
	}
	const bool tooLong = (more == 2 && code < 0x800) || (more == 3 && code < 0x10000);
	if(more < 0 || tooLong || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) {
		at++;
		return REPLACEMENT;
	}
	at += more + 1;
	return code;
}
}

std::u32string decodeUtf8(std::string_view text)
{
	std::u32string decoded;
	decoded.reserve(text.size());
	for(size_t at = 0; at < text.size();) {
		const char32_t code = readCharacter(text, at);
		if(code == '\t')
			decoded += U' ';
		else if(code >= ' ' || code == '\n')
			decoded += code;
	}
	return decoded;
}

std::string encodeUtf8(std::u32string_view text)
{
	std::string bytes;
	for(const char32_t code : text) {
		const int more = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
		constexpr uint8_t HEADS[] = {0, 0xC0, 0xE0, 0xF0};
		bytes += static_cast<char>(HEADS[more] | code >> 6 * more);
		for(int left = more - 1; left >= 0; left--)
			bytes += static_cast<char>(0x80 | (code >> 6 * left & 0x3F));
	}
	return bytes;
}

std::vector<TextLine> breakIntoLines(std::u32string_view text, const TextStyle &style, float maxWidth)
{
	auto &fonts = the<Fonts>();
	const float limit = maxWidth > 0 ? maxWidth + 0.01f : 1e9f;
	std::vector<TextLine> lines;
	size_t first = 0, lastBreak = 0; // lastBreak: the last position where this line may end
	float wide = 0, wideAtBreak = 0, inked = 0, inkedAtBreak = 0; // the `inked` widths don't count trailing blanks
	const auto finish = [&](size_t end, float lineWidth) {
		while(end > first && text[end - 1] == ' ')
			end--;
		lines.push_back({std::u32string(text.substr(first, end - first)), lineWidth, first});
	};
	for(size_t i = 0; i < text.size(); i++) {
		if(text[i] == '\n') {
			finish(i, inked);
			first = lastBreak = i + 1;
			wide = inked = 0;
			continue;
		}
		if(i > first && canBreakBetween(text[i - 1], text[i])) {
			lastBreak = i;
			wideAtBreak = wide;
			inkedAtBreak = inked;
		}
		const float advance = fonts.characterWidth(text[i], style.bold) * style.size + style.space;
		// The part that moves to the next line may be too long for that line, too.
		while(text[i] != ' ' && wide + advance - style.space > limit && i > first) {
			if(lastBreak == first) { // a single word that is longer than the line
				lastBreak = i;
				wideAtBreak = wide;
				inkedAtBreak = inked;
			}
			finish(lastBreak, inkedAtBreak);
			first = lastBreak;
			wide -= wideAtBreak;
			inked -= wideAtBreak;
		}
		wide += advance;
		if(text[i] != ' ')
			inked = wide - style.space;
	}
	finish(text.size(), inked);
	return lines;
}

float textWidth(const std::string &text, const TextStyle &style)
{
	float widest = 0;
	for(auto &line : breakIntoLines(decodeUtf8(text), style))
		widest = std::max(widest, line.width);
	return widest;
}

float lineHeight(const TextStyle &style)
{
	return style.size * Fonts::LINE;
}
