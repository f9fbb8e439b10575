#include "ui/widgets/ScrollBar.h"
#include "engine/Action.h"

namespace {
constexpr float TRACK = 10, SLIDER = 6; // widths
constexpr Insets CAPS{1, 10, 1, 10};
constexpr double SHOWN = 0.5;
constexpr int HIDING = 7301; // tag of the action that hides the bar
}

ScrollBar::ScrollBar(Size view, Size content, Direction direction)
	: direction(direction), bar(std::make_shared<Panel>("common_latiaodi.png", Size{}, CAPS)),
	  slider(std::make_shared<Panel>("common_latiao.png", Size{}, CAPS))
{
	setRotation(direction == DIRECTION_VERTICAL ? 0 : 90); // lays the bar on its side; its top is then at the right
	add(bar);
	add(slider);
	setVisible(false);
	changeSize(view, content);
	const float room = bar->size().height - sliderLength;
	setSlider(direction == DIRECTION_VERTICAL ? room / 2 : -room / 2, sliderLength);
}

void ScrollBar::changeSize(Size view, Size content)
{
	const float seen = lengthAlongBar(view), whole = std::max(lengthAlongBar(content), seen);
	bar->setSize({TRACK, seen});
	sliderLength = whole > 0 ? seen * seen / whole : 0;
	setSlider(slider->position().y, sliderLength);
}

void ScrollBar::setSlider(float middle, float length)
{
	slider->setSize({SLIDER, length});
	slider->setPosition(0, middle);
}

void ScrollBar::slideTo(float ratio)
{
	if(!std::isfinite(ratio))
		ratio = 0;
	const float beyond = std::max({0.0f, ratio - 1, -ratio});
	const float length = sliderLength * std::max(0.0f, 1 - beyond);
	setSlider((bar->size().height - length) * (std::clamp(ratio, 0.0f, 1.0f) - 0.5f), length);
	setVisible(true);
	stopActionsWithTag(HIDING);
	run(sequence(wait(SHOWN), hide()), HIDING);
}
