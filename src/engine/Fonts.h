#pragma once
#include "engine/Geometry.h"
#include "engine/Pixels.h"
#include <memory>

// The game's font, regular and bold. Widths are proportional to the font size and known without a window.
class Fonts {
public:
	// The height of a line, and the height of the baseline above its lower edge, as shares of the font size. With these
	// values Chinese characters are vertically centred in their line.
	static constexpr float LINE = 1.35f, BASE = 0.295f;

	Fonts();
	~Fonts();

	float characterWidth(char32_t character, bool bold); // as a share of the font size

	// A rendered character in white, with a transparent border of one pixel. `corner` is its lower left corner relative
	// to the start of the character on the baseline, with y pointing up. Blanks have no pixels.
	struct DrawnCharacter {
		Pixels pixels;
		Vec2 corner;
	};
	// The font size and the width of the outline are in pixels. An outline makes the character thicker on all sides.
	DrawnCharacter draw(char32_t character, bool bold, float size, float outline);

private:
	struct Library;
	struct Face;
	Face &loadFace(bool bold);

	std::unique_ptr<Library> library;
	std::unique_ptr<Face> faces[2];
};
