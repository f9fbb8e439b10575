#pragma once
#include "core/Enums.h"
#include "engine/Geometry.h"
#include <functional>
#include <optional>
#include <string>

class Obj;

// How an act ended: it was over, another took its place, it never began, or its fighter left the scene.
enum class Ended { done, broken, refused, gone };

// What somebody in a scene does until its state ends: it stands, walks, flinches, flies. Obj has one at a time and
// steps it. Whoever waits for an act hears of its end exactly once, however it ends.
class Act {
public:
	Act(ObjState::Value state, std::string movement) : state(state), movement(std::move(movement)) {}
	virtual ~Act() = default;

	const ObjState::Value state;
	const std::string movement;
	std::function<void(Ended)> ended;
	std::optional<double> layTime; // seconds on the ground: its own, or those that follow a fall

	virtual void start(Obj &obj); // plays its movement
	virtual bool step(Obj &obj, double dt) = 0; // whether it is over
	void finish(Ended how);
};

// A movement of the body as the fight counts it: it takes its length, whether anybody looks or not. What the body lacks
// is over at once; a body that still loads begins when it is there.
class Playback {
public:
	void start(Obj &obj, const std::string &movement);
	bool step(const Obj &obj, double dt); // whether it is over

private:
	std::string movement;
	double passed = 0;
};

// A straight way over the ground. Where an area's edge holds somebody up, the way does not become longer.
class Slide {
public:
	std::optional<Vec2> to;
	double speed = 0;

	void head(Vec2 dest, double withSpeed); // a speed of 0 leaves the way as it was
	void step(Obj &obj, double dt);

private:
	std::optional<Vec2> last;
};
