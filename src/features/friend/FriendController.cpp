/*
 * Keeps the player's contacts up to date from the server's messages and tells the screens about
 * changes through events. Requests return nothing: their replies arrive at the handlers that
 * start() subscribes, which change the shared state. `contacts` holds friends as well as strangers
 * who have written, and bFriend tells them apart.
 */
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

	// Unread messages, open invitations and gifts are added up, so the number on the button and
	// the sign that there is something to do can't disagree.
	const auto countNews = [this] { return getUnreadPrivateNums() + getUnaccepNum() + getMaxAddPS(); };
	the<Functions>().registerCallbacks(FunctionIDS::Friend,
									   {.anythingToDo = [=] { return countNews() > 0; }, .timesLeft = countNews});

	subscribeToFriends();
	subscribeToInvitations();
	subscribeToChat();
	subscribeToGifts();
}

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

// Returns copies of all contacts, including strangers, whose bFriend is false.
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
		// Comes before the event, so that listeners already see the shorter list.
		contacts.erase(reply.friend_id);
		the<Event>().Trigger(ON_FRIEND_LIST_UPDATE);
	});

	socket.on<NearbyPlayers>([this](const NearbyPlayers &reply) { nearby = reply.player_list; });
	socket.on<RecommendedFriends>([this](const RecommendedFriends &recommendations) {
		recommended = recommendations.invitee_info;
		hasNewRecommendations = true;
		const bool isTownLoaded = the<Game>().isTown() && the<Huds>().at(HudKind::town);
		// Outside a loaded town the flag stays set, and a later call of check_pending_recommend()
		// announces the players.
		if(isTownLoaded)
			check_pending_recommend();
	});
}

void FriendController::addFriend(const DATA_FRIEND_INFO &player)
{
	constexpr bool IS_FRIEND = true, CAN_SEND_STAMINA = true;
	// Replaces the entry that a stranger's message may have left, so checkInFriendList() is true
	// from now on.
	contacts[player.player_id] = {player, IS_FRIEND, CAN_SEND_STAMINA};
	unreadSenders.erase(player.player_id);
}

void FriendController::check_pending_recommend()
{
	if(!hasNewRecommendations)
		return;
	// Cleared before the event, so that one reply is announced only once, even if a listener calls
	// this method again.
	hasNewRecommendations = false;
	the<Event>().Trigger(ON_RECOMMEND_FRIENDS, 1);
}
