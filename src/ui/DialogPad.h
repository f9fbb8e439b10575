#pragma once
#include "ui/PadFocus.h"

// Gamepad and keyboard control for the alert, panel or dialog in front. buttonBack closes it. If a story or a lesson
// waits for a touch, or a lesson suggests one, buttonA acts as that touch.
class DialogPad {
public:
	// Called each frame. `pressed` is empty while the keys control a HUD.
	void update(double dt, const std::set<std::string> &pressed);

	// From now on, this panel gets the input instead of the dialogs below it, until it closes.
	void setPanelForGamepad(Node &panel);

private:
	Node *findNodeForInput() const;
	void tapPlaceOnKeyPress(Vec2 place, double dt, const std::set<std::string> &pressed);

	PadFocus focus;
	std::weak_ptr<Node> front, panel;
	double idleSeconds = 0; // seconds without any key pressed since `front` changed
	bool isBackKeyDown = false;
	// Seconds without any key pressed since a story or lesson began to wait for a touch.
	double idleSecondsAtOnlyPlace = 0;
	bool wasTapKeyDown = false; // whether buttonA was down in the previous frame, so that holding it taps only once
};
