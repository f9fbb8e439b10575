/*
 * Receives chat messages and notices from the server, sorts them into one bounded list per channel
 * plus a common list, and sends the player's own texts. Incoming messages first pass the link
 * check, then are stored, shown in the chat screen and announced by an event. Notices either join
 * the system channel or wait in the marquee. Refusals of the client itself, such as writing to a
 * guild without being in one, become local alerts that skip the link check and the event.
 */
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
template <class Message> ChatItem makeTextMessage(ChatChannelType::Value channel, const Message &message)
{
	// The message itself serves as the sender's card, so its type must convert to PlayerCard.
	// Private messages keep the sender in a field and are built separately.
	return {channel, ChatChannelContentType::TEXT, message, message.content};
}
}

void ChatController::init()
{
	the<Screens>().registerScreen<ChatUI>();

	auto &socket = the<GameSocket>();
	socket.on<ChatRefused>(
		[](const ChatRefused &reply) { the<Event>().Trigger(ON_CHAT_STATUS, reply.status, reply.param); });
	socket.on<WorldChat>(
		[this](const WorldChat &message) { addMessageIfLinkUnlocked(makeTextMessage(eChannelWorld, message)); });
	socket.on<ServerNotice>([this](const ServerNotice &notice) {
		const bool belongsIntoChat = notice.type == 1;
		if(belongsIntoChat)
			return addMessageIfLinkUnlocked({eChannelSystem, ChatChannelContentType::TEXT, {}, notice.content});
		// The notice must be queued before the event, because the handler registered below reacts
		// by showing the next one.
		marquee.addNotice(notice.content);
		the<Event>().Trigger(ON_RECV_NOTICE_MSG, notice.content);
	});
	socket.on<GuildChat>(
		[this](const GuildChat &message) { addMessageIfLinkUnlocked(makeTextMessage(eChannelGuild, message)); });
	socket.on<TeamChat>(
		[this](const TeamChat &message) { addMessageIfLinkUnlocked(makeTextMessage(eChannelTeam, message)); });
	socket.on<PrivateChat>([this](const PrivateChat &message) {
		addMessageIfLinkUnlocked({eChannelPrivate, ChatChannelContentType::TEXT, message.sender_info, message.message});
	});
	the<VoiceChat>().start();

	subscriptions.push_back(
		the<Event>().Register(ON_RECV_NOTICE_MSG, [this](const std::string &) { show_broadcast_msg(); }));
	subscriptions.push_back(the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) { show_broadcast_msg(); }));
	// Private messages written by this player enter the lists through this event, on the same path
	// as received ones.
	subscriptions.push_back(the<Event>().Register(
		ON_SEND_PRIVATE_CHAT, [this](const ChatItem &message) { addMessageIfLinkUnlocked(message); }));
}

void ChatController::sendWorldChat(const std::string &text)
{
	// The limit counts bytes, not characters: at three bytes each, 21843 Chinese characters fit.
	if(checkMessageLength(text.size(), MAX_MESSAGE_BYTES))
		the<GameSocket>().send(SendWorldChat{text});
}

void ChatController::sendGuildChat(const std::string &text)
{
	if(!the<RoleController>().get_guild_id())
		return alert(eChannelGuild, "chat.not_in_guild");
	if(checkMessageLength(text.size(), MAX_MESSAGE_BYTES))
		the<GameSocket>().send(SendGuildChat{text});
}

void ChatController::sendTeamChat(const std::string &text)
{
	// Either is enough: being in a team dungeon, or being in a room.
	const bool isInTeam =
		the<Game>().getSceneType() == SceneType::stTeamDungeon || the<MultiCopyController>().getIsInRoom();
	if(!isInTeam)
		return alert(eChannelTeam, "chat.not_in_team");
	if(checkMessageLength(text.size(), MAX_MESSAGE_BYTES))
		the<GameSocket>().send(SendTeamChat{text});
}

void ChatController::sendSystemChat(const std::string &)
{
	alert(eChannelSystem, "chat.not_allow_chat_in_system");
}

void ChatController::alert(ChatChannelType::Value channel, const std::string &key)
{
	// The world channel has no list of its own: it shows the list of all messages.
	const bool isWorld = channel == eChannelWorld || channel == eChannelAll;
	const auto shownChannel = isWorld ? eChannelWorld : channel;
	const auto listChannel = isWorld ? eChannelAll : channel;
	// Goes into one list only, so a guild alert doesn't appear among all messages.
	addToHistory(listChannel, {shownChannel, ChatChannelContentType::TEXT, {}, text(key)});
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
	const bool hasOwnList = message.type != eChannelWorld && message.type != eChannelPrivate;
	// A guild message is stored twice, here and in the common list, and each list drops its oldest
	// entries independently.
	if(hasOwnList)
		addToHistory(message.type, message);
	addToHistory(eChannelAll, message);
	ChatUI::update();
	// The message is moved away here, so this has to remain the last use of it.
	the<Event>().Trigger(ON_RECV_CHAT_MSG, {std::move(message)});
}

void ChatController::addToHistory(ChatChannelType::Value channel, const ChatItem &message)
{
	constexpr size_t MAX_MESSAGES = 30;
	auto &messages = lists[channel];
	// Makes room before adding: the 31st message pushes out the first, and a list never exceeds
	// 30.
	if(messages.size() >= MAX_MESSAGES)
		messages.erase(messages.begin());
	messages.push_back(message);
}

bool checkMessageLength(size_t bytes, size_t maxBytes)
{
	if(bytes <= maxBytes)
		return true;
	showFailMsg(text("chat.too_long"));
	return false;
}
