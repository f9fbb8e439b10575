#include "engine/Glyphs.h"
#include "engine/Fonts.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"

namespace {
constexpr int BLOCK_SIDE = 512;
}

// A square of a shared page, filled with rows of glyphs.
struct Glyphs::Block {
	struct Row {
		int y, height, usedWidth;
	};
	std::shared_ptr<TexturePlace> place;
	std::vector<Row> rows;
	uint64_t lastUse = 0; // number of the tick

	// Returns false if there is no space left.
	bool reserveSpace(int width, int height, int &x, int &y)
	{
		for(Row &row : rows) {
			const bool fits = height <= row.height && row.usedWidth + width <= BLOCK_SIDE;
			const bool wastesSpace = height * 4 < row.height * 3;
			if(!fits || wastesSpace)
				continue;
			x = row.usedWidth;
			y = row.y;
			row.usedWidth += width;
			return true;
		}

		const int newRowY = rows.empty() ? 0 : rows.back().y + rows.back().height;
		if(newRowY + height > BLOCK_SIDE || width > BLOCK_SIDE)
			return false;
		rows.push_back({newRowY, height, width});
		x = 0;
		y = newRowY;
		return true;
	}
};

Glyphs::Glyphs() = default;
Glyphs::~Glyphs() = default;

const Glyph &Glyphs::get(char32_t character, bool bold, float size, float outline)
{
	constexpr float STEPS_PER_PIXEL = 8; // sizes are rounded to an eighth of a pixel
	const uint64_t sizeSteps = std::lround(std::clamp(size, 1.f, 300.f) * STEPS_PER_PIXEL);
	const uint64_t outlineSteps = std::lround(std::clamp(outline, 0.f, 30.f) * STEPS_PER_PIXEL);
	const uint64_t key = character | uint64_t(bold) << 21 | sizeSteps << 22 | outlineSteps << 40;
	auto found = glyphs.find(key);
	if(found == glyphs.end()) {
		// Render the glyph before `emplace` is called, since renderGlyph may erase other glyphs.
		const CachedGlyph newGlyph =
			renderGlyph(character, bold, sizeSteps / STEPS_PER_PIXEL, outlineSteps / STEPS_PER_PIXEL);
		found = glyphs.emplace(key, newGlyph).first;
	}

	const CachedGlyph &cached = found->second;
	if(cached.block)
		cached.block->lastUse = the<Theatre>().tickCount();
	return cached.glyph;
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
		if(block->reserveSpace(width, height, x, y))
			return *block;
	Block &block = makeEmptyBlock();
	block.reserveSpace(width, height, x, y);
	return block;
}

Glyphs::Block &Glyphs::makeEmptyBlock()
{
	constexpr size_t MAX_BLOCKS = 24; // beyond this number, the least recently used block is emptied
	const auto oldest =
		std::min_element(blocks.begin(), blocks.end(), [](auto &a, auto &b) { return a->lastUse < b->lastUse; });
	// Blocks that were used in this tick or the last one are kept, since their glyphs may still be on the screen.
	const bool needsNewBlock = blocks.size() < MAX_BLOCKS || (*oldest)->lastUse + 1 >= the<Theatre>().tickCount();
	if(needsNewBlock) {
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
