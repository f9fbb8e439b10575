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

// The player's friends: their list, invitations, private chats and gifts of stamina. The events in FriendEvents.h
// report the results of requests.
class FriendController {
public:
	void start(); // must be called after ChatController::init

	void requestFriendList();
	void requestAddFriend(const std::string &name);
	void requestAddFriendList(const std::vector<std::string> &names);
	void responseAddFriend(ObjId inviter, bool accepts);
	void acceptAll();
	void requestDeleteFriend(ObjId player);
	void autoReject(bool enabled); // tells the server to reject all invitations
	void sendPrivateChat(ObjId receiver, ChatItem message);
	void requestNearBy();

	void requestSendPSFriendList();
	void sendPStoOne(ObjId player);
	void sendPSAll();
	void requestPSInfoList();
	void getPSOne(ObjId sender, int sendTime);
	void getPSAll();

	const FriendCard *findPlayer(ObjId player) const; // null for an unknown player
	std::vector<FriendCard> getAllFriend() const; // including strangers who have written
	bool checkInFriendList(ObjId player) const;
	int getCanSendPSNum() const;

	const ChatItems &getPrivateChat(ObjId player) { return conversations[player]; }
	int getUnreadPrivateNums() const { return unreadMessages; }
	void getOnePrivateChat(ObjId player); // marks the chat as read
	bool hasUnreadChat(ObjId player) const { return unreadSenders.contains(player); }

	// The players who want to be friends.
	const std::map<ObjId, DATA_FRIEND_INFO> &getAccepters() const { return invitations; }
	int getUnaccepNum() const { return invitations.size(); }
	bool getAutoReject() const { return autoRejects; }

	const std::vector<StaminaGift> &getPSInfo() const { return gifts; }
	int getPSRemainTimes() const { return remainTimes; } // how many gifts may still be taken today
	int getMaxAddPS() const { return maxAddPS; } // how much stamina can still be gained from gifts today

	const std::vector<DATA_FRIEND_INFO> &getRecommendInfo() const { return recommended; }
	void check_pending_recommend(); // to be called in town: offers players who were recommended earlier
	const std::vector<DATA_NEARBY_PLAYER_INFO> &getNearByList() const { return nearby; }

private:
	void subscribeToFriends();
	void subscribeToChat();
	void subscribeToGifts();
	void addFriend(const DATA_FRIEND_INFO &player);
	void onInvitationAnswerSent(const FriendRequestAnswered &reply);
	void onInviteeAnswered(const InviteeAnsweredFriendRequest &reply);
	void onPlayersInvited(const FriendRequestsSent &reply);
	void onChatSent(const PrivateChatSent &reply);
	void onChatReceived(const PrivateChat &message);
	void onGiftList(const StaminaGiftList &reply);
	void onGiftsTaken(int count, int timesLeft);

	std::map<ObjId, FriendCard> contacts; // friends, and strangers who have written
	std::map<ObjId, DATA_FRIEND_INFO> invitations;
	std::map<ObjId, PendingRequests<bool>> sentAnswers; // to invitations, by inviter; true to accept
	std::map<ObjId, PendingRequests<ChatItem>> sentMessages; // by receiver
	PendingRequests<std::string> sentInvitations; // names of the invited players
	PendingRequests<ObjId> sentGifts; // receivers
	PendingRequests<std::pair<ObjId, int>> requestedGifts; // sender and time
	std::map<ObjId, ChatItems> conversations;
	std::set<ObjId> unreadSenders;
	std::vector<StaminaGift> gifts;
	std::vector<DATA_FRIEND_INFO> recommended;
	std::vector<DATA_NEARBY_PLAYER_INFO> nearby;
	int unreadMessages = 0, remainTimes = 0, maxAddPS = 0;
	bool hasNewRecommendations = false, autoRejects = false;
};
