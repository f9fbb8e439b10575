#pragma once
#include "engine/Node.h"
#include "engine/Signal.h"
#include "features/chat/ChatItem.h"

class ChatPanel;

// The latest chat message on a HUD, shortened to fit. It updates itself:
//
//	node("nodeChat").addNew<LatestChat>(node("nodeChat").size());
class LatestChat : public Node {
public:
	// `maxBytes` is the maximum length of the message. It is only set on the narrow screen of the team dungeons.
	explicit LatestChat(Size size, std::optional<size_t> maxBytes = {});
	void showMessage(const ChatItem &message);

private:
	bool isNarrow() const { return maxBytes.has_value(); }

	ChatPanel &panel;
	const std::optional<size_t> maxBytes;
	Subscription subscription;
};
