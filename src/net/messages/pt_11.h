#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

// The server refused a chat message.
struct SCMD11000 {
	static constexpr FromServer command{11000};
	uint8_t status = 0;
	int param = 0;
};
using ChatRefused = SCMD11000;

// Send a chat message to the world channel, or receive one.
struct CCMD11001 {
	static constexpr FromClient command{11001};
	std::string content;
};
using SendWorldChat = CCMD11001;
struct SCMD11001 {
	static constexpr FromServer command{11001};
	ObjId player_id;
	int vip = 0;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t lv = 0;
	std::string content;
};
using WorldChat = SCMD11001;

// A notice from the server.
struct SCMD11002 {
	static constexpr FromServer command{11002};
	int type = 0; // 1: a line in the system channel of the chat, otherwise: a scrolling banner
	std::string content;
};
using ServerNotice = SCMD11002;

// Send a chat message to the guild channel, or receive one.
struct CCMD11003 {
	static constexpr FromClient command{11003};
	std::string content;
};
using SendGuildChat = CCMD11003;
struct SCMD11003 {
	static constexpr FromServer command{11003};
	ObjId player_id;
	int vip = 0;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t lv = 0;
	std::string content;
};
using GuildChat = SCMD11003;

// Send a chat message to the team channel, or receive one.
struct CCMD11004 {
	static constexpr FromClient command{11004};
	std::string content;
};
using SendTeamChat = CCMD11004;
struct SCMD11004 {
	static constexpr FromServer command{11004};
	ObjId player_id;
	int vip = 0;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t lv = 0;
	std::string content;
};
using TeamChat = SCMD11004;

// Request the friend list.
struct CCMD11020 {
	static constexpr FromClient command{11020};
};
using RequestFriends = CCMD11020;
struct SCMD11020 {
	static constexpr FromServer command{11020};
	std::vector<DATA_FRIEND_INFO> friends;
	std::vector<DATA_FRIEND_INFO> blacklist;
	uint8_t auto_reject = 0;
};
using FriendList = SCMD11020;

// Send a friend request by name.
struct CCMD11021 {
	static constexpr FromClient command{11021};
	std::string player_name;
};
using SendFriendRequest = CCMD11021;
struct SCMD11021 {
	static constexpr FromServer command{11021};
	uint8_t ret = 0;
	std::string invitee;
};
using FriendRequestSent = SCMD11021;

// Another player wants to become a friend of the player.
struct SCMD11022 {
	static constexpr FromServer command{11022};
	DATA_FRIEND_INFO inviter;
};
using FriendRequestReceived = SCMD11022;

// Accept or refuse another player's friend request.
struct CCMD11023 {
	static constexpr FromClient command{11023};
	ObjId inviter;
	uint8_t response = 0; // 1: accept, 0: refuse
};
using AnswerFriendRequest = CCMD11023;
struct SCMD11023 {
	static constexpr FromServer command{11023};
	ObjId inviter;
	uint8_t ret = 0;
};
using FriendRequestAnswered = SCMD11023;

// Another player has answered the player's friend request.
struct SCMD11024 {
	static constexpr FromServer command{11024};
	ObjId invitee_id;
	uint8_t response = 0; // 1 if the other player accepted
	std::optional<DATA_FRIEND_INFO> invitee_info;
};
using InviteeAnsweredFriendRequest = SCMD11024;

// Delete a friend.
struct CCMD11025 {
	static constexpr FromClient command{11025};
	ObjId friend_id;
};
using DeleteFriend = CCMD11025;
struct SCMD11025 {
	static constexpr FromServer command{11025};
	uint8_t ret = 0;
	ObjId friend_id;
};
using FriendDeleted = SCMD11025;

// Put a player on the blacklist. This client never sends this request.
struct CCMD11026 {
	static constexpr FromClient command{11026};
	ObjId friend_id;
};
struct SCMD11026 {
	static constexpr FromServer command{11026};
	uint8_t ret = 0;
	ObjId friend_id;
};

// All pending friend requests.
struct SCMD11027 {
	static constexpr FromServer command{11027};
	std::vector<DATA_FRIEND_INFO> invitations;
};
using PendingFriendRequests = SCMD11027;

