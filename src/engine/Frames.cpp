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

pugi::xml_node findValue(pugi::xml_node dict, const char *key)
{
	for(pugi::xml_node it : dict.children("key"))
		if(it.text().get() == std::string_view(key))
			return it.next_sibling();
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
	const pugi::xml_node dict = file.child("plist").child("dict");
	const std::string picture = path.substr(0, path.rfind('/') + 1) + findValue(dict, "texture").text().get();
	const float scale = std::max(1.f, findValue(dict, "scale").text().as_float());
	auto &names = sheets[sheet];
	for(pugi::xml_node key : findValue(dict, "frames").children("key")) {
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
	const auto &its = sheets[withoutExtension(name)];
	if(const FramePtr first = its.empty() ? nullptr : find(its.front()))
		the<Textures>().preload(*first);
	return true;
}

void Frames::removeSheet(const std::string &name)
{
	const auto it = sheets.find(withoutExtension(name));
	if(it == sheets.end())
		return;
	for(auto &frame : it->second)
		frames.erase(frame);
	sheets.erase(it);
}

std::vector<std::string> Frames::frameNames(const std::string &sheet) const
{
	const auto it = sheets.find(withoutExtension(sheet));
	return it == sheets.end() ? std::vector<std::string>{} : it->second;
}

FramePtr Frames::find(const std::string &frameName) const
{
	const auto it = frames.find(frameName);
	return it == frames.end() ? nullptr : it->second;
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
	const Frame whole{path, {0, 0, size.width, size.height}, false, {}, size, {}, scale};
	return pictures[file] = std::make_shared<Frame>(whole);
}

FramePtr Frames::findOrLoad(const std::string &frameOrFile)
{
	const FramePtr frame = find(frameOrFile);
	return frame ? frame : loadPicture(frameOrFile);
}

void Frames::reportMissing(const std::string &frameOrFile)
{
	if(!frameOrFile.empty() && missing.insert(frameOrFile).second && onMissing)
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
	constexpr unsigned FINE = 144, FINE_A_METRE = 5669;
	std::ifstream in(path, std::ios::binary);
	const auto byte = [&] { return in.get() & 0xFF; };
	const auto number = [&](int bytes) {
		unsigned value = 0;
		while(bytes--)
			value = value << 8 | byte();
		return value;
	};
	if(number(2) == 0x8950) { // PNG: the size begins at byte 16
		in.seekg(16);
		const float width = number(4), height = number(4);
		if(!in)
			return {};
		in.seekg(37);
		scale = number(4) == 0x70485973 && number(4) == FINE_A_METRE ? 2 : 1; // the resolution is in the chunk "pHYs"
		return {width / scale, height / scale};
	}
	in.seekg(13);
	scale = number(1) == 1 && number(2) == FINE ? 2 : 1; // JPEG: the resolution is in the first segment
	in.seekg(2);
	while(in && byte() == 0xFF) { // JPEG: search for the segment with the size
		const int kind = byte();
		const int length = number(2);
		if(kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC) {
			number(1);
			const float height = number(2), width = number(2);
			return in ? Size{width / scale, height / scale} : Size{};
		}
		in.seekg(length - 2, std::ios::cur);
	}
	return {};
}
