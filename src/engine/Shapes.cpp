#include "engine/Shapes.h"
#include "engine/Painter.h"

namespace {
constexpr float PI = 3.14159265f;
constexpr float SOFT = 0.5f; // half the width of a soft edge

float cross(Vec2 a, Vec2 b)
{
	return a.x * b.y - a.y * b.x;
}

float areaOf(const std::vector<Vec2> &corners)
{
	float twice = 0;
	for(size_t i = 0; i < corners.size(); i++)
		twice += cross(corners[i], corners[(i + 1) % corners.size()]);
	return twice / 2;
}

// Moves every edge of a convex shape outwards, or inwards when negative; the corners run counter-clockwise.
std::vector<Vec2> grown(const std::vector<Vec2> &corners, float by)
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
		const float meet = std::max(0.25f, 1 + a.x * b.x + a.y * b.y); // sharp corners don't run away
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
	if(shownOpacity())
		painter.rectangle({0, 0, size().width, size().height}, world, {shownColor(), shownOpacity()});
}

// ---------------------------------------------------------------- lines, discs, polygons

void Drawing::segment(Vec2 from, Vec2 to, float radius, Ink ink)
{
	if(from == to)
		return disc(from, radius, ink);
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

void Drawing::disc(Vec2 middle, float radius, Ink ink)
{
	const int steps = std::clamp(int(radius * 2), 12, 64);
	std::vector<Vec2> corners;
	for(int i = 0; i < steps; i++) {
		const float angle = 2 * PI * i / steps;
		corners.push_back(middle + Vec2{std::cos(angle), std::sin(angle)} * radius);
	}
	shapes.push_back({std::move(corners), ink});
}

void Drawing::polygon(std::vector<Vec2> corners, Ink fill, float borderWidth, Ink borderInk)
{
	if(corners.size() < 3)
		return;
	if(areaOf(corners) < 0)
		std::reverse(corners.begin(), corners.end());
	if(fill.opacity)
		shapes.push_back({corners, fill});
	for(size_t i = 0; borderWidth > 0 && i < corners.size(); i++)
		segment(corners[i], corners[(i + 1) % corners.size()], borderWidth, borderInk);
}

void Drawing::clear()
{
	shapes.clear();
}

void Drawing::draw(Painter &painter, const Transform &world)
{
	const float soft = SOFT / std::max(0.01f, painter.pixelsPerUnit() * std::hypot(world.a, world.b));
	for(const Shape &shape : shapes) {
		const Paint inside{shape.ink.color, shape.ink.opacity * shownOpacity() / 255};
		const Paint outside{shape.ink.color, 0};
		const auto inner = grown(shape.corners, -soft), outer = grown(shape.corners, soft);
		std::vector<Painter::Corner> corners;
		for(Vec2 at : inner)
			corners.push_back({at, inside});
		painter.shape(corners, world);
		for(size_t i = 0; i < inner.size(); i++) {
			const size_t next = (i + 1) % inner.size();
			const Painter::Corner edge[] = {{inner[i], inside}, {outer[i], outside}, {outer[next], outside}, {inner[next], inside}};
			painter.shape(edge, world);
		}
	}
}

// ---------------------------------------------------------------- gauges

Gauge::Gauge(const std::string &frame, Way way) : Sprite(frame), way(way)
{
}

void Gauge::setPercent(float to)
{
	share = std::isfinite(to) ? std::clamp(to, 0.f, 100.f) : 0;
}

void Gauge::draw(Painter &painter, const Transform &world)
{
	if(!shown || share <= 0 || !shownOpacity())
		return;
	const float part = share / 100, width = size().width, height = size().height;
	const Rect whole = {0, 0, width, height};
	const auto show = [&](const Rect &seen) {
		const Vec2 corners[] = {{seen.x, seen.y}, {seen.right(), seen.y}, {seen.right(), seen.top()}, {seen.x, seen.top()}};
		painter.cutOut(*shown, corners, whole, mirrored(world), paint());
	};
	switch(way) {
	case Way::toRight: return show({0, 0, width * part, height});
	case Way::toLeft: return show({width * (1 - part), 0, width * part, height});
	case Way::toTop: return show({0, 0, width, height * part});
	case Way::toBottom: return show({0, height * (1 - part), width, height * part});
	case Way::outwards: return show({width * (1 - part) / 2, 0, width * part, height});
	case Way::clockwise: break;
	}
	// Eighth by eighth from twelve o'clock on, so that each ends before or at a corner.
	const Vec2 middle = whole.middle();
	const auto onEdge = [&](float turn) { // 0 to 1, clockwise; on the rectangle's edge
		const float x = std::sin(2 * PI * turn), y = std::cos(2 * PI * turn);
		return middle + Vec2{x * width / 2, y * height / 2} * (1 / std::max(std::abs(x), std::abs(y)));
	};
	for(int eighth = 0; eighth < 8 && eighth / 8.f < part; eighth++) {
		const Vec2 corners[] = {middle, onEdge(eighth / 8.f), onEdge(std::min(part, (eighth + 1) / 8.f))};
		painter.cutOut(*shown, corners, whole, mirrored(world), paint());
	}
}

// ---------------------------------------------------------------- clipping

Clip::Clip(std::shared_ptr<Node> stencil, bool inverted) : stencil(std::move(stencil)), inverted(inverted)
{
}

void Clip::visitBelow(Painter &painter, const Transform &world)
{
	if(!stencil || !painter.beginStencil(inverted))
		return Node::visitBelow(painter, world);
	stencil->drawOn(painter, world);
	painter.beginStenciled();
	Node::visitBelow(painter, world);
	painter.endStenciled();
}

void ClipBox::visitBelow(Painter &painter, const Transform &world)
{
	const Rect box = {0, 0, size().width, size().height};
	if(world.b == 0 && world.c == 0) {
		const Rect before = painter.clipTo(world.apply(box));
		Node::visitBelow(painter, world);
		return painter.setClip(before);
	}
	if(!painter.beginStencil(false))
		return Node::visitBelow(painter, world);
	painter.rectangle(box, world, {});
	painter.beginStenciled();
	Node::visitBelow(painter, world);
	painter.endStenciled();
}
