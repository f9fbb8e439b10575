#pragma once
#include "engine/Node.h"
#include "engine/Signal.h"
#include "features/chat/ChatItem.h"

class ChatPanel;

// The newest line of chat on a HUD, shortened to fit. It follows the talk by itself:
//
//	node("nodeChat").make<LatestChat>(node("nodeChat").size());
class LatestChat : public Node {
public:
	explicit LatestChat(Size size);
	void show(const ChatItem &line);

private:
	ChatPanel &panel;
	Subscription hears;
};
