#pragma once
#include "engine/Geometry.h"
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

struct TexturePlace;

// A drawn character on a texture page. Pixels of the screen; the corner counts from the pen on the base line, y up.
struct Glyph {
	const TexturePlace *block = nullptr; // none for blanks
	Rect part;							 // on the page
	Vec2 corner;						 // the lower left one
};

// The game's font, regular and bold. Widths scale exactly with the size and need no window; glyphs are drawn once for
// each size in pixels and kept on the shared texture pages.
class Fonts
{
public:
	// Line height, and height of the base line above its lower edge, as shares of the font size: Chinese characters
	// then stand in the middle of their line.
	static constexpr float LINE = 1.35f, BASE = 0.295f;

	Fonts();
	~Fonts();

	float advance(char32_t code, bool bold); // as a share of the font size
	// With an outline: the shape of the glyph grown by that many pixels.
	const Glyph &glyph(char32_t code, bool bold, float pixels, float outline = 0);

private:
	struct Library;
	struct Face;
	struct Bitmap;
	struct Block;
	Face &face(bool bold);
	Bitmap draw(char32_t code, bool bold, float pixels, float outline);
	Block &blockFor(int width, int height, int &x, int &y);
	Block &emptyBlock();

	std::unique_ptr<Library> library;
	std::unique_ptr<Face> faces[2];
	std::vector<std::unique_ptr<Block>> blocks;
	std::unordered_map<uint64_t, std::pair<Glyph, Block *>> glyphs;
};
