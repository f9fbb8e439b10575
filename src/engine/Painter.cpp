#include "engine/Painter.h"
#include "engine/Frames.h"
#include "engine/Runtime.h"
#include "engine/Textures.h"

namespace {
using Vertex = Painter::Vertex;

void applyPaint(Vertex &vertex, const Paint &paint)
{
	const auto lit = [&](uint8_t part) { return uint8_t((part * paint.opacity + 127) / 255); };
	vertex.rgba[0] = lit(paint.color.r);
	vertex.rgba[1] = lit(paint.color.g);
	vertex.rgba[2] = lit(paint.color.b);
	vertex.rgba[3] = paint.additive ? 0 : paint.opacity;
	vertex.grey = paint.grey ? 255 : 0;
}

// The part of a frame that its sheet contains, relative to the whole frame, with y pointing down. If a margin was cut
// off, one transparent unit of it is included, so that the edges of rotated and scaled pictures are smooth. Sheets
// leave enough space between their frames for this.
Rect storedPart(const Frame &frame)
{
	const float left = std::clamp(frame.trimmed.x, 0.f, 1.f), top = std::clamp(frame.trimmed.y, 0.f, 1.f);
	const float right = std::clamp(frame.full.width - frame.trimmed.x - frame.part.width, 0.f, 1.f);
	const float bottom = std::clamp(frame.full.height - frame.trimmed.y - frame.part.height, 0.f, 1.f);
	return {frame.trimmed.x - left, frame.trimmed.y - top, frame.part.width + left + right,
			frame.part.height + top + bottom};
}

// Converts a point of the whole frame to a position on the texture page.
Vec2 toPagePosition(const Frame &frame, const TexturePlace &place, Vec2 point)
{
	point = point - frame.trimmed;
	Vec2 at = frame.isRotated ? Vec2{frame.part.height - point.y, point.x} : point;
	at = (at + Vec2{frame.part.x, frame.part.y}) * place.scale;
	return {(at.x + place.x) / place.page->width, (at.y + place.y) / place.page->height};
}

Vertex interpolate(const Vertex &a, const Vertex &b, float share)
{
	const auto mix = [&](float from, float to) { return from + (to - from) * share; };
	Vertex made = a;
	made.at = {mix(a.at.x, b.at.x), mix(a.at.y, b.at.y)};
	made.on = {mix(a.on.x, b.on.x), mix(a.on.y, b.on.y)};
	for(int i = 0; i < 4; i++)
		made.rgba[i] = uint8_t(std::lround(mix(a.rgba[i], b.rgba[i])));
	return made;
}

// Cuts a shape at an edge. `side` returns how far a point lies inside the edge; the part with negative values is
// removed.
template <class Side> void clipAtEdge(std::vector<Vertex> &shape, std::vector<Vertex> &spare, Side side)
{
	spare.clear();
	for(size_t i = 0; i < shape.size(); i++) {
		const Vertex &here = shape[i], &next = shape[(i + 1) % shape.size()];
		const float inside = side(here.at), nextInside = side(next.at);
		if(inside >= 0)
			spare.push_back(here);
		if((inside < 0) != (nextInside < 0))
			spare.push_back(interpolate(here, next, inside / (inside - nextInside)));
	}
	shape.swap(spare);
}

void clipToRect(const Rect &area, std::vector<Vertex> &shape, std::vector<Vertex> &spare)
{
	clipAtEdge(shape, spare, [&](Vec2 p) { return p.x - area.x; });
	clipAtEdge(shape, spare, [&](Vec2 p) { return area.right() - p.x; });
	clipAtEdge(shape, spare, [&](Vec2 p) { return p.y - area.y; });
	clipAtEdge(shape, spare, [&](Vec2 p) { return area.top() - p.y; });
}
}

void Painter::beginFrame(Size frameSize, float pixels)
{
	area = frameSize;
	clip = {0, 0, frameSize.width, frameSize.height};
	density = pixels;
	pass = Pass::show;
	level = 0;
	points.clear();
	order.clear();
	runs.clear();
}

void Painter::drawPicture(const Frame &frame, const Rect &onto, const Transform &world, const Paint &paint)
{
	drawPicturePart(frame, {0, 0, frame.full.width, frame.full.height}, onto, world, paint);
}

