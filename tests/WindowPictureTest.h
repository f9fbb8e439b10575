#pragma once
#include "GameTest.h"
#include "engine/BackgroundTasks.h"
#include <future>

// Runs once for each window size of its suite, and adds the width to the names of the screenshots.
class WindowPictureTest : public GamePictureTest, public testing::WithParamInterface<Size> {
protected:
	WindowPictureTest() : GamePictureTest({}, GetParam()) {}
	void savePictureWithWidth(const std::string &name)
	{
		GamePictureTest::savePicture(name + "_" + std::to_string(int(GetParam().width)));
	}
};

// Simulates a slow disk: no picture is loaded before `read` is called.
class SlowDisk {
public:
	SlowDisk()
	{
		if(!the<BackgroundTasks>().hasThreads())
			the<BackgroundTasks>().startThreads(1);
		the<BackgroundTasks>().enqueue([this] {
			waiting.set_value();
			mayRead.get_future().wait();
		});
		waiting.get_future().wait();
	}
	// Loads all pictures that the game has asked for. No game time passes meanwhile.
	void read()
	{
		the<BackgroundTasks>().enqueue([this] { hasRead.set_value(); });
		mayRead.set_value();
		hasRead.get_future().wait();
	}

private:
	std::promise<void> waiting, mayRead, hasRead;
};
