#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <set>
#include <string>

class Node;

// Reaches buttons, rows and sliders without a finger: the direction keys move a frame of light from one to the next,
// buttonA taps it.
class PadFocus {
public:
	~PadFocus() { leave(); }

	void enter(const Node &root); // else it shows with the first direction
	// Once a frame, over what shows below `root`.
	void update(const Node &root, const std::set<std::string> &pressed);
	void leave();

	static bool findsAnything(const Node &root);
	static void tap(Vec2 where); // as a finger would, so what covers a button keeps it

private:
	Node *nextFrom(const Node &root, Vec2 way) const;
	void move(const Node &root, Vec2 way);
	void choose(Node *item);

	std::weak_ptr<Node> chosen, light;
	Vec2 at; // where the last one stood, in the world: it may have been drawn anew
	bool here = false;
	std::set<std::string> before;
};
