#pragma once
#include "features/chat/ChatItem.h"
#include "net/PendingRequests.h"
#include "net/messages/pt_11.h"
#include <set>

// A friend, or a stranger who has written to the player.
struct FriendCard : DATA_FRIEND_INFO {
	bool bFriend = false;
	bool bCanSendPS = false; // the player can give stamina to this friend now
};

// A gift of stamina and its sender.
struct StaminaGift : DATA_PS_INFO {
	std::string name;
	int lv = 0, online_flag = 0, offline_days = 0;
};

// The player's friends: their list, invitations (FriendInvitations.cpp), private chats (FriendChats.cpp) and gifts of
// stamina (FriendGifts.cpp). The events in FriendEvents.h report the results of requests.
class FriendController {
public:
	void start(); // must be called after ChatController::init

	// ---------------------------------------------------------------- friends and other players

	void requestFriendList();
	void requestDeleteFriend(ObjId player);
	const FriendCard *findPlayer(ObjId player) const; // null for an unknown player
	std::vector<FriendCard> getAllFriend() const; // including strangers who have written
	bool checkInFriendList(ObjId player) const;

	void requestNearBy();
	const std::vector<DATA_NEARBY_PLAYER_INFO> &getNearByList() const { return nearby; }
	const std::vector<DATA_FRIEND_INFO> &getRecommendInfo() const { return recommended; }
	void check_pending_recommend(); // to be called in town: offers players who were recommended earlier

	// ---------------------------------------------------------------- invitations to become friends

	void requestAddFriend(const std::string &name);
	void requestAddFriendList(const std::vector<std::string> &names);

	const std::map<ObjId, DATA_FRIEND_INFO> &getAccepters() const { return invitations; } // invitations from others
	int getUnaccepNum() const { return invitations.size(); }
	void responseAddFriend(ObjId inviter, bool accepts);
	void acceptAll();
	void autoReject(bool enabled); // tells the server to reject all invitations
	bool getAutoReject() const { return autoRejects; }

	// ---------------------------------------------------------------- private chats

	void sendPrivateChat(ObjId receiver, ChatItem message);
	const ChatItems &getPrivateChat(ObjId player) { return conversations[player]; }
	int getUnreadPrivateNums() const { return unreadMessages; }
	bool hasUnreadChat(ObjId player) const { return unreadSenders.contains(player); }
	// Marks the chat as read; `getPrivateChat` returns its messages. Only the list of friends does this, so a chat that
	// is opened by a tap on a name stays marked there.
	void getOnePrivateChat(ObjId player);

	// ---------------------------------------------------------------- gifts of stamina

	void requestSendPSFriendList(); // FriendCard::bCanSendPS tells which friends can be given stamina now
	int getCanSendPSNum() const;
	void sendPStoOne(ObjId player); // gives stamina to this friend
	void sendPSAll(); // gives stamina to all friends

	void requestPSInfoList();
	const std::vector<StaminaGift> &getPSInfo() const { return gifts; }
	int getPSRemainTimes() const { return remainTimes; } // how many gifts may still be taken today
	int getMaxAddPS() const { return maxAddPS; } // how much stamina can still be gained from gifts today
	void getPSOne(ObjId sender, int sendTime); // requests to take this gift
	void getPSAll(); // requests to take all gifts

private:
	void subscribeToFriends();
	void addFriend(const DATA_FRIEND_INFO &player);

	void subscribeToInvitations();
	void onInvitationAnswerSent(const FriendRequestAnswered &reply);
	void addInviter(ObjId inviter);
	void updateAfterAnswer();
	void onPlayersInvited(const FriendRequestsSent &reply);
	void onInviteeAnswered(const InviteeAnsweredFriendRequest &reply);

	void subscribeToChat();
	void onChatSent(const PrivateChatSent &reply);
	void onChatReceived(const PrivateChat &message);

	void subscribeToGifts();
	void subscribeToSentGifts();
	void subscribeToReceivedGifts();
	void onGiftList(const StaminaGiftList &reply);
	void onGiftsTaken(int count, int timesLeft);

	std::map<ObjId, FriendCard> contacts; // friends, and strangers who have written
	std::vector<DATA_NEARBY_PLAYER_INFO> nearby;
	std::vector<DATA_FRIEND_INFO> recommended;
	bool hasNewRecommendations = false;

	PendingRequests<std::string> sentInvitations; // names of the invited players
	std::map<ObjId, DATA_FRIEND_INFO> invitations; // from other players
	std::map<ObjId, PendingRequests<bool>> sentAnswers; // to invitations, by inviter; true to accept
	bool autoRejects = false;

	std::map<ObjId, PendingRequests<ChatItem>> sentMessages; // by receiver
	std::map<ObjId, ChatItems> conversations;
	std::set<ObjId> unreadSenders;
	int unreadMessages = 0;

	PendingRequests<ObjId> sentGifts; // receivers
	PendingRequests<std::pair<ObjId, int>> requestedGifts; // sender and time
	std::vector<StaminaGift> gifts;
	int remainTimes = 0, maxAddPS = 0;
};
