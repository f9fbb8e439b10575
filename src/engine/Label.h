#pragma once
#include "engine/Node.h"

enum class Align { start, middle, end }; // left or top, centre, right or bottom

struct TextStyle {
	float size = 20;
	bool bold = true;
	float outline = 0;		// width of the ink around the glyphs
	Rgb outlineColor{0, 0, 0};
};

// Text in the game's one font, which has the Chinese glyphs. Its size is known at once, also without a window. Broken
// UTF-8 shows the replacement sign.
class Label : public Node {
public:
	explicit Label(const std::string &text = {}, TextStyle style = {});
	Label(const std::string &text, float size) : Label(text, TextStyle{.size = size}) {}

	const std::string &text() const { return shown; }
	void setText(const std::string &to);
	void setStyle(TextStyle to);
	const TextStyle &style() const { return look; }

	void setWrap(float width); // breaks lines at this width; 0 for none
	// Keeps the text in a box of fixed size, whatever its length.
	void setBox(Size box, Align across = Align::start, Align down = Align::start);
	void setAlign(Align across); // of the lines among themselves

protected:
	void draw(Painter &painter, const Transform &world) override;

private:
	struct Line {
		std::u32string glyphs;
		float width;
	};
	void arrange();

	std::string shown;
	TextStyle look;
	float wrap = 0;
	Size box;
	Align across = Align::start, down = Align::start;
	std::vector<Line> lines;
};

// For laying out text without a node.
float textWidth(const std::string &text, const TextStyle &style);
float lineHeight(const TextStyle &style);
