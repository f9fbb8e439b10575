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
	void pressAt(Vec2 at)
	{
		fingerPosition = at;
		the<Input>().touchBegan(1, at);
		tick();
	}
	void moveFinger(Vec2 at)
	{
		fingerPosition = at;
		the<Input>().touchMoved(1, at);
		tick();
	}
	void liftFinger()
	{
		the<Input>().touchEnded(1, fingerPosition);
		tick();
	}
	void tap(Vec2 at)
	{
		pressAt(at);
		liftFinger();
	}
	// The finger rests before it lifts, so that lists don't keep scrolling.
	void drag(Vec2 from, Vec2 offset)
	{
		pressAt(from);
		for(int step = 1; step <= 3; step++)
			moveFinger(from + offset * (step / 3.0f));
		tick(0.3);
		liftFinger();
	}

private:
	Vec2 fingerPosition;
};
