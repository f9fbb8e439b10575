/*
 * Decodes picture files into premultiplied pixels, at full or half resolution, and saves pixels as
 * PNG. `loadPixels` picks a decoder by the file's first bytes. The decoder calls `begin` on Rows
 * once the size is known, then fills the memory from `place` and calls `finish` for each row,
 * which premultiplies it and merges it with its neighbour when halving. `atHalfResolution` uses
 * the same averaging for pixels already in memory.
 */
#include "engine/Pixels.h"
#include "engine/FileSystem.h"
#include <SDL.h>
#include <SDL_image.h>
#include <csetjmp>
#include <cstring>
#include <png.h>

namespace {
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The following functions calculate with several bytes at once. Each byte takes 16 bits of a number.
constexpr uint64_t EVERY_OTHER_BYTE = 0x00FF00FF00FF00FF;

void premultiply(uint32_t *row, int width)
{
	for(int x = 0; x < width; x++) {
		const uint64_t pixel = row[x], alpha = pixel >> 24;
		// Red and blue in the lower half, green and 255 in the upper half. The product with 255 is the new alpha.
		const uint64_t factors = (pixel & 0x00FF00FF) | (pixel & 0xFF00) << 24 | uint64_t(255) << 48;
		// Each product is at most 255 * 255 + 128 = 65153, so nothing carries into the next 16
		// bits. Adding 128 rounds to the nearest: for colour 200 and alpha 128, 25600 + 128 =
		// 25728, plus its upper byte 100 is 25828, and the upper byte of that is 100.
		const uint64_t products = factors * alpha + 0x0080008000800080;
		const uint64_t quotients = (products + (products >> 8 & EVERY_OTHER_BYTE)) >> 8 & EVERY_OTHER_BYTE; // by 255
		// Moves green from bit 32 to bit 8 and alpha from bit 48 to bit 24, between red and blue.
		row[x] = uint32_t(quotients | quotients >> 24);
	}
}

// The mean of two pixels and the two below them. Each argument contains two pixels.
[[gnu::always_inline]] inline uint32_t meanPixel(uint64_t upper, uint64_t lower)
{
	const uint64_t evenSums = (upper & EVERY_OTHER_BYTE) + (lower & EVERY_OTHER_BYTE);
	const uint64_t oddSums = (upper >> 8 & EVERY_OTHER_BYTE) + (lower >> 8 & EVERY_OTHER_BYTE);
	// Adding the upper half to the lower sums four values per colour. The 2 rounds: 1, 2, 2 and 2
	// give (7 + 2) >> 2 = 2. The mask removes bits that the shift brings in from the neighbouring
	// colour.
	const uint64_t evenMeans = (evenSums + (evenSums >> 32) + 0x00020002) >> 2 & 0x00FF00FF;
	const uint64_t oddMeans = (oddSums + (oddSums >> 32) + 0x00020002) >> 2 & 0x00FF00FF;
	return uint32_t(evenMeans | oddMeans << 8);
}

void halveRows(const uint32_t *upper, const uint32_t *lower, int width, uint32_t *half)
{
	for(int x = 0; x < width / 2; x++) {
		uint64_t upperPair, lowerPair;
		std::memcpy(&upperPair, upper + 2 * x, sizeof upperPair);
		std::memcpy(&lowerPair, lower + 2 * x, sizeof lowerPair);
		half[x] = meanPixel(upperPair, lowerPair);
	}

	const bool isWidthOdd = width % 2;
	if(isWidthOdd) { // the last pixel counts twice
		constexpr uint64_t TWICE = 0x100000001;
		half[width / 2] = meanPixel(upper[width - 1] * TWICE, lower[width - 1] * TWICE);
	}
}

// Receives a picture row by row, and halves its resolution if that is enough. If the rows come in order, this needs
// memory for only two rows at full resolution.
class Rows {
public:
	explicit Rows(const std::function<bool(int)> &isHalfResolutionEnough)
		: isHalfResolutionEnough(isHalfResolutionEnough)
	{
	}

	void begin(int width, int height, bool inOrder)
	{
		const bool halves = isHalfResolutionEnough && isHalfResolutionEnough(std::max(width, height));
		lastRow = height - 1;
		// With two rows, `place` puts even rows into the first and odd rows into the second. A
		// picture of height 1 has just one.
		fullSize = Pixels(width, halves && inOrder ? std::min(height, 2) : height);
		if(halves)
			halfSize = Pixels((width + 1) / 2, (height + 1) / 2);
	}

	// Returns the memory for a row. Call `finish` once it is filled.
	uint32_t *place(int y) { return &fullSize.at(0, y % fullSize.height); }

	void finish(int y)
	{
		// This has to come before halving, so that transparent pixels add no colour to the mean. A
		// second call for the same row would darken it again.
		premultiply(place(y), fullSize.width);
		// With a height of 5, row 4 has no partner: it is averaged with itself and becomes row 2
		// of the half picture.
		const bool isPairComplete = y % 2 || y == lastRow;
		if(isHalving() && isPairComplete)
			halveRows(place(y - y % 2), place(y), fullSize.width, &halfSize.at(0, y / 2));
	}

