#pragma once
#include "engine/Sprite.h"

// A progress bar: shows a part of a frame that grows from one end, or clockwise like the area behind a clock hand. At
// 100 percent the whole frame is visible.
class Gauge : public Sprite {
public:
	enum class Way { toRight, toLeft, toTop, toBottom, outwards, clockwise };
	explicit Gauge(const std::string &frame = {}, Way way = Way::toRight);

	void setPercent(float to);
	float percent() const { return share; }

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	void drawClock(Painter &painter, const Transform &world);

	const Way way;
	float share = 0;
};
