#include "engine/Fonts.h"
#include "engine/Errors.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"
#include <fmt/format.h>
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_ADVANCES_H
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace {
constexpr const char *FAMILY = "Noto Serif CJK SC";
constexpr int BLOCK_SIDE = 512;
constexpr size_t MOST_BLOCKS = 24; // then the one that went unused for longest is emptied
constexpr uint16_t UNKNOWN = 0xFFFF;
constexpr float STEPS = 8; // glyph sizes are kept apart by an eighth of a pixel

struct FontFile {
	std::string path;
	int index = 0;
};

FontFile findFont(bool bold)
{
	FontFile found;
	FcConfig *config = FcInitLoadConfigAndFonts();
	FcPattern *wanted = FcPatternCreate();
	FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8 *>(FAMILY));
	FcPatternAddInteger(wanted, FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
	FcConfigSubstitute(config, wanted, FcMatchPattern);
	FcDefaultSubstitute(wanted);
	FcResult result;
	if(FcPattern *match = FcFontMatch(config, wanted, &result)) {
		FcChar8 *path = nullptr;
		if(FcPatternGetString(match, FC_FILE, 0, &path) == FcResultMatch)
			found.path = reinterpret_cast<const char *>(path);
		FcPatternGetInteger(match, FC_INDEX, 0, &found.index);
		FcPatternDestroy(match);
	}
	FcPatternDestroy(wanted);
	FcConfigDestroy(config);
	return found;
}
}

struct Fonts::Library {
	FT_Library it = nullptr;
	FT_Stroker stroker = nullptr;
	Library()
	{
		FT_Init_FreeType(&it);
		FT_Stroker_New(it, &stroker);
	}
	~Library()
	{
		FT_Stroker_Done(stroker);
		FT_Done_FreeType(it);
	}
};

struct Fonts::Face {
	FT_Face it = nullptr;
	std::vector<uint16_t> advances = std::vector<uint16_t>(0x10000, UNKNOWN); // in font units
	~Face()
	{
		if(it)
			FT_Done_Face(it);
	}
};

struct Fonts::Bitmap {
	Pixels pixels;
	Vec2 corner;
};

// A square of a shared page, filled in rows.
struct Fonts::Block {
	struct Row {
		int y, height, x;
	};
	std::shared_ptr<TexturePlace> place;
	std::vector<Row> rows;
	uint64_t used = 0; // the tick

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

Fonts::Fonts() = default;
Fonts::~Fonts() = default;

Fonts::Face &Fonts::face(bool bold)
{
	if(faces[bold])
		return *faces[bold];
	if(!library)
		library = std::make_unique<Library>();
	faces[bold] = std::make_unique<Face>();
	const FontFile file = findFont(bold);
	if(FT_New_Face(library->it, file.path.c_str(), file.index, &faces[bold]->it)) {
		faces[bold]->it = nullptr;
		the<Errors>().caught(fmt::format("no font for the texts: install {}", FAMILY));
	}
	return *faces[bold];
}

float Fonts::advance(char32_t code, bool bold)
{
	Face &from = face(bold);
	if(!from.it)
		return code < 0x2E80 ? 0.5f : 1;
	const auto read = [&] {
		FT_Fixed units = 0;
		FT_Get_Advance(from.it, FT_Get_Char_Index(from.it, code), FT_LOAD_NO_SCALE, &units);
		return uint16_t(units);
	};
	const float em = from.it->units_per_EM;
	if(code >= from.advances.size())
		return read() / em;
	uint16_t &known = from.advances[code];
	if(known == UNKNOWN)
		known = read();
	return known / em;
}

const Glyph &Fonts::glyph(char32_t code, bool bold, float pixels, float outline)
{
	const uint64_t size = std::lround(std::clamp(pixels, 1.f, 300.f) * STEPS);
	const uint64_t grown = std::lround(std::clamp(outline, 0.f, 30.f) * STEPS);
	const uint64_t key = code | uint64_t(bold) << 21 | size << 22 | grown << 40;
	const uint64_t now = the<Theatre>().ticks();
	const auto known = glyphs.find(key);
	if(known != glyphs.end()) {
		if(known->second.second)
			known->second.second->used = now;
		return known->second.first;
	}
	Bitmap drawn = draw(code, bold, size / STEPS, grown / STEPS);
	const int width = drawn.pixels.width, height = drawn.pixels.height;
	if(!width)
		return glyphs[key].first;
	int x = 0, y = 0;
	Block &block = blockFor(width, height, x, y);
	block.used = now;
	x += block.place->x;
	y += block.place->y;
	block.place->page->uploads.push_back({x, y, std::move(drawn.pixels)});
	const Glyph made{block.place.get(), {float(x), float(y), float(width), float(height)}, drawn.corner};
	return (glyphs[key] = {made, &block}).first;
}

// White, with a clear border of one pixel that keeps the neighbours out.
Fonts::Bitmap Fonts::draw(char32_t code, bool bold, float pixels, float outline)
{
	Face &from = face(bold);
	FT_Glyph glyph = nullptr;
	if(!from.it || FT_Set_Char_Size(from.it, 0, std::lround(pixels * 64), 72, 72) ||
	   FT_Load_Glyph(from.it, FT_Get_Char_Index(from.it, code), FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
	   FT_Get_Glyph(from.it->glyph, &glyph))
		return {};
	if(outline > 0) {
		FT_Stroker_Set(library->stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
					   0);
		FT_Glyph_StrokeBorder(&glyph, library->stroker, false, true);
	}
	Bitmap drawn;
	if(!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
		const auto *made = reinterpret_cast<FT_BitmapGlyph>(glyph);
		const int width = int(made->bitmap.width), height = int(made->bitmap.rows);
		if(width && height && std::max(width, height) + 2 <= BLOCK_SIDE)
			drawn.pixels = Pixels(width + 2, height + 2);
		for(int y = 0; y + 2 < drawn.pixels.height; y++)
			for(int x = 0; x < width; x++)
				drawn.pixels.at(x + 1, y + 1) = made->bitmap.buffer[y * made->bitmap.pitch + x] * 0x01010101u;
		drawn.corner = {made->left - 1.f, float(made->top - height - 1)};
	}
	FT_Done_Glyph(glyph);
	return drawn;
}

Fonts::Block &Fonts::blockFor(int width, int height, int &x, int &y)
{
	for(auto &block : blocks)
		if(block->fit(width, height, x, y))
			return *block;
	Block &block = emptyBlock();
	block.fit(width, height, x, y);
	return block;
}

Fonts::Block &Fonts::emptyBlock()
{
	const auto oldest =
		std::min_element(blocks.begin(), blocks.end(), [](auto &a, auto &b) { return a->used < b->used; });
	// What this tick or the last one has shown stays.
	if(blocks.size() < MOST_BLOCKS || (*oldest)->used + 1 >= the<Theatre>().ticks()) {
		blocks.push_back(std::make_unique<Block>());
		blocks.back()->place = the<Textures>().reserve(BLOCK_SIDE, BLOCK_SIDE);
		return *blocks.back();
	}
	Block &block = **oldest;
	std::erase_if(glyphs, [&](auto &entry) { return entry.second.second == &block; });
	block.rows.clear();
	return block;
}
