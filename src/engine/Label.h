#pragma once
#include "engine/Node.h"
#include "engine/TextLayout.h"

enum class Align { start, middle, end }; // left or top, centre, right or bottom

// A text in the game's font. Its size is known at once, even without a window. Invalid UTF-8 is shown as replacement
// characters.
class Label : public Node {
public:
	explicit Label(const std::string &text = {}, TextStyle style = {});
	Label(const std::string &text, float size) : Label(text, TextStyle{.size = size}) {}

	const std::string &text() const { return shownText; }
	void setText(const std::string &to);
	void setStyle(TextStyle to);
	const TextStyle &style() const { return requestedStyle; }

	void setWrapWidth(float width); // breaks longer lines; 0 to break only at line feeds
	void setMaxWidth(float width); // shrinks longer text; 0 for no limit
	// Gives the label a fixed size, whatever the length of its text. Lines that don't fit are left out.
	void setFixedSize(Size to, Align horizontal = Align::start, Align vertical = Align::start);
	void setAlign(Align horizontal); // aligns the lines relative to each other

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	void layOutLines();
	void drawLines(Painter &painter, const Transform &world, float outline);
	void updateGlyphScale(const Transform &world, float pixelsPerUnit);

	std::string shownText;
	TextStyle requestedStyle, shrunkStyle; // shrunkStyle: with a smaller font if the text would be too wide
	float wrapWidth = 0, maxWidth = 0; // 0 for no limit
	Size fixedSize; // 0 by 0 if the size follows from the text
	Align horizontalAlign = Align::start, verticalAlign = Align::start;
	std::vector<TextLine> lines;
	// Screen pixels per design unit. glyphScale: when the current glyphs were rendered. lastScale: in the last frame.
	float glyphScale = 0, lastScale = 0;
};
