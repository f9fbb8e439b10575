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

std::optional<Pixels> loadPixels(const std::string &path)
{
	if(isCutPng(path))
		return {};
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
