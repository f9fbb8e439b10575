#pragma once
#include "engine/Node.h"
#include <optional>

class Graph;
class Label;

struct Speech {
	std::optional<double> showTime; // seconds for each piece; by its length when left out
	double fadeTime = 0; // seconds in which the last piece fades away
	// When given, pieces come in any order, for ever, with so many seconds between them.
	std::optional<double> repeatPause;
};

// The bubble in which a figure speaks. It also holds what hangs on the figure but must not be mirrored with it.
class SayNode : public Node {
public:
	SayNode();

	Node &mNode; // the bubble proper

	void adjNodePos(const Graph &speaker);
	// Shows the pieces between "#" one after another, in place of what was being said. Returns the seconds it takes.
	double say(const std::string &text, Speech how = {});
	void showContent(const std::string &text);
	void hide(double fadeTime = 0, std::function<void()> hidden = {});

	void addExtraChild(std::shared_ptr<Node> child, double depth = 0, int withTag = 0);
	void removeAllExtraChildren() { extra.removeAll(); }
	std::vector<Node *> getExtraChildren() const { return extra.children(); }

private:
	void chooseSide();
	void tell(size_t piece);
	void tellAny();
	double showTime(const std::string &piece) const;

	Node &extra, &background;
	Label &words;
	std::vector<std::string> pieces;
	Speech how;
	float aside = 0; // from the speaker's middle
};
