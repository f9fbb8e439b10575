#pragma once
#include "engine/Errands.h"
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
		std::shared_ptr<const Pixels> pixels;
		int top, rows; // of these
		int level = 0; // each is half as large as the one before
	};
	const int width, height;
	const bool shared;
	std::vector<Upload> uploads;

	static constexpr int CELL = 32; // shared pages are given out in squares of this size
	static constexpr int CELLS = 64;
	static constexpr int SIDE = CELL * CELLS;
	static constexpr int LEVELS = 4; // of pictures, for those that are shown smaller than they are
	std::array<uint64_t, CELLS> taken{}; // a bit a square, a number a row

	TexturePage(int width, int height, bool shared) : width(width), height(height), shared(shared) {}
	bool reserve(int across, int down, int &x, int &y); // all in cells
	void release(int x, int y, int across, int down);
};

// Where a picture lies on a page; its room is free again when nobody holds the place.
struct TexturePlace {
	std::shared_ptr<TexturePage> page; // none when the picture can't be read
	int x = 0, y = 0, width = 0, height = 0;
	float scale = 1; // pixels on the page for one unit

	TexturePlace() = default;
	~TexturePlace();
	TexturePlace(const TexturePlace &) = delete;
	TexturePlace &operator=(const TexturePlace &) = delete;

private:
	friend class Textures;
	int cellX = 0, cellY = 0, across = 0, down = 0; // none on a page of its own
};

// The pictures that are on the graphics card. Small ones share pages, so that a screen is drawn in few calls. Errands
// unpack them, and they go to the card in parts, so that no frame is late.
class Textures {
public:
	// Begins to load the picture when it is first asked for. Until that is there, the place has no page.
	const TexturePlace &placeOf(const Frame &frame);
	// It is soon shown, perhaps before all that is expected by others. True when nobody will miss it.
	bool expect(const Frame &frame, bool first = false);
	void forgetExpected(); // what nobody has shown yet

	// Before each frame is drawn. A whole one has all its pictures, however long that takes.
	void beginFrame(bool whole);
	bool complete() const { return !missing; } // so was the last frame

	std::shared_ptr<TexturePlace> reserve(int width, int height);
	std::vector<std::shared_ptr<TexturePage>> pages() const;

	int longest = 4096; // side that the graphics card takes; a longer picture is loaded smaller, if it is stored larger

private:
	struct Unpacked {
		int width = 0, height = 0, border = 0; // 0 by 0 when it can't be read
		float scale = 1;
		bool shares = false;
		std::vector<TexturePage::Upload> parts;
	};
	struct Coming {
		ErrandPtr errand;
		std::shared_ptr<Unpacked> its;
		std::shared_ptr<TexturePlace> place; // once it is unpacked
		size_t brought = 0; // of its parts
		bool wanted = false; // it was missing in the last frame
		bool there() const { return place && brought == its->parts.size(); }
	};
	static Unpacked unpack(const std::string &picture, float scale, float enough, int longest);
	std::shared_ptr<const TexturePlace> load(const Frame &frame);
	Coming &send(const Frame &frame);
	static void hurry(Coming &picture);
	size_t bring(const std::string &name, Coming &picture, size_t most);
	std::shared_ptr<TexturePlace> placeFor(const Unpacked &picture);
	std::shared_ptr<TexturePage> newPage(int width, int height, bool shared);

	std::vector<std::weak_ptr<TexturePage>> all;
	std::unordered_map<std::string, std::weak_ptr<const TexturePlace>> pictures;
	std::unordered_map<std::string, Coming> coming;
	const TexturePlace nowhere;
	bool whole = false, missing = false;
};
