#include "features/chat/LatestChat.h"
#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/ChatLayout.h"
#include "features/chat/ChatPanel.h"
#include "scene/Game.h"

namespace {
constexpr float LETTER_SIZE = 18, SMALL_SIZE = 16;

// Shortens the text until it fits on one line together with its link. Otherwise only the link would be visible.
void makeRoomForLink(ChatItem &line, float width, float size)
{
	constexpr size_t MOST = 64; // maximum number of bytes; no HUD has room for more
	const size_t at = line.content.find('@');
	if(at == line.content.npos || line.content_type != ChatChannelContentType::TEXT)
		return;
	const std::string words = line.content.substr(0, at), link = line.content.substr(at);
	for(size_t cut = std::min(words.size(), MOST); cut > 0 && layOutMessage(line, width, {.size = size}).lines > 1;)
		line.content = shortenMessage(words, --cut) + link;
}
}

LatestChat::LatestChat(Size size, std::optional<size_t> maxBytes)
	: panel(
		  addNew<ChatPanel>(size, ChatPanelLook{.size = maxBytes ? SMALL_SIZE : LETTER_SIZE, .showsBeginning = true})),
	  bytes(maxBytes)
{
	setSize(size);
	panel.setDraggable(false);
	const ChatItems &said = the<ChatController>().getAllChatContent();
	// Skip hints of the chat screen, such as "level too low". They have no sender.
	const auto last = std::find_if(said.rbegin(), said.rend(), [](const ChatItem &line) {
		return line.player_id || line.type == ChatChannelType::eChannelSystem;
	});
	if(last != said.rend())
		showMessage(*last);
	subscription = the<Event>().Register(ON_RECV_CHAT_MSG, [this](const ChatItems &lines) {
		if(!lines.empty())
			showMessage(lines.front());
	});
}

void LatestChat::showMessage(const ChatItem &message)
{
	ChatItem shown = message;
	// Notices are shown in full outside the town, and on the screen of the team dungeons, which sets `bytes`.
	const bool whole = shown.type == ChatChannelType::eChannelSystem && (bytes || !the<Game>().isTown());
	if(!whole && shown.content_type == ChatChannelContentType::TEXT)
		shown.content = shortenMessage(message.content, bytes);
	makeRoomForLink(shown, size().width, bytes ? SMALL_SIZE : LETTER_SIZE);
	panel.setContent({std::move(shown)});
}
