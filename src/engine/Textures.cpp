#include "engine/Textures.h"
#include "engine/Errors.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
// A picture gets a page of its own if its longer side has more pixels than this. For a picture with a transparent
// border, the limit is the size of a shared page.
constexpr int LARGEST_BACKDROP = TexturePage::SIDE / 2;
// Width of the border around each picture on a shared page, in pixels. In a mipmap of a quarter of the size, the border
// is still one pixel wide.
constexpr int BORDER = 4;

// Numbers of pixels. Pictures are uploaded in parts of the size PART. Each frame uploads about WANTED_A_FRAME pixels of
// pictures that are missing on the screen, and OTHERS_A_FRAME pixels of pictures that are loaded ahead.
constexpr size_t PART = 1 << 16, WANTED_A_FRAME = 1 << 20, OTHERS_A_FRAME = 1 << 18;
constexpr float DESIGN_HEIGHT = 640; // at this window height, a design unit is one pixel
constexpr float ENOUGH = 0.9f; // pictures are loaded at half size if they keep this share of the window's resolution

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
Pixels cropTo(const Pixels &pixels, int width, int height)
{
	Pixels part(std::min(pixels.width, std::max(1, width)), std::min(pixels.height, std::max(1, height)));
	for(int y = 0; y < part.height; y++)
		std::copy_n(&pixels.rgba[size_t(y) * pixels.width], part.width, &part.at(0, y));
	return part;
}

void splitIntoUploads(const std::shared_ptr<const Pixels> &pixels, int level, std::vector<TexturePage::Upload> &parts)
{
	const int rows = std::max<int>(1, PART / pixels->width);
	for(int y = 0; y < pixels->height; y += rows)
		parts.push_back({0, y, pixels, y, std::min(rows, pixels->height - y), level});
}
}

bool TexturePage::reserveCells(int columns, int rows, int &x, int &y)
{
	const uint64_t run = columns >= CELLS ? ~uint64_t(0) : (uint64_t(1) << columns) - 1;
	for(y = 0; y + rows <= CELLS; y++) {
		uint64_t blocked = 0;
		for(int row = y; row < y + rows; row++)
			blocked |= taken[row];
		for(x = 0; x + columns <= CELLS; x++) {
			if(blocked & run << x)
				continue;
			for(int row = y; row < y + rows; row++)
				taken[row] |= run << x;
			return true;
		}
	}
	return false;
}

void TexturePage::releaseCells(int x, int y, int columns, int rows)
{
	const uint64_t run = columns >= CELLS ? ~uint64_t(0) : (uint64_t(1) << columns) - 1;
	for(int row = y; row < y + rows; row++)
		taken[row] &= ~(run << x);
	const Rect freed = {float(x * CELL), float(y * CELL), float(columns * CELL - 1), float(rows * CELL - 1)};
	std::erase_if(uploads, [&](auto &upload) {
		return freed.contains({float(upload.x << upload.level), float(upload.y << upload.level)});
	});
}

TexturePlace::~TexturePlace()
{
	if(page && across)
		page->releaseCells(cellX, cellY, across, down);
}

// ---------------------------------------------------------------- loading

// Runs in a background thread.
Textures::DecodedPicture Textures::decode(const std::string &picture, float scale, float sufficientScale,
										  int maxSideLength)
{
	DecodedPicture made;
	const auto halves = [&](int side) {
		const bool tooFine = scale >= 2 && (scale / 2 >= sufficientScale || side > maxSideLength);
		scale /= tooFine ? 2 : 1;
		return tooFine;
	};
	auto read = loadPixels(picture, halves);
	if(!read)
		return made;
	auto pixels = std::make_shared<Pixels>(std::move(*read));
	while(halves(std::max(pixels->width, pixels->height)))
		*pixels = atHalfResolution(*pixels);
	made.scale = scale;
	made.width = pixels->width;
	made.height = pixels->height;
	const int longer = std::max(made.width, made.height);
	made.shares = longer <= (hasClearBorder(*pixels) ? TexturePage::SIDE : LARGEST_BACKDROP);
	if(made.shares && longer + 2 * BORDER <= TexturePage::SIDE) {
		made.border = BORDER;
		*pixels = withBorder(*pixels);
	}
	splitIntoUploads(pixels, 0, made.parts);
	for(int level = 1; level < TexturePage::LEVELS; level++) {
		pixels = std::make_shared<Pixels>(atHalfResolution(*pixels));
		if(!made.shares) // mipmap levels of a separate page are rounded down
			*pixels = cropTo(*pixels, made.width >> level, made.height >> level);
		splitIntoUploads(pixels, level, made.parts);
	}
	return made;
}

