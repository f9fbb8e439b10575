#pragma once
#include "engine/TextLayout.h"
#include "features/chat/ChatItem.h"

// Where everything on a line of chat stands: the channel's tag, the speaker's badge and name, then his words, with
// emotions and spoken parts among them, and a link. What doesn't fit in goes on below.
struct ChatPiece {
	enum Kind { tag, badge, name, text, emotion, voice, link };
	Kind kind = text;
	std::string what; // to be read, or the frame of a picture
	int line = 0; // from the top
	float x = 0, width = 0;
};

struct ChatBlock {
	std::vector<ChatPiece> pieces;
	int lines = 1;
};

ChatBlock layOut(const ChatItem &item, float width, const TextStyle &letters);

std::string vipBadge(int level); // its frame; empty below the first level
