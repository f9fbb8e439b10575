#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "features/friend/FriendController.h"
#include "features/friend/FriendEvents.h"
#include "features/friend/FriendPrivateChat.h"
#include "ui/Replies.h"

// The private chats with friends and strangers.

void FriendController::sendPrivateChat(ObjId receiver, ChatItem message)
{
	if(!checkMessageLength(message.content.size(), ChatController::MAX_PRIVATE_BYTES))
		return;
	send(SendPrivateChat{receiver, message.content});
	sentMessages[receiver].addRequest(std::move(message));
}

// Subtracts every message of the chat, also the player's own and those read before. The badge is only a hint, so the
// number may be too low.
void FriendController::getOnePrivateChat(ObjId player)
{
	const int messages = conversations[player].size();
	unreadMessages = std::max(0, unreadMessages - messages);
	unreadSenders.erase(player);
	the<Event>().Trigger(ON_PRIVATE_CHAT_NUM_CHANGE);
}

void FriendController::subscribeToChat()
{
	auto &socket = the<GameSocket>();
	socket.on<PrivateChatSent>([this](const PrivateChatSent &reply) { onChatSent(reply); });
	socket.on<PrivateChat>([this](const PrivateChat &message) { onChatReceived(message); });
}

void FriendController::onChatSent(const PrivateChatSent &reply)
{
	const auto message = sentMessages[reply.friend_id].takeAnsweredRequest();
	if(!reportResult(reply) || !message)
		return;
	conversations[reply.friend_id].push_back(*message);
	FriendPrivateChat::addChatItem();
	the<Event>().Trigger(ON_RECV_CHAT_MSG, {*message});
}

void FriendController::onChatReceived(const PrivateChat &message)
{
	const ObjId sender = message.sender_info.player_id;
	unreadMessages++;

	// The message doesn't tell whether the sender can be given stamina. FriendUI requests that when it opens.
	const FriendCard card{message.sender_info, checkInFriendList(sender)};
	contacts[sender] = card;
	const ChatItem item(ChatChannelType::eChannelPrivate, ChatChannelContentType::TEXT, card, message.message);
	conversations[sender].push_back(item);

	the<Event>().Trigger(ON_PRIVATE_CHAT_NUM_CHANGE);
	the<Event>().Trigger(ON_RECV_CHAT_MSG, {item});
	unreadSenders.insert(sender);
}
