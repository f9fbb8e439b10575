#include "features/chat/LatestChat.h"
#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/ChatLayout.h"
#include "features/chat/ChatPanel.h"
#include "scene/Game.h"

namespace {
float getFontSize(bool isNarrow)
{
	return isNarrow ? 16 : 18;
}

// Shortens the text until it fits on one line together with its link. Otherwise only the link would be visible.
void makeRoomForLink(ChatItem &message, float width, float fontSize)
{
	constexpr size_t MAX_BYTES = 64; // no HUD has room for more
	const size_t linkPosition = message.content.find(LINK_MARK);
	const bool hasLink = linkPosition != std::string::npos;
	if(!hasLink || message.content_type != ChatChannelContentType::TEXT)
		return;

	const std::string text = message.content.substr(0, linkPosition);
	const std::string link = message.content.substr(linkPosition);
	size_t length = std::min(text.size(), MAX_BYTES);
	while(length > 0 && layOutMessage(message, width, {.size = fontSize}).lines > 1) {
		length--;
		message.content = shortenMessage(text, length) + link;
	}
}
}

LatestChat::LatestChat(Size size, std::optional<size_t> maxBytes)
	: panel(addNew<ChatPanel>(size, ChatPanelLook{.size = getFontSize(maxBytes.has_value()), .showsBeginning = true})),
	  maxBytes(maxBytes)
{
	setSize(size);
	panel.setDraggable(false);

	// Skip hints of the chat screen, such as "level too low". They have no sender.
	const auto isRealMessage = [](const ChatItem &message) {
		return message.player_id || message.type == ChatChannelType::eChannelSystem;
	};
	const ChatItems &messages = the<ChatController>().getAllChatContent();
	const auto latest = std::find_if(messages.rbegin(), messages.rend(), isRealMessage);
	if(latest != messages.rend())
		showMessage(*latest);

	subscription = the<Event>().Register(ON_RECV_CHAT_MSG, [this](const ChatItems &newMessages) {
		if(!newMessages.empty())
			showMessage(newMessages.front());
	});
}

void LatestChat::showMessage(const ChatItem &message)
{
	ChatItem shownMessage = message;

	// Notices are shown in full outside the town, and on the screen of the team dungeons.
	const bool isNotice = message.type == ChatChannelType::eChannelSystem;
	const bool isShownInFull = isNotice && (isNarrow() || !the<Game>().isTown());
	if(!isShownInFull && message.content_type == ChatChannelContentType::TEXT)
		shownMessage.content = shortenMessage(message.content, maxBytes);

	makeRoomForLink(shownMessage, size().width, getFontSize(isNarrow()));
	panel.setContent({std::move(shownMessage)});
}
