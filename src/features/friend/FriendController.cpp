#include "features/friend/FriendController.h"
#include "core/MultiLang.h"
#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "features/friend/FriendAddUI.h"
#include "features/friend/FriendEvents.h"
#include "features/friend/FriendPrivateChat.h"
#include "features/friend/FriendUI.h"
#include "features/friend/RecommendFriendsUI.h"
#include "hud/Huds.h"
#include "hud/NoticeEvents.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

namespace {
void triggerListUpdate()
{
	the<Event>().Trigger(ON_FRIEND_LIST_UPDATE);
}

void triggerCountUpdate()
{
	the<Event>().Trigger(ON_PRIVATE_CHAT_NUM_CHANGE);
}
}

void FriendController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<FriendUI>();
	screens.registerScreen<FriendAddUI>();
	screens.registerScreen<RecommendFriendsUI>();

	const auto countNews = [this] { return getUnreadPrivateNums() + getUnaccepNum() + getMaxAddPS(); };
	the<Functions>().registerCallbacks(FunctionIDS::Friend,
									   {.anythingToDo = [=] { return countNews() > 0; }, .timesLeft = countNews});

	subscribeToFriends();
	subscribeToChat();
	subscribeToGifts();
}

// ---------------------------------------------------------------- friends

void FriendController::requestFriendList()
{
	send(RequestFriends{});
}
void FriendController::requestAddFriend(const std::string &name)
{
	if(sentInvitations.addUnlessRepeated(name))
		send(SendFriendRequest{name});
}
void FriendController::requestAddFriendList(const std::vector<std::string> &names)
{
	send(SendFriendRequests{names});
}
void FriendController::requestDeleteFriend(ObjId player)
{
	send(DeleteFriend{player});
}
void FriendController::autoReject(bool enabled)
{
	send(SetFriendAutoDecline{enabled});
}
void FriendController::acceptAll()
{
	the<GameSocket>().sendUnlessRepeated(AcceptAllFriendRequests{});
}
void FriendController::requestNearBy()
{
	send(RequestNearbyPlayers{});
}

void FriendController::responseAddFriend(ObjId inviter, bool accepts)
{
	if(sentAnswers[inviter].addUnlessRepeated(accepts))
		send(AnswerFriendRequest{inviter, accepts});
}

const FriendCard *FriendController::findPlayer(ObjId player) const
{
	const auto it = contacts.find(player);
	return it == contacts.end() ? nullptr : &it->second;
}

std::vector<FriendCard> FriendController::getAllFriend() const
{
	std::vector<FriendCard> cards;
	for(auto &[id, card] : contacts)
		cards.push_back(card);
	return cards;
}

bool FriendController::checkInFriendList(ObjId player) const
{
	const FriendCard *card = findPlayer(player);
	return card && card->bFriend;
}

int FriendController::getCanSendPSNum() const
{
	int count = 0;
	for(auto &[id, card] : contacts)
		if(card.bCanSendPS)
			count++;
	return count;
}

