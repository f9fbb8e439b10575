#pragma once
#include "engine/Sprite.h"

// A rectangle of one colour, with the node's opacity.
class Fill : public Node {
public:
	Fill(Size size, Rgb color, int opacity = 255);

protected:
	void draw(Painter &painter, const Transform &world) override;
};

// Lines, discs and polygons.
class Drawing : public Node {
public:
	struct Ink {
		Rgb color;
		int opacity = 255;
	};
	void segment(Vec2 from, Vec2 to, float radius, Ink ink);
	void disc(Vec2 middle, float radius, Ink ink);
	void polygon(std::vector<Vec2> corners, Ink fill) { polygon(std::move(corners), fill, 0, fill); } // convex
	void polygon(std::vector<Vec2> corners, Ink fill, float border, Ink borderInk);
	void clear();

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	// A convex piece with clear edges all around, so that it ends softly.
	struct Shape {
		std::vector<Vec2> corners;
		Ink ink;
	};
	std::vector<Shape> shapes;
};

// Part of a frame: along a line from its fixed end, or round a clock face. 100 shows it all.
class Gauge : public Sprite {
public:
	enum class Way { toRight, toLeft, toTop, toBottom, outwards, clockwise };
	explicit Gauge(const std::string &frame, Way way = Way::toRight);

	void setPercent(float to);
	float percent() const { return share; }
	void setWay(Way to) { way = to; }

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	Way way;
	float share = 0;
};

// Shows its children only where its stencil would be drawn, or, inverted, only elsewhere. Without a stencil they show whole.
class Clip : public Node {
public:
	explicit Clip(std::shared_ptr<Node> stencil = nullptr, bool inverted = false);
	void setStencil(std::shared_ptr<Node> to) { stencil = std::move(to); }

protected:
	void visitBelow(Painter &painter, const Transform &world) override;

private:
	std::shared_ptr<Node> stencil;
	bool inverted;
};

// Shows its children only within its content box.
class ClipBox : public Node {
public:
	explicit ClipBox(Size size) { setSize(size); }

protected:
	void visitBelow(Painter &painter, const Transform &world) override;
};
