#include "core/MultiLang.h"
#include "features/friend/FriendController.h"
#include "features/friend/FriendEvents.h"
#include "features/friend/FriendUI.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

// The invitations to become friends.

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
		// The reply doesn't name the new state. Each request asks for the opposite of the one before.
		const bool hasChanged = reply.ret == 0;
		if(hasChanged)
			autoRejects = !autoRejects;
		// Not a reportResult: a refusal looks like any other news here, not like an error.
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
