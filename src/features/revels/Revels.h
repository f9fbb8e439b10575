#pragma once
#include "engine/Geometry.h"
#include "ui/widgets/Markup.h"
#include <functional>
#include <memory>
#include <vector>

class Node;

// What the games of the fair have in common.

// What was won lately, the newest first: a text that scrolls within its place.
void showWinners(Node &place, const std::vector<Markup> &records);

// How it went: a word that crosses the game, round this place of the screen. `then` is called when it has gone,
// whatever has closed meanwhile.
void showOutcome(const std::string &picture, Vec2 middle, std::function<void()> then = {});

void sway(Node &node, Vec2 by, double seconds); // there, and back in the same time, as long as it is there

// The click of something that passes one place after the other, but never so often that it drones. It needs a node
// without other actions.
void clickInPassing(Node &passing);

// A game's hold on the whole screen, which ends with it at the latest.
class Hold {
public:
	~Hold() { release(); }
	void untilAnswer(); // or for ten seconds
	void whilePlaying();
	void release();

private:
	std::weak_ptr<Node> lock;
};
