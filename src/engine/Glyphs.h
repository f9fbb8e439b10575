#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <unordered_map>
#include <vector>

struct TexturePlace;

// A character on a texture page, all in pixels. `corner` is its lower left corner relative to the start of the
// character on the baseline, with y pointing up.
struct Glyph {
	const TexturePlace *place = nullptr; // the part of a page that holds the character; null for blanks
	Rect part; // where the character is on the page
	Vec2 corner;
};

// Renders each character once for each pixel size and keeps it on the shared texture pages. So text and pictures can be
// drawn in the same batch.
class Glyphs {
public:
	Glyphs();
	~Glyphs();

	// With an outline, the character is thicker by that many pixels on each side. The result is valid until the end of
	// the tick.
	const Glyph &get(char32_t character, bool bold, float size, float outline = 0);

private:
	struct Block;
	struct CachedGlyph {
		Glyph glyph;
		Block *block = nullptr;
	};
	CachedGlyph renderGlyph(char32_t character, bool bold, float size, float outline);
	Block &reserveGlyphSpace(int width, int height, int &x, int &y);
	Block &makeEmptyBlock();

	std::vector<std::unique_ptr<Block>> blocks;
	std::unordered_map<uint64_t, CachedGlyph> glyphs;
};
