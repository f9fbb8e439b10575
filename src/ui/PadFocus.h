#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <set>
#include <string>

class MenuItem;
class Node;

// Reaches buttons without a finger: the direction keys move a frame of light from one to the next, buttonA taps it.
class PadFocus {
public:
	~PadFocus() { leave(); }

	// Once a frame, over the buttons that show below `root`.
	void update(const Node &root, const std::set<std::string> &pressed);
	void leave();

private:
	MenuItem *nextFrom(const Node &root, Vec2 way) const;
	void choose(MenuItem *item);
	void tap();

	std::weak_ptr<Node> chosen, light;
	Vec2 at; // where the last one stood, in the world: it may have been drawn anew
	std::set<std::string> before;
};
