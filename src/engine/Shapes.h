#pragma once
#include "engine/Node.h"

// A rectangle of one colour, with the node's opacity.
class Fill : public Node {
public:
	Fill(Size size, Rgb color, int opacity = 255);

protected:
	void draw(Painter &painter, const Transform &world) override;
};

// A node on which lines, discs and polygons can be drawn.
class Drawing : public Node {
public:
	struct Ink {
		Rgb color;
		int opacity = 255;
	};
	void addLine(Vec2 from, Vec2 to, float radius, Ink ink);
	void addDisc(Vec2 middle, float radius, Ink ink);
	// Polygons have to be convex.
	void addPolygon(std::vector<Vec2> corners, Ink fill) { addPolygon(std::move(corners), fill, 0, fill); }
	void addPolygon(std::vector<Vec2> corners, Ink fill, float borderWidth, Ink borderInk);
	void clear();

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	// A convex shape. It is drawn with edges that fade out, so that they look smooth.
	struct Shape {
		std::vector<Vec2> corners;
		Ink ink;
	};
	std::vector<Shape> shapes;
};
