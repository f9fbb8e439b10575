#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class Node;

struct Touch {
	int finger = 0;
	Vec2 at, previous, start; // in world coordinates
	bool cancelled = false; // for example by a change of scene; a cancelled touch is no tap
	Vec2 movement() const { return at - previous; }
};

struct TouchHandlers {
	// Called for each new touch. Returns whether the listener claims it. The next two callbacks are only called for
	// claimed touches.
	std::function<bool(const Touch &)> began;
	std::function<void(const Touch &)> moved;
	std::function<void(const Touch &)> ended; // also when the touch is cancelled, see Touch::cancelled
	// Replaces the three callbacks above, for listeners that follow several fingers at once. When a finger touches the
	// screen or is lifted, `touches` contains only this finger; `ended` is true if it was lifted. When a finger moves,
	// `touches` contains all fingers.
	std::function<void(const std::vector<Touch> &touches, bool ended)> allFingers;
	bool swallows = true; // hides claimed touches from the listeners behind this one
	// For nodes that scroll: the listener also gets touches that were swallowed by descendants of its node. So a scroll
	// view can be dragged by a button in it.
	bool scrolls = false;
};

// Follows one finger at a time; other fingers are offered to other listeners. Every listener is offered touches
// anywhere on the screen. So `began` has to check whether the touch hits the node, for example with
// Node::canBeTouchedAt.
class TouchListener {
public:
	explicit TouchListener(TouchHandlers touchHandlers) : handlers(std::move(touchHandlers)) {}

	TouchHandlers handlers; // may be changed at any time

private:
	friend class Node;
	friend class TouchDispatcher;
	int finger = NONE;
	bool isRemoved = false;
	static constexpr int NONE = -1;
};

// Offers each new touch to the listeners from front to back, until one of them claims and swallows it. This is the
// reverse of the drawing order: children in front of a node come before it, those behind it come after it.
class TouchDispatcher {
public:
	void beginTouch(int finger, Vec2 at);
	void moveTouch(int finger, Vec2 at);
	void endTouch(int finger, Vec2 at);
	void cancelAllTouches();
	void cancelTouchesOn(const Node &node); // cancels the touches claimed by this node and its descendants
	std::optional<Touch> findTouchOn(const Node &node) const; // the first touch claimed by this node or its descendants
	bool ignoresNewTouches = false; // true while a stage fades in

private:
	struct Claim {
		std::weak_ptr<Node> node;
		std::weak_ptr<TouchListener> listener;
	};
	struct Finger {
		Touch touch;
		std::vector<Claim> claims;
	};
	std::vector<Finger> fingers;

	static void collectListeners(Node &node, std::vector<Claim> &list);
	static bool isSameOrAncestorOf(const Node &node, const Node *other);
	static bool offerTouch(TouchListener &listener, const Finger &finger);
	static bool isClaimedOn(const Node &node, const Finger &finger);
	Finger *findFinger(int finger);
	void cancelTouch(Finger &finger);
	void notifyListeners(const Finger &finger, bool ended);
	std::vector<Touch> touchesClaimedBy(const TouchListener &listener) const;
};
