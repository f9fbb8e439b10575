#include "engine/Pixels.h"
#include <SDL.h>
#include <SDL_image.h>

namespace {
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

uint32_t premultiplied(uint32_t rgba)
{
	const uint32_t alpha = rgba >> 24;
	if(alpha == 255)
		return rgba;
	const auto times = [&](int shift) { return ((rgba >> shift & 255) * alpha + 127) / 255 << shift; };
	return alpha << 24 | times(16) | times(8) | times(0);
}
}

std::optional<Pixels> loadPixels(const std::string &path)
{
	const Surface read(IMG_Load(path.c_str()), SDL_FreeSurface);
	if(!read)
		return {};
	const Surface plain(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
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
