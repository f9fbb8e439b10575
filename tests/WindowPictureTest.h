#pragma once
#include "GameTest.h"

// Runs once for each window size of its suite, and adds the width to the names of the screenshots.
class WindowPictureTest : public GamePictureTest, public testing::WithParamInterface<Size> {
protected:
	WindowPictureTest() : GamePictureTest({}, GetParam()) {}
	void savePictureWithWidth(const std::string &name)
	{
		GamePictureTest::savePicture(name + "_" + std::to_string(int(GetParam().width)));
	}
};
