/*
 * Decides whether the finger can point at the control of a guide step: observe() records the
 * control's area and how long it has rested, and isStill() compares that time with a minimum.
 */
#include "features/guide/ControlObserver.h"
#include "engine/Controls.h"
#include "features/guide/GuideSight.h"

void ControlObserver::observe(const GuideStep &step, double dt)
{
	constexpr float MIN_WIDTH = 12; // pixels; controls are smaller until the pictures of a new dialog are loaded
	const Node *control = isScreenInFront(step.screen) ? findControl(step) : nullptr;
	const auto *button = dynamic_cast<const MenuItem *>(control);
	const bool isDisabled = button && !button->isEnabled();
	isControlVisible = control && control->visibleInTree() && control->opacity() == 255 && !isDisabled;

	const Rect oldArea = area;
	area = isControlVisible ? getControlArea(*control) : Rect();
	// Compared with the previous frame only, so a movement resets the time. With frames of 0.04
	// seconds, the third resting frame in a row reaches 0.12 and makes isStill() true.
	const bool isResting = area.width > MIN_WIDTH && getDistance(area, oldArea) < 1;
	restSeconds = isResting ? restSeconds + dt : 0;
}

bool ControlObserver::isStill() const
{
	constexpr double REST_SECONDS = 0.1;
	return restSeconds >= REST_SECONDS;
}
