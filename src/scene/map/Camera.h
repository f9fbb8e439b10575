#pragma once
#include "engine/Geometry.h"

// How the view moves to where it shall look. Places are those of the game layer on the screen.
class Camera {
public:
	enum class Motion {
		eSlowDown, // ever slower, the nearer it is
		eLinear, // at an even speed
		eNone // at once, and then as before
	};
	Motion motion = Motion::eSlowDown;
	double linearSpeed = 0; // units a second

	Vec2 moveTo(Vec2 target, double dt);
	void put(Vec2 to) { at = to; }
	Vec2 position() const { return at; }

private:
	Vec2 at;
};
