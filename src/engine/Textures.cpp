#include "engine/Textures.h"
#include "engine/Errors.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
// A picture gets a page of its own if its longer side has more pixels than this. For a picture with a transparent
// border, the limit is the size of a shared page.
constexpr int MAX_SHARED_SIDE = TexturePage::SIDE / 2;
// Width of the border around each picture on a shared page, in pixels. In a mipmap of a quarter of the size, the border
// is still one pixel wide.
constexpr int BORDER = 4;

constexpr size_t PIXELS_PER_UPLOAD = 1 << 16; // pictures are uploaded in parts of about this size
// So many pixels are uploaded in each frame: of pictures that are missing on the screen, and of pictures that are
// loaded ahead.
constexpr size_t MISSING_PIXELS_PER_FRAME = 1 << 20, PRELOADED_PIXELS_PER_FRAME = 1 << 18;
constexpr float DESIGN_HEIGHT = 640; // at this window height, a design unit is one pixel
// Pictures are loaded at half size if they keep this share of the window's resolution.
constexpr float SUFFICIENT_RESOLUTION = 0.9f;

int cellsFor(int pixels)
{
	return (pixels + TexturePage::CELL - 1) / TexturePage::CELL;
}

// Returns a number with a bit for each of the first columns of cells.
uint64_t firstCells(int columns)
{
	return columns >= TexturePage::CELLS ? ~uint64_t(0) : (uint64_t(1) << columns) - 1;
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
	Pixels result(pixels.width + 2 * BORDER, pixels.height + 2 * BORDER);
	for(int y = 0; y < result.height; y++) {
		const int sourceY = std::clamp(y - BORDER, 0, pixels.height - 1);
		const uint32_t *source = &pixels.rgba[size_t(sourceY) * pixels.width];
		uint32_t *target = &result.at(0, y);
		std::fill_n(target, BORDER, source[0]);
		std::copy_n(source, pixels.width, target + BORDER);
		std::fill_n(target + BORDER + pixels.width, BORDER, source[pixels.width - 1]);
	}
	return result;
}

// Crops a picture to this size. Needed after halving, which rounds odd sizes up.
Pixels cropTo(const Pixels &pixels, int width, int height)
{
	Pixels result(std::min(pixels.width, std::max(1, width)), std::min(pixels.height, std::max(1, height)));
	for(int y = 0; y < result.height; y++)
		std::copy_n(&pixels.rgba[size_t(y) * pixels.width], result.width, &result.at(0, y));
	return result;
}

// Loads a picture at half its resolution, a quarter and so on, as long as that is enough. Adapts `scale`, the number of
// pixels per design unit. Returns null if the picture can't be read.
std::shared_ptr<Pixels> loadAtSufficientScale(const std::string &picture, float &scale, float sufficientScale,
											  int maxSideLength)
{
	const auto decideToHalve = [&](int longerSide) {
		const bool isHalfEnough = scale >= 2 && (scale / 2 >= sufficientScale || longerSide > maxSideLength);
		if(isHalfEnough)
			scale /= 2;
		return isHalfEnough;
	};

	auto loadedPixels = loadPixels(picture, decideToHalve);
	if(!loadedPixels)
		return nullptr;
	auto pixels = std::make_shared<Pixels>(std::move(*loadedPixels));
	while(decideToHalve(std::max(pixels->width, pixels->height)))
		*pixels = atHalfResolution(*pixels);
	return pixels;
}

void splitIntoUploads(const std::shared_ptr<const Pixels> &pixels, int level, std::vector<TexturePage::Upload> &parts)
{
	const int rowsPerPart = std::max<int>(1, PIXELS_PER_UPLOAD / pixels->width);
	for(int y = 0; y < pixels->height; y += rowsPerPart) {
		const int rows = std::min(rowsPerPart, pixels->height - y);
		parts.push_back({0, y, pixels, y, rows, level});
	}
}
}

bool TexturePage::reserveCells(int columns, int rows, int &x, int &y)
{
	const uint64_t neededCells = firstCells(columns);
	for(y = 0; y + rows <= CELLS; y++) {
		uint64_t takenInAnyRow = 0;
		for(int row = y; row < y + rows; row++)
			takenInAnyRow |= taken[row];

		for(x = 0; x + columns <= CELLS; x++) {
			const bool isFree = !(takenInAnyRow & neededCells << x);
			if(!isFree)
				continue;
			for(int row = y; row < y + rows; row++)
				taken[row] |= neededCells << x;
			return true;
		}
	}
	return false;
}

void TexturePage::releaseCells(int x, int y, int columns, int rows)
{
	for(int row = y; row < y + rows; row++)
		taken[row] &= ~(firstCells(columns) << x);

	// Content that wasn't uploaded yet isn't needed any more.
	const Rect releasedArea = {float(x * CELL), float(y * CELL), float(columns * CELL - 1), float(rows * CELL - 1)};
	std::erase_if(uploads, [&](auto &upload) {
		const Vec2 positionInFullSize{float(upload.x << upload.level), float(upload.y << upload.level)};
		return releasedArea.contains(positionInFullSize);
	});
}

TexturePlace::~TexturePlace()
{
	if(page && columns)
		page->releaseCells(cellX, cellY, columns, rows);
}

// ---------------------------------------------------------------- loading

