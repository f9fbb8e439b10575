/*
 * Keeps the lines as plain strings and rebuilds the whole scrolled sheet from them after a change.
 */
#include "ui/widgets/TextPanel.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr size_t MAX_LINES = 30;
}

TextPanel::TextPanel(Size size, float fontSize) : ScrollView(size, ScrollDirection::both), fontSize(fontSize) {}

void TextPanel::addContent(const std::string &newLine)
{
	if(lines.size() >= MAX_LINES)
		lines.erase(lines.begin());
	lines.push_back(newLine);
	redraw();
}

void TextPanel::setContent(std::vector<std::string> newLines)
{
	lines = std::move(newLines);
	redraw();
}

void TextPanel::redraw()
{
	auto sheet = std::make_shared<Node>();
	// Starts from the width of the present container, so the new sheet is at least that wide.
	Size sheetSize{container().size().width, 0};
	// The height so far is the next label's y: the newest line gets 0, the one before it sits one
	// label height above.
	for(auto line = lines.rbegin(); line != lines.rend(); ++line) { // from the bottom to the top
		auto &label = sheet->addNew<Label>(*line, fontSize);
		label.setColor(colorOnDarkBackground(Color::WHITE));
		label.setAnchor({0, 0});
		label.setPosition(0, sheetSize.height);
		sheetSize = {std::max(sheetSize.width, label.size().width), sheetSize.height + label.size().height};
	}
	sheet->setSize(sheetSize);
	stopScrolling();
	setContainer(std::move(sheet));
}
