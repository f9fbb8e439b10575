#pragma once
#include "engine/Node.h"

class Label;
class Panel;

// A bubble with one text beside the head of a speaker, on the side where the screen has room. The speaker may move
// while the bubble is visible.
class SpeechBubble : public Node {
public:
	SpeechBubble();

	void placeAt(Vec2 rightSide); // relative to the speaker's feet; on the left side, the bubble is mirrored
	void showText(const std::string &text);
	void hide(double fadeTime, std::function<void()> onHidden);

private:
	void chooseSide();

	Panel &background;
	Label &words;
	float sideOffset = 0; // from the speaker's middle; negative if a story has placed the bubble on the left
	bool isOnLeftSide = false;
};
