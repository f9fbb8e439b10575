#pragma once
#include "engine/Signal.h"
#include "features/chat/ChatItem.h"
#include "features/chat/Marquee.h"

// The latest messages of each chat channel, and the functions to send new ones.
class ChatController {
public:
	static constexpr int REQUIRED_LEVEL = 5; // to write or speak
	// A private message also contains the recipient's id.
	static constexpr size_t MAX_MESSAGE_BYTES = 65529, MAX_PRIVATE_BYTES = MAX_MESSAGE_BYTES - sizeof(int64_t);

	// Must be called before FriendController::start. Both handle private messages, and this controller has to be first.
	void init();

	const ChatItems &getAllChatContent() const { return history(ChatChannelType::eChannelAll); }
	const ChatItems &getGuildChatContent() const { return history(ChatChannelType::eChannelGuild); }
	const ChatItems &getTeamChatContent() const { return history(ChatChannelType::eChannelTeam); }
	const ChatItems &getPrivateChatContent() const { return history(ChatChannelType::eChannelPrivate); }
	const ChatItems &getSystemChatContent() const { return history(ChatChannelType::eChannelSystem); }
	const ChatItems &history(ChatChannelType::Value channel) const { return lists[channel]; } // oldest messages first

	// A message appears in the chat when the server sends it back.
	void sendWorldChat(const std::string &text);
	void sendGuildChat(const std::string &text);
	void sendTeamChat(const std::string &text);
	void sendSystemChat(const std::string &text); // always refused: players can't write there

	void alert(ChatChannelType::Value channel, const std::string &key); // a note that only this player sees
	void addMessage(ChatItem message); // adds the message to the list of its channel and to the common list

	void show_broadcast_msg() { marquee.showNextNotice(); }
	// Removes all waiting notices, but not the visible one.
	void clear_broadcast_msg() { marquee.removeWaitingNotices(); }

private:
	void addMessageIfLinkUnlocked(ChatItem message); // ignores messages with a link to a locked function
	void addToHistory(ChatChannelType::Value channel, const ChatItem &message);

	ChatItems lists[ChatChannelType::eChannelSystem + 1];
	Marquee marquee;
	std::vector<Subscription> subscriptions;
};

bool checkMessageLength(size_t bytes, size_t maxBytes); // shows an error if the message is too long
