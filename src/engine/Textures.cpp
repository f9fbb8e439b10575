#include "engine/Textures.h"
#include "engine/Errors.h"
#include "engine/Frames.h"

namespace {
constexpr int LARGEST_SHARED = TexturePage::SIDE / 2;

int cellsFor(int pixels)
{
	return (pixels + TexturePage::CELL - 1) / TexturePage::CELL;
}

bool hasClearBorder(const Pixels &pixels)
{
	const int right = pixels.width - 1, bottom = pixels.height - 1;
	for(int x = 0; x <= right; x++)
		if(pixels.at(x, 0) || pixels.at(x, bottom))
			return false;
	for(int y = 0; y <= bottom; y++)
		if(pixels.at(0, y) || pixels.at(right, y))
			return false;
	return true;
}

// Repeats the outermost pixels once more around the picture, so that no neighbour shines in when it is drawn smoothly.
Pixels withBorder(const Pixels &pixels)
{
	Pixels wide(pixels.width + 2, pixels.height + 2);
	for(int y = 0; y < wide.height; y++)
		for(int x = 0; x < wide.width; x++)
			wide.at(x, y) = pixels.at(std::clamp(x - 1, 0, pixels.width - 1), std::clamp(y - 1, 0, pixels.height - 1));
	return wide;
}
}

bool TexturePage::reserve(int across, int down, int &x, int &y)
{
	const uint64_t run = across >= CELLS ? ~uint64_t(0) : (uint64_t(1) << across) - 1;
	for(y = 0; y + down <= CELLS; y++) {
		uint64_t blocked = 0;
		for(int row = y; row < y + down; row++)
			blocked |= taken[row];
		for(x = 0; x + across <= CELLS; x++) {
			if(blocked & run << x)
				continue;
			for(int row = y; row < y + down; row++)
				taken[row] |= run << x;
			return true;
		}
	}
	return false;
}

void TexturePage::release(int x, int y, int across, int down)
{
	const uint64_t run = across >= CELLS ? ~uint64_t(0) : (uint64_t(1) << across) - 1;
	for(int row = y; row < y + down; row++)
		taken[row] &= ~(run << x);
	const Rect freed = {float(x * CELL), float(y * CELL), float(across * CELL - 1), float(down * CELL - 1)};
	std::erase_if(uploads, [&](auto &upload) { return freed.contains({float(upload.x), float(upload.y)}); });
}

TexturePlace::~TexturePlace()
{
	if(page && across)
		page->release(cellX, cellY, across, down);
}

const TexturePlace &Textures::placeOf(const Frame &frame)
{
	if(!frame.place)
		frame.place = load(frame.picture);
	return *frame.place;
}

std::shared_ptr<const TexturePlace> Textures::load(const std::string &picture)
{
	auto &known = pictures[picture];
	if(const auto place = known.lock())
		return place;
	std::shared_ptr<const TexturePlace> place;
	if(auto pixels = loadPixels(picture)) {
		place = put(std::move(*pixels));
	} else {
		the<Errors>().caught("can't read the picture " + picture);
		place = std::make_shared<TexturePlace>();
	}
	known = place;
	return place;
}

std::shared_ptr<TexturePlace> Textures::put(Pixels pixels)
{
	const int width = pixels.width, height = pixels.height;
	if(std::max(width, height) > LARGEST_SHARED) {
		auto place = std::make_shared<TexturePlace>();
		place->page = std::make_shared<TexturePage>(width, height);
		place->width = width;
		place->height = height;
		place->page->uploads.push_back({0, 0, std::move(pixels)});
		return place;
	}
	const int border = hasClearBorder(pixels) ? 0 : 1;
	auto place = reserve(width + 2 * border, height + 2 * border);
	place->page->uploads.push_back({place->x, place->y, border ? withBorder(pixels) : std::move(pixels)});
	place->x += border;
	place->y += border;
	place->width = width;
	place->height = height;
	return place;
}

std::shared_ptr<TexturePlace> Textures::reserve(int width, int height)
{
	auto place = std::make_shared<TexturePlace>();
	place->width = width;
	place->height = height;
	const int across = cellsFor(width), down = cellsFor(height);
	std::erase_if(shared, [](auto &page) { return page.expired(); });
	auto fitting = pages();
	fitting.push_back(nullptr);
	for(auto &page : fitting) {
		if(!page) {
			page = std::make_shared<TexturePage>(TexturePage::SIDE, TexturePage::SIDE);
			shared.push_back(page);
		}
		if(!page->reserve(across, down, place->cellX, place->cellY))
			continue;
		place->page = page;
		place->across = across;
		place->down = down;
		place->x = place->cellX * TexturePage::CELL;
		place->y = place->cellY * TexturePage::CELL;
		break;
	}
	return place;
}

std::vector<std::shared_ptr<TexturePage>> Textures::pages() const
{
	std::vector<std::shared_ptr<TexturePage>> alive;
	for(auto &page : shared)
		if(auto held = page.lock())
			alive.push_back(std::move(held));
	return alive;
}
