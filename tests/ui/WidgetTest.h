#pragma once
#include "engine/EngineTest.h"

// An empty stage without a window, with helpers that let frames pass and touch the stage with one finger.
class WidgetTest : public EngineTest {
protected:
	void tick(double seconds = 0)
	{
		for(int frames = std::max(1L, std::lround(seconds * 60)); frames > 0; frames--)
			the<Theatre>().tick(1.0 / 60);
	}
	void press(Vec2 at) { finger(at), the<Input>().touchBegan(1, at), tick(); }
	void moveTo(Vec2 at) { finger(at), the<Input>().touchMoved(1, at), tick(); }
	void lift() { the<Input>().touchEnded(1, where), tick(); }
	void tap(Vec2 at) { press(at), lift(); }
	// The finger rests before it lifts, so that lists don't keep scrolling.
	void drag(Vec2 from, Vec2 by)
	{
		press(from);
		for(int step = 1; step <= 3; step++)
			moveTo(from + by * (step / 3.0f));
		tick(0.3);
		lift();
	}

private:
	void finger(Vec2 at) { where = at; }
	Vec2 where;
};
