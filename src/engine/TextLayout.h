#pragma once
#include "engine/Geometry.h"
#include <string>
#include <string_view>
#include <vector>

struct TextStyle {
	float size = 20;
	bool bold = true;
	float outline = 0; // width of the ink around the glyphs
	Rgb outlineColor = INK;
	float space = 0; // between characters, beside their own
	bool operator==(const TextStyle &) const = default;
};

struct TextLine {
	std::u32string glyphs;
	float width = 0;
	size_t first = 0; // its first character's place in the whole text
};

// Broken UTF-8 becomes the replacement sign, one for each byte that fits nowhere.
std::u32string decodeUtf8(std::string_view text);
std::string encodeUtf8(std::u32string_view text);

// Breaks at line ends and, with a width, where the line is full: between Chinese characters, but never before closing
// marks or after opening ones, and between whole Latin words. What is wider than a line is broken anywhere.
std::vector<TextLine> breakText(std::u32string_view text, const TextStyle &style, float width = 0);

float textWidth(const std::string &text, const TextStyle &style); // of the longest line
float lineHeight(const TextStyle &style);