	Pixels takePixels() { return std::move(isHalving() ? halfSize : fullSize); }

private:
	bool isHalving() const { return halfSize.width > 0; }

	// Only a reference, so the callback has to outlive this object.
	const std::function<bool(int)> &isHalfResolutionEnough;
	Pixels fullSize, halfSize;
	int lastRow = 0;
};

class Png {
public:
	explicit Png(std::string_view file)
		: unreadBytes(file), png(png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore)),
		  info(png_create_info_struct(png))
	{
		// libpng keeps the address of `unreadBytes`, so this object must not be copied or moved.
		png_set_read_fn(png, &unreadBytes, copyBytes);
	}
	~Png() { png_destroy_read_struct(&png, &info, nullptr); }
	Png(const Png &) = delete;
	Png &operator=(const Png &) = delete;

	bool unpack(Rows &rows)
	{
		// The jump skips destructors, so no local variable below may own memory. The rows belong
		// to the caller.
		if(setjmp(png_jmpbuf(png))) // libpng jumps here if the file is invalid
			return false;
		png_read_info(png, info);
		// Together, these turn palettes, greys, 16-bit colours and pictures without alpha into
		// four bytes per pixel, the size of a pixel in Rows.
		png_set_expand(png);
		png_set_scale_16(png);
		png_set_gray_to_rgb(png);
		png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
		// More than one pass means an interlaced file. Each pass adds pixels to rows from earlier
		// passes, so the whole picture has to stay in memory, and rows are finished only in the
		// last pass.
		const int passes = png_set_interlace_handling(png);
		png_read_update_info(png, info);

		const int width = int(png_get_image_width(png, info)), height = int(png_get_image_height(png, info));
		rows.begin(width, height, passes == 1);
		for(int pass = 1; pass <= passes; pass++)
			for(int y = 0; y < height; y++) {
				png_read_row(png, reinterpret_cast<png_bytep>(rows.place(y)), nullptr);
				if(pass == passes)
					rows.finish(y);
			}
		png_read_end(png, nullptr);
		return true;
	}

private:
	[[noreturn]] static void fail(png_structp png, png_const_charp) { png_longjmp(png, 1); }
	static void ignore(png_structp, png_const_charp) {}
	static void copyBytes(png_structp png, png_bytep target, size_t size)
	{
		auto &unreadBytes = *static_cast<std::string_view *>(png_get_io_ptr(png));
		if(size > unreadBytes.size())
			png_error(png, "the file ends too early");
		std::memcpy(target, unreadBytes.data(), size);
		unreadBytes.remove_prefix(size);
	}

	std::string_view unreadBytes;
	png_structp png;
	png_infop info;
};

bool unpackJpeg(const std::string &file, Rows &rows)
{
	const Surface picture(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1), SDL_FreeSurface);
	if(!picture)
		return false;

	const int width = picture->w;
	rows.begin(width, picture->h, true);
	for(int y = 0; y < picture->h; y++) {
		// Rows can be padded, so the step between them is the pitch, not the width.
		const void *row = static_cast<const char *>(picture->pixels) + size_t(y) * picture->pitch;
		const int result = SDL_ConvertPixels(width, 1, picture->format->format, row, picture->pitch,
											 SDL_PIXELFORMAT_RGBA32, rows.place(y), width * 4);
		if(result != 0)
			return false;
		rows.finish(y);
	}
	return true;
}
}

Pixels atHalfResolution(const Pixels &pixels)
{
	Pixels half((pixels.width + 1) / 2, (pixels.height + 1) / 2);
	for(int y = 0; y < half.height; y++) {
		const uint32_t *upper = &pixels.rgba[size_t(2 * y) * pixels.width];
		// With an odd height, the last row counts twice.
		const bool hasLowerRow = 2 * y + 1 < pixels.height;
		const uint32_t *lower = hasLowerRow ? upper + pixels.width : upper;
		halveRows(upper, lower, pixels.width, &half.at(0, y));
	}
	return half;
}

std::optional<Pixels> loadPixels(const std::string &path, const std::function<bool(int)> &isHalfResolutionEnough)
{
	// If reading fails, the data is empty. Neither decoder accepts that, so the result is empty
	// too.
	const std::string file = readFile(path).value_or("");
	Rows rows(isHalfResolutionEnough);
	const bool isPng = file.starts_with("\x89PNG");
	const bool succeeded = isPng ? Png(file).unpack(rows) : unpackJpeg(file, rows);
	if(!succeeded)
		return {};
	return rows.takePixels();
}

bool savePixels(const std::string &path, const Pixels &pixels)
{
	auto *bytes = const_cast<uint32_t *>(pixels.rgba.data()); // SDL only reads them
	const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(bytes, pixels.width, pixels.height, 32, pixels.width * 4,
															 SDL_PIXELFORMAT_RGBA32),
						  SDL_FreeSurface);
	return surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
}
