#include "ui/widgets/TextPanel.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr size_t MOST_LINES = 30;
}

TextPanel::TextPanel(Size size, float fontSize) : ScrollView(size, ScrollDirection::both), fontSize(fontSize) {}

void TextPanel::addContent(const std::string &newLine)
{
	if(lines.size() >= MOST_LINES)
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
	Size all{container().size().width, 0};
	for(auto line = lines.rbegin(); line != lines.rend(); ++line) {
		auto &label = sheet->addNew<Label>(*line, fontSize);
		label.setColor(colorOnDarkBackground(Color::WHITE));
		label.setAnchor({0, 0});
		label.setPosition(0, all.height);
		all = {std::max(all.width, label.size().width), all.height + label.size().height};
	}
	sheet->setSize(all);
	stopScrolling();
	setContainer(std::move(sheet));
}
