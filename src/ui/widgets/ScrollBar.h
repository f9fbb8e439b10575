#pragma once
#include "engine/Sprite.h"
#include "ui/widgets/Direction.h"

// A thin bar that shows the scroll position and hides half a second after the last move. Positioned by its middle.
class ScrollBar : public Node {
public:
	ScrollBar(Size view, Size content, Direction direction);

	void slideTo(float ratio); // from 0 (bottom or left) to 1 (top or right); other values shrink the slider
	void changeSize(Size view, Size content);

private:
	void setSlider(float middle, float length);
	float lengthAlongBar(Size size) const { return direction == DIRECTION_VERTICAL ? size.height : size.width; }

	const Direction direction;
	std::shared_ptr<Panel> bar, slider;
	float sliderLength = 0;
};
