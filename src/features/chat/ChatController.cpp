#include "features/chat/ChatController.h"
#include "core/MultiLang.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/ChatUI.h"
#include "features/chat/VoiceChat.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_11.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "ui/FloatingMsg.h"

using enum ChatChannelType::Value;

namespace {
constexpr size_t KEPT = 30; // maximum number of messages in the list of a channel

template <class Line> ChatItem makeTextMessage(ChatChannelType::Value channel, const Line &line)
{
	return {channel, ChatChannelContentType::TEXT, line, line.content};
}
}

void ChatController::init()
{
	the<Screens>().registerScreen<ChatUI>();
	auto &socket = the<GameSocket>();
	socket.on<SCMD11000>([](const SCMD11000 &why) { the<Event>().Trigger(ON_CHAT_STATUS, why.status, why.param); });
	socket.on<SCMD11001>(
		[this](const SCMD11001 &line) { addMessageIfLinkUnlocked(makeTextMessage(eChannelWorld, line)); });
	socket.on<SCMD11002>([this](const SCMD11002 &told) {
		if(told.type == 1)
			return addMessageIfLinkUnlocked({eChannelSystem, ChatChannelContentType::TEXT, {}, told.content});
		marquee.addNotice(told.content);
		the<Event>().Trigger(ON_RECV_NOTICE_MSG, told.content);
	});
	socket.on<SCMD11003>(
		[this](const SCMD11003 &line) { addMessageIfLinkUnlocked(makeTextMessage(eChannelGuild, line)); });
	socket.on<SCMD11004>(
		[this](const SCMD11004 &line) { addMessageIfLinkUnlocked(makeTextMessage(eChannelTeam, line)); });
	socket.on<SCMD11031>([this](const SCMD11031 &line) {
		addMessageIfLinkUnlocked({eChannelPrivate, ChatChannelContentType::TEXT, line.sender_info, line.message});
	});
	the<VoiceChat>().start();
	subscriptions.push_back(
		the<Event>().Register(ON_RECV_NOTICE_MSG, [this](const std::string &) { show_broadcast_msg(); }));
	subscriptions.push_back(the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) { show_broadcast_msg(); }));
	subscriptions.push_back(
		the<Event>().Register(ON_SEND_PRIVATE_CHAT, [this](const ChatItem &line) { addMessageIfLinkUnlocked(line); }));
}

void ChatController::sendWorldChat(const std::string &text)
{
	if(checkMessageLength(text.size(), LONGEST_LINE))
		the<GameSocket>().send(CCMD11001{text});
}

void ChatController::sendGuildChat(const std::string &text)
{
	if(!the<RoleController>().get_guild_id())
		return alert(eChannelGuild, "chat.not_in_guild");
	if(checkMessageLength(text.size(), LONGEST_LINE))
		the<GameSocket>().send(CCMD11003{text});
}

void ChatController::sendTeamChat(const std::string &text)
{
	if(the<Game>().getSceneType() != SceneType::stTeamDungeon && !the<MultiCopyController>().getIsInRoom())
		return alert(eChannelTeam, "chat.not_in_team");
	if(checkMessageLength(text.size(), LONGEST_LINE))
		the<GameSocket>().send(CCMD11004{text});
}

void ChatController::sendSystemChat(const std::string &)
{
	alert(eChannelSystem, "chat.not_allow_chat_in_system");
}

void ChatController::alert(ChatChannelType::Value channel, const std::string &key)
{
	if(channel == eChannelAll)
		channel = eChannelWorld;
	addToHistory(channel == eChannelWorld ? eChannelAll : channel,
				 {channel, ChatChannelContentType::TEXT, {}, text(key)});
	ChatUI::update();
}

void ChatController::addMessageIfLinkUnlocked(ChatItem message)
{
	if(isMessageLinkUnlocked(message.content))
		addMessage(std::move(message));
}

void ChatController::addMessage(ChatItem message)
{
	// The world channel shows the list of all messages. The list of the private channel only contains local alerts.
	if(message.type != eChannelWorld && message.type != eChannelPrivate)
		addToHistory(message.type, message);
	addToHistory(eChannelAll, message);
	ChatUI::update();
	the<Event>().Trigger(ON_RECV_CHAT_MSG, {std::move(message)});
}

void ChatController::addToHistory(ChatChannelType::Value channel, const ChatItem &message)
{
	auto &lines = lists[channel];
	if(lines.size() >= KEPT)
		lines.erase(lines.begin());
	lines.push_back(message);
}

bool checkMessageLength(size_t bytes, size_t maxBytes)
{
	if(bytes > maxBytes)
		showFailMsg(text("chat.too_long"));
	return bytes <= maxBytes;
}
