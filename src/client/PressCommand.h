#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <string>

class MenuItem;
class Node;

// Presses a button. Tries again as long as the button moves or is covered.
class PressCommand {
public:
	bool operator()(const std::string &buttonName); // returns true when the server has answered the tap

private:
	void pressIfStill(Node &button);
	void releaseHeldButton(const MenuItem &button);
	void endTouch();

	Vec2 position; // of the button in the last frame
	std::weak_ptr<MenuItem> heldButton;
	bool isWaitingForAnswer = false; // the button was pressed
};
