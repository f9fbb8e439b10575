#pragma once
#include "TestFiles.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include <gtest/gtest.h>

// An empty stage without a window. Time passes only when the test calls `tick`.
struct EngineTest : testing::Test {
	EngineTest() { the<Theatre>().showStage(std::make_shared<Stage>()); }
	Node &stage() { return *the<Theatre>().stage(); }
	void tick(double seconds = 0.1, int times = 1)
	{
		for(int i = 0; i < times; i++)
			the<Theatre>().tick(seconds);
	}
	void touchDown(Vec2 at, int finger = 1) { the<Input>().touchBegan(finger, at); }
	void touchUp(Vec2 at, int finger = 1) { the<Input>().touchEnded(finger, at); }
	void tap(Vec2 at)
	{
		touchDown(at);
		touchUp(at);
		tick();
	}
	Runtime run;
};
