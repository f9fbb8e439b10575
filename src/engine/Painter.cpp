/*
 * Turns pictures and shapes into vertices, 16-bit indices and batches that together describe one
 * frame. beginFrame empties these lists; each drawing call then computes corners in frame
 * coordinates, with their paint and place on a texture page, and hands them to addPolygon. That
 * drops or cuts whatever lies outside the clip rectangle, and addToBatch appends the rest as
 * triangles. Batches keep the order of the calls, and each records the stencil pass and level that
 * drawClipped had set.
 */
#include "engine/Painter.h"
#include "engine/Frames.h"
#include "engine/Runtime.h"
#include "engine/Textures.h"

namespace {
using Vertex = Painter::Vertex;

void applyPaint(Vertex &vertex, const Paint &paint)
{
	// Adding 127 rounds to the nearest value: 200 at opacity 130 gives 102, where plain division
	// would give 101.
	const auto premultiply = [&](uint8_t value) { return uint8_t((value * paint.opacity + 127) / 255); };
	vertex.rgba[0] = premultiply(paint.color.r);
	vertex.rgba[1] = premultiply(paint.color.g);
	vertex.rgba[2] = premultiply(paint.color.b);
	// With premultiplied colours, alpha 0 keeps the whole background, so the colour is added to
	// it.
	vertex.rgba[3] = paint.additive ? 0 : paint.opacity;
	vertex.grey = paint.grey ? 255 : 0;
}

// The part of a frame that its sheet contains, relative to the whole frame, with y pointing down. If a margin was cut
// off, one transparent unit of it is included, so that the edges of rotated and scaled pictures are smooth. Sheets
// leave enough space between their frames for this.
Rect storedPart(const Frame &frame)
{
	// Each side grows by at most one unit and by nothing where no margin was cut off. If 10 units
	// were cut from the left of a frame 100 wide and the part is 60 wide, the result starts at 9
	// and is 62 wide.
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
	// A rotated part lies on the page turned clockwise by 90 degrees. For a part of 60 x 20, the
	// point (0, 0) is found at (20, 0) and (60, 0) at (20, 60).
	const Vec2 pointInPart = frame.isRotated ? Vec2{frame.part.height - point.y, point.x} : point;
	// The scale converts frame units to page pixels. The place is already in pixels, so it's added
	// afterwards.
	const Vec2 pixel = (pointInPart + Vec2{frame.part.x, frame.part.y}) * place.scale;
	return {(pixel.x + place.x) / place.page->width, (pixel.y + place.y) / place.page->height};
}

Vertex interpolate(const Vertex &a, const Vertex &b, float share)
{
	const auto mix = [&](float from, float to) { return from + (to - from) * share; };
	// Fields that aren't mixed below keep the values of the first vertex.
	Vertex result = a;
	result.at = {mix(a.at.x, b.at.x), mix(a.at.y, b.at.y)};
	result.onPage = {mix(a.onPage.x, b.onPage.x), mix(a.onPage.y, b.onPage.y)};
	for(int i = 0; i < 4; i++)
		result.rgba[i] = uint8_t(std::lround(mix(a.rgba[i], b.rgba[i])));
	return result;
}

// Cuts a shape at an edge. `distanceInside` returns how far a point lies inside the edge; the part with negative values
// is removed. `spare` is memory that is used again and again.
template <class Distance>
void clipAtEdge(std::vector<Vertex> &shape, std::vector<Vertex> &spare, Distance distanceInside)
{
	spare.clear();
	for(size_t i = 0; i < shape.size(); i++) {
		const Vertex &corner = shape[i], &nextCorner = shape[(i + 1) % shape.size()];
		const float distance = distanceInside(corner.at), nextDistance = distanceInside(nextCorner.at);
		// A corner exactly on the edge counts as inside.
		if(distance >= 0)
			spare.push_back(corner);
		const bool crossesEdge = (distance < 0) != (nextDistance < 0);
		// With distances 3 and -1 the cut lies at 0.75 of the way. One distance is negative and
		// the other isn't, so the divisor is never zero.
		if(crossesEdge)
			spare.push_back(interpolate(corner, nextCorner, distance / (distance - nextDistance)));
	}
	shape.swap(spare);
}

void clipToRect(const Rect &area, std::vector<Vertex> &shape, std::vector<Vertex> &spare)
{
	// Each cut works on the result of the one before. A convex shape gains at most one corner per
	// cut, so a rectangle can end up with eight, or with none if it lies outside.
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
	resolution = pixels;
	pass = Pass::show;
	level = 0;
	allVertices.clear();
	allIndices.clear();
	allBatches.clear();
}

void Painter::drawPicture(const Frame &frame, const Rect &onto, const Transform &world, const Paint &paint)
{
	drawPicturePart(frame, {0, 0, frame.full.width, frame.full.height}, onto, world, paint);
}

void Painter::drawPicturePart(const Frame &frame, const Rect &part, const Rect &onto, const Transform &world,
							  const Paint &paint)
{
	const Rect stored = storedPart(frame);
	// Frames have y pointing down, so Rect::top(), the greater y, is the lower edge here.
	const float left = std::max(part.x, stored.x), right = std::min(part.right(), stored.right());
	const float top = std::max(part.y, stored.y), bottom = std::min(part.top(), stored.top());
	// Also catches a part without width or height, before the divisions below.
	if(left >= right || top >= bottom)
		return;
	const TexturePlace &place = the<Textures>().placeForFrame(frame);
	if(!place.page)
		return;

	// The scale comes from the requested part, not from the stored piece, so cut margins still
	// take up space: at scale 0.5, a piece that starts 10 units into the part is drawn 5 units
	// into the target.
	const float scaleX = onto.width / part.width, scaleY = onto.height / part.height;
	const Vec2 framePoints[] = {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
	Vertex corners[4] = {};
	for(int i = 0; i < 4; i++) {
		const Vec2 offset = framePoints[i] - Vec2{part.x, part.y};
		// The distance from the upper edge is subtracted from the target's top, which turns y
		// pointing down into y pointing up.
		corners[i].at = world.apply(Vec2{onto.x + offset.x * scaleX, onto.top() - offset.y * scaleY});
		corners[i].onPage = toPagePosition(frame, place, framePoints[i]);
		applyPaint(corners[i], paint);
	}
	addPolygon(corners, place.page);
}

void Painter::drawPictureInShape(const Frame &frame, std::span<const Vec2> shape, const Rect &onto,
								 const Transform &world, const Paint &paint)
{
	// The scales computed below are used as divisors.
	if(onto.width <= 0 || onto.height <= 0)
		return;
	const TexturePlace &place = the<Textures>().placeForFrame(frame);
	if(!place.page)
		return;

	std::vector<Vertex> corners(shape.size()), spare;
	for(size_t i = 0; i < shape.size(); i++) {
		corners[i].at = shape[i];
		applyPaint(corners[i], paint);
	}

	const float scaleX = onto.width / frame.full.width, scaleY = onto.height / frame.full.height;
	const Rect stored = storedPart(frame);
	// The stored part's lower edge becomes the area's y. With a target 50 high at y 0, scale 0.5
	// and a stored part from 9 to 71, the area reaches from 14.5 to 45.5.
	const Rect storedArea{onto.x + stored.x * scaleX, onto.top() - stored.top() * scaleY, stored.width * scaleX,
						  stored.height * scaleY};
	// Cutting happens before the world transform, while the picture's edges are still parallel to
	// the axes. A rotation would break that.
	clipToRect(storedArea, corners, spare);
	for(Vertex &corner : corners) {
		// Reverses the mapping of drawPicturePart. It needs the untransformed position, so the
		// world transform follows last.
		const Vec2 framePoint{(corner.at.x - onto.x) / scaleX, (onto.top() - corner.at.y) / scaleY};
		corner.onPage = toPagePosition(frame, place, framePoint);
		corner.at = world.apply(corner.at);
	}
	addPolygon(corners, place.page);
}

void Painter::drawFromPage(const std::shared_ptr<TexturePage> &page, const Rect &part, const Rect &onto,
						   const Transform &world, const Paint &paint)
{
	// The page has y pointing down, so the greater y belongs to the lower corners. The order must
	// match that of Rect::corners(). The part is given in page pixels, and the page must not be
	// null.
	const Vec2 pagePixels[] = {
		{part.x, part.top()}, {part.right(), part.top()}, {part.right(), part.y}, {part.x, part.y}};
	const auto positions = onto.corners();
	Vertex corners[4] = {};
	for(int i = 0; i < 4; i++) {
		corners[i].at = world.apply(positions[i]);
		corners[i].onPage = {pagePixels[i].x / page->width, pagePixels[i].y / page->height};
		corners[i].sharp = 255;
		applyPaint(corners[i], paint);
	}
	addPolygon(corners, page);
}

void Painter::drawRectangle(const Rect &area, const Transform &world, const Paint &paint)
{
	const auto positions = area.corners();
	const Corner corners[] = {
		{positions[0], paint}, {positions[1], paint}, {positions[2], paint}, {positions[3], paint}};
	drawShape(corners, world);
}

void Painter::drawShape(std::span<const Corner> corners, const Transform &world)
{
	std::vector<Vertex> shape(corners.size());
	for(size_t i = 0; i < corners.size(); i++) {
		shape[i].at = world.apply(corners[i].at);
		shape[i].plain = 255;
		applyPaint(shape[i], corners[i].paint);
	}
	// Without a page no texture slot is needed, so a plain shape can join a batch whatever pages
	// it uses.
	addPolygon(shape, nullptr);
}

// ---------------------------------------------------------------- clipping

Rect Painter::clipTo(const Rect &to)
{
	const Rect oldClip = clip;
	const float left = std::max(clip.x, to.x), bottom = std::max(clip.y, to.y);
	const float right = std::min(clip.right(), to.right()), top = std::min(clip.top(), to.top());
	// A new clip can only shrink the current one, so passing the returned one back to clipTo
	// doesn't widen it again. Areas that don't overlap give a size of 0, with which addPolygon
	// drops everything.
	clip = {left, bottom, std::max(0.f, right - left), std::max(0.f, top - bottom)};
	return oldClip;
}

void Painter::drawClipped(bool inverted, const std::function<void()> &drawShape,
						  const std::function<void()> &drawContent)
{
	// Inside the shape of another drawClipped call, the content becomes part of that shape and its
	// own clipping shape is ignored.
	const bool isDrawingShape = pass != Pass::show;
	if(isDrawingShape)
		return drawContent();

	// For the inverted case the whole clip area is raised first, and the shape then lowers its own
	// part again.
	if(inverted)
		fillStencil(Pass::raise);
	pass = inverted ? Pass::lower : Pass::raise;
	drawShape();

	pass = Pass::show;
	// The content is recorded one level higher than its surroundings, so nested calls count up: 1,
	// then 2.
	level++;
	drawContent();
	level--;
	// Covers the current clip rectangle, so both callbacks must leave the clip as they found it,
	// or the restored area would differ.
	fillStencil(Pass::restore);
}

void Painter::fillStencil(Pass how)
{
	pass = how;
	// The clip is already in frame coordinates, so the identity transform is used.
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
	// The bounding box decides quickly. Shapes that merely touch the clip's edge count as outside.
	const bool isOutside = high.x <= clip.x || high.y <= clip.y || low.x >= clip.right() || low.y >= clip.top();
	if(isOutside)
		return;
	const bool isInside = low.x >= clip.x && low.y >= clip.y && high.x <= clip.right() && high.y <= clip.top();
	if(isInside)
		return addToBatch(corners, page);

	// Cutting changes the number of corners, so it works on a copy. Since the clip is applied here
	// and not stored in batches, changing it doesn't start a new batch.
	std::vector<Vertex> shape(corners.begin(), corners.end()), spare;
	clipToRect(clip, shape, spare);
	if(shape.size() >= 3)
		addToBatch(shape, page);
}

void Painter::addToBatch(std::span<const Vertex> corners, const std::shared_ptr<TexturePage> &page)
{
	uint8_t slot = 0;
	// Must come before the vertices are appended, because a new batch starts at the current end of
	// the list.
	Batch &batch = batchFor(page, corners.size(), slot);
	const size_t firstPoint = allVertices.size();
	allVertices.insert(allVertices.end(), corners.begin(), corners.end());
	for(size_t i = firstPoint; i < allVertices.size(); i++)
		allVertices[i].slot = slot;

	// All triangles start at the first corner.
	const size_t triangleCount = corners.size() - 2;
	// Indices count from the batch's first vertex so that they fit in 16 bits. With 8 vertices in
	// the batch, a polygon of 5 corners gives the triangles 8-9-10, 8-10-11 and 8-11-12. This
	// needs at least 3 corners and a convex shape.
	const size_t firstIndex = firstPoint - batch.firstVertex;
	allIndices.resize(allIndices.size() + 3 * triangleCount);
	uint16_t *next = &allIndices[allIndices.size() - 3 * triangleCount];
	for(size_t i = 1; i <= triangleCount; i++) {
		*next++ = uint16_t(firstIndex);
		*next++ = uint16_t(firstIndex + i);
		*next++ = uint16_t(firstIndex + i + 1);
	}
	batch.indexCount = allIndices.size() - batch.firstIndex;
}

Painter::Batch &Painter::batchFor(const std::shared_ptr<TexturePage> &page, size_t vertexCount, uint8_t &slot)
{
	constexpr size_t MAX_VERTICES = 65535; // since the indices have 16 bits
	const auto canTake = [&](const Batch &batch) {
		// Only the last batch is ever tested, so all vertices from its first one on belong to it.
		const bool hasSpace = allVertices.size() - batch.firstVertex + vertexCount <= MAX_VERTICES;
		return batch.pass == pass && batch.level == level && hasSpace;
	};
	const auto addPage = [&](Batch &batch) { // returns false if the batch has other pages in all slots
		if(!page)
			return true;
		const auto usedEnd = batch.pages.begin() + batch.pageCount;
		// An unknown page gets the index after the used ones. With pages A and B, A gives 0 and C
		// gives 2, which is then filled.
		slot = uint8_t(std::find(batch.pages.begin(), usedEnd, page) - batch.pages.begin());
		if(slot == SLOTS)
			return false;
		if(slot == batch.pageCount) {
			batch.pages[slot] = page;
			batch.pageCount++;
		}
		return true;
	};

	// Joining an earlier batch would change the drawing order. addPage is tested last because it
	// may change the batch.
	if(!allBatches.empty() && canTake(allBatches.back()) && addPage(allBatches.back()))
		return allBatches.back();
	allBatches.push_back(
		{.pass = pass, .level = level, .firstVertex = allVertices.size(), .firstIndex = allIndices.size()});
	// An empty batch has a free slot, so the result needs no check.
	addPage(allBatches.back());
	return allBatches.back();
}
