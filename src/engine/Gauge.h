#pragma once
#include "engine/Sprite.h"

// Part of a frame: along a line from its fixed end, or round a clock face. 100 shows it all.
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
