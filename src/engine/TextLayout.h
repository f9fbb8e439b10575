#pragma once
#include "engine/Geometry.h"
#include <string>
#include <string_view>
#include <vector>

struct TextStyle {
	float size = 20;
	bool bold = true;
	float outline = 0; // width of the outline; 0 for none
	Rgb outlineColor = INK;
	float space = 0; // additional space between characters
	bool operator==(const TextStyle &) const = default;
};

struct TextLine {
	std::u32string glyphs;
	float width = 0;
	size_t first = 0; // index of its first character in the whole text
};

// Each invalid byte becomes a replacement character.
std::u32string decodeUtf8(std::string_view text);
std::string encodeUtf8(std::u32string_view text);

// Splits a text into lines at line feeds. With a width, lines that are too long are broken as well: between Latin
// words, and between Chinese characters, but not before closing or after opening punctuation. A word that is longer
// than a line may be broken anywhere.
std::vector<TextLine> breakIntoLines(std::u32string_view text, const TextStyle &style, float maxWidth = 0);

float textWidth(const std::string &text, const TextStyle &style); // of the longest line
float lineHeight(const TextStyle &style);
