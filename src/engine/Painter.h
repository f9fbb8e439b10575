#pragma once
#include "engine/Geometry.h"
#include <array>
#include <functional>
#include <memory>
#include <span>
#include <vector>

struct Frame;
struct TexturePage;

// How something is drawn: the colour and opacity, whether it is shown in shades of grey, and whether its colours are
// added to the background, like light.
struct Paint {
	Rgb color;
	int opacity = 255;
	bool grey = false, additive = false;
};

// Collects the triangles of one frame, in drawing order. A batch can contain pictures from several texture pages as
// well as plain colour, grey and additive drawing. A new batch is only needed for stencil clipping, for a fifth page
// and after 65535 vertices. Works without a graphics card.
class Painter {
public:
	static constexpr int SLOTS = 4; // texture pages in one batch

	struct Vertex {
		Vec2 at; // in world coordinates
		Vec2 onPage; // position on the texture page, from 0 to 1
		uint8_t rgba[4]; // colours are premultiplied by the opacity; an opacity of 0 means additive blending
		uint8_t slot, grey; // slot: index in Batch::pages; grey: 255 for shades of grey, otherwise 0
		uint8_t plain; // 255 for colour without a picture
		uint8_t sharp; // 255 to always draw at full resolution, without mipmaps
	};
	enum class Pass : uint8_t {
		show, // draws where the stencil's value is the batch's level
		raise, // changes only the stencil: from the level to level + 1
		lower, // changes only the stencil: from level + 1 to the level
		restore, // changes only the stencil: from all higher values to the level
	};
	struct Batch {
		std::array<std::shared_ptr<TexturePage>, SLOTS> pages;
		int pageCount = 0;
		Pass pass = Pass::show;
		int level = 0;
		size_t firstVertex = 0, firstIndex = 0, indexCount = 0; // indices are relative to firstVertex
	};

	// Starts a new frame of this size in design units.
	void beginFrame(Size frameSize, float pixelsPerUnit = 1);

	// These functions draw a frame, or only a part of it, stretched to the rectangle `onto` in the node's space. The
	// part's position counts from the frame's upper left corner.
	void drawPicture(const Frame &frame, const Rect &onto, const Transform &world, const Paint &paint);
	void drawPicturePart(const Frame &frame, const Rect &part, const Rect &onto, const Transform &world,
						 const Paint &paint);
	// Draws a frame stretched to the rectangle `onto`, but only the part within a convex shape.
	void drawPictureInShape(const Frame &frame, std::span<const Vec2> shape, const Rect &onto, const Transform &world,
							const Paint &paint);
	void drawRectangle(const Rect &area, const Transform &world, const Paint &paint);
	// Draws a convex shape without a picture. Each corner has its own colour.
	struct Corner {
		Vec2 at;
		Paint paint;
	};
	void drawShape(std::span<const Corner> corners, const Transform &world);
	// Draws the rectangle `part` of a texture page, given in pixels. Used for the letters of a text.
	void drawFromPage(const std::shared_ptr<TexturePage> &page, const Rect &part, const Rect &onto,
					  const Transform &world, const Paint &paint);

	// Whether any part of the rectangle would be visible.
	bool isVisible(const Rect &area, const Transform &world) const { return clip.intersects(world.apply(area)); }

	// Clips to a rectangle in world coordinates, in addition to the current clipping. Returns the previous rectangle,
	// to be restored with setClip.
	Rect clipTo(const Rect &area);
	void setClip(const Rect &area) { clip = area; }

	// Draws the content clipped to any shape: both functions draw with this painter. With `inverted`, only what lies
	// outside the shape is visible. Within the shape of another stencil, nothing is clipped.
	void drawClipped(bool inverted, const std::function<void()> &drawShape, const std::function<void()> &drawContent);

	float pixelsPerUnit() const { return resolution; }
	Size visibleSize() const { return area; }

	const std::vector<Vertex> &vertices() const { return allVertices; }
	const std::vector<uint16_t> &indices() const { return allIndices; }
	const std::vector<Batch> &batches() const { return allBatches; }

private:
	void addPolygon(std::span<Vertex> corners, const std::shared_ptr<TexturePage> &page);
	void addToBatch(std::span<const Vertex> corners, const std::shared_ptr<TexturePage> &page);
	Batch &batchFor(const std::shared_ptr<TexturePage> &page, size_t vertexCount, uint8_t &slot);
	void fillStencil(Pass pass);

	Size area;
	Rect clip;
	float resolution = 1; // pixels per design unit
	Pass pass = Pass::show;
	int level = 0;
	std::vector<Vertex> allVertices;
	std::vector<uint16_t> allIndices;
	std::vector<Batch> allBatches;
};