void FriendController::subscribeToFriends()
{
	auto &socket = the<GameSocket>();
	socket.on<FriendList>([this](const FriendList &reply) {
		constexpr bool IS_FRIEND = true;
		for(auto &card : reply.friends)
			contacts[card.player_id] = {card, IS_FRIEND};
		autoRejects = reply.auto_reject != 0;
	});

	socket.on<FriendRequestSent>([this](const FriendRequestSent &reply) {
		sentInvitations.takeAnsweredRequest();
		if(reportResult(reply))
			showMsg(text("friend.addFriend_success"));
	});
	socket.on<FriendRequestReceived>([this](const FriendRequestReceived &invitation) {
		showMsg(text("friend.get_new_accep"));
		invitations[invitation.inviter.player_id] = invitation.inviter;
		triggerCountUpdate();
	});
	socket.on<FriendRequestAnswered>([this](const FriendRequestAnswered &reply) { onInvitationAnswerSent(reply); });
	socket.on<InviteeAnsweredFriendRequest>(
		[this](const InviteeAnsweredFriendRequest &reply) { onInviteeAnswered(reply); });
	socket.on<FriendDeleted>([this](const FriendDeleted &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("friend.deleteFriend_success"));
		contacts.erase(reply.friend_id);
		triggerListUpdate();
	});
	socket.on<PendingFriendRequests>([this](const PendingFriendRequests &list) {
		invitations.clear();
		for(auto &card : list.invitations)
			invitations[card.player_id] = card;
	});

	socket.on<RecommendedFriends>([this](const RecommendedFriends &recommendations) {
		recommended = recommendations.invitee_info;
		hasNewRecommendations = true;
		const bool isTownLoaded = the<Game>().isTown() && the<Huds>().at(HudKind::town);
		if(isTownLoaded)
			check_pending_recommend();
	});
	socket.on<FriendRequestsSent>([this](const FriendRequestsSent &reply) { onPlayersInvited(reply); });

	socket.on<FriendAutoDeclineSet>([this](const FriendAutoDeclineSet &reply) {
		const bool hasChanged = reply.ret == 0;
		if(hasChanged)
			autoRejects = !autoRejects;
		showMsg(text(hasChanged ? "friend.set_auto_reject_suc" : "friend.set_auto_reject_fail"));
		FriendUI::onAutoRejectChanged();
	});
	socket.on<AllFriendRequestsAccepted>([this](const AllFriendRequestsAccepted &reply) {
		if(reply.ret != 0)
			return;
		for(auto &[id, card] : std::exchange(invitations, {}))
			addFriend(card);
		showMsg(text("friend.responseAddFriend_success"));
		FriendUI::onConfirmAccep();
		triggerListUpdate();
		triggerCountUpdate();
	});

	socket.on<NearbyPlayers>([this](const NearbyPlayers &reply) { nearby = reply.player_list; });
}

void FriendController::addFriend(const DATA_FRIEND_INFO &player)
{
	constexpr bool IS_FRIEND = true, CAN_SEND_STAMINA = true;
	contacts[player.player_id] = {player, IS_FRIEND, CAN_SEND_STAMINA};
	unreadSenders.erase(player.player_id);
}

// Several answers may be under way at once, so each reply is matched by the player it names.
void FriendController::onInvitationAnswerSent(const FriendRequestAnswered &reply)
{
	const std::optional<bool> answer = sentAnswers[reply.inviter].takeAnsweredRequest();
	if(!reportResult(reply) || !answer)
		return;

	const bool hasAccepted = *answer;
	if(hasAccepted) {
		const auto card = invitations.find(reply.inviter);
		if(card != invitations.end())
			addFriend(card->second);
		else {
			requestFriendList(); // the new friend's data is no longer here, so ask the server
			requestSendPSFriendList(); // the new list doesn't tell who can be given stamina
		}
	}
	invitations.erase(reply.inviter);

	showMsg(text(hasAccepted ? "friend.responseAddFriend_success" : "friend.responseRefuseFriend_success"));
	FriendUI::onConfirmAccep();
	triggerListUpdate();
	triggerCountUpdate();
}

void FriendController::onInviteeAnswered(const InviteeAnsweredFriendRequest &reply)
{
	if(!reply.invitee_info)
		return;

	const std::string &name = reply.invitee_info->name;
	const bool hasAccepted = reply.response == 1;
	if(!hasAccepted)
		return showFailMsg(text("friend.friendRequestResponse", name + text("friend.friendRequestResponse_refuse")));
	showMsg(text("friend.friendRequestResponse", name + text("friend.friendRequestResponse_accepted")));

	DATA_FRIEND_INFO card = *reply.invitee_info;
	card.player_id = reply.invitee_id;
	addFriend(card);
	triggerListUpdate();
	triggerCountUpdate();
}

// The request counts as a success if at least one player was invited.
void FriendController::onPlayersInvited(const FriendRequestsSent &reply)
{
	const auto &results = reply.ret_info;
	const bool isAnyInvited = std::any_of(results.begin(), results.end(), [](auto &it) { return it.ret == 0; });
	if(isAnyInvited || results.empty() || reportCommandResult(FriendRequestSent::command.number, results.front().ret))
		showMsg(text("friend.addFriend_success"));
}

void FriendController::check_pending_recommend()
{
	if(!hasNewRecommendations)
		return;
	hasNewRecommendations = false;
	the<Event>().Trigger(ON_RECOMMEND_FRIENDS, 1);
}

// ---------------------------------------------------------------- private chat

