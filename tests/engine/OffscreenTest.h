#pragma once
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include "engine/Window.h"
#include <gtest/gtest.h>

// Draws without a display and reads the pixels back. A machine that can't draw fails these tests.
class OffscreenTest : public testing::Test
{
protected:
	static void SetUpTestSuite()
	{
		window = std::make_shared<Window>(WindowOptions{.width = 960, .height = 640, .offscreen = true});
	}
	static void TearDownTestSuite() { window.reset(); }

	OffscreenTest()
	{
		const std::string root = SOURCE_ROOT "/res/";
		the<Files>().setSearchPaths({root, root + "ui/", root + "armature/"});
		the<Theatre>().setVisibleSize(window->visibleSize());
		the<Theatre>().show(std::make_shared<Stage>());
	}

	Node &stage() { return *the<Theatre>().stage(); }
	// What the screen shows now.
	Pixels look()
	{
		window->draw(the<Theatre>());
		return window->picture();
	}
	// Saves what the screen shows, for looking at it.
	void keep(const std::string &name) { EXPECT_TRUE(window->saveScreenshot(BINARY_ROOT "/" + name + ".png")); }

	static inline std::shared_ptr<Window> window;
	Runtime run;
};
