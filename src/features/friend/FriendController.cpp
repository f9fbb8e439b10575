#include "features/friend/FriendController.h"
#include "core/MultiLang.h"
#include "features/friend/FriendAddUI.h"
#include "features/friend/FriendEvents.h"
#include "features/friend/FriendUI.h"
#include "features/friend/RecommendFriendsUI.h"
#include "hud/Huds.h"
#include "hud/NoticeEvents.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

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
	subscribeToInvitations();
	subscribeToChat();
	subscribeToGifts();
}

// ---------------------------------------------------------------- friends

void FriendController::requestFriendList()
{
	send(RequestFriends{});
}
void FriendController::requestDeleteFriend(ObjId player)
{
	send(DeleteFriend{player});
}
void FriendController::requestNearBy()
{
	send(RequestNearbyPlayers{});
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

void FriendController::subscribeToFriends()
{
	auto &socket = the<GameSocket>();
	socket.on<FriendList>([this](const FriendList &reply) {
		constexpr bool IS_FRIEND = true;
		for(auto &card : reply.friends)
			contacts[card.player_id] = {card, IS_FRIEND};
		autoRejects = reply.auto_reject != 0;
	});
	socket.on<FriendDeleted>([this](const FriendDeleted &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("friend.deleteFriend_success"));
		contacts.erase(reply.friend_id);
		the<Event>().Trigger(ON_FRIEND_LIST_UPDATE);
	});

	socket.on<NearbyPlayers>([this](const NearbyPlayers &reply) { nearby = reply.player_list; });
	socket.on<RecommendedFriends>([this](const RecommendedFriends &recommendations) {
		recommended = recommendations.invitee_info;
		hasNewRecommendations = true;
		const bool isTownLoaded = the<Game>().isTown() && the<Huds>().at(HudKind::town);
		if(isTownLoaded)
			check_pending_recommend();
	});
}

void FriendController::addFriend(const DATA_FRIEND_INFO &player)
{
	constexpr bool IS_FRIEND = true, CAN_SEND_STAMINA = true;
	contacts[player.player_id] = {player, IS_FRIEND, CAN_SEND_STAMINA};
	unreadSenders.erase(player.player_id);
}

void FriendController::check_pending_recommend()
{
	if(!hasNewRecommendations)
		return;
	hasNewRecommendations = false;
	the<Event>().Trigger(ON_RECOMMEND_FRIENDS, 1);
}

// ---------------------------------------------------------------- invitations

void FriendController::requestAddFriend(const std::string &name)
{
	if(sentInvitations.addUnlessRepeated(name))
		send(SendFriendRequest{name});
}
void FriendController::requestAddFriendList(const std::vector<std::string> &names)
{
	send(SendFriendRequests{names});
}
void FriendController::responseAddFriend(ObjId inviter, bool accepts)
{
	if(sentAnswers[inviter].addUnlessRepeated(accepts))
		send(AnswerFriendRequest{inviter, accepts});
}
void FriendController::acceptAll()
{
	the<GameSocket>().sendUnlessRepeated(AcceptAllFriendRequests{});
}
void FriendController::autoReject(bool enabled)
{
	send(SetFriendAutoDecline{enabled});
}

void FriendController::subscribeToInvitations()
{
	auto &socket = the<GameSocket>();
	socket.on<PendingFriendRequests>([this](const PendingFriendRequests &list) {
		invitations.clear();
		for(auto &card : list.invitations)
			invitations[card.player_id] = card;
	});
	socket.on<FriendRequestReceived>([this](const FriendRequestReceived &invitation) {
		showMsg(text("friend.get_new_accep"));
		invitations[invitation.inviter.player_id] = invitation.inviter;
		the<Event>().Trigger(ON_PRIVATE_CHAT_NUM_CHANGE);
	});
	socket.on<FriendRequestAnswered>([this](const FriendRequestAnswered &reply) { onInvitationAnswerSent(reply); });
	socket.on<AllFriendRequestsAccepted>([this](const AllFriendRequestsAccepted &reply) {
		if(reply.ret != 0)
			return;
		for(auto &[id, card] : std::exchange(invitations, {}))
			addFriend(card);
		showMsg(text("friend.responseAddFriend_success"));
		updateAfterAnswer();
	});
	socket.on<FriendAutoDeclineSet>([this](const FriendAutoDeclineSet &reply) {
		const bool hasChanged = reply.ret == 0;
		if(hasChanged)
			autoRejects = !autoRejects;
		showMsg(text(hasChanged ? "friend.set_auto_reject_suc" : "friend.set_auto_reject_fail"));
		FriendUI::onAutoRejectChanged();
	});

	socket.on<FriendRequestSent>([this](const FriendRequestSent &reply) {
		sentInvitations.takeAnsweredRequest();
		if(reportResult(reply))
			showMsg(text("friend.addFriend_success"));
	});
	socket.on<FriendRequestsSent>([this](const FriendRequestsSent &reply) { onPlayersInvited(reply); });
	socket.on<InviteeAnsweredFriendRequest>(
		[this](const InviteeAnsweredFriendRequest &reply) { onInviteeAnswered(reply); });
}

// Several answers may be under way at once, so each reply is matched by the player it names.
void FriendController::onInvitationAnswerSent(const FriendRequestAnswered &reply)
{
	const std::optional<bool> answer = sentAnswers[reply.inviter].takeAnsweredRequest();
	if(!reportResult(reply) || !answer)
		return;

	const bool hasAccepted = *answer;
	if(hasAccepted)
		addInviter(reply.inviter);
	invitations.erase(reply.inviter);

	showMsg(text(hasAccepted ? "friend.responseAddFriend_success" : "friend.responseRefuseFriend_success"));
	updateAfterAnswer();
}

void FriendController::addInviter(ObjId inviter)
{
	const auto invitation = invitations.find(inviter);
	if(invitation != invitations.end())
		return addFriend(invitation->second);

	requestFriendList(); // the new friend's data is no longer here, so ask the server
	requestSendPSFriendList(); // the new list doesn't tell who can be given stamina
}

void FriendController::updateAfterAnswer()
{
	FriendUI::onConfirmAccep();
	the<Event>().Trigger(ON_FRIEND_LIST_UPDATE);
	the<Event>().Trigger(ON_PRIVATE_CHAT_NUM_CHANGE);
}

// The request counts as a success if at least one player was invited.
void FriendController::onPlayersInvited(const FriendRequestsSent &reply)
{
	const auto &results = reply.ret_info;
	const bool isAnyInvited = std::any_of(results.begin(), results.end(), [](auto &it) { return it.ret == 0; });
	if(isAnyInvited || results.empty() || reportCommandResult(FriendRequestSent::command.number, results.front().ret))
		showMsg(text("friend.addFriend_success"));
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
	the<Event>().Trigger(ON_FRIEND_LIST_UPDATE);
	the<Event>().Trigger(ON_PRIVATE_CHAT_NUM_CHANGE);
}
