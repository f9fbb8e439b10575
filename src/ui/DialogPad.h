#pragma once
#include "ui/PadFocus.h"

// Gamepad and keyboard control for the alert, panel or dialog in front. If a story or a lesson waits for a touch,
// buttonA acts as that touch.
class DialogPad {
public:
	// Called each frame; gets no keys while the HUDs use them.
	void update(double dt, const std::set<std::string> &pressed);

	// From now on, this panel gets the input instead of the dialogs below it, until it closes.
	void standsOver(Node &panel);

private:
	Node *inFront() const;
	void goOn(Vec2 place, double dt, const std::set<std::string> &pressed);

	PadFocus focus;
	std::weak_ptr<Node> front, panel;
	double rested = 0; // seconds without any key pressed since `front` changed
	double calm = 0; // seconds without any key pressed since only one place accepts touches
	bool held = false; // whether buttonA was down in the last frame, while only one place accepts touches
};
