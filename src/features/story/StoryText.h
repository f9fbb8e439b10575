#pragma once
#include "engine/Node.h"
#include <string>
#include <vector>

class Label;

// A story's text on a black screen, revealed line by line. The first tap shows all lines, the next one ends the text.
class StoryText : public Node {
public:
	StoryText(std::vector<std::string> lines, double restSeconds, std::function<void()> onEnded);

private:
	Label &addLineLabel(size_t lineIndex, float fontSize);
	void revealLine(size_t lineIndex);
	void onTapped();
	void closeTextAfter(double seconds);
	void closeText();

	const std::vector<std::string> lines;
	const double restSeconds; // seconds to wait after the last line
	std::function<void()> onEnded;
	Node *linesNode = nullptr;
	bool allShown = false;
};
