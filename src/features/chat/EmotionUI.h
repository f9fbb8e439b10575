#pragma once
#include "engine/Node.h"

// Forty-eight emotions over an input. The one that is tapped goes into ON_EMOTION_ITEM_SELECT, for whoever opened it to
// write and to close it; a tap beside them closes it.
class EmotionUI : public Node {
public:
	EmotionUI();
	static void showIn(Node &place); // in place of what is there
};
