#pragma once
#include "engine/Input.h"
#include "engine/Theatre.h"
#include <gtest/gtest.h>

// A stage without a window, and a finger on it.
class WidgetTest : public testing::Test {
protected:
	WidgetTest() { the<Theatre>().show(std::make_shared<Stage>()); }

	Node &stage() { return *the<Theatre>().stage(); }
	void tick(double seconds = 0)
	{
		constexpr double FRAME = 1.0 / 60;
		for(double passed = 0; passed < seconds || passed == 0; passed += FRAME)
			the<Theatre>().tick(FRAME);
	}
	void press(Vec2 at) { finger(at), the<Input>().touchBegan(1, at), tick(); }
	void moveTo(Vec2 at) { finger(at), the<Input>().touchMoved(1, at), tick(); }
	void lift() { the<Input>().touchEnded(1, where), tick(); }
	void tap(Vec2 at) { press(at), lift(); }
	// Slowly, and it rests before it lifts: nothing glides on.
	void drag(Vec2 from, Vec2 by)
	{
		press(from);
		for(int step = 1; step <= 3; step++)
			moveTo(from + by * (step / 3.0f));
		tick(0.3);
		lift();
	}

	Runtime run;

private:
	void finger(Vec2 at) { where = at; }
	Vec2 where;
};
