#pragma once
#include "engine/Sprite.h"

// A progress bar: shows a part of a frame that grows from one end, or clockwise like the area behind a clock hand. At
// 100 percent the whole frame is visible.
class Gauge : public Sprite {
public:
	enum class FillDirection { toRight, toLeft, toTop, toBottom, outwards, clockwise };
	explicit Gauge(const std::string &frame = {}, FillDirection direction = FillDirection::toRight);

	void setPercent(float to);
	float percent() const { return shownPercent; }

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	void drawClockwise(Painter &painter, const Transform &world);

	const FillDirection fillDirection;
	float shownPercent = 0;
};