void Painter::drawPicturePart(const Frame &frame, const Rect &part, const Rect &onto, const Transform &world,
							  const Paint &paint)
{
	const Rect kept = storedPart(frame);
	const float left = std::max(part.x, kept.x), right = std::min(part.right(), kept.right());
	const float top = std::max(part.y, kept.y), bottom = std::min(part.top(), kept.top());
	if(left >= right || top >= bottom)
		return;
	const TexturePlace &place = the<Textures>().placeForFrame(frame);
	if(!place.page)
		return;
	const float across = onto.width / part.width, up = onto.height / part.height;
	const Vec2 points[] = {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
	Vertex corners[4] = {};
	for(int i = 0; i < 4; i++) {
		const Vec2 offset = points[i] - Vec2{part.x, part.y};
		corners[i].at = world.apply(Vec2{onto.x + offset.x * across, onto.top() - offset.y * up});
		corners[i].on = toPagePosition(frame, place, points[i]);
		applyPaint(corners[i], paint);
	}
	addPolygon(corners, place.page);
}

void Painter::drawPictureInShape(const Frame &frame, std::span<const Vec2> shape, const Rect &onto,
								 const Transform &world, const Paint &paint)
{
	if(onto.width <= 0 || onto.height <= 0)
		return;
	const TexturePlace &place = the<Textures>().placeForFrame(frame);
	if(!place.page)
		return;
	const float across = onto.width / frame.full.width, up = onto.height / frame.full.height;
	const Rect kept = storedPart(frame);
	std::vector<Vertex> corners(shape.size()), spare;
	for(size_t i = 0; i < shape.size(); i++) {
		corners[i].at = shape[i];
		applyPaint(corners[i], paint);
	}
	clipToRect({onto.x + kept.x * across, onto.top() - kept.top() * up, kept.width * across, kept.height * up}, corners,
			   spare);
	for(Vertex &corner : corners) {
		corner.on = toPagePosition(frame, place, {(corner.at.x - onto.x) / across, (onto.top() - corner.at.y) / up});
		corner.at = world.apply(corner.at);
	}
	addPolygon(corners, place.page);
}

void Painter::drawFromPage(const std::shared_ptr<TexturePage> &page, const Rect &part, const Rect &onto,
						   const Transform &world, const Paint &paint)
{
	const Vec2 pixels[] = {{part.x, part.top()}, {part.right(), part.top()}, {part.right(), part.y}, {part.x, part.y}};
	const auto places = onto.corners();
	Vertex corners[4] = {};
	for(int i = 0; i < 4; i++) {
		corners[i].at = world.apply(places[i]);
		corners[i].on = {pixels[i].x / page->width, pixels[i].y / page->height};
		corners[i].sharp = 255;
		applyPaint(corners[i], paint);
	}
	addPolygon(corners, page);
}

void Painter::drawRectangle(const Rect &area, const Transform &world, const Paint &paint)
{
	const auto at = area.corners();
	const Corner corners[] = {{at[0], paint}, {at[1], paint}, {at[2], paint}, {at[3], paint}};
	drawShape(corners, world);
}

void Painter::drawShape(std::span<const Corner> corners, const Transform &world)
{
	std::vector<Vertex> made(corners.size());
	for(size_t i = 0; i < corners.size(); i++) {
		made[i].at = world.apply(corners[i].at);
		made[i].plain = 255;
		applyPaint(made[i], corners[i].paint);
	}
	addPolygon(made, nullptr);
}

// ---------------------------------------------------------------- clipping

Rect Painter::clipTo(const Rect &to)
{
	const Rect before = clip;
	const float left = std::max(clip.x, to.x), bottom = std::max(clip.y, to.y);
	clip = {left, bottom, std::max(0.f, std::min(before.right(), to.right()) - left),
			std::max(0.f, std::min(before.top(), to.top()) - bottom)};
	return before;
}

bool Painter::beginClipShape(bool inverted)
{
	if(pass != Pass::show)
		return false;
	if(inverted)
		fillStencil(Pass::raise);
	pass = inverted ? Pass::lower : Pass::raise;
	return true;
}

void Painter::beginClippedContent()
{
	pass = Pass::show;
	level++;
}

void Painter::endClippedContent()
{
	level--;
	fillStencil(Pass::restore);
}

void Painter::fillStencil(Pass how)
{
	pass = how;
	drawRectangle(clip, {}, {});
	pass = Pass::show;
}

// ---------------------------------------------------------------- batches

void Painter::addPolygon(std::span<Vertex> corners, const std::shared_ptr<TexturePage> &page)
{
	if(corners.size() < 3 || clip.width <= 0 || clip.height <= 0)
		return;
	Vec2 low = corners[0].at, high = low;
	for(const Vertex &corner : corners) {
		low = {std::min(low.x, corner.at.x), std::min(low.y, corner.at.y)};
		high = {std::max(high.x, corner.at.x), std::max(high.y, corner.at.y)};
	}
	if(high.x <= clip.x || high.y <= clip.y || low.x >= clip.right() || low.y >= clip.top())
		return;
	if(low.x >= clip.x && low.y >= clip.y && high.x <= clip.right() && high.y <= clip.top())
		return addToBatch(corners, page);
	std::vector<Vertex> shape(corners.begin(), corners.end()), spare;
	clipToRect(clip, shape, spare);
	if(shape.size() >= 3)
		addToBatch(shape, page);
}

void Painter::addToBatch(std::span<const Vertex> corners, const std::shared_ptr<TexturePage> &page)
{
	uint8_t slot = 0;
	Batch &batch = batchFor(page, corners.size(), slot);
	const size_t first = points.size(), base = first - batch.firstVertex;
	points.insert(points.end(), corners.begin(), corners.end());
	for(size_t i = first; i < points.size(); i++)
		points[i].slot = slot;
	const size_t triangles = corners.size() - 2;
	order.resize(order.size() + 3 * triangles);
	uint16_t *next = &order[order.size() - 3 * triangles];
	for(size_t i = 1; i <= triangles; i++) {
		*next++ = uint16_t(base);
		*next++ = uint16_t(base + i);
		*next++ = uint16_t(base + i + 1);
	}
	batch.indexCount = order.size() - batch.firstIndex;
}

Painter::Batch &Painter::batchFor(const std::shared_ptr<TexturePage> &page, size_t vertexCount, uint8_t &slot)
{
	const auto takes = [&](Batch &batch) {
		if(batch.pass != pass || batch.level != level || points.size() - batch.firstVertex + vertexCount > 65535)
			return false;
		if(!page)
			return true;
		slot =
			uint8_t(std::find(batch.pages.begin(), batch.pages.begin() + batch.pageCount, page) - batch.pages.begin());
		if(slot == SLOTS)
			return false;
		if(slot == batch.pageCount)
			batch.pages[batch.pageCount++] = page;
		return true;
	};
	if(!runs.empty() && takes(runs.back()))
		return runs.back();
	runs.push_back({.pass = pass, .level = level, .firstVertex = points.size(), .firstIndex = order.size()});
	takes(runs.back());
	return runs.back();
}
