#include "engine/Frames.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "engine/Textures.h"
#include <fstream>
#include <pugixml.hpp>
#include <sstream>

namespace {
std::string withoutExtension(const std::string &sheet)
{
	return sheet.ends_with(".plist") ? sheet.substr(0, sheet.size() - 6) : sheet;
}

// Reads a frame from a line of numbers: "x y width height", 1 if it is rotated, else 0, the trimmed margins "left top",
// the full "width height", and optionally the insets "left top right bottom".
std::shared_ptr<Frame> readFrame(const std::string &numbers)
{
	std::istringstream in(numbers);
	auto frame = std::make_shared<Frame>();
	in >> frame->part.x >> frame->part.y >> frame->part.width >> frame->part.height >> frame->isRotated >>
		frame->trimmed.x >> frame->trimmed.y >> frame->full.width >> frame->full.height;
	if(!in)
		return nullptr;
	in >> frame->insets.left >> frame->insets.top >> frame->insets.right >> frame->insets.bottom;
	return frame;
}

// In a dictionary, each key is followed by its value.
pugi::xml_node findValue(pugi::xml_node dictionary, const char *name)
{
	for(pugi::xml_node key : dictionary.children("key"))
		if(key.text().get() == std::string_view(name))
			return key.next_sibling();
	return {};
}

unsigned readNumber(std::istream &in, int bytes)
{
	unsigned number = 0;
	for(int i = 0; i < bytes; i++)
		number = number << 8 | (in.get() & 0xFF);
	return number;
}

// The following functions read the size of a picture in design units from the header of its file. Pictures with a
// resolution of 144 dpi have a scale of 2.
Size readPngSize(std::istream &in, float &scale)
{
	constexpr unsigned RESOLUTION_CHUNK = 0x70485973; // the letters "pHYs"
	constexpr unsigned FINE_PER_METRE = 5669;
	constexpr int SIZE_POSITION = 16, SECOND_CHUNK_TYPE_POSITION = 37; // in the file
	in.seekg(SIZE_POSITION);
	const float width = readNumber(in, 4), height = readNumber(in, 4);
	if(!in)
		return {};
	in.seekg(SECOND_CHUNK_TYPE_POSITION);
	const bool isFine = readNumber(in, 4) == RESOLUTION_CHUNK && readNumber(in, 4) == FINE_PER_METRE;
	scale = isFine ? 2 : 1;
	return {width / scale, height / scale};
}

bool isSizeSegment(int jpegSegmentType)
{
	const bool isInRange = jpegSegmentType >= 0xC0 && jpegSegmentType <= 0xCF;
	return isInRange && jpegSegmentType != 0xC4 && jpegSegmentType != 0xC8 && jpegSegmentType != 0xCC;
}

Size readJpegSize(std::istream &in, float &scale)
{
	// The first segment contains the resolution: first its unit, then the number.
	constexpr unsigned INCHES = 1, FINE_PER_INCH = 144;
	constexpr int RESOLUTION_POSITION = 13, FIRST_SEGMENT_POSITION = 2; // in the file
	in.seekg(RESOLUTION_POSITION);
	const bool isFine = readNumber(in, 1) == INCHES && readNumber(in, 2) == FINE_PER_INCH;
	scale = isFine ? 2 : 1;

	// Go from segment to segment until the one with the size.
	in.seekg(FIRST_SEGMENT_POSITION);
	while(in && readNumber(in, 1) == 0xFF) {
		const int type = readNumber(in, 1);
		const int length = readNumber(in, 2);
		if(isSizeSegment(type)) {
			readNumber(in, 1); // bits per colour
			const float height = readNumber(in, 2), width = readNumber(in, 2);
			return in ? Size{width / scale, height / scale} : Size{};
		}
		in.seekg(length - 2, std::ios::cur);
	}
	return {};
}
}

Frames::Frames() = default;
Frames::~Frames() = default;

