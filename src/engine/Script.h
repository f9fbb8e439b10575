#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <string>
#include <vector>

// Plays the player's hands from a text, one action a line: the seconds since the start, then
//
//	2.5 tap 480 300          places in design units from the lower left corner
//	3 drag 480 500 480 200
//	4 key return
//	4.5 text 影战
//	5 shot mailbox           a picture of this name
class Script {
public:
	// Throws std::runtime_error for a line that doesn't read.
	explicit Script(const std::string &text);

	std::function<void(const std::string &name)> shot;

	void tick(double dt); // before the engine's tick
	bool over() const { return next == steps.size(); }

private:
	struct Step {
		double time;
		std::function<void(Script &)> act;
	};
	void readLine(const std::string &line);
	void tap(double time, Vec2 at);
	void drag(double time, Vec2 from, Vec2 to);

	std::vector<Step> steps;
	size_t next = 0;
	double time = 0;
};
