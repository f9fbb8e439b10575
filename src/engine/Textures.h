#pragma once
#include "engine/Pixels.h"
#include <array>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct Frame;

// One texture of the graphics card. What was put on it waits in `uploads` until the next frame is drawn, so pages work
// without a graphics card too.
struct TexturePage {
	struct Upload {
		int x, y;
		Pixels pixels;
	};
	const int width, height;
	std::vector<Upload> uploads;

	static constexpr int CELL = 32; // shared pages are given out in squares of this size
	static constexpr int CELLS = 64;
	static constexpr int SIDE = CELL * CELLS;
	std::array<uint64_t, CELLS> taken{}; // a bit a square, a number a row

	TexturePage(int width, int height) : width(width), height(height) {}
	bool reserve(int across, int down, int &x, int &y); // all in cells
	void release(int x, int y, int across, int down);
};

// Where a picture lies on a page; its room is free again when nobody holds the place.
struct TexturePlace {
	std::shared_ptr<TexturePage> page; // none when the picture can't be read
	int x = 0, y = 0, width = 0, height = 0;

	TexturePlace() = default;
	~TexturePlace();
	TexturePlace(const TexturePlace &) = delete;
	TexturePlace &operator=(const TexturePlace &) = delete;

private:
	friend class Textures;
	int cellX = 0, cellY = 0, across = 0, down = 0; // none on a page of its own
};

// The pictures that are on the graphics card. Small ones share pages, so that a screen is drawn in few calls.
class Textures {
public:
	const TexturePlace &placeOf(const Frame &frame); // loads the picture when it is first asked for
	std::shared_ptr<TexturePlace> put(Pixels pixels);
	std::shared_ptr<TexturePlace> reserve(int width, int height);
	std::vector<std::shared_ptr<TexturePage>> pages() const;

private:
	std::shared_ptr<const TexturePlace> load(const std::string &picture);

	std::vector<std::weak_ptr<TexturePage>> shared;
	std::unordered_map<std::string, std::weak_ptr<const TexturePlace>> pictures;
};
