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
constexpr size_t KEPT = 30; // lines of each channel

template <class Line> ChatItem spoken(ChatChannelType::Value channel, const Line &line)
{
	return {channel, ChatChannelContentType::TEXT, line, line.content};
}
}

void ChatController::init()
{
	the<Screens>().registerScreen<ChatUI>();
	auto &socket = the<GameSocket>();
	socket.on<SCMD11000>([](const SCMD11000 &why) { the<Event>().Trigger(ON_CHAT_STATUS, why.status, why.param); });
	socket.on<SCMD11001>([this](const SCMD11001 &line) { hear(spoken(eChannelWorld, line)); });
	socket.on<SCMD11002>([this](const SCMD11002 &told) {
		if(told.type == 1)
			return hear({eChannelSystem, ChatChannelContentType::TEXT, {}, told.content});
		marquee.add(told.content);
		the<Event>().Trigger(ON_RECV_NOTICE_MSG, told.content);
	});
	socket.on<SCMD11003>([this](const SCMD11003 &line) { hear(spoken(eChannelGuild, line)); });
	socket.on<SCMD11004>([this](const SCMD11004 &line) { hear(spoken(eChannelTeam, line)); });
	socket.on<SCMD11031>([this](const SCMD11031 &line) {
		hear({eChannelPrivate, ChatChannelContentType::TEXT, line.sender_info, line.message});
	});
	the<VoiceChat>().start();
	hears.push_back(the<Event>().Register(ON_RECV_NOTICE_MSG, [this](const std::string &) { show_broadcast_msg(); }));
	hears.push_back(the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) { show_broadcast_msg(); }));
	hears.push_back(the<Event>().Register(ON_SEND_PRIVATE_CHAT, [this](const ChatItem &line) { hear(line); }));
}

void ChatController::sendWorldChat(const std::string &text)
{
	if(fitsMessage(text.size(), LONGEST_LINE))
		the<GameSocket>().send(CCMD11001{text});
}

void ChatController::sendGuildChat(const std::string &text)
{
	if(!the<RoleController>().get_guild_id())
		return alert(eChannelGuild, "chat.not_in_guild");
	if(fitsMessage(text.size(), LONGEST_LINE))
		the<GameSocket>().send(CCMD11003{text});
}

void ChatController::sendTeamChat(const std::string &text)
{
	if(the<Game>().getSceneType() != SceneType::stTeamDungeon && !the<MultiCopyController>().getIsInRoom())
		return alert(eChannelTeam, "chat.not_in_team");
	if(fitsMessage(text.size(), LONGEST_LINE))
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
	keep(channel == eChannelWorld ? eChannelAll : channel, {channel, ChatChannelContentType::TEXT, {}, text(key)});
	ChatUI::update();
}

void ChatController::hear(ChatItem line)
{
	if(passesGate(line.content))
		receive(std::move(line));
}

void ChatController::receive(ChatItem line)
{
	if(line.type != eChannelWorld && line.type != eChannelPrivate) // these two channels have no list of their own
		keep(line.type, line);
	keep(eChannelAll, line);
	ChatUI::update();
	the<Event>().Trigger(ON_RECV_CHAT_MSG, {std::move(line)});
}

void ChatController::keep(ChatChannelType::Value list, const ChatItem &line)
{
	auto &lines = lists[list];
	if(lines.size() >= KEPT)
		lines.erase(lines.begin());
	lines.push_back(line);
}

bool fitsMessage(size_t bytes, size_t most)
{
	if(bytes > most)
		showFailMsg(text("chat.too_long"));
	return bytes <= most;
}
