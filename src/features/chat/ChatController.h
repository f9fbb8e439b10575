#pragma once
#include "engine/Signal.h"
#include "features/chat/ChatItem.h"
#include "features/chat/Marquee.h"

// What was said lately in each channel, and the ways to say something.
class ChatController {
public:
	static constexpr int LEAST_LEVEL = 5; // of who may speak
	// Bytes that one message carries. A private one also names who is to read it.
	static constexpr size_t LONGEST_LINE = 65529, LONGEST_PRIVATE = LONGEST_LINE - sizeof(int64_t);

	void init(); // before the friends start: both hear private lines, this one first

	const ChatItems &getAllChatContent() const { return history(ChatChannelType::eChannelAll); }
	const ChatItems &getGuildChatContent() const { return history(ChatChannelType::eChannelGuild); }
	const ChatItems &getTeamChatContent() const { return history(ChatChannelType::eChannelTeam); }
	const ChatItems &getPrivateChatContent() const { return history(ChatChannelType::eChannelPrivate); }
	const ChatItems &getSystemChatContent() const { return history(ChatChannelType::eChannelSystem); }
	const ChatItems &history(ChatChannelType::Value channel) const { return lists[channel]; } // the oldest first

	// They show when the server sends them back.
	void sendWorldChat(const std::string &text);
	void sendGuildChat(const std::string &text);
	void sendTeamChat(const std::string &text);
	void sendSystemChat(const std::string &text); // nobody may

	void alert(ChatChannelType::Value channel, const std::string &key); // a note that only this player sees
	void receive(ChatItem line); // into its channel's list and that of all

	void show_broadcast_msg() { marquee.showNext(); }
	void clear_broadcast_msg() { marquee.clear(); } // but for the one on its way

private:
	void hear(ChatItem line); // unless it speaks of what isn't open yet
	void keep(ChatChannelType::Value list, const ChatItem &line);

	ChatItems lists[ChatChannelType::eChannelSystem + 1];
	Marquee marquee;
	std::vector<Subscription> hears;
};

bool fitsMessage(size_t bytes, size_t most); // if not, the player is told