bool Frames::addSheet(const std::string &name, bool fullResolution)
{
	const std::string sheet = withoutExtension(name);
	if(sheets.contains(sheet))
		return true;
	const std::string path = the<Files>().findPath(sheet + ".plist");
	pugi::xml_document file;
	if(path.empty() || !file.load_file(path.c_str()))
		return false;

	const pugi::xml_node dictionary = file.child("plist").child("dict");
	const std::string folder = path.substr(0, path.rfind('/') + 1);
	const std::string picture = folder + findValue(dictionary, "texture").text().get();
	const float scale = std::max(1.f, findValue(dictionary, "scale").text().as_float());

	auto &names = sheets[sheet];
	for(pugi::xml_node key : findValue(dictionary, "frames").children("key")) {
		const auto frame = readFrame(key.next_sibling().text().get());
		if(!frame)
			continue;
		frame->picture = picture;
		frame->scale = scale;
		frame->fullResolution = fullResolution;
		names.push_back(key.text().get());
		frames[names.back()] = frame;
	}
	return true;
}

bool Frames::preloadSheet(const std::string &name)
{
	if(!addSheet(name))
		return false;
	const auto &frameNames = sheets[withoutExtension(name)];
	const FramePtr anyFrame = frameNames.empty() ? nullptr : find(frameNames.front()); // all have the same picture
	if(anyFrame)
		the<Textures>().preload(*anyFrame);
	return true;
}

void Frames::removeSheet(const std::string &name)
{
	const auto sheet = sheets.find(withoutExtension(name));
	if(sheet == sheets.end())
		return;
	for(auto &frameName : sheet->second)
		frames.erase(frameName);
	sheets.erase(sheet);
}

std::vector<std::string> Frames::frameNames(const std::string &sheet) const
{
	const auto found = sheets.find(withoutExtension(sheet));
	return found == sheets.end() ? std::vector<std::string>{} : found->second;
}

FramePtr Frames::find(const std::string &frameName) const
{
	const auto found = frames.find(frameName);
	return found == frames.end() ? nullptr : found->second;
}

FramePtr Frames::loadPicture(const std::string &file)
{
	const auto known = pictures.find(file);
	if(known != pictures.end())
		return known->second;

	const std::string path = the<Files>().findPath(file);
	float scale = 1;
	const Size size = path.empty() ? Size{} : pictureSize(path, scale);
	if(size.width <= 0 || size.height <= 0)
		return nullptr;

	const Frame wholePicture{.picture = path, .part = {0, 0, size.width, size.height}, .full = size, .scale = scale};
	const auto frame = std::make_shared<Frame>(wholePicture);
	pictures[file] = frame;
	return frame;
}

FramePtr Frames::findOrLoad(const std::string &frameOrFile)
{
	const FramePtr frame = find(frameOrFile);
	return frame ? frame : loadPicture(frameOrFile);
}

void Frames::reportMissing(const std::string &frameOrFile)
{
	if(frameOrFile.empty())
		return;
	const bool isFirstReport = missing.insert(frameOrFile).second;
	if(isFirstReport && onMissing)
		onMissing(frameOrFile);
}

void Frames::freeUnusedSinglePictures()
{
	std::erase_if(pictures, [](auto &entry) { return entry.second.use_count() == 1; });
}

void Frames::freeUnusedPictures()
{
	the<Textures>().dropPreloaded();
	freeUnusedSinglePictures();
	for(auto &[name, frame] : frames) // a sheet's picture is freed when none of its frames has a place
		if(frame.use_count() == 1)
			frame->place.reset();
}

Size pictureSize(const std::string &path, float &scale)
{
	constexpr unsigned PNG_START = 0x8950;
	std::ifstream in(path, std::ios::binary);
	const bool isPng = readNumber(in, 2) == PNG_START;
	return isPng ? readPngSize(in, scale) : readJpegSize(in, scale);
}
