#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

// A picture in memory, top row first. Each pixel has the bytes red, green, blue and opacity. The colours are
// premultiplied by the opacity.
struct Pixels {
	int width = 0, height = 0;
	std::vector<uint32_t> rgba;

	Pixels() = default;
	Pixels(int width, int height) : width(width), height(height), rgba(size_t(width) * height) {}
	uint32_t &at(int x, int y) { return rgba[size_t(y) * width + x]; }
	uint32_t at(int x, int y) const { return rgba[size_t(y) * width + x]; }
};

Pixels atHalfResolution(const Pixels &pixels); // each pixel of the result is the mean of four
// Loads a PNG or JPEG of any colour format. The callback gets the size of the picture's longer side in pixels. It
// returns whether half the resolution is enough.
std::optional<Pixels> loadPixels(const std::string &path,
								 const std::function<bool(int longerSide)> &isHalfResolutionEnough = {});
bool savePixels(const std::string &path, const Pixels &pixels); // PNG; for opaque pictures
