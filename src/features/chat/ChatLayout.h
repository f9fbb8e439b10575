#pragma once
#include "engine/TextLayout.h"
#include "features/chat/ChatItem.h"

// The layout of a chat message: the channel's tag, the sender's badge and name, the text with emotions or a voice
// button, and a link. Anything that doesn't fit continues on the next line.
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
