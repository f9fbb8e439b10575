#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

struct TexturePlace;

// Borders of a stretching piece that keep their size.
struct Insets {
	float left = 0, top = 0, right = 0, bottom = 0;
	bool any() const { return left || top || right || bottom; }
};

// A piece of a picture. Whoever shows it holds it, and with it the picture's place in the graphics memory. All is in
// design units, however many pixels the picture has for each.
struct Frame {
	std::string picture; // full path of the file
	Rect part; // from the picture's upper left corner, y down
	bool turned = false; // lies turned by 90 degrees clockwise; `part` is as it stands upright
	Vec2 trimmed; // what was cut off at the left and at the top; below 0 what reaches beyond the frame
	Size full; // with what was cut off
	Insets insets;
	float scale = 1; // pixels of the picture for one unit
	bool whole = false; // keeps them all, as it may be shown larger than it is
	mutable std::shared_ptr<const TexturePlace> place; // on the graphics card, once it was drawn
};
using FramePtr = std::shared_ptr<const Frame>;

// Sprite sheets and single pictures. A frame is found by its name alone, whatever its sheet.
class Frames {
public:
	Frames();
	~Frames();

	// "ui/common", with or without .plist; again is harmless. A whole one is as sharp in small windows as in large
	// ones.
	bool addSheet(const std::string &name, bool whole = false);
	bool expectSheet(const std::string &name); // adds it, and unpacks its picture ahead: it is soon shown
	void removeSheet(const std::string &name);
	FramePtr find(const std::string &frame) const;
	std::vector<std::string> namesIn(const std::string &sheet) const;
	FramePtr picture(const std::string &file); // a whole picture file, jpg or png
	FramePtr findOrLoad(const std::string &frameOrFile);
	void dropUnused(); // pictures that nobody shows or holds
	void dropUnusedFiles(); // of those the single files

	// Hears once of each picture that something wanted to show and that is not there.
	std::function<void(const std::string &frameOrFile)> onMissing;
	void tellMissing(const std::string &frameOrFile);

private:
	std::map<std::string, std::vector<std::string>> sheets;
	std::unordered_map<std::string, FramePtr> frames;
	std::unordered_map<std::string, FramePtr> pictures;
	std::set<std::string> missing;
};

// Read from the file's head; 0 by 0 when it is none. A resolution of 144 dots an inch makes two pixels one unit.
Size pictureSize(const std::string &path, float &scale);
