#pragma once
#include "engine/BackgroundTasks.h"
#include "engine/Pixels.h"
#include <array>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct Frame;

// A texture on the graphics card. New content waits in `uploads` until the next frame is drawn, so pages also work
// without a graphics card.
struct TexturePage {
	struct Upload {
		int x, y;
		std::shared_ptr<const Pixels> pixels;
		int top, rows; // the rows of `pixels` to upload
		int level = 0; // mipmap level; each is half as large as the previous one
	};
	const int width, height;
	const bool shared;
	std::vector<Upload> uploads;

	static constexpr int CELL = 32; // pixels; the space of shared pages is managed in squares of this size
	static constexpr int CELLS = 64;
	static constexpr int SIDE = CELL * CELLS;
	static constexpr int LEVELS = 4; // number of mipmap levels, including the full size
	std::array<uint64_t, CELLS> taken{}; // one bit for each cell, one number for each row

	TexturePage(int width, int height, bool shared) : width(width), height(height), shared(shared) {}
	bool reserveCells(int columns, int rows, int &x, int &y); // all values in cells
	void releaseCells(int x, int y, int columns, int rows);
};

// The space that a picture occupies on a texture page. Destroying this object frees the space.
struct TexturePlace {
	std::shared_ptr<TexturePage> page; // null if the picture can't be read
	int x = 0, y = 0, width = 0, height = 0;
	float scale = 1; // pixels on the page per design unit

	TexturePlace() = default;
	~TexturePlace();
	TexturePlace(const TexturePlace &) = delete;
	TexturePlace &operator=(const TexturePlace &) = delete;

private:
	friend class Textures;
	int cellX = 0, cellY = 0, columns = 0, rows = 0; // the occupied cells; none if the picture has its own page
};

// Loads pictures into textures. Small pictures share a texture, so that a screen needs few draw calls. Background
// threads decode the pictures, and large ones are uploaded over several frames, so that loading doesn't delay a frame.
class Textures {
public:
	// Returns where a frame's picture is. The first call starts to load the picture. Until it is loaded, the result has
	// no page.
	const TexturePlace &placeForFrame(const Frame &frame);
	// Loads a picture ahead because it will be shown soon. Urgent pictures are loaded first. Returns true once it is
	// loaded. Without background threads that is always true, since pictures are then loaded when they are drawn.
	bool preload(const Frame &frame, bool urgent = false);
	void dropPreloaded(); // drops pictures that were loaded ahead but not shown yet

	// Has to be called before each frame is drawn. With `waitForPictures`, drawing a picture first waits until it is
	// loaded.
	void beginFrame(bool waitForPictures);
	bool lastFrameHadAllPictures() const { return !missing; }

	std::shared_ptr<TexturePlace> reserveSharedSpace(int width, int height);
	std::vector<std::shared_ptr<TexturePage>> pages() const;

	// The longest side of a texture that the graphics card supports. Larger pictures are loaded at a lower resolution,
	// if they have more than one pixel per design unit.
	int maxTextureSize = 4096;

private:
	struct DecodedPicture {
		int width = 0, height = 0, border = 0; // 0 by 0 if the picture can't be read
		float scale = 1;
		bool sharesPage = false;
		std::vector<TexturePage::Upload> parts;
		bool isReadable() const { return width > 0; }
	};
	struct PendingPicture {
		BackgroundTaskPtr task;
		std::shared_ptr<DecodedPicture> decoded;
		std::shared_ptr<TexturePlace> place; // null until the picture is decoded
		size_t uploadedParts = 0; // number of parts that were already passed to the page
		bool neededByLastFrame = false;
		bool isUploaded() const { return place && uploadedParts == decoded->parts.size(); }
	};
	static DecodedPicture decode(const std::string &picture, float scale, float sufficientScale, int maxSideLength);
	std::shared_ptr<const TexturePlace> findOrLoadPlace(const Frame &frame);
	PendingPicture &startLoading(const Frame &frame);
	static void prioritize(PendingPicture &picture);
	size_t uploadParts(const std::string &name, PendingPicture &picture, size_t maxPixels);
	std::shared_ptr<TexturePlace> reservePlaceForPicture(const DecodedPicture &picture);
	std::shared_ptr<TexturePage> createPage(int width, int height, bool shared);

	std::vector<std::weak_ptr<TexturePage>> allPages;
	std::unordered_map<std::string, std::weak_ptr<const TexturePlace>> pictures;
	std::unordered_map<std::string, PendingPicture> pending;
	const TexturePlace nowhere;
	bool waitsForPictures = false, missing = false;
};
