#pragma once
#include "engine/Node.h"
#include <string>
#include <vector>

class Label;

// A story's text on a black screen, revealed line by line. The first tap shows all lines, the next one ends the text.
class StoryText : public Node {
public:
	StoryText(std::vector<std::string> lines, double rest, std::function<void()> over);

private:
	Label &write(size_t line, float size);
	void uncover(size_t line);
	void tapped();
	void endIn(double seconds);
	void end();

	const std::vector<std::string> lines;
	const double rest; // seconds to wait after the last line
	std::function<void()> over;
	Node *words = nullptr;
	bool allShown = false;
};
