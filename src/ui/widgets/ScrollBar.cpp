#include "ui/widgets/ScrollBar.h"
#include "engine/Action.h"

namespace {
constexpr float BAR_WIDTH = 10, SLIDER_WIDTH = 6;
constexpr Insets CAPS{1, 10, 1, 10};
constexpr double VISIBLE_SECONDS = 0.5;
constexpr int HIDE_TAG = 7301; // of the action that hides the bar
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

	// Start at the top or left.
	const float end = (bar->size().height - sliderLength) / 2;
	setSlider(direction == DIRECTION_VERTICAL ? end : -end, sliderLength);
}

void ScrollBar::changeSize(Size view, Size content)
{
	const float viewLength = lengthAlongBar(view);
	const float contentLength = std::max(lengthAlongBar(content), viewLength);
	bar->setSize({BAR_WIDTH, viewLength});
	sliderLength = contentLength > 0 ? viewLength * viewLength / contentLength : 0;
	setSlider(slider->position().y, sliderLength);
}

void ScrollBar::setSlider(float middle, float length)
{
	slider->setSize({SLIDER_WIDTH, length});
	slider->setPosition(0, middle);
}

void ScrollBar::slideTo(float ratio)
{
	if(!std::isfinite(ratio))
		ratio = 0;
	// Beyond both ends of the content, the slider shrinks.
	const float excess = std::max({0.0f, ratio - 1, -ratio});
	const float length = sliderLength * std::max(0.0f, 1 - excess);
	const float room = bar->size().height - length;
	setSlider(room * (std::clamp(ratio, 0.0f, 1.0f) - 0.5f), length);

	setVisible(true);
	stopActionsWithTag(HIDE_TAG);
	run(sequence(wait(VISIBLE_SECONDS), hide()), HIDE_TAG);
}
