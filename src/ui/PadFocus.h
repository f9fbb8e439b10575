#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <optional>
#include <set>
#include <string>

class Node;

// Gamepad and keyboard control of buttons, list rows and sliders. The direction keys move a highlight frame to the next
// of these nodes, and buttonA taps the highlighted one.
class PadFocus {
public:
	~PadFocus() { hideHighlight(); }

	void showHighlight(const Node &root); // without this call, the frame appears when a direction key is pressed
	// Called each frame. Moves among the visible nodes below `root`. As long as no frame is shown, buttonA taps the
	// suggested place, if there is one.
	void update(const Node &root, const std::set<std::string> &pressed, std::optional<Vec2> suggestedPlace = {});
	void hideHighlight();

	static bool hasFocusableNode(const Node &root);
	static void tapCloseButton(const Node &root); // the cross or, if there is none, the button that leads back
	static void simulateTap(Vec2 position); // simulates a touch, so a node that covers the button gets the tap

private:
	Node *findNextNode(const Node &root, Vec2 direction) const;
	void moveHighlight(const Node &root, Vec2 direction);
	void highlightNode(Node *node);

	std::weak_ptr<Node> highlighted, highlightFrame;
	Vec2 highlightPosition; // world position of the last highlighted node, which may have been redrawn since
	bool isHighlightShown = false;
	std::set<std::string> lastPressed;
};
