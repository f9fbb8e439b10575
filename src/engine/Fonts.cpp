#include "engine/Fonts.h"
#include "engine/Errors.h"
#include "engine/Runtime.h"
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_ADVANCES_H
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace {
constexpr const char *FAMILY = "Noto Serif CJK SC";
constexpr uint16_t UNKNOWN = 0xFFFF;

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
	// Use the Chinese forms of the characters, whatever the system's language is.
	FcPatternAddString(wanted, FC_LANG, reinterpret_cast<const FcChar8 *>("zh-cn"));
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
	std::vector<uint16_t> advances = std::vector<uint16_t>(0x10000, UNKNOWN); // character widths in font units
	~Face()
	{
		if(it)
			FT_Done_Face(it);
	}
};

Fonts::Fonts() = default;
Fonts::~Fonts() = default;

Fonts::Face &Fonts::loadFace(bool bold)
{
	if(faces[bold])
		return *faces[bold];
	if(!library)
		library = std::make_unique<Library>();
	faces[bold] = std::make_unique<Face>();
	const FontFile file = findFont(bold);
	FT_Face &made = faces[bold]->it;
	if(FT_New_Face(library->it, file.path.c_str(), file.index, &made))
		made = nullptr;
	if(!made || made->family_name != std::string_view(FAMILY)) // the system has chosen another font
		the<Errors>().reportError(std::string("the font ") + FAMILY + " is missing");
	return *faces[bold];
}

float Fonts::characterWidth(char32_t character, bool bold)
{
	Face &from = loadFace(bold);
	if(!from.it)
		return character < 0x2E80 ? 0.5f : 1;
	const auto read = [&] {
		FT_Fixed units = 0;
		FT_Get_Advance(from.it, FT_Get_Char_Index(from.it, character), FT_LOAD_NO_SCALE, &units);
		return uint16_t(units);
	};
	const float em = from.it->units_per_EM;
	if(character >= from.advances.size())
		return read() / em;
	uint16_t &known = from.advances[character];
	if(known == UNKNOWN)
		known = read();
	return known / em;
}

Fonts::DrawnCharacter Fonts::draw(char32_t character, bool bold, float size, float outline)
{
	Face &from = loadFace(bold);
	FT_Glyph glyph = nullptr;
	if(!from.it || FT_Set_Char_Size(from.it, 0, std::lround(size * 64), 72, 72) ||
	   FT_Load_Glyph(from.it, FT_Get_Char_Index(from.it, character), FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
	   FT_Get_Glyph(from.it->glyph, &glyph))
		return {};
	if(outline > 0) {
		FT_Stroker_Set(library->stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
					   0);
		FT_Glyph_StrokeBorder(&glyph, library->stroker, false, true);
	}
	DrawnCharacter drawn;
	if(!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
		const auto *made = reinterpret_cast<FT_BitmapGlyph>(glyph);
		const int width = int(made->bitmap.width), height = int(made->bitmap.rows);
		if(width && height)
			drawn.pixels = Pixels(width + 2, height + 2);
		for(int y = 0; y + 2 < drawn.pixels.height; y++)
			for(int x = 0; x < width; x++)
				drawn.pixels.at(x + 1, y + 1) = made->bitmap.buffer[y * made->bitmap.pitch + x] * 0x01010101u;
		drawn.corner = {made->left - 1.f, float(made->top - height - 1)};
	}
	FT_Done_Glyph(glyph);
	return drawn;
}