Textures::PendingPicture &Textures::startLoading(const Frame &frame)
{
	PendingPicture &picture = pending[frame.picture];
	if(picture.task)
		return picture;
	const float enough =
		frame.fullResolution ? frame.scale : ENOUGH * the<Theatre>().windowSize().height / DESIGN_HEIGHT;
	picture.decoded = std::make_shared<DecodedPicture>();
	picture.task =
		the<BackgroundTasks>().enqueue([its = picture.decoded, path = frame.picture, scale = frame.scale, enough,
										longest = maxTextureSize] { *its = decode(path, scale, enough, longest); });
	return picture;
}

const TexturePlace &Textures::placeForFrame(const Frame &frame)
{
	if(!frame.place)
		frame.place = findOrLoadPlace(frame);
	return frame.place ? *frame.place : nowhere;
}

std::shared_ptr<const TexturePlace> Textures::findOrLoadPlace(const Frame &frame)
{
	auto &known = pictures[frame.picture];
	if(const auto place = known.lock())
		return place;
	PendingPicture &picture = startLoading(frame);
	if(waitsForPictures || !the<BackgroundTasks>().hasThreads()) {
		picture.task->runOrWait();
		uploadParts(frame.picture, picture, SIZE_MAX);
	}
	if(picture.isUploaded()) {
		const std::shared_ptr<const TexturePlace> place = picture.place;
		known = place;
		pending.erase(frame.picture);
		return place;
	}
	missing = true;
	prioritize(picture);
	return nullptr;
}

void Textures::prioritize(PendingPicture &picture)
{
	picture.neededByLastFrame = true;
	the<BackgroundTasks>().moveToFront(picture.task);
}

bool Textures::preload(const Frame &frame, bool urgent)
{
	if(frame.place || !the<BackgroundTasks>().hasThreads())
		return true;
	const auto known = pictures.find(frame.picture);
	if(known != pictures.end() && !known->second.expired())
		return true;
	PendingPicture &picture = startLoading(frame);
	if(urgent && !picture.isUploaded())
		prioritize(picture);
	return picture.isUploaded();
}

void Textures::dropPreloaded()
{
	std::erase_if(pending, [](auto &entry) { return !entry.second.neededByLastFrame; });
}

void Textures::beginFrame(bool waitForPictures)
{
	waitsForPictures = waitForPictures;
	missing = false;
	size_t wanted = WANTED_A_FRAME, others = OTHERS_A_FRAME;
	for(auto &[name, picture] : pending) {
		size_t &left = std::exchange(picture.neededByLastFrame, false) ? wanted : others;
		if(picture.task->isDone())
			left -= std::min(left, uploadParts(name, picture, left));
	}
}

// Passes parts of a picture to its page until maxPixels is reached. Returns how many pixels were passed.
size_t Textures::uploadParts(const std::string &name, PendingPicture &picture, size_t maxPixels)
{
	auto &its = *picture.decoded;
	if(!picture.place && !its.width)
		the<Errors>().reportError("can't read the picture " + name);
	if(!picture.place)
		picture.place = reservePlaceForPicture(its);
	size_t pixels = 0;
	while(picture.uploadedParts < its.parts.size() && pixels < maxPixels) {
		auto &part = its.parts[picture.uploadedParts++];
		pixels += size_t(part.pixels->width) * part.rows;
		part.x += (picture.place->x - its.border) >> part.level;
		part.y += (picture.place->y - its.border) >> part.level;
		picture.place->page->uploads.push_back(std::move(part));
	}
	return pixels;
}

// ---------------------------------------------------------------- space on the pages

std::shared_ptr<TexturePlace> Textures::reservePlaceForPicture(const DecodedPicture &picture)
{
	std::shared_ptr<TexturePlace> place;
	if(picture.shares) {
		place = reserveSharedSpace(picture.width + 2 * picture.border, picture.height + 2 * picture.border);
		place->x += picture.border;
		place->y += picture.border;
	} else {
		place = std::make_shared<TexturePlace>();
		if(picture.width)
			place->page = createPage(picture.width, picture.height, false);
	}
	place->width = picture.width;
	place->height = picture.height;
	place->scale = picture.scale;
	return place;
}

std::shared_ptr<TexturePage> Textures::createPage(int width, int height, bool shared)
{
	std::erase_if(all, [](auto &page) { return page.expired(); });
	const auto page = std::make_shared<TexturePage>(width, height, shared);
	all.push_back(page);
	return page;
}

std::shared_ptr<TexturePlace> Textures::reserveSharedSpace(int width, int height)
{
	auto place = std::make_shared<TexturePlace>();
	place->width = width;
	place->height = height;
	place->across = cellsFor(width);
	place->down = cellsFor(height);
	for(auto &page : pages())
		if(page->shared && page->reserveCells(place->across, place->down, place->cellX, place->cellY)) {
			place->page = page;
			break;
		}
	if(!place->page) {
		place->page = createPage(TexturePage::SIDE, TexturePage::SIDE, true);
		place->page->reserveCells(place->across, place->down, place->cellX, place->cellY);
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
