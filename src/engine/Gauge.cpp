#include "engine/Gauge.h"
#include "engine/Painter.h"
#include <numbers>

Gauge::Gauge(const std::string &frame, FillDirection way) : Sprite(frame), fillDirection(way) {}

void Gauge::setPercent(float to)
{
	shownPercent = std::isfinite(to) ? std::clamp(to, 0.f, 100.f) : 0;
}

void Gauge::draw(Painter &painter, const Transform &world)
{
	if(!shown || shownPercent <= 0 || !effectiveOpacity())
		return;
	if(fillDirection == FillDirection::clockwise)
		return drawClockwise(painter, world);
	const float part = shownPercent / 100;
	const Rect whole = bounds();
	Rect seen = whole;
	if(fillDirection == FillDirection::toTop || fillDirection == FillDirection::toBottom)
		seen.height *= part;
	else
		seen.width *= part;
	if(fillDirection == FillDirection::toLeft)
		seen.x = whole.width - seen.width;
	if(fillDirection == FillDirection::outwards)
		seen.x = (whole.width - seen.width) / 2;
	if(fillDirection == FillDirection::toBottom)
		seen.y = whole.height - seen.height;
	painter.drawPictureInShape(*shown, seen.corners(), whole, applyMirroring(world), currentPaint());
}

// Draws the visible part in eighths of a circle, clockwise from the top. Each corner of the picture lies between two
// eighths, so each eighth is a triangle.
void Gauge::drawClockwise(Painter &painter, const Transform &world)
{
	const Rect whole = bounds();
	const auto onEdge = [&](float turn) {
		const float angle = 2 * std::numbers::pi_v<float> * turn, x = std::sin(angle), y = std::cos(angle);
		const float far = 0.5f / std::max(std::abs(x), std::abs(y));
		return whole.middle() + Vec2{x * whole.width * far, y * whole.height * far};
	};
	for(float from = 0; from < shownPercent / 100; from += 0.125f) {
		const Vec2 corners[] = {whole.middle(), onEdge(from), onEdge(std::min(shownPercent / 100, from + 0.125f))};
		painter.drawPictureInShape(*shown, corners, whole, applyMirroring(world), currentPaint());
	}
}
