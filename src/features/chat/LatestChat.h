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
	explicit LatestChat(Size size, std::optional<size_t> bytes = {}); // where there is only room for so many
	void show(const ChatItem &line);

private:
	ChatPanel &panel;
	const std::optional<size_t> bytes;
	Subscription hears;
};
