#include "engine/Glyphs.h"
#include "engine/Fonts.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"

namespace {
constexpr int BLOCK_SIDE = 512;
constexpr size_t MOST_BLOCKS = 24; // beyond this number, the least recently used block is emptied
constexpr float STEPS = 8; // sizes are rounded to an eighth of a pixel
}

// A square of a shared page, filled with rows of glyphs.
struct Glyphs::Block {
	struct Row {
		int y, height, x;
	};
	std::shared_ptr<TexturePlace> place;
	std::vector<Row> rows;
	uint64_t used = 0; // tick of the last use

	bool fit(int width, int height, int &x, int &y)
	{
		for(Row &row : rows)
			if(height <= row.height && height * 4 >= row.height * 3 && row.x + width <= BLOCK_SIDE)
				return x = row.x, y = row.y, row.x += width, true;
		const int top = rows.empty() ? 0 : rows.back().y + rows.back().height;
		if(top + height > BLOCK_SIDE || width > BLOCK_SIDE)
			return false;
		rows.push_back({top, height, width});
		x = 0;
		y = top;
		return true;
	}
};

Glyphs::Glyphs() = default;
Glyphs::~Glyphs() = default;

const Glyph &Glyphs::get(char32_t character, bool bold, float size, float outline)
{
	const uint64_t steps = std::lround(std::clamp(size, 1.f, 300.f) * STEPS);
	const uint64_t grown = std::lround(std::clamp(outline, 0.f, 30.f) * STEPS);
	const uint64_t key = character | uint64_t(bold) << 21 | steps << 22 | grown << 40;
	auto it = glyphs.find(key);
	if(it == glyphs.end()) {
		// Render the glyph before `emplace` is called, since renderGlyph may erase other glyphs.
		const CachedGlyph made = renderGlyph(character, bold, steps / STEPS, grown / STEPS);
		it = glyphs.emplace(key, made).first;
	}
	if(it->second.block)
		it->second.block->used = the<Theatre>().tickCount();
	return it->second.glyph;
}

Glyphs::CachedGlyph Glyphs::renderGlyph(char32_t character, bool bold, float size, float outline)
{
	auto [pixels, corner] = the<Fonts>().draw(character, bold, size, outline);
	const int width = pixels.width, height = pixels.height;
	if(!width || std::max(width, height) > BLOCK_SIDE)
		return {};
	int x = 0, y = 0;
	Block &block = reserveGlyphSpace(width, height, x, y);
	x += block.place->x;
	y += block.place->y;
	block.place->page->uploads.push_back({x, y, std::make_shared<Pixels>(std::move(pixels)), 0, height});
	return {{block.place.get(), {float(x), float(y), float(width), float(height)}, corner}, &block};
}

Glyphs::Block &Glyphs::reserveGlyphSpace(int width, int height, int &x, int &y)
{
	for(auto &block : blocks)
		if(block->fit(width, height, x, y))
			return *block;
	Block &block = makeEmptyBlock();
	block.fit(width, height, x, y);
	return block;
}

Glyphs::Block &Glyphs::makeEmptyBlock()
{
	const auto oldest =
		std::min_element(blocks.begin(), blocks.end(), [](auto &a, auto &b) { return a->used < b->used; });
	// Blocks that were used in this tick or the last one are kept, since their glyphs may still be on the screen.
	if(blocks.size() < MOST_BLOCKS || (*oldest)->used + 1 >= the<Theatre>().tickCount()) {
		blocks.push_back(std::make_unique<Block>());
		blocks.back()->place = the<Textures>().reserveSharedSpace(BLOCK_SIDE, BLOCK_SIDE);
		return *blocks.back();
	}
	Block &block = **oldest;
	std::erase_if(glyphs, [&](auto &entry) { return entry.second.block == &block; });
	block.rows.clear();
	block.place.reset(); // frees the old space and drops its pending uploads
	block.place = the<Textures>().reserveSharedSpace(BLOCK_SIDE, BLOCK_SIDE);
	return block;
}
