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

// The borders of a frame that keep their size when the frame is stretched.
struct Insets {
	float left = 0, top = 0, right = 0, bottom = 0;
	bool isAnySet() const { return left || top || right || bottom; }
};

// A picture to draw: a rectangular part of a picture file, such as a sprite on a sprite sheet. As long as a frame is in
// use, its file stays in graphics memory. All sizes are in design units, whatever the file's resolution.
struct Frame {
	std::string picture; // full path of the file
	Rect part; // from the picture's upper left corner, y down
	bool isRotated = false; // stored rotated by 90 degrees clockwise; `part` has the size before the rotation
	// The empty margins that were cut off at the left and at the top. Negative if the picture extends beyond the frame.
	Vec2 trimmed;
	Size full; // including the margins that were cut off
	Insets insets;
	float scale = 1; // pixels of the picture per design unit
	bool fullResolution = false; // loaded at full resolution even for small windows, as it may be shown enlarged
	mutable std::shared_ptr<const TexturePlace> place; // on the graphics card; null until the frame is drawn
};
using FramePtr = std::shared_ptr<const Frame>;

// Sprite sheets and single pictures. Frame names are unique across all sheets, so a frame is found by its name alone.
class Frames {
public:
	Frames();
	~Frames();

	// Takes a name such as "ui/common", with or without .plist. Adding a sheet again has no effect. With
	// `fullResolution`, the sheet's picture isn't reduced for small windows.
	bool addSheet(const std::string &name, bool fullResolution = false);
	// Adds a sheet and loads its picture ahead, because it will be shown soon.
	bool preloadSheet(const std::string &name);
	void removeSheet(const std::string &name);
	FramePtr find(const std::string &frameName) const;
	std::vector<std::string> frameNames(const std::string &sheet) const;
	FramePtr loadPicture(const std::string &file); // a single picture file, jpg or png; null if it doesn't exist
	FramePtr findOrLoad(const std::string &frameOrFile);
	void freeUnusedPictures();
	void freeUnusedSinglePictures(); // only single picture files, not sprite sheets

	// Called once for each missing picture that the game tries to show.
	std::function<void(const std::string &frameOrFile)> onMissing;
	void reportMissing(const std::string &frameOrFile);

private:
	std::map<std::string, std::vector<std::string>> sheets;
	std::unordered_map<std::string, FramePtr> frames;
	std::unordered_map<std::string, FramePtr> pictures;
	std::set<std::string> missing;
};

// Reads the size in design units from the file's header; 0 by 0 if it isn't a picture. Sets `scale` to the pixels per
// unit: 2 for files with a resolution of 144 dpi, 1 for all others.
Size pictureSize(const std::string &path, float &scale);
