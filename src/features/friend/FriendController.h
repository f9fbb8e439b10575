#pragma once
#include "features/chat/ChatItem.h"
#include "net/PendingRequests.h"
#include "net/messages/pt_11.h"
#include <set>

// Somebody whom the player knows: a friend, or a stranger who has written to him.
struct FriendCard : DATA_FRIEND_INFO {
	bool bFriend = false;
	bool bCanSendPS = false; // he may be given stamina now
};

// A gift of stamina with who sent it.
struct StaminaGift : DATA_PS_INFO {
	std::string name;
	int lv = 0, online_flag = 0, offline_days = 0;
};

// The player's friends: who they are, who wants to be one, what was said with whom, and the stamina that they give each
// other. What a request brings about comes by the events of FriendEvents.h.
class FriendController {
public:
	void start(); // after the chat

	void requestFriendList();
	void requestAddFriend(const std::string &name);
	void requestAddFriendList(const std::vector<std::string> &names);
	void responseAddFriend(ObjId inviter, bool accepts);
	void acceptAll();
	void requestDeleteFriend(ObjId player);
	void autoReject(bool on); // of those who want to be friends
	void sendPrivateChat(ObjId peer, ChatItem line);
	void requestNearBy();

	void requestSendPSFriendList();
	void sendPStoOne(ObjId player);
	void sendPSAll();
	void requestPSInfoList();
	void getPSOne(ObjId sender, int sendTime);
	void getPSAll();

	const FriendCard *find(ObjId player) const; // null for somebody unknown
	std::vector<FriendCard> getAllFriend() const; // strangers who wrote included
	bool checkInFriendList(ObjId player) const;
	int getCanSendPSNum() const;

	const ChatItems &getPrivateChat(ObjId player) { return conversations[player]; }
	int getUnreadPrivateNums() const { return unread; }
	void getOnePrivateChat(ObjId player); // it has been read
	bool hasWritten(ObjId player) const { return written.contains(player); } // since then

	const std::map<ObjId, DATA_FRIEND_INFO> &getAccepters() const { return pending; } // who want to be friends
	int getUnaccepNum() const { return pending.size(); }
	bool getAutoReject() const { return rejects; }

	const std::vector<StaminaGift> &getPSInfo() const { return gifts; }
	int getPSRemainTimes() const { return remainTimes; } // that a gift may still be taken today
	int getMaxAddPS() const { return maxAddPS; } // stamina that friends' gifts still bring today

	const std::vector<DATA_FRIEND_INFO> &getRecommendInfo() const { return recommended; }
	void check_pending_recommend(); // in town: of those who were recommended elsewhere
	const std::vector<DATA_NEARBY_PLAYER_INFO> &getNearByList() const { return nearby; }

private:
	void hearFriends();
	void hearChat();
	void hearGifts();
	void befriend(const DATA_FRIEND_INFO &player);
	void onAnswered(const SCMD11023 &reply);
	void onInvitationAnswered(const SCMD11024 &reply);
	void onAddedSeveral(const SCMD11029 &reply);
	void onSent(const SCMD11030 &reply);
	void onWritten(const SCMD11031 &line);
	void onGifts(const SCMD11063 &reply);
	void took(int times, int remain);

	std::map<ObjId, FriendCard> friends;
	std::map<ObjId, DATA_FRIEND_INFO> pending;
	std::map<ObjId, PendingRequests<bool>> answers; // by whom they were given to
	std::map<ObjId, PendingRequests<ChatItem>> sending; // by whom they go to
	PendingRequests<std::string> inviting;
	PendingRequests<ObjId> giving; // stamina, and to whom
	PendingRequests<std::pair<ObjId, int>> taking; // it, from whom and of when
	std::map<ObjId, ChatItems> conversations;
	std::set<ObjId> written;
	std::vector<StaminaGift> gifts;
	std::vector<DATA_FRIEND_INFO> recommended;
	std::vector<DATA_NEARBY_PLAYER_INFO> nearby;
	int unread = 0, remainTimes = 0, maxAddPS = 0;
	bool recommendWaits = false, rejects = false;
};
