#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

// Positions and sizes are in design units, with y pointing up. The window is always 640 to 768 design units high,
// however many pixels it has. Angles are in degrees, clockwise.

struct Vec2 {
	float x = 0, y = 0;

	Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
	Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
	Vec2 operator*(float k) const { return {x * k, y * k}; }
	Vec2 operator-() const { return {-x, -y}; }
	bool operator==(const Vec2 &) const = default;
	float length() const { return std::hypot(x, y); }
	float distance(Vec2 o) const { return (*this - o).length(); }
};

struct Size {
	float width = 0, height = 0;

	Size operator*(float k) const { return {width * k, height * k}; }
	bool operator==(const Size &) const = default;
};

struct Rect {
	float x = 0, y = 0, width = 0, height = 0;

	float right() const { return x + width; }
	float top() const { return y + height; }
	Vec2 middle() const { return {x + width / 2, y + height / 2}; }
	std::array<Vec2, 4> corners() const // counter-clockwise from the lower left
	{
		return {Vec2{x, y}, {right(), y}, {right(), top()}, {x, top()}};
	}
	bool contains(Vec2 p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
	bool intersects(const Rect &o) const { return x <= o.right() && o.x <= right() && y <= o.top() && o.y <= top(); }
	Rect unite(const Rect &o) const
	{
		const float left = std::min(x, o.x), bottom = std::min(y, o.y);
		return {left, bottom, std::max(right(), o.right()) - left, std::max(top(), o.top()) - bottom};
	}
	bool operator==(const Rect &) const = default;
};

struct Rgb {
	uint8_t r = 255, g = 255, b = 255;
	bool operator==(const Rgb &) const = default;
};
inline constexpr Rgb INK{0x1E, 0x13, 0x10}; // the dark brown of empty areas, fades and text outlines

// An affine map of the plane: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
	float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

	Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

	// The result applies `in` first, then this transform.
	Transform operator*(const Transform &in) const
	{
		return {a * in.a + c * in.b, b * in.a + d * in.b,		 a * in.c + c * in.d,
				b * in.c + d * in.d, a * in.tx + c * in.ty + tx, b * in.tx + d * in.ty + ty};
	}

	// A map with a scale of 0 has no inverse. The result then maps every point to the origin.
	Transform inverse() const
	{
		const float det = a * d - b * c;
		if(det == 0)
			return {0, 0, 0, 0, 0, 0};
		const float k = 1 / det;
		return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
	}

	Rect apply(const Rect &r) const
	{
		Vec2 low = apply(Vec2{r.x, r.y}), high = low;
		for(Vec2 corner : r.corners()) {
			const Vec2 p = apply(corner);
			low = {std::min(low.x, p.x), std::min(low.y, p.y)};
			high = {std::max(high.x, p.x), std::max(high.y, p.y)};
		}
		return {low.x, low.y, high.x - low.x, high.y - low.y};
	}

	static Transform compose(Vec2 position, float scaleX, float scaleY, float degrees, float skewY = 0)
	{
		constexpr float RADIANS = 3.14159265358979f / 180;
		const float turn = -degrees * RADIANS, lean = -(degrees + skewY) * RADIANS;
		return {std::cos(lean) * scaleX,
				std::sin(lean) * scaleX,
				-std::sin(turn) * scaleY,
				std::cos(turn) * scaleY,
				position.x,
				position.y};
	}
};
