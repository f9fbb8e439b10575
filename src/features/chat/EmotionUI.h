#pragma once
#include "engine/Node.h"

// A table of 48 emotions above an input line. A tap on one triggers ON_EMOTION_ITEM_SELECT; the screen that opened the
// table then inserts the code and closes the table. A tap anywhere else closes it, too.
class EmotionUI : public Node {
public:
	EmotionUI();
	static void showIn(Node &parent); // replaces all children of `parent`
};
