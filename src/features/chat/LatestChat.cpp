#include "features/chat/LatestChat.h"
#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/ChatPanel.h"
#include "scene/Game.h"

namespace {
constexpr float LETTER_SIZE = 18, SMALL_SIZE = 16;
}

LatestChat::LatestChat(Size size, std::optional<size_t> bytes)
	: panel(make<ChatPanel>(size, ChatPanelLook{.size = bytes ? SMALL_SIZE : LETTER_SIZE, .head = true})), bytes(bytes)
{
	setSize(size);
	panel.setDraggable(false);
	const ChatItems &said = the<ChatController>().getAllChatContent();
	// What the chat's screen tells the player himself has no speaker, and stays there.
	const auto last = std::find_if(said.rbegin(), said.rend(), [](const ChatItem &line) {
		return line.player_id || line.type == ChatChannelType::eChannelSystem;
	});
	if(last != said.rend())
		show(*last);
	hears = the<Event>().Register(ON_RECV_CHAT_MSG, [this](const ChatItems &lines) {
		if(!lines.empty())
			show(lines.front());
	});
}

void LatestChat::show(const ChatItem &line)
{
	ChatItem shown = line;
	// A notice in a fight, or in a room before it.
	const bool whole = shown.type == ChatChannelType::eChannelSystem && (bytes || !the<Game>().isTown());
	if(!whole && shown.content_type == ChatChannelContentType::TEXT)
		shown.content = shortLine(line.content, bytes);
	panel.setContent({std::move(shown)});
}
