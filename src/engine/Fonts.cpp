/*
 * Finds the font with fontconfig, then measures and renders its characters with FreeType. The
 * library and the two faces are created on first use by `loadFace`, which `characterWidth` and
 * `draw` both call first. Widths are read unscaled, so the size that `draw` sets on the shared
 * face doesn't affect them. Without a usable font file, widths are estimated and drawn characters
 * have no pixels.
 */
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
constexpr uint16_t UNKNOWN_WIDTH = 0xFFFF;

struct FontFile {
	std::string path;
	int index = 0;
};

FontFile findFont(bool bold)
{
	FcConfig *config = FcInitLoadConfigAndFonts();
	FcPattern *pattern = FcPatternCreate();
	FcPatternAddString(pattern, FC_FAMILY, reinterpret_cast<const FcChar8 *>(FAMILY));
	FcPatternAddInteger(pattern, FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
	// Use the Chinese forms of the characters, whatever the system's language is.
	FcPatternAddString(pattern, FC_LANG, reinterpret_cast<const FcChar8 *>("zh-cn"));
	// Both substitutions must come before the match, as FcFontMatch expects a pattern completed in
	// this way.
	FcConfigSubstitute(config, pattern, FcMatchPattern);
	FcDefaultSubstitute(pattern);

	FontFile file;
	FcResult result;
	FcPattern *match = FcFontMatch(config, pattern, &result);
	if(match) {
		FcChar8 *path = nullptr;
		if(FcPatternGetString(match, FC_FILE, 0, &path) == FcResultMatch)
			file.path = reinterpret_cast<const char *>(path);
		FcPatternGetInteger(match, FC_INDEX, 0, &file.index);
		FcPatternDestroy(match);
	}
	FcPatternDestroy(pattern);
	FcConfigDestroy(config);
	return file;
}

// Copies a rendered character in white, with a transparent border of one pixel.
Pixels copyWithBorder(const FT_Bitmap &bitmap)
{
	const int width = int(bitmap.width), height = int(bitmap.rows);
	if(!width || !height)
		return {};
	Pixels pixels(width + 2, height + 2);
	// The coverage fills all four bytes of a pixel, so 0x80 becomes 0x80808080. Rows are `pitch`
	// bytes apart, which can be more than the width.
	for(int y = 0; y < height; y++)
		for(int x = 0; x < width; x++)
			pixels.at(x + 1, y + 1) = bitmap.buffer[y * bitmap.pitch + x] * 0x01010101u;
	return pixels;
}
}

struct Fonts::Library {
	FT_Library handle = nullptr;
	FT_Stroker stroker = nullptr;
	Library()
	{
		FT_Init_FreeType(&handle);
		FT_Stroker_New(handle, &stroker);
	}

	~Library()
	{
		FT_Stroker_Done(stroker);
		FT_Done_FreeType(handle);
	}
};

struct Fonts::Face {
	FT_Face handle = nullptr; // null if the font is missing
	std::vector<uint16_t> widths = std::vector<uint16_t>(0x10000, UNKNOWN_WIDTH); // of characters, in font units
	~Face()
	{
		if(handle)
			FT_Done_Face(handle);
	}
};

Fonts::Fonts() = default;
// Members are destroyed in reverse order of declaration, so the faces are released before the
// library they belong to.
Fonts::~Fonts() = default;

Fonts::Face &Fonts::loadFace(bool bold)
{
	if(faces[bold])
		return *faces[bold];
	if(!library)
		library = std::make_unique<Library>();
	// Stored before loading, so a missing font is searched for and reported once. Later calls get
	// this face with its null handle.
	faces[bold] = std::make_unique<Face>();

	const FontFile file = findFont(bold);
	FT_Face &handle = faces[bold]->handle;
	if(FT_New_Face(library->handle, file.path.c_str(), file.index, &handle))
		handle = nullptr;
	const bool isRightFont = handle && handle->family_name == std::string_view(FAMILY);
	if(!isRightFont) // the system may have chosen another font
		the<Errors>().reportError(std::string("the font ") + FAMILY + " is missing");
	return *faces[bold];
}

float Fonts::characterWidth(char32_t character, bool bold)
{
	constexpr char32_t FIRST_WIDE_CHARACTER = 0x2E80; // Chinese and Japanese characters begin here
	Face &face = loadFace(bold);
	if(!face.handle)
		return character < FIRST_WIDE_CHARACTER ? 0.5f : 1;

	const auto readWidth = [&] {
		FT_Fixed width = 0;
		FT_Get_Advance(face.handle, FT_Get_Char_Index(face.handle, character), FT_LOAD_NO_SCALE, &width);
		return uint16_t(width);
	};
	const float unitsPerFontSize = face.handle->units_per_EM;
	// Characters above 0xFFFF lie outside the table, so their widths are read from the font each
	// time.
	if(character >= face.widths.size())
		return readWidth() / unitsPerFontSize;
	uint16_t &knownWidth = face.widths[character];
	if(knownWidth == UNKNOWN_WIDTH)
		knownWidth = readWidth();
	return knownWidth / unitsPerFontSize;
}

Fonts::DrawnCharacter Fonts::draw(char32_t character, bool bold, float size, float outline)
{
	const FT_Face face = loadFace(bold).handle;
	FT_Glyph glyph = nullptr;
	// FreeType takes sizes in 64ths of a point, and at 72 dpi a point is a pixel, so size 20 is
	// passed as 1280. Embedded bitmaps are skipped because the stroker needs an outline.
	if(!face || FT_Set_Char_Size(face, 0, std::lround(size * 64), 72, 72) ||
	   FT_Load_Glyph(face, FT_Get_Char_Index(face, character), FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
	   FT_Get_Glyph(face->glyph, &glyph))
		return {};
	if(outline > 0) {
		FT_Stroker_Set(library->stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
					   0);
		// Replaces the glyph with its outer border, which is rendered filled. The last argument
		// frees the old glyph.
		FT_Glyph_StrokeBorder(&glyph, library->stroker, false, true);
	}

	DrawnCharacter result;
	const bool isRendered = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0;
	if(isRendered) {
		const auto *rendered = reinterpret_cast<FT_BitmapGlyph>(glyph);
		const int height = int(rendered->bitmap.rows);
		result.pixels = copyWithBorder(rendered->bitmap);
		// `top` is measured from the baseline up. With a top of 15 and 18 rows, the lower edge is
		// at -4, including the border.
		result.corner = {rendered->left - 1.f, float(rendered->top - height - 1)};
	}
	FT_Done_Glyph(glyph);
	return result;
}
