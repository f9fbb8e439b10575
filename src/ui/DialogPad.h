#pragma once
#include "ui/PadFocus.h"

// Gamepad and keyboard in the alert or dialog that stands in front.
class DialogPad {
public:
	void update(double dt, const std::set<std::string> &pressed); // once a frame, while the HUDs don't hear the pad

private:
	PadFocus focus;
	std::weak_ptr<Node> front;
	double rested = 0; // seconds since it came
};
