#pragma once
#include "engine/Node.h"
#include "ui/widgets/Markup.h"

enum Alignment { ALIGNMENT_TOP_LEFT = 1, ALIGNMENT_BOTTOM_LEFT = 2 };

struct HtmlTextOptions {
	Size line_size{600, 24}; // lines break at this width
	Alignment alignment = ALIGNMENT_TOP_LEFT; // the corner of the text that lies on the node's position
	bool paper = false; // dark colours for paper; otherwise light ones, for ink and the scene
	float outline = 0; // width of a dark outline, for texts over the scene
	float size = 0; // font size; 0 derives it from the line height
};

// Several lines of coloured text. It is as wide as the widest line and as high as all lines together.
class HtmlText : public Node {
public:
	explicit HtmlText(const Markup &text, HtmlTextOptions options = {});
	void setText(const Markup &newText);

private:
	void addPiece(std::u32string_view glyphs, const std::string &colorName, Vec2 middleLeft);

	const HtmlTextOptions options;
};
