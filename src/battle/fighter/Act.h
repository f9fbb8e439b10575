#pragma once
#include "core/Enums.h"
#include "engine/Geometry.h"
#include <functional>
#include <optional>
#include <string>

class Obj;

// How an act ended: completed, replaced by another act, refused by the state table, or cut short because its fighter
// left the scene.
enum class Ended { done, broken, refused, gone };

// One activity of a scene object, such as standing, walking, flinching or flying. An Obj performs one act at a time and
// steps it every frame. `onEnded` is called exactly once, however the act ends.
class Act {
public:
	Act(ObjState::Value state, std::string movement) : state(state), movement(std::move(movement)) {}
	virtual ~Act() = default;

	const ObjState::Value state;
	const std::string movement;
	std::function<void(Ended)> onEnded;
	std::optional<double> layTime; // seconds on the ground: for `Lay` itself, or for the `Lay` that follows this act

	virtual void start(Obj &obj); // plays the animation `movement`
	virtual bool step(Obj &obj, double dt) = 0; // true when the act is over
	void reportEnd(Ended how);
};

// Measures the duration of an animation, so that the fight can wait for its end even if nothing is displayed. An
// animation that the figure lacks ends at once. The time starts when the figure has loaded.
class Playback {
public:
	void start(Obj &obj, const std::string &movement);
	bool step(const Obj &obj, double dt); // true when the animation is over

private:
	std::string movement;
	double passed = 0;
};

// Moves an object in a straight line. This takes the same time even if the edge of an area stops the object.
class Slide {
public:
	std::optional<Vec2> destination;
	double speed = 0;

	void setDestination(Vec2 newDestination, double newSpeed); // ignored if the speed is 0
	void step(Obj &obj, double dt);

private:
	std::optional<Vec2> lastPosition;
};
