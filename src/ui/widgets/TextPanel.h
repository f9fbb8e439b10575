#pragma once
#include "engine/ScrollView.h"

// A scrolling panel of lines, the newest at its bottom.
class TextPanel : public ScrollView {
public:
	TextPanel(Size size, float fontSize);

	void addContent(const std::string &newLine); // keeps only the last 30 lines
	void setContent(std::vector<std::string> newLines);

private:
	void redraw();

	const float fontSize;
	std::vector<std::string> lines;
};
