#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <set>
#include <string>

class Node;

// Gamepad and keyboard control of buttons, list rows and sliders. The direction keys move a highlight frame to the next
// of these nodes, and buttonA taps the highlighted one.
class PadFocus {
public:
	~PadFocus() { leave(); }

	void enter(const Node &root); // shows the highlight frame; without this call, the first direction key does
	// Called each frame. Moves among the visible nodes below `root`.
	void update(const Node &root, const std::set<std::string> &pressed);
	void leave();

	static bool findsAnything(const Node &root);
	static void tap(Vec2 where); // simulates a touch, so a node that covers the button gets the tap

private:
	Node *nextFrom(const Node &root, Vec2 way) const;
	void move(const Node &root, Vec2 way);
	void choose(Node *item);

	std::weak_ptr<Node> chosen, light;
	Vec2 at; // world position of the last highlighted node, which may have been redrawn since
	bool here = false;
	std::set<std::string> before;
};
