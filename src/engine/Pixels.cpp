#include "engine/Pixels.h"
#include "engine/FileSystem.h"
#include <SDL.h>
#include <SDL_image.h>
#include <cstring>

namespace {
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

uint32_t premultiplied(uint32_t rgba)
{
	const uint32_t alpha = rgba >> 24;
	if(alpha == 255)
		return rgba;
	if(alpha == 0)
		return 0;
	const auto times = [&](int shift) { return ((rgba >> shift & 255) * alpha + 127) / 255 << shift; };
	return alpha << 24 | times(16) | times(8) | times(0);
}

// Whether a PNG's chunks lead out of the file. SDL_image doesn't notice its end and may read on for ever.
bool isCutPng(const std::string &path)
{
	const std::string file = readFile(path).value_or("");
	if(!file.starts_with("\x89PNG"))
		return false;
	uint32_t size;
	for(uint64_t at = 8; at + 12 <= file.size(); at += 12 + uint64_t(SDL_SwapBE32(size))) {
		if(file.compare(at + 4, 4, "IEND") == 0)
			return false;
		std::memcpy(&size, &file[at], 4);
	}
	return true;
}
}

Pixels halved(const Pixels &pixels)
{
	constexpr uint32_t EVERY_OTHER = 0x00FF00FF; // two of the four bytes, with room for their sums
	Pixels half((pixels.width + 1) / 2, (pixels.height + 1) / 2);
	for(int y = 0; y < half.height; y++) {
		const uint32_t *upper = &pixels.rgba[size_t(2 * y) * pixels.width];
		const uint32_t *lower = 2 * y + 1 < pixels.height ? upper + pixels.width : upper;
		for(int x = 0; x < half.width; x++) {
			const int left = 2 * x, right = std::min(left + 1, pixels.width - 1);
			const auto mean = [&](int shift) {
				const auto two = [&](uint32_t pixel) { return pixel >> shift & EVERY_OTHER; };
				const uint32_t sum = two(upper[left]) + two(upper[right]) + two(lower[left]) + two(lower[right]);
				return ((sum + 0x00020002) >> 2 & EVERY_OTHER) << shift;
			};
			half.at(x, y) = mean(0) | mean(8);
		}
	}
	return half;
}

std::optional<Pixels> loadPixels(const std::string &path)
{
	if(isCutPng(path))
		return {};
	const Surface read(IMG_Load(path.c_str()), SDL_FreeSurface);
	if(!read)
		return {};
	const bool plainly = read->format->format == SDL_PIXELFORMAT_RGBA32;
	const Surface made(plainly ? nullptr : SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0),
					   SDL_FreeSurface);
	const SDL_Surface *plain = plainly ? read.get() : made.get();
	if(!plain)
		return {};
	Pixels pixels(plain->w, plain->h);
	for(int y = 0; y < pixels.height; y++) {
		const auto *row =
			reinterpret_cast<const uint32_t *>(static_cast<const char *>(plain->pixels) + y * plain->pitch);
		std::transform(row, row + pixels.width, &pixels.at(0, y), premultiplied);
	}
	return pixels;
}

bool savePixels(const std::string &path, const Pixels &pixels)
{
	auto *bytes = const_cast<uint32_t *>(pixels.rgba.data()); // SDL only reads them
	const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(bytes, pixels.width, pixels.height, 32, pixels.width * 4,
															 SDL_PIXELFORMAT_RGBA32),
						  SDL_FreeSurface);
	return surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
}
