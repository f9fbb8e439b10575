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
	const bool isAfterOpening = OPENING.find(before) != OPENING.npos;
	const bool isBeforeClosing = CLOSING.find(after) != CLOSING.npos;
	if(after == ' ' || isBeforeClosing || isAfterOpening)
		return false;
	return before == ' ' || !isAlphabetic(before) || !isAlphabetic(after);
}

// Returns how many bytes follow the first byte of a character; -1 if no character begins with this byte.
int countFollowingBytes(uint8_t firstByte)
{
	if(firstByte < 0x80)
		return 0;
	if(firstByte >= 0xC2 && firstByte < 0xE0)
		return 1;
	if((firstByte & 0xF0) == 0xE0)
		return 2;
	if((firstByte & 0xF8) == 0xF0)
		return 3;
	return -1;
}

// Reads a character and advances the position, by a single byte if the character is invalid.
char32_t readCharacter(std::string_view text, size_t &position)
{
	const auto byteAt = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
	const uint8_t firstByte = byteAt(position);
	const int followingBytes = countFollowingBytes(firstByte);
	char32_t code = followingBytes <= 0 ? firstByte : firstByte & (0x3F >> followingBytes);
	for(int i = 1; i <= followingBytes; i++) {
		const uint8_t byte = byteAt(position + i);
		if((byte & 0xC0) != 0x80) {
			position++;
			return REPLACEMENT;
		}
		code = code << 6 | (byte & 0x3F);
	}

	const bool isTooLong = (followingBytes == 2 && code < 0x800) || (followingBytes == 3 && code < 0x10000);
	const bool isSurrogate = code >= 0xD800 && code < 0xE000;
	if(followingBytes < 0 || isTooLong || isSurrogate || code > 0x10FFFF) {
		position++;
		return REPLACEMENT;
	}
	position += followingBytes + 1;
	return code;
}
}

std::u32string decodeUtf8(std::string_view text)
{
	std::u32string characters;
	characters.reserve(text.size());
	size_t position = 0;
	while(position < text.size()) {
		const char32_t character = readCharacter(text, position);
		if(character == '\t')
			characters += U' ';
		else if(character >= ' ' || character == '\n') // other control characters are left out
			characters += character;
	}
	return characters;
}

std::string encodeUtf8(std::u32string_view text)
{
	std::string bytes;
	const auto addFollowingByte = [&](char32_t bits) { bytes += static_cast<char>(0x80 | (bits & 0x3F)); };
	for(const char32_t code : text) {
		if(code < 0x80) {
			bytes += static_cast<char>(code);
		} else if(code < 0x800) {
			bytes += static_cast<char>(0xC0 | code >> 6);
			addFollowingByte(code);
		} else if(code < 0x10000) {
			bytes += static_cast<char>(0xE0 | code >> 12);
			addFollowingByte(code >> 6);
			addFollowingByte(code);
		} else {
			bytes += static_cast<char>(0xF0 | code >> 18);
			addFollowingByte(code >> 12);
			addFollowingByte(code >> 6);
			addFollowingByte(code);
		}
	}
	return bytes;
}

std::vector<TextLine> breakIntoLines(std::u32string_view text, const TextStyle &style, float maxWidth)
{
	auto &fonts = the<Fonts>();
	const float limit = maxWidth > 0 ? maxWidth + 0.01f : 1e9f;
	std::vector<TextLine> lines;
	size_t lineStart = 0;
	float width = 0, visibleWidth = 0; // of the line so far; the second doesn't count blanks at its end

	// The last position where this line may end, and the widths up to there.
	size_t lastBreak = 0;
	float widthAtBreak = 0, visibleWidthAtBreak = 0;
	const auto rememberBreak = [&](size_t position) {
		lastBreak = position;
		widthAtBreak = width;
		visibleWidthAtBreak = visibleWidth;
	};

	const auto addLine = [&](size_t end, float lineWidth) {
		while(end > lineStart && text[end - 1] == ' ')
			end--;
		lines.push_back({std::u32string(text.substr(lineStart, end - lineStart)), lineWidth, lineStart});
	};

	for(size_t i = 0; i < text.size(); i++) {
		if(text[i] == '\n') {
			addLine(i, visibleWidth);
			lineStart = lastBreak = i + 1;
			width = visibleWidth = 0;
			continue;
		}

		if(i > lineStart && canBreakBetween(text[i - 1], text[i]))
			rememberBreak(i);
		const float characterWidth = fonts.characterWidth(text[i], style.bold) * style.size + style.space;
		// The part that moves to the next line may be too long for that line, too.
		while(text[i] != ' ' && width + characterWidth - style.space > limit && i > lineStart) {
			const bool isSingleWord = lastBreak == lineStart;
			if(isSingleWord) // it is longer than the line
				rememberBreak(i);
			addLine(lastBreak, visibleWidthAtBreak);
			lineStart = lastBreak;
			width -= widthAtBreak;
			visibleWidth -= widthAtBreak;
		}

		width += characterWidth;
		if(text[i] != ' ')
			visibleWidth = width - style.space;
	}
	addLine(text.size(), visibleWidth);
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
