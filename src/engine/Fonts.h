#pragma once
#include "engine/Geometry.h"
#include "engine/Pixels.h"
#include <memory>

// The game's font, regular and bold. Widths scale exactly with the size and need no window.
class Fonts {
public:
	// Line height, and height of the base line above its lower edge, as shares of the font size: Chinese characters
	// then stand in the middle of their line.
	static constexpr float LINE = 1.35f, BASE = 0.295f;

	Fonts();
	~Fonts();

	float advance(char32_t code, bool bold); // as a share of the font size

	// A character in white, with a clear border of one pixel. Its lower left corner counts from the pen on the base
	// line, y up. Nothing for blanks.
	struct Drawn {
		Pixels pixels;
		Vec2 corner;
	};
	Drawn draw(char32_t code, bool bold, float size, float outline); // all in pixels; an outline makes it fatter

private:
	struct Library;
	struct Face;
	Face &face(bool bold);

	std::unique_ptr<Library> library;
	std::unique_ptr<Face> faces[2];
};
