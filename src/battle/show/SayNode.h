#pragma once
#include "engine/Node.h"
#include <optional>

class Graph;
class SpeechBubble;

struct Speech {
	std::optional<double> showTime; // seconds for each piece of the text; by default, the length of the piece decides
	double fadeTime = 0; // seconds in which the last piece fades away
	// If set, the pieces are repeated without end, in random order, with a pause of so many seconds in between.
	std::optional<double> repeatPause;
};

// Lets a figure speak, one text after another. Also holds other nodes that belong to the figure but must not be
// mirrored with it.
class SayNode : public Node {
public:
	SayNode();

	// Splits the text at "#" and shows the pieces one after another, instead of the current speech. Returns the
	// duration in seconds.
	double say(const std::string &text, Speech newSpeech = {});
	void showContent(const std::string &text); // shows a text until `hide` is called, and ends the current speech
	void hide(double fadeTime = 0, std::function<void()> onHidden = {}); // also ends the current speech
	bool isSpeaking() const; // whether the speech bubble is visible

	void adjNodePos(const Graph &speaker); // places the speech bubble beside the head of the speaker
	void moveBubble(Vec2 position); // for stories; relative to the speaker's feet

	void addExtraChild(std::shared_ptr<Node> child, double depth = 0, int withTag = 0);
	void removeAllExtraChildren() { extra.removeChildren(); }
	std::vector<Node *> getExtraChildren() const { return extra.children(); }

private:
	void showTextPiece(size_t index);
	void showRandomTextPiece();
	void onTextPieceShown(size_t index);
	double textPieceSeconds(const std::string &piece) const;

	SpeechBubble &bubble; // its actions are the next steps of the speech, so whatever stops them ends the speech
	Node &extra;
	std::vector<std::string> pieces; // of the current speech
	Speech speech;
};
