#pragma once
#include "engine/Node.h"
#include <string>
#include <vector>

class Label;

// A story's words on a black screen, uncovered line by line. A tap shows them all, the next one goes on.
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
	const double rest; // seconds after the last line
	std::function<void()> over;
	Node *words = nullptr;
	bool allShown = false;
};
