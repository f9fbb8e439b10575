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
	Vec2 at, before, start; // in the world
	bool lost = false; // ended because what it touched went away, not by the finger: nothing was tapped
	Vec2 moved() const { return at - before; }
};

struct TouchHandlers {
	// Says whether the listener claims this touch; only then it hears the rest of it.
	std::function<bool(const Touch &)> began;
	std::function<void(const Touch &)> moved;
	std::function<void(const Touch &)> ended; // also when the system takes the touch away
	// In place of the three above, to hear all fingers at once: `ended` tells a lift from a move.
	std::function<void(const std::vector<Touch> &touches, bool ended)> all;
	bool swallows = true; // whether a claimed touch is kept from everything behind
	bool scrolls = false; // whether touches swallowed by what lies on this node are offered all the same
};

// Follows one finger at a time; the others go to other listeners. Visibility, bounds and clipping are the handler's to
// test.
class TouchListener {
public:
	explicit TouchListener(TouchHandlers on) : on(std::move(on)) {}

	TouchHandlers on; // may be changed at any time

private:
	friend class Node;
	friend class TouchDispatcher;
	int finger = NONE;
	bool gone = false;
	static constexpr int NONE = -1;
};

// Offers each new touch from the front-most listener to the back until one claims and swallows it. The order is the
// drawing order backwards, so what lies on a node comes before the node.
class TouchDispatcher {
public:
	void begin(int finger, Vec2 at);
	void move(int finger, Vec2 at);
	void end(int finger, Vec2 at);
	void endAll(); // takes them away
	void endOn(const Node &node); // those of its listeners, and of what lies on it
	std::optional<Touch> touchOn(const Node &node) const; // the first of these
	bool resting = false; // while a stage fades in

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

	static void collect(Node &node, std::vector<Claim> &list);
	static bool carries(const Node &node, const Node *other);
	static bool claims(TouchListener &listener, const Finger &finger);
	static bool isOn(const Node &node, const Finger &finger);
	Finger *find(int finger);
	void takeAway(Finger &finger);
	void tell(const Finger &finger, bool ended);
	std::vector<Touch> touchesOf(const TouchListener &listener) const;
};
