#pragma once
#include "ui/PadFocus.h"

// Gamepad and keyboard in the alert, panel or dialog that stands in front. Where a story or a lesson waits for a touch,
// buttonA gives it.
class DialogPad {
public:
	void update(double dt, const std::set<std::string> &pressed); // once a frame, while the HUDs don't hear the pad

	void standsOver(Node &panel); // takes the touches of the dialogs below, until it goes

private:
	Node *inFront() const;
	void goOn(Vec2 place, double dt, const std::set<std::string> &pressed);

	PadFocus focus;
	std::weak_ptr<Node> front, panel;
	double rested = 0; // seconds since it came
	double calm = 0; // since only one place answers
	bool held = false; // buttonA, meanwhile
};
