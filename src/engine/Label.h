#pragma once
#include "engine/Node.h"
#include "engine/TextLayout.h"

enum class Align { start, middle, end }; // left or top, centre, right or bottom

// Text in the game's one font, which has the Chinese glyphs. Its size is known at once, also without a window. Broken
// UTF-8 shows the replacement sign.
class Label : public Node {
public:
	explicit Label(const std::string &text = {}, TextStyle style = {});
	Label(const std::string &text, float size) : Label(text, TextStyle{.size = size}) {}

	const std::string &text() const { return shown; }
	void setText(const std::string &to);
	void setStyle(TextStyle to);
	const TextStyle &style() const { return given; }

	void setWrap(float width); // breaks lines at this width; 0 for none
	void setMost(float width); // writes what is longer so small that it fits in; 0 for no such limit
	// Keeps the text in a box of fixed size, whatever its length: lines that don't fit in are left out.
	void setBox(Size box, Align across = Align::start, Align down = Align::start);
	void setAlign(Align across); // of the lines among themselves

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	void arrange();
	void drawLines(Painter &painter, const Transform &world, float outline);
	float sharpness(const Transform &world, float pixelsPerUnit);

	std::string shown;
	TextStyle given, look; // as asked for, and as it is written
	float wrap = 0, most = 0;
	Size box;
	Align across = Align::start, down = Align::start;
	std::vector<TextLine> lines;
	float sharp = 0, lastScale = 0; // pixels of the screen in one unit: as the glyphs are drawn, and a frame ago
};
