#pragma once
#include "engine/Geometry.h"

struct GuideStep;

// Observes a control until it stands still, so that the finger can point at it.
class ControlObserver {
public:
	void observe(const GuideStep &step, double dt); // to be called once per frame
	bool isVisible() const { return isControlVisible; }
	bool isStill() const;
	const Rect &getArea() const { return area; }

private:
	Rect area;
	double restSeconds = 0;
	bool isControlVisible = false;
};
