#include "engine/Textures.h"
#include "engine/Errors.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
// Pictures on shared pages may be as large as the page if they have a transparent border, otherwise this large.
constexpr int LARGEST_BACKDROP = TexturePage::SIDE / 2;
constexpr int BORDER = 4; // in pixels, around pictures on shared pages; still one pixel at a quarter of the size

// Numbers of pixels: in one part of an upload, and the maximum for all uploads in one frame. The maximum is higher for
// pictures that are missing on the screen than for others.
constexpr size_t PART = 1 << 16, WANTED_A_FRAME = 1 << 20, OTHERS_A_FRAME = 1 << 18;
constexpr float DESIGN_HEIGHT = 640; // at this window height, a design unit is one pixel
constexpr float ENOUGH = 0.9f; // share of the window's resolution that a picture has to keep when it is halved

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

// Repeats the outermost pixels around the picture, so that its edges don't blend with neighbouring pictures.
Pixels withBorder(const Pixels &pixels)
{
	Pixels wide(pixels.width + 2 * BORDER, pixels.height + 2 * BORDER);
	for(int y = 0; y < wide.height; y++) {
		const uint32_t *row = &pixels.rgba[size_t(std::clamp(y - BORDER, 0, pixels.height - 1)) * pixels.width];
		uint32_t *to = &wide.at(0, y);
		std::fill_n(to, BORDER, row[0]);
		std::copy_n(row, pixels.width, to + BORDER);
		std::fill_n(to + BORDER + pixels.width, BORDER, row[pixels.width - 1]);
	}
	return wide;
}

// Crops a picture to this size. Needed after halving, which rounds odd sizes up.
Pixels within(const Pixels &pixels, int width, int height)
{
	Pixels part(std::min(pixels.width, std::max(1, width)), std::min(pixels.height, std::max(1, height)));
	for(int y = 0; y < part.height; y++)
		std::copy_n(&pixels.rgba[size_t(y) * pixels.width], part.width, &part.at(0, y));
	return part;
}

void cut(const std::shared_ptr<const Pixels> &pixels, int level, std::vector<TexturePage::Upload> &parts)
{
	const int rows = std::max<int>(1, PART / pixels->width);
	for(int y = 0; y < pixels->height; y += rows)
		parts.push_back({0, y, pixels, y, std::min(rows, pixels->height - y), level});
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
	std::erase_if(uploads, [&](auto &upload) {
		return freed.contains({float(upload.x << upload.level), float(upload.y << upload.level)});
	});
}

TexturePlace::~TexturePlace()
{
	if(page && across)
		page->release(cellX, cellY, across, down);
}

// ---------------------------------------------------------------- loading

// Runs in a background thread.
Textures::Unpacked Textures::unpack(const std::string &picture, float scale, float enough, int longest)
{
	Unpacked made;
	const auto halves = [&](int side) {
		const bool tooFine = scale >= 2 && (scale / 2 >= enough || side > longest);
		scale /= tooFine ? 2 : 1;
		return tooFine;
	};
	auto read = loadPixels(picture, halves);
	if(!read)
		return made;
	auto pixels = std::make_shared<Pixels>(std::move(*read));
	while(halves(std::max(pixels->width, pixels->height)))
		*pixels = halved(*pixels);
	made.scale = scale;
	made.width = pixels->width;
	made.height = pixels->height;
	const int longer = std::max(made.width, made.height);
	made.shares = longer <= (hasClearBorder(*pixels) ? TexturePage::SIDE : LARGEST_BACKDROP);
	if(made.shares && longer + 2 * BORDER <= TexturePage::SIDE) {
		made.border = BORDER;
		*pixels = withBorder(*pixels);
	}
	cut(pixels, 0, made.parts);
	for(int level = 1; level < TexturePage::LEVELS; level++) {
		pixels = std::make_shared<Pixels>(halved(*pixels));
		if(!made.shares) // mipmap levels of a separate page are rounded down
			*pixels = within(*pixels, made.width >> level, made.height >> level);
		cut(pixels, level, made.parts);
	}
	return made;
}

Textures::Coming &Textures::send(const Frame &frame)
{
	Coming &picture = coming[frame.picture];
	if(picture.errand)
		return picture;
	const float enough = frame.whole ? frame.scale : ENOUGH * the<Theatre>().frameSize().height / DESIGN_HEIGHT;
	picture.its = std::make_shared<Unpacked>();
	picture.errand = the<Errands>().send([its = picture.its, path = frame.picture, scale = frame.scale, enough,
										  longest = longest] { *its = unpack(path, scale, enough, longest); });
	return picture;
}