// Players whom the server recommends as friends.
struct SCMD11028 {
	static constexpr FromServer command{11028};
	std::vector<DATA_FRIEND_INFO> invitee_info;
};
using RecommendedFriends = SCMD11028;

struct DATA_INVITE_FRIEND_RET_INFO {
	uint8_t ret = 0;
	std::string invitee;
};

// Send friend requests to several players by name.
struct CCMD11029 {
	static constexpr FromClient command{11029};
	std::vector<std::string> player_name;
};
using SendFriendRequests = CCMD11029;
struct SCMD11029 {
	static constexpr FromServer command{11029};
	std::vector<DATA_INVITE_FRIEND_RET_INFO> ret_info;
};
using FriendRequestsSent = SCMD11029;

// Send a private message to a friend.
struct CCMD11030 {
	static constexpr FromClient command{11030};
	ObjId friend_id;
	std::string message;
};
using SendPrivateChat = CCMD11030;
struct SCMD11030 {
	static constexpr FromServer command{11030};
	uint8_t ret = 0;
	ObjId friend_id;
};
using PrivateChatSent = SCMD11030;

// A private message from another player.
struct SCMD11031 {
	static constexpr FromServer command{11031};
	std::string message;
	DATA_FRIEND_INFO sender_info;
};
using PrivateChat = SCMD11031;

// Switch the automatic refusal of friend requests on or off.
struct CCMD11032 {
	static constexpr FromClient command{11032};
	uint8_t auto_reject = 0;
};
using SetFriendAutoDecline = CCMD11032;
struct SCMD11032 {
	static constexpr FromServer command{11032};
	uint8_t ret = 0;
};
using FriendAutoDeclineSet = SCMD11032;

// Accept all pending friend requests.
struct CCMD11033 {
	static constexpr FromClient command{11033};
};
using AcceptAllFriendRequests = CCMD11033;
struct SCMD11033 {
	static constexpr FromServer command{11033};
	uint8_t ret = 0;
};
using AllFriendRequestsAccepted = SCMD11033;

// Unused: this client neither sends nor handles this message.
struct CCMD11034 {
	static constexpr FromClient command{11034};
};
using UnusedRequest = CCMD11034;
struct SCMD11034 {
	static constexpr FromServer command{11034};
	uint8_t ret = 0;
};
using UnusedReply = SCMD11034;

// Send a voice message to the world channel, or receive one.
struct CCMD11051 {
	static constexpr FromClient command{11051};
	uint8_t length = 0;
	std::string content;
};
using SendWorldVoiceChat = CCMD11051;
struct SCMD11051 {
	static constexpr FromServer command{11051};
	ObjId player_id;
	std::string name;
	uint8_t length = 0;
	int voice_id = 0;
	std::string content;
};
using WorldVoiceChat = SCMD11051;

// Download the recording of a voice message.
struct CCMD11052 {
	static constexpr FromClient command{11052};
	int voice_id = 0;
};
using RequestVoiceRecording = CCMD11052;
struct SCMD11052 {
	static constexpr FromServer command{11052};
	uint8_t ret = 0;
	int voice_id = 0;
	std::string data;
};
using VoiceRecording = SCMD11052;

// Send a voice message to the guild channel, or receive one.
struct CCMD11053 {
	static constexpr FromClient command{11053};
	uint8_t length = 0;
	std::string content;
};
using SendGuildVoiceChat = CCMD11053;
struct SCMD11053 {
	static constexpr FromServer command{11053};
	ObjId player_id;
	std::string name;
	uint8_t length = 0;
	int voice_id = 0;
	std::string content;
};
using GuildVoiceChat = SCMD11053;

// Request the friends who can be given stamina now.
struct CCMD11060 {
	static constexpr FromClient command{11060};
};
using RequestStaminaGiftReceivers = CCMD11060;
struct SCMD11060 {
	static constexpr FromServer command{11060};
	std::vector<ObjId> receiver_list;
};
using StaminaGiftReceivers = SCMD11060;

// Give stamina to one friend.
struct CCMD11061 {
	static constexpr FromClient command{11061};
	ObjId receiver_id;
};
using SendStaminaGift = CCMD11061;
struct SCMD11061 {
	static constexpr FromServer command{11061};
	uint8_t ret = 0;
	ObjId receiver_id;
};
using StaminaGiftSent = SCMD11061;

