#pragma once
#include "GameTest.h"

// Draws in each window that its suite names; the pictures tell which by their width.
class WindowPictureTest : public GamePictureTest, public testing::WithParamInterface<Size> {
protected:
	WindowPictureTest() : GamePictureTest({}, GetParam()) {}
	void picture(const std::string &name)
	{
		GamePictureTest::picture(name + "_" + std::to_string(int(GetParam().width)));
	}
};
