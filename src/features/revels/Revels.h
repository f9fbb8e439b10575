#pragma once
#include "engine/Geometry.h"
#include "ui/widgets/Markup.h"
#include <functional>
#include <memory>
#include <vector>

class Node;

// Shared by the games of the events.

// Shows the latest prizes, the newest first, as a text that scrolls within the given node.
void showWinners(Node &place, const std::vector<Markup> &records);

// Shows the result of a game: a word that crosses the screen around this point. Calls `then` at the end, even if the
// game's screen has closed meanwhile.
void showOutcome(const std::string &picture, Vec2 middle, std::function<void()> then = {});

// Moves the node back and forth for as long as it exists. Each way takes `seconds`.
void sway(Node &node, Vec2 by, double seconds);

// Plays the click of a pointer that passes a field, unless the previous click was only a moment ago. An action of the
// node measures that pause, so the node must have no other actions.
void clickInPassing(Node &passing);

// A game's lock on the whole screen. The destructor releases it.
class Hold {
public:
	~Hold() { release(); }
	void untilAnswer(); // locks for at most ten seconds
	void whilePlaying();
	void release();

private:
	std::weak_ptr<Node> lock;
};
