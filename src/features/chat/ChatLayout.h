#pragma once
#include "engine/TextLayout.h"
#include "features/chat/ChatItem.h"

// One piece in the layout of a chat message. A message consists of the channel's tag, the sender's badge and name, the
// text with emotions or a voice button, and a link. Pieces that don't fit on a line continue on the next one.
struct ChatPiece {
	enum Kind { tag, badge, name, text, emotion, voice, link };
	Kind kind = text;
	std::string what; // text, a picture's frame, or a voice id
	int line = 0; // from the top
	float x = 0, width = 0;
};

struct ChatBlock {
	std::vector<ChatPiece> pieces;
	int lines = 1;
};

ChatBlock layOutMessage(const ChatItem &message, float width, const TextStyle &style);

std::string vipBadgeFrame(int level); // the badge's frame; empty below VIP 1