// Runs in a background thread.
Textures::DecodedPicture Textures::decode(const std::string &picture, float scale, float sufficientScale,
										  int maxSideLength)
{
	DecodedPicture result;
	auto pixels = loadAtSufficientScale(picture, scale, sufficientScale, maxSideLength);
	if(!pixels)
		return result;
	result.scale = scale;
	result.width = pixels->width;
	result.height = pixels->height;

	const int longerSide = std::max(result.width, result.height);
	const int maxSharedSide = hasClearBorder(*pixels) ? TexturePage::SIDE : MAX_SHARED_SIDE;
	result.sharesPage = longerSide <= maxSharedSide;
	if(result.sharesPage && longerSide + 2 * BORDER <= TexturePage::SIDE) {
		result.border = BORDER;
		*pixels = withBorder(*pixels);
	}

	splitIntoUploads(pixels, 0, result.parts);
	for(int level = 1; level < TexturePage::LEVELS; level++) {
		pixels = std::make_shared<Pixels>(atHalfResolution(*pixels));
		if(!result.sharesPage) // mipmap levels of a separate page are rounded down
			*pixels = cropTo(*pixels, result.width >> level, result.height >> level);
		splitIntoUploads(pixels, level, result.parts);
	}
	return result;
}

Textures::PendingPicture &Textures::startLoading(const Frame &frame)
{
	PendingPicture &picture = pending[frame.picture];
	if(picture.task)
		return picture;

	float sufficientScale = frame.scale;
	if(!frame.fullResolution)
		sufficientScale = SUFFICIENT_RESOLUTION * the<Theatre>().windowSize().height / DESIGN_HEIGHT;
	const auto decoded = std::make_shared<DecodedPicture>();
	picture.decoded = decoded;
	picture.task = the<BackgroundTasks>().enqueue(
		[decoded, path = frame.picture, scale = frame.scale, sufficientScale, maxSideLength = maxTextureSize] {
			*decoded = decode(path, scale, sufficientScale, maxSideLength);
		});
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
	auto &knownPlace = pictures[frame.picture];
	if(const auto place = knownPlace.lock())
		return place;

	PendingPicture &picture = startLoading(frame);
	if(waitsForPictures || !the<BackgroundTasks>().hasThreads()) {
		picture.task->runOrWait();
		uploadParts(frame.picture, picture, SIZE_MAX);
	}
	if(picture.isUploaded()) {
		const std::shared_ptr<const TexturePlace> place = picture.place;
		knownPlace = place;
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
	const bool isInUse = known != pictures.end() && !known->second.expired();
	if(isInUse)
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

	size_t missingPixelsLeft = MISSING_PIXELS_PER_FRAME, preloadedPixelsLeft = PRELOADED_PIXELS_PER_FRAME;
	for(auto &[name, picture] : pending) {
		size_t &pixelsLeft = picture.neededByLastFrame ? missingPixelsLeft : preloadedPixelsLeft;
		picture.neededByLastFrame = false;
		if(picture.task->isDone())
			pixelsLeft -= std::min(pixelsLeft, uploadParts(name, picture, pixelsLeft));
	}
}

// Passes parts of a picture to its page until maxPixels is reached. Returns how many pixels were passed.
size_t Textures::uploadParts(const std::string &name, PendingPicture &picture, size_t maxPixels)
{
	auto &decoded = *picture.decoded;
	if(!picture.place) {
		if(!decoded.isReadable())
			the<Errors>().reportError("can't read the picture " + name);
		picture.place = reservePlaceForPicture(decoded);
	}

	size_t pixels = 0;
	while(picture.uploadedParts < decoded.parts.size() && pixels < maxPixels) {
		auto &part = decoded.parts[picture.uploadedParts];
		picture.uploadedParts++;
		pixels += size_t(part.pixels->width) * part.rows;
		part.x += (picture.place->x - decoded.border) >> part.level;
		part.y += (picture.place->y - decoded.border) >> part.level;
		picture.place->page->uploads.push_back(std::move(part));
	}
	return pixels;
}

// ---------------------------------------------------------------- space on the pages

std::shared_ptr<TexturePlace> Textures::reservePlaceForPicture(const DecodedPicture &picture)
{
	std::shared_ptr<TexturePlace> place;
	if(picture.sharesPage) {
		place = reserveSharedSpace(picture.width + 2 * picture.border, picture.height + 2 * picture.border);
		place->x += picture.border;
		place->y += picture.border;
	} else {
		place = std::make_shared<TexturePlace>();
		if(picture.isReadable())
			place->page = createPage(picture.width, picture.height, false);
	}
	place->width = picture.width;
	place->height = picture.height;
	place->scale = picture.scale;
	return place;
}

std::shared_ptr<TexturePage> Textures::createPage(int width, int height, bool shared)
{
	std::erase_if(allPages, [](auto &page) { return page.expired(); });
	const auto page = std::make_shared<TexturePage>(width, height, shared);
	allPages.push_back(page);
	return page;
}

std::shared_ptr<TexturePlace> Textures::reserveSharedSpace(int width, int height)
{
	auto place = std::make_shared<TexturePlace>();
	place->width = width;
	place->height = height;
	place->columns = cellsFor(width);
	place->rows = cellsFor(height);

	for(auto &page : pages())
		if(page->shared && page->reserveCells(place->columns, place->rows, place->cellX, place->cellY)) {
			place->page = page;
			break;
		}
	if(!place->page) {
		place->page = createPage(TexturePage::SIDE, TexturePage::SIDE, true);
		place->page->reserveCells(place->columns, place->rows, place->cellX, place->cellY);
	}

	place->x = place->cellX * TexturePage::CELL;
	place->y = place->cellY * TexturePage::CELL;
	return place;
}

std::vector<std::shared_ptr<TexturePage>> Textures::pages() const
{
	std::vector<std::shared_ptr<TexturePage>> usedPages;
	for(auto &weakPage : allPages)
		if(auto page = weakPage.lock())
			usedPages.push_back(std::move(page));
	return usedPages;
}
