/*
 * Draws plain rectangles and smooth-edged convex shapes through the painter. Lines and discs
 * become polygons as they are added, so a drawing stores one kind of shape and paints it in the
 * order of the calls. On each draw, a shape is painted as a slightly shrunken inside and a ring of
 * quads that fade out around it. The width of the ring follows the current scale, so it is
 * computed anew each time.
 */
#include "engine/Shapes.h"
#include "engine/Painter.h"
#include <numbers>

namespace {
constexpr float PI = std::numbers::pi_v<float>;

float cross(Vec2 a, Vec2 b)
{
	return a.x * b.y - a.y * b.x;
}

// Positive for counter-clockwise corners where y points up: (0,0), (1,0), (0,1) give 0.5, and the
// reverse order gives -0.5.
float signedArea(const std::vector<Vec2> &corners)
{
	float doubleArea = 0;
	for(size_t i = 0; i < corners.size(); i++)
		doubleArea += cross(corners[i], corners[(i + 1) % corners.size()]);
	return doubleArea / 2;
}

// Moves every edge of a convex shape outwards, or inwards by a negative distance. The corners have to be
// counter-clockwise.
std::vector<Vec2> growShape(const std::vector<Vec2> &corners, float distance)
{
	const size_t count = corners.size();
	const auto outwardDirection = [&](size_t edgeIndex) {
		const Vec2 edge = corners[(edgeIndex + 1) % count] - corners[edgeIndex];
		// Two equal neighbouring corners would otherwise cause a division by zero.
		const float length = std::max(edge.length(), 1e-6f);
		return Vec2{edge.y / length, -edge.x / length};
	};

	std::vector<Vec2> movedCorners(count);
	for(size_t i = 0; i < count; i++) {
		const Vec2 a = outwardDirection((i + count - 1) % count), b = outwardDirection(i);
		// At a right angle the divisor is 1, so the corner moves by the full distance along both
		// directions. On a straight edge it is 2, which halves the doubled direction.
		const float divisor = std::max(0.25f, 1 + a.x * b.x + a.y * b.y); // limits how far a sharp corner moves
		movedCorners[i] = corners[i] + (a + b) * (distance / divisor);
	}
	return movedCorners;
}
}

Fill::Fill(Size size, Rgb color, int opacity)
{
	setSize(size);
	setColor(color);
	setOpacity(opacity);
}

void Fill::draw(Painter &painter, const Transform &world)
{
	if(effectiveOpacity())
		painter.drawRectangle(bounds(), world, {color(), effectiveOpacity()});
}

// ---------------------------------------------------------------- lines, discs, polygons

void Drawing::addLine(Vec2 from, Vec2 to, float radius, Ink ink)
{
	if(from == to)
		return addDisc(from, radius, ink);

	// Both ends are half circles.
	const int steps = std::clamp(int(radius), 3, 24);
	const float direction = std::atan2(to.y - from.y, to.x - from.x);
	std::vector<Vec2> corners;
	const auto addHalfCircle = [&](Vec2 middle, int halfTurns) {
		for(int i = 0; i <= steps; i++) {
			// For a line to the right, the first half circle runs from -90 to 90 degrees and the
			// second from 90 to 270. Together they are counter-clockwise, as growShape needs.
			const float angle = direction - PI / 2 + PI * (halfTurns + float(i) / steps);
			corners.push_back(middle + Vec2{std::cos(angle), std::sin(angle)} * radius);
		}
	};
	addHalfCircle(to, 0);
	addHalfCircle(from, 1);
	shapes.push_back({std::move(corners), ink});
}

void Drawing::addDisc(Vec2 middle, float radius, Ink ink)
{
	// A radius of 10 gives 20 corners, while tiny discs still get 12 and huge ones stop at 64.
	const int steps = std::clamp(int(radius * 2), 12, 64);
	std::vector<Vec2> corners;
	for(int i = 0; i < steps; i++) {
		const float angle = 2 * PI * i / steps;
		corners.push_back(middle + Vec2{std::cos(angle), std::sin(angle)} * radius);
	}
	shapes.push_back({std::move(corners), ink});
}

void Drawing::addPolygon(std::vector<Vec2> corners, Ink fill, float borderWidth, Ink borderInk)
{
	if(corners.size() < 3)
		return;
	const bool isClockwise = signedArea(corners) < 0;
	if(isClockwise)
		std::reverse(corners.begin(), corners.end());
	if(fill.opacity)
		shapes.push_back({corners, fill});
	if(borderWidth <= 0)
		return;
	// Neighbouring lines share a corner, where their round ends close the gap. The width is used
	// as a radius, so the border reaches that far to both sides of the edge.
	for(size_t i = 0; i < corners.size(); i++)
		addLine(corners[i], corners[(i + 1) % corners.size()], borderWidth, borderInk);
}

void Drawing::clear()
{
	shapes.clear();
}

void Drawing::draw(Painter &painter, const Transform &world)
{
	constexpr float SMOOTH_PIXELS = 0.5f; // half the width of a smooth edge
	const float pixelsPerUnit = painter.pixelsPerUnit() * std::hypot(world.a, world.b);
	// At 2 pixels per unit this is 0.25 units, so the fade from inner to outer is one pixel wide.
	const float smoothWidth = SMOOTH_PIXELS / std::max(0.01f, pixelsPerUnit);
	for(const Shape &shape : shapes) {
		const Paint insidePaint{shape.ink.color, shape.ink.opacity * effectiveOpacity() / 255};
		const Paint outsidePaint{shape.ink.color, 0};
		const auto inner = growShape(shape.corners, -smoothWidth), outer = growShape(shape.corners, smoothWidth);

		std::vector<Painter::Corner> corners;
		for(Vec2 corner : inner)
			corners.push_back({corner, insidePaint});
		painter.drawShape(corners, world);

		for(size_t i = 0; i < inner.size(); i++) {
			const size_t next = (i + 1) % inner.size();
			const Painter::Corner edge[] = {{inner[i], insidePaint},
											{outer[i], outsidePaint},
											{outer[next], outsidePaint},
											{inner[next], insidePaint}};
			painter.drawShape(edge, world);
		}
	}
}