void FriendController::sendPrivateChat(ObjId receiver, ChatItem message)
{
	if(!checkMessageLength(message.content.size(), ChatController::MAX_PRIVATE_BYTES))
		return;
	send(SendPrivateChat{receiver, message.content});
	sentMessages[receiver].addRequest(std::move(message));
}

// Subtracts the whole conversation, including the player's own messages and those that were read before.
void FriendController::getOnePrivateChat(ObjId player)
{
	unreadMessages = std::max<int>(0, unreadMessages - conversations[player].size());
	unreadSenders.erase(player);
	triggerCountUpdate();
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

	triggerCountUpdate();
	the<Event>().Trigger(ON_RECV_CHAT_MSG, {item});
	unreadSenders.insert(sender);
}

// ---------------------------------------------------------------- gifts of stamina

void FriendController::requestSendPSFriendList()
{
	send(RequestStaminaGiftReceivers{});
}
void FriendController::sendPStoOne(ObjId player)
{
	if(sentGifts.addUnlessRepeated(player))
		send(SendStaminaGift{player});
}
void FriendController::sendPSAll()
{
	the<GameSocket>().sendUnlessRepeated(SendAllStaminaGifts{});
}
void FriendController::requestPSInfoList()
{
	send(RequestStaminaGifts{});
}
void FriendController::getPSOne(ObjId sender, int sendTime)
{
	if(requestedGifts.addUnlessRepeated({sender, sendTime}))
		send(ClaimStaminaGift{sender, sendTime});
}
void FriendController::getPSAll()
{
	the<GameSocket>().sendUnlessRepeated(ClaimAllStaminaGifts{});
}

void FriendController::subscribeToGifts()
{
	auto &socket = the<GameSocket>();
	socket.on<StaminaGiftReceivers>([this](const StaminaGiftReceivers &reply) {
		for(auto &[id, card] : contacts)
			card.bCanSendPS = std::ranges::count(reply.receiver_list, id) > 0;
	});
	socket.on<StaminaGiftSent>([this](const StaminaGiftSent &reply) {
		sentGifts.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		showMsg(text("friend.send_ps_success"));
		const auto card = contacts.find(reply.receiver_id);
		if(card != contacts.end())
			card->second.bCanSendPS = false;
		triggerListUpdate();
	});
	socket.on<AllStaminaGiftsSent>([this](const AllStaminaGiftsSent &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("friend.send_ps_success"));
		for(auto &[id, card] : contacts)
			card.bCanSendPS = false;
		triggerListUpdate();
	});

	socket.on<StaminaGiftList>([this](const StaminaGiftList &reply) { onGiftList(reply); });
	socket.on<StaminaGiftClaimed>([this](const StaminaGiftClaimed &reply) {
		requestedGifts.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		const auto isTaken = [&](const StaminaGift &gift) {
			return gift.sender_id == reply.sender_id && gift.send_time == reply.send_time;
		};
		std::erase_if(gifts, isTaken);
		onGiftsTaken(1, reply.remain_times);
	});
	socket.on<AllStaminaGiftsClaimed>([this](const AllStaminaGiftsClaimed &reply) {
		if(!reportResult(reply))
			return;
		const int takenGifts = std::clamp<int>(reply.add_ps, 0, gifts.size()); // the server takes the first ones
		gifts.erase(gifts.begin(), gifts.begin() + takenGifts);
		onGiftsTaken(reply.add_ps, reply.remain_times);
	});
	socket.on<ClaimableGiftStamina>([this](const ClaimableGiftStamina &update) {
		maxAddPS = update.can_get_ps;
		the<Event>().Trigger(ON_GET_PS_LIST_UPDATE);
	});
}

void FriendController::onGiftList(const StaminaGiftList &reply)
{
	remainTimes = reply.remain_times;
	maxAddPS = reply.max_add_ps;
	gifts.clear();
	for(auto &gift : reply.info)
		if(const FriendCard *sender = findPlayer(gift.sender_id))
			gifts.push_back({gift, sender->name, sender->lv, sender->online_flag, sender->offline_days});
}

void FriendController::onGiftsTaken(int count, int timesLeft)
{
	showMsg(text("friend.get_ps_success", count));
	remainTimes = timesLeft;
	the<Event>().Trigger(ON_GET_PS_LIST_UPDATE);
}
