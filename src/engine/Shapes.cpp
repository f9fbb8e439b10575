#include "engine/Shapes.h"
#include "engine/Painter.h"
#include <numbers>

namespace {
constexpr float PI = std::numbers::pi_v<float>;
constexpr float SOFT = 0.5f; // half the width of a smooth edge, in pixels

float cross(Vec2 a, Vec2 b)
{
	return a.x * b.y - a.y * b.x;
}

float signedArea(const std::vector<Vec2> &corners)
{
	float twice = 0;
	for(size_t i = 0; i < corners.size(); i++)
		twice += cross(corners[i], corners[(i + 1) % corners.size()]);
	return twice / 2;
}

// Moves every edge of a convex shape outwards, or inwards by a negative distance. The corners have to be
// counter-clockwise.
std::vector<Vec2> growShape(const std::vector<Vec2> &corners, float by)
{
	const size_t count = corners.size();
	std::vector<Vec2> moved(count);
	const auto outwards = [&](size_t i) {
		const Vec2 edge = corners[(i + 1) % count] - corners[i];
		const float length = std::max(edge.length(), 1e-6f);
		return Vec2{edge.y / length, -edge.x / length};
	};
	for(size_t i = 0; i < count; i++) {
		const Vec2 a = outwards((i + count - 1) % count), b = outwards(i);
		const float meet = std::max(0.25f, 1 + a.x * b.x + a.y * b.y); // limits how far a sharp corner moves
		moved[i] = corners[i] + (a + b) * (by / meet);
	}
	return moved;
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
	const int steps = std::clamp(int(radius), 3, 24);
	const float turn = std::atan2(to.y - from.y, to.x - from.x) - PI / 2;
	std::vector<Vec2> corners;
	for(int end = 0; end < 2; end++)
		for(int i = 0; i <= steps; i++) {
			const float angle = turn + PI * (end + float(i) / steps);
			corners.push_back((end ? from : to) + Vec2{std::cos(angle), std::sin(angle)} * radius);
		}
	shapes.push_back({std::move(corners), ink});
}

void Drawing::addDisc(Vec2 middle, float radius, Ink ink)
{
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
	if(signedArea(corners) < 0)
		std::reverse(corners.begin(), corners.end());
	if(fill.opacity)
		shapes.push_back({corners, fill});
	for(size_t i = 0; borderWidth > 0 && i < corners.size(); i++)
		addLine(corners[i], corners[(i + 1) % corners.size()], borderWidth, borderInk);
}

void Drawing::clear()
{
	shapes.clear();
}

void Drawing::draw(Painter &painter, const Transform &world)
{
	const float soft = SOFT / std::max(0.01f, painter.pixelsPerUnit() * std::hypot(world.a, world.b));
	for(const Shape &shape : shapes) {
		const Paint inside{shape.ink.color, shape.ink.opacity * effectiveOpacity() / 255};
		const Paint outside{shape.ink.color, 0};
		const auto inner = growShape(shape.corners, -soft), outer = growShape(shape.corners, soft);
		std::vector<Painter::Corner> corners;
		for(Vec2 at : inner)
			corners.push_back({at, inside});
		painter.drawShape(corners, world);
		for(size_t i = 0; i < inner.size(); i++) {
			const size_t next = (i + 1) % inner.size();
			const Painter::Corner edge[] = {
				{inner[i], inside}, {outer[i], outside}, {outer[next], outside}, {inner[next], inside}};
			painter.drawShape(edge, world);
		}
	}
}
