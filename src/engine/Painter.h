#pragma once
#include "engine/Geometry.h"
#include <array>
#include <memory>
#include <span>
#include <vector>

struct Frame;
struct TexturePage;

// How something is laid on: its colour and opacity, drained of colour, or added to what lies behind as light is.
struct Paint {
	Rgb color;
	int opacity = 255;
	bool grey = false, additive = false;
};

// Collects one picture of the screen as triangles, in drawing order. Pictures of several pages, plain colour, grey and
// light all fit into one batch; only clipping by a stencil and a fifth page begin another. Needs no graphics card.
class Painter {
public:
	static constexpr int SLOTS = 4; // pages in one batch

	struct Vertex {
		Vec2 at; // in the world
		Vec2 on; // on the page, 0 to 1
		uint8_t rgba[4]; // multiplied by the opacity; opacity 0 adds light
		uint8_t slot, grey; // grey: 0 or 255
		uint8_t plain; // 255 for colour without a picture
		uint8_t sharp; // 255 for what is never taken from a reduced picture
	};
	enum class Pass : uint8_t {
		show, // where the stencil stands at the batch's level
		raise, // writes the stencil only: from the level up by one
		lower, // back from the level above
		restore, // everything above the level back to it
	};
	struct Batch {
		std::array<std::shared_ptr<TexturePage>, SLOTS> pages;
		int pageCount = 0;
		Pass pass = Pass::show;
		int level = 0;
		size_t firstVertex = 0, firstIndex = 0, indexCount = 0; // indices count from the first vertex
	};

	// Starts a new picture of this size in design units.
	void begin(Size visible, float pixelsPerUnit = 1);

	// A whole frame, or a part counted from its upper left corner, stretched onto a rectangle of the node.
	void picture(const Frame &frame, const Rect &onto, const Transform &world, const Paint &paint);
	void piece(const Frame &frame, const Rect &part, const Rect &onto, const Transform &world, const Paint &paint);
	// A convex shape cut out of a whole frame that is stretched onto a rectangle of the node.
	void cutOut(const Frame &frame, std::span<const Vec2> shape, const Rect &onto, const Transform &world,
				const Paint &paint);
	void rectangle(const Rect &area, const Transform &world, const Paint &paint);
	// A convex shape of plain colour; each corner has its own.
	struct Corner {
		Vec2 at;
		Paint paint;
	};
	void shape(std::span<const Corner> corners, const Transform &world);
	// A rectangle of a page, given in pixels, upright in the world.
	void stamp(const std::shared_ptr<TexturePage> &page, const Rect &part, const Rect &onto, const Transform &world,
			   const Paint &paint);

	// Whether anything of the rectangle would be seen.
	bool sees(const Rect &area, const Transform &world) const { return clip.intersects(world.apply(area)); }

	// Cuts everything off outside a rectangle of the world. Returns the one before, to be set again afterwards.
	Rect clipTo(const Rect &area);
	void setClip(const Rect &area) { clip = area; }

	// What is drawn between the first two calls says where that between the last two is seen. False inside of another
	// stencil's drawing: there nothing is clipped.
	bool beginStencil(bool inverted);
	void beginStenciled();
	void endStenciled();

	float pixelsPerUnit() const { return density; }
	Size visible() const { return area; }

	const std::vector<Vertex> &vertices() const { return points; }
	const std::vector<uint16_t> &indices() const { return order; }
	const std::vector<Batch> &batches() const { return runs; }

private:
	void polygon(std::span<Vertex> corners, const std::shared_ptr<TexturePage> &page);
	void emit(std::span<const Vertex> corners, const std::shared_ptr<TexturePage> &page);
	Batch &batchFor(const std::shared_ptr<TexturePage> &page, size_t vertexCount, uint8_t &slot);
	void everywhere(Pass pass);

	Size area;
	Rect clip;
	float density = 1;
	Pass pass = Pass::show;
	int level = 0;
	std::vector<Vertex> points;
	std::vector<uint16_t> order;
	std::vector<Batch> runs;
};
