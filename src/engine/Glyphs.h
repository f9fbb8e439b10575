#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <unordered_map>
#include <vector>

struct TexturePlace;

// A character on a texture page, all in pixels. The lower left corner counts from the pen on the base line, y up.
struct Glyph {
	const TexturePlace *block = nullptr; // none for blanks
	Rect part; // on the page
	Vec2 corner;
};

// Characters are drawn once for each size in pixels and kept on the shared texture pages, so text breaks no batch.
class Glyphs {
public:
	Glyphs();
	~Glyphs();

	// With an outline: the character grown by that many pixels.
	const Glyph &find(char32_t code, bool bold, float size, float outline = 0);

private:
	struct Block;
	struct Known {
		Glyph glyph;
		Block *block = nullptr;
	};
	Known make(char32_t code, bool bold, float size, float outline);
	Block &blockFor(int width, int height, int &x, int &y);
	Block &emptyBlock();

	std::vector<std::unique_ptr<Block>> blocks;
	std::unordered_map<uint64_t, Known> glyphs;
};
