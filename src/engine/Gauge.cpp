/*
 * Draws the filled share of a sprite's frame by giving the painter a shape within the full area:
 * one rectangle for the straight directions, up to eight triangles for the clockwise one.
 */
#include "engine/Gauge.h"
#include "engine/Painter.h"
#include <numbers>

Gauge::Gauge(const std::string &frame, FillDirection direction) : Sprite(frame), fillDirection(direction) {}

void Gauge::setPercent(float to)
{
	// NaN and infinity become 0, so they empty the gauge and never reach the geometry below.
	shownPercent = std::isfinite(to) ? std::clamp(to, 0.f, 100.f) : 0;
}

void Gauge::draw(Painter &painter, const Transform &world)
{
	if(!shown || shownPercent <= 0 || !effectiveOpacity())
		return;
	if(fillDirection == FillDirection::clockwise)
		return drawClockwise(painter, world);

	const float filledShare = shownPercent / 100;
	const Rect fullArea = bounds();
	Rect filledArea = fullArea;
	// At 25 percent of a width of 200, the area is 50 wide and begins at 150 for `toLeft` and at
	// 75 for `outwards`. As y points up, `toBottom` has to move the area.
	switch(fillDirection) {
	case FillDirection::toRight: filledArea.width *= filledShare; break;
	case FillDirection::toLeft:
		filledArea.width *= filledShare;
		filledArea.x = fullArea.width - filledArea.width;
		break;
	case FillDirection::outwards:
		filledArea.width *= filledShare;
		filledArea.x = (fullArea.width - filledArea.width) / 2;
		break;
	case FillDirection::toTop: filledArea.height *= filledShare; break;
	case FillDirection::toBottom:
		filledArea.height *= filledShare;
		filledArea.y = fullArea.height - filledArea.height;
		break;
	case FillDirection::clockwise: break; // see above
	}
	painter.drawPictureInShape(*shown, filledArea.corners(), fullArea, applyMirroring(world), currentPaint());
}

// Draws the visible part in eighths of a circle, clockwise from the top. Each corner of the picture lies between two
// eighths, so each eighth is a triangle.
void Gauge::drawClockwise(Painter &painter, const Transform &world)
{
	constexpr float EIGHTH = 0.125f;
	const Rect fullArea = bounds();
	const auto pointOnEdge = [&](float turn) { // `turn` is a share of a full turn
		const float angle = 2 * std::numbers::pi_v<float> * turn;
		const float x = std::sin(angle), y = std::cos(angle);
		// Scales the larger coordinate to 0.5, which puts the point on the edge. An eighth of a
		// turn gives 0.5 for both, the upper right corner.
		const float distance = 0.5f / std::max(std::abs(x), std::abs(y));
		return fullArea.middle() + Vec2{x * fullArea.width * distance, y * fullArea.height * distance};
	};

	const float filledShare = shownPercent / 100;
	// The last triangle ends at the filled share: 30 percent gives two full eighths and one from
	// 0.25 to 0.3.
	for(float start = 0; start < filledShare; start += EIGHTH) {
		const float end = std::min(filledShare, start + EIGHTH);
		const Vec2 triangle[] = {fullArea.middle(), pointOnEdge(start), pointOnEdge(end)};
		painter.drawPictureInShape(*shown, triangle, fullArea, applyMirroring(world), currentPaint());
	}
}