const TexturePlace &Textures::placeOf(const Frame &frame)
{
	if(!frame.place)
		frame.place = load(frame);
	return frame.place ? *frame.place : nowhere;
}

std::shared_ptr<const TexturePlace> Textures::load(const Frame &frame)
{
	auto &known = pictures[frame.picture];
	if(const auto place = known.lock())
		return place;
	Coming &picture = send(frame);
	if(whole || !the<Errands>().helped()) {
		picture.errand->finish();
		bring(frame.picture, picture, SIZE_MAX);
	}
	if(picture.there()) {
		const std::shared_ptr<const TexturePlace> place = picture.place;
		known = place;
		coming.erase(frame.picture);
		return place;
	}
	missing = true;
	hurry(picture);
	return nullptr;
}

void Textures::hurry(Coming &picture)
{
	picture.wanted = true;
	the<Errands>().hurry(picture.errand);
}

bool Textures::expect(const Frame &frame, bool first)
{
	if(frame.place || !the<Errands>().helped())
		return true;
	const auto known = pictures.find(frame.picture);
	if(known != pictures.end() && !known->second.expired())
		return true;
	Coming &picture = send(frame);
	if(first && !picture.there())
		hurry(picture);
	return picture.there();
}

void Textures::forgetExpected()
{
	std::erase_if(coming, [](auto &entry) { return !entry.second.wanted; });
}

void Textures::beginFrame(bool wantsWhole)
{
	whole = wantsWhole;
	missing = false;
	size_t wanted = WANTED_A_FRAME, others = OTHERS_A_FRAME;
	for(auto &[name, picture] : coming) {
		size_t &left = std::exchange(picture.wanted, false) ? wanted : others;
		if(picture.errand->done())
			left -= std::min(left, bring(name, picture, left));
	}
}

// Passes parts of a picture to its page until the maximum number of pixels is reached. Returns the number of pixels.
size_t Textures::bring(const std::string &name, Coming &picture, size_t most)
{
	auto &its = *picture.its;
	if(!picture.place && !its.width)
		the<Errors>().caught("can't read the picture " + name);
	if(!picture.place)
		picture.place = placeFor(its);
	size_t pixels = 0;
	while(picture.brought < its.parts.size() && pixels < most) {
		auto &part = its.parts[picture.brought++];
		pixels += size_t(part.pixels->width) * part.rows;
		part.x += (picture.place->x - its.border) >> part.level;
		part.y += (picture.place->y - its.border) >> part.level;
		picture.place->page->uploads.push_back(std::move(part));
	}
	return pixels;
}

// ---------------------------------------------------------------- space on the pages

std::shared_ptr<TexturePlace> Textures::placeFor(const Unpacked &picture)
{
	std::shared_ptr<TexturePlace> place;
	if(picture.shares) {
		place = reserve(picture.width + 2 * picture.border, picture.height + 2 * picture.border);
		place->x += picture.border;
		place->y += picture.border;
	} else {
		place = std::make_shared<TexturePlace>();
		if(picture.width)
			place->page = newPage(picture.width, picture.height, false);
	}
	place->width = picture.width;
	place->height = picture.height;
	place->scale = picture.scale;
	return place;
}

std::shared_ptr<TexturePage> Textures::newPage(int width, int height, bool shared)
{
	std::erase_if(all, [](auto &page) { return page.expired(); });
	const auto page = std::make_shared<TexturePage>(width, height, shared);
	all.push_back(page);
	return page;
}

std::shared_ptr<TexturePlace> Textures::reserve(int width, int height)
{
	auto place = std::make_shared<TexturePlace>();
	place->width = width;
	place->height = height;
	place->across = cellsFor(width);
	place->down = cellsFor(height);
	for(auto &page : pages())
		if(page->shared && page->reserve(place->across, place->down, place->cellX, place->cellY)) {
			place->page = page;
			break;
		}
	if(!place->page) {
		place->page = newPage(TexturePage::SIDE, TexturePage::SIDE, true);
		place->page->reserve(place->across, place->down, place->cellX, place->cellY);
	}
	place->x = place->cellX * TexturePage::CELL;
	place->y = place->cellY * TexturePage::CELL;
	return place;
}

std::vector<std::shared_ptr<TexturePage>> Textures::pages() const
{
	std::vector<std::shared_ptr<TexturePage>> alive;
	for(auto &page : all)
		if(auto held = page.lock())
			alive.push_back(std::move(held));
	return alive;
}
