/*
 * Gives a player's card its buttons, in a tip that also shows the name and in a popup for friends,
 * by checking the card against a table of conditions and handlers.
 */
#include "core/Log.h"
#include "features/role/RoleController.h"
#include "features/tips/Tip.h"
#include "features/tips/TipKinds.h"
#include "features/tips/TipWays.h"

namespace {
bool isAnyone(const PlayerCard &)
{
	return true;
}
bool isMe(const PlayerCard &player)
{
	return player.player_id == the<RoleController>().getRoleID();
}
bool isOther(const PlayerCard &player)
{
	return !isMe(player);
}
bool isOtherOutsideRankings(const PlayerCard &player)
{
	return !isMe(player) && !player.isRankMode;
}

// On the player's own card only the view button applies. In rank mode, other players can still be
// viewed and added as friends.
constexpr TipAction<PlayerCard> PLAYER_ACTIONS[] = {
	{"playerTips.add_friend", isOther, addFriend},
	{"playerTips.chat", isOtherOutsideRankings, openChatWith},
	{"playerTips.view", isAnyone, requestPlayerProfile, MAIN},
	{"playerTips.compare", isOtherOutsideRankings, openPowerComparison},
	{"playerTips.spar", isOtherOutsideRankings, inviteToDuel},
};

bool isFriend(const PlayerCard &player)
{
	return player.bFriend;
}
bool isStranger(const PlayerCard &player)
{
	return !player.bFriend;
}

// Adding and deleting have opposite conditions, so exactly one of them applies.
constexpr TipAction<PlayerCard> FRIEND_ACTIONS[] = {
	{"playerTips.view", isAnyone, requestPlayerProfile},
	{"friend.pop_add_friend", isStranger, addFriend},
	{"friend.pop_del_friend", isFriend, askToDeleteFriend},
	{"playerTips.spar", isAnyone, inviteToDuel},
};
}

void fillFriendPopup(Tip &tip, const PlayerCard &player)
{
	addActionButtons(tip, FRIEND_ACTIONS, player);
}

void fillPlayerTip(Tip &tip, const PlayerCard &player)
{
	// Nothing has been filled in yet, so the tip gets neither a name nor buttons.
	if(!player.player_id)
		return cclog("a player without an id has no tip");
	tip.setLabelText("ttfName", player.name);
	addActionButtons(tip, PLAYER_ACTIONS, player);
}
