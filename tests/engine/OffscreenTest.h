#pragma once
#include "TestFiles.h"
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include "engine/Window.h"
#include <gtest/gtest.h>

// Draws without a display and reads the pixels back. A machine that can't draw fails these tests.
class OffscreenTest : public testing::Test {
protected:
	static void SetUpTestSuite()
	{
		setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0); // lets Ctrl-C end the tests
		window = std::make_shared<Window>(WindowOptions{.width = 960, .height = 640, .offscreen = true});
	}
	static void TearDownTestSuite() { window.reset(); }

	OffscreenTest()
	{
		const std::string root = SOURCE_ROOT "/res/";
		the<Files>().setSearchPaths({root, root + "ui/", root + "armature/"});
		the<Theatre>().setWindowSize(window->sizeInPixels());
		the<Theatre>().showStage(std::make_shared<Stage>());
	}

	Node &stage() { return *the<Theatre>().stage(); }
	template <class T, class... Args> T &addNode(Vec2 at, Args &&...args)
	{
		T &made = stage().addNew<T>(std::forward<Args>(args)...);
		made.setPosition(at);
		return made;
	}

	void tick(double seconds)
	{
		for(int frames = std::lround(seconds * 60); frames > 0; frames--)
			the<Theatre>().tick(1.0 / 60);
	}
	// Draws the stage and keeps its pixels, to look up colours or to save the picture.
	void drawStage()
	{
		window->draw(the<Theatre>());
		drawnPixels = window->takeScreenshot();
	}
	// The colour of the pixel whose lower left corner is this point. One pixel is one unit here.
	Rgb colorAt(int x, int y) const
	{
		const uint32_t rgba = drawnPixels.at(x, drawnPixels.height - 1 - y);
		return {uint8_t(rgba), uint8_t(rgba >> 8), uint8_t(rgba >> 16)};
	}
	void savePicture(const std::string &name) { EXPECT_TRUE(savePixels(screenshotPath(name), drawnPixels)); }

	static inline std::shared_ptr<Window> window;
	Runtime run;
	Pixels drawnPixels;
};

inline void PrintTo(Rgb color, std::ostream *out)
{
	*out << int(color.r) << ' ' << int(color.g) << ' ' << int(color.b);
}
