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
constexpr uint64_t EVERY_OTHER = 0x00FF00FF00FF00FF;

void premultiply(uint32_t *row, int width)
{
	for(int x = 0; x < width; x++) {
		const uint64_t pixel = row[x], alpha = pixel >> 24;
		const uint64_t apart = (pixel & 0x00FF00FF) | (pixel & 0xFF00) << 24 | uint64_t(255) << 48;
		const uint64_t product = apart * alpha + 0x0080008000800080;
		const uint64_t share = (product + (product >> 8 & EVERY_OTHER)) >> 8 & EVERY_OTHER; // product / 255
		row[x] = uint32_t(share | share >> 24);
	}
}

// The mean of two pixels and the two below them.
[[gnu::always_inline]] inline uint32_t meanPixel(uint64_t upper, uint64_t lower)
{
	const uint64_t even = (upper & EVERY_OTHER) + (lower & EVERY_OTHER);
	const uint64_t odd = (upper >> 8 & EVERY_OTHER) + (lower >> 8 & EVERY_OTHER);
	return uint32_t(((even + (even >> 32) + 0x00020002) >> 2 & 0x00FF00FF) |
					((odd + (odd >> 32) + 0x00020002) >> 2 & 0x00FF00FF) << 8);
}

void halveRows(const uint32_t *upper, const uint32_t *lower, int width, uint32_t *half)
{
	for(int x = 0; x < width / 2; x++) {
		uint64_t above, below;
		std::memcpy(&above, upper + 2 * x, sizeof above);
		std::memcpy(&below, lower + 2 * x, sizeof below);
		half[x] = meanPixel(above, below);
	}
	if(width % 2) // the last pixel of an odd width counts twice
		half[width / 2] = meanPixel(upper[width - 1] * 0x100000001u, lower[width - 1] * 0x100000001u);
}

// Receives a picture row by row, and halves its resolution if that is enough. If the rows come in order, this needs
// memory for only two rows at full resolution.
class Rows {
public:
	explicit Rows(const std::function<bool(int)> &halves) : halves(halves) {}

	void begin(int width, int height, bool inOrder)
	{
		const bool half = halves && halves(std::max(width, height));
		last = height - 1;
		whole = Pixels(width, half && inOrder ? std::min(height, 2) : height);
		if(half)
			halved = Pixels((width + 1) / 2, (height + 1) / 2);
	}
	uint32_t *place(int y) { return &whole.at(0, y % whole.height); }
	void finish(int y)
	{
		premultiply(place(y), whole.width);
		if(halved.width && (y % 2 || y == last))
			halveRows(place(y - y % 2), place(y), whole.width, &halved.at(0, y / 2));
	}
	Pixels all() { return std::move(halved.width ? halved : whole); }

private:
	const std::function<bool(int)> &halves;
	Pixels whole, halved;
	int last = 0;
};

class Png {
public:
	explicit Png(std::string_view file)
		: rest(file), png(png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore)),
		  info(png_create_info_struct(png))
	{
		png_set_read_fn(png, &rest, give);
	}
	~Png() { png_destroy_read_struct(&png, &info, nullptr); }
	Png(const Png &) = delete;
	Png &operator=(const Png &) = delete;

	bool unpack(Rows &rows)
	{
		if(setjmp(png_jmpbuf(png)))
			return false;
		png_read_info(png, info);
		png_set_expand(png);
		png_set_scale_16(png);
		png_set_gray_to_rgb(png);
		png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
		const int passes = png_set_interlace_handling(png);
		png_read_update_info(png, info);
		const int height = int(png_get_image_height(png, info));
		rows.begin(int(png_get_image_width(png, info)), height, passes == 1);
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
	static void give(png_structp png, png_bytep to, size_t size)
	{
		auto &rest = *static_cast<std::string_view *>(png_get_io_ptr(png));
		if(size > rest.size())
			png_error(png, "the file ends too early");
		std::memcpy(to, rest.data(), size);
		rest.remove_prefix(size);
	}

	std::string_view rest;
	png_structp png;
	png_infop info;
};

bool unpackJpeg(const std::string &file, Rows &rows)
{
	const Surface read(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1), SDL_FreeSurface);
	if(!read)
		return false;
	rows.begin(read->w, read->h, true);
	for(int y = 0; y < read->h; y++) {
		const void *row = static_cast<const char *>(read->pixels) + size_t(y) * read->pitch;
		if(SDL_ConvertPixels(read->w, 1, read->format->format, row, read->pitch, SDL_PIXELFORMAT_RGBA32, rows.place(y),
							 read->w * 4))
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
		halveRows(upper, 2 * y + 1 < pixels.height ? upper + pixels.width : upper, pixels.width, &half.at(0, y));
	}
	return half;
}

std::optional<Pixels> loadPixels(const std::string &path, const std::function<bool(int)> &isHalfResolutionEnough)
{
	const std::string file = readFile(path).value_or("");
	Rows rows(isHalfResolutionEnough);
	const bool fine = file.starts_with("\x89PNG") ? Png(file).unpack(rows) : unpackJpeg(file, rows);
	return fine ? std::optional(rows.all()) : std::nullopt;
}

bool savePixels(const std::string &path, const Pixels &pixels)
{
	auto *bytes = const_cast<uint32_t *>(pixels.rgba.data()); // SDL only reads them
	const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(bytes, pixels.width, pixels.height, 32, pixels.width * 4,
															 SDL_PIXELFORMAT_RGBA32),
						  SDL_FreeSurface);
	return surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
}
