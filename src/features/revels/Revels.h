#pragma once
#include "engine/Geometry.h"
#include "ui/widgets/Markup.h"
#include <functional>
#include <memory>
#include <vector>

class Node;

// Shared by the games of the events.

// Shows the latest prizes, the newest first, as a text that scrolls within its place.
void showWinners(Node &place, const std::vector<Markup> &records);

// Shows the result of a game: a word that crosses the screen around this point. Calls `then` at the end, even if the
// game's screen has closed meanwhile.
void showOutcome(const std::string &picture, Vec2 middle, std::function<void()> then = {});

// Moves back and forth as long as the node exists; `seconds` for each way.
void sway(Node &node, Vec2 by, double seconds);

// Plays the click for a pointer that passes one field after the other, but not too often. The node measures the pause,
// so it must have no other actions.
void clickInPassing(Node &passing);

// A game's lock on the whole screen. The destructor releases it.
class Hold {
public:
	~Hold() { release(); }
	void untilAnswer(); // at most for ten seconds
	void whilePlaying();
	void release();

private:
	std::weak_ptr<Node> lock;
};
