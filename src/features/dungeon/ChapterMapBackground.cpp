// The part of DungeonEntryUI that shows the background of the map.
#include "engine/BackgroundTasks.h"
#include "engine/Sprite.h"
#include "engine/Textures.h"
#include "engine/Timers.h"
#include "features/dungeon/DungeonEntryUI.h"

namespace {
constexpr int PAGES_WITH_BACKGROUND = 2; // later pages share the last background
constexpr int QUARTERS = 4; // number of images of a background

struct PreloadedBackgrounds {
	std::vector<FramePtr> images;
	Timer textureTimer;
};

std::string getBackgroundFile(int page, int quarter) // both count from 0
{
	return "ui/dituzhujian" + std::to_string(page * QUARTERS + quarter + 1) + ".jpg";
}
}

void DungeonEntryUI::preload_bg()
{
	auto &backgrounds = the<PreloadedBackgrounds>();
	if(!backgrounds.images.empty() || !the<BackgroundTasks>().hasThreads()) // only useful with background threads
		return;

	for(int page = 0; page < PAGES_WITH_BACKGROUND; page++)
		for(int quarter = 0; quarter < QUARTERS; quarter++)
			if(const FramePtr image = the<Frames>().loadPicture(getBackgroundFile(page, quarter)))
				backgrounds.images.push_back(image);

	backgrounds.textureTimer = the<Timers>().every(0, [&backgrounds](double) {
		bool areAllLoaded = true;
		for(auto &image : backgrounds.images)
			if(the<Textures>().preload(*image))
				the<Textures>().placeForFrame(*image); // keeps the texture in memory as long as the image
			else
				areAllLoaded = false;
		if(areAllLoaded)
			backgrounds.textureTimer.stop();
	});
}

void DungeonEntryUI::clear_preload_bg()
{
	the<PreloadedBackgrounds>() = {};
}

// Shows the background of a page: four images that meet in the middle.
void DungeonEntryUI::showBackground(int page)
{
	constexpr Vec2 ANCHORS[QUARTERS] = {{1, 0}, {0, 0}, {1, 1}, {0, 1}};
	const int backgroundIndex = std::min(page, PAGES_WITH_BACKGROUND) - 1;
	node("BgNode").removeChildren();
	for(int quarter = 0; quarter < QUARTERS; quarter++)
		node("BgNode").addNew<Sprite>(getBackgroundFile(backgroundIndex, quarter)).setAnchor(ANCHORS[quarter]);
}
