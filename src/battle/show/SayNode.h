#pragma once
#include "engine/Node.h"
#include <optional>

class Graph;
class Label;

struct Speech {
	std::optional<double> showTime; // seconds for each piece of the text; by default, the length of the piece decides
	double fadeTime = 0; // seconds in which the last piece fades away
	// If set, the pieces are repeated without end, in random order, with a pause of so many seconds in between.
	std::optional<double> repeatPause;
};

// The speech bubble of a figure. Also holds other nodes that belong to the figure but must not be mirrored with it.
class SayNode : public Node {
public:
	SayNode();

	Node &mNode; // the bubble itself

	void adjNodePos(const Graph &speaker);
	// Splits the text at "#" and shows the pieces one after another, instead of the current speech. Returns the
	// duration in seconds.
	double say(const std::string &text, Speech how = {});
	void showContent(const std::string &text);
	void hide(double fadeTime = 0, std::function<void()> onHidden = {});

	void addExtraChild(std::shared_ptr<Node> child, double depth = 0, int withTag = 0);
	void removeAllExtraChildren() { extra.removeChildren(); }
	std::vector<Node *> getExtraChildren() const { return extra.children(); }

private:
	void placeBesideHead();
	void showTextPiece(size_t index);
	void showRandomTextPiece();
	double textPieceSeconds(const std::string &piece) const;

	Node &extra, &background;
	Label &words;
	std::vector<std::string> pieces;
	Speech how;
	float sideOffset = 0; // distance from the speaker's middle
};
