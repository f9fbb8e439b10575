#include "engine/Gauge.h"
#include "engine/Painter.h"
#include <numbers>

Gauge::Gauge(const std::string &frame, Way way) : Sprite(frame), way(way) {}

void Gauge::setPercent(float to)
{
	share = std::isfinite(to) ? std::clamp(to, 0.f, 100.f) : 0;
}

void Gauge::draw(Painter &painter, const Transform &world)
{
	if(!shown || share <= 0 || !shownOpacity())
		return;
	if(way == Way::clockwise)
		return drawClock(painter, world);
	const float part = share / 100;
	const Rect whole = bounds();
	Rect seen = whole;
	if(way == Way::toTop || way == Way::toBottom)
		seen.height *= part;
	else
		seen.width *= part;
	if(way == Way::toLeft)
		seen.x = whole.width - seen.width;
	if(way == Way::outwards)
		seen.x = (whole.width - seen.width) / 2;
	if(way == Way::toBottom)
		seen.y = whole.height - seen.height;
	painter.cutOut(*shown, seen.corners(), whole, mirrored(world), paint());
}

// Draws the visible part in eighths of a circle, clockwise from the top. Each corner of the picture lies between two
// eighths, so each eighth is a triangle.
void Gauge::drawClock(Painter &painter, const Transform &world)
{
	const Rect whole = bounds();
	const auto onEdge = [&](float turn) {
		const float angle = 2 * std::numbers::pi_v<float> * turn, x = std::sin(angle), y = std::cos(angle);
		const float far = 0.5f / std::max(std::abs(x), std::abs(y));
		return whole.middle() + Vec2{x * whole.width * far, y * whole.height * far};
	};
	for(float from = 0; from < share / 100; from += 0.125f) {
		const Vec2 corners[] = {whole.middle(), onEdge(from), onEdge(std::min(share / 100, from + 0.125f))};
		painter.cutOut(*shown, corners, whole, mirrored(world), paint());
	}
}