// Give stamina to every friend.
struct CCMD11062 {
	static constexpr FromClient command{11062};
};
using SendAllStaminaGifts = CCMD11062;
struct SCMD11062 {
	static constexpr FromServer command{11062};
	uint8_t ret = 0;
};
using AllStaminaGiftsSent = SCMD11062;

struct DATA_PS_INFO {
	ObjId sender_id;
	int send_time = 0;
	uint8_t days = 0;
};

// Request the stamina gifts from friends.
struct CCMD11063 {
	static constexpr FromClient command{11063};
};
using RequestStaminaGifts = CCMD11063;
struct SCMD11063 {
	static constexpr FromServer command{11063};
	std::vector<DATA_PS_INFO> info;
	int remain_times = 0;
	int max_add_ps = 0; // stamina that the player can still take today
};
using StaminaGiftList = SCMD11063;

// Take one stamina gift.
struct CCMD11064 {
	static constexpr FromClient command{11064};
	ObjId sender_id;
	int send_time = 0;
};
using ClaimStaminaGift = CCMD11064;
struct SCMD11064 {
	static constexpr FromServer command{11064};
	uint8_t ret = 0;
	int remain_times = 0;
	ObjId sender_id;
	int send_time = 0;
};
using StaminaGiftClaimed = SCMD11064;

// Take all stamina gifts.
struct CCMD11065 {
	static constexpr FromClient command{11065};
};
using ClaimAllStaminaGifts = CCMD11065;
struct SCMD11065 {
	static constexpr FromServer command{11065};
	uint8_t ret = 0;
	int remain_times = 0;
	int add_ps = 0;
};
using AllStaminaGiftsClaimed = SCMD11065;

// How much stamina the player can still take from gifts.
struct SCMD11066 {
	static constexpr FromServer command{11066};
	int can_get_ps = 0;
};
using ClaimableGiftStamina = SCMD11066;

// Invite a player to a friendly duel.
struct CCMD11071 {
	static constexpr FromClient command{11071};
	ObjId invitee_id;
};
using InviteDuelOpponent = CCMD11071;
struct SCMD11071 {
	static constexpr FromServer command{11071};
	uint8_t ret = 0;
	std::string invitee_name;
};
using DuelOpponentInvited = SCMD11071;

// Another player invites the player to a friendly duel.
struct SCMD11072 {
	static constexpr FromServer command{11072};
	std::string inviter_name;
	ObjId inviter_id;
};
using DuelInvitationReceived = SCMD11072;

// Accept or refuse an invitation to a friendly duel.
struct CCMD11073 {
	static constexpr FromClient command{11073};
	ObjId inviter_id;
	uint8_t response = 0; // 1: accept, 0: refuse
};
using AnswerDuelInvitation = CCMD11073;
struct SCMD11073 {
	static constexpr FromServer command{11073};
	ObjId inviter_id;
	uint8_t ret = 0;
};
using DuelInvitationAnswered = SCMD11073;

// Another player has answered the player's invitation to a friendly duel.
struct SCMD11074 {
	static constexpr FromServer command{11074};
	ObjId invitee_id;
	uint8_t response = 0; // 0 if the other player refused
	std::optional<std::string> invitee_name;
};
using InviteeAnsweredDuelInvitation = SCMD11074;

// An invitation to a friendly duel has timed out.
struct SCMD11075 {
	static constexpr FromServer command{11075};
	uint8_t ab_flag = 0; // 1 if the player had sent the invitation, otherwise the player had received it
	std::string peer_name;
};
using DuelInvitationExpired = SCMD11075;

struct DATA_NEARBY_PLAYER_INFO {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t lv = 0;
	uint8_t vip = 0;
	int power = 0;
	uint8_t is_friend = 0;
};

// Request the players nearby.
struct CCMD11080 {
	static constexpr FromClient command{11080};
};
using RequestNearbyPlayers = CCMD11080;
struct SCMD11080 {
	static constexpr FromServer command{11080};
	std::vector<DATA_NEARBY_PLAYER_INFO> player_list;
};
using NearbyPlayers = SCMD11080;
