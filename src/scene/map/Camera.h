#pragma once
#include "engine/Geometry.h"

// Moves the view to a target, in one of several ways. All positions are those of the game layer on the screen.
class Camera {
public:
	enum class Motion {
		eSlowDown, // slows down on the way
		eLinear, // at constant speed
		eNone // jumps once, then goes on with eSlowDown
	};
	Motion motion = Motion::eSlowDown;
	double linearSpeed = 0; // for eLinear, in units a second

	Vec2 moveTowards(Vec2 target, double dt);
	void setPosition(Vec2 to) { at = to; }
	Vec2 position() const { return at; }

private:
	Vec2 at;
};
