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
bool isMet(const PlayerCard &player) // another player, outside of rankings
{
	return !isMe(player) && !player.isRankMode;
}

constexpr TipAction<PlayerCard> PLAYER[] = {
	{"playerTips.add_friend", isOther, addFriend},
	{"playerTips.chat", isMet, chatWith},
	{"playerTips.view", isAnyone, viewPlayer, MAIN},
	{"playerTips.compare", isMet, comparePower},
	{"playerTips.spar", isMet, sparWith},
};

bool isFriend(const PlayerCard &player)
{
	return player.bFriend;
}
bool isStranger(const PlayerCard &player)
{
	return !player.bFriend;
}

constexpr TipAction<PlayerCard> FRIEND[] = {
	{"playerTips.view", isAnyone, viewPlayer},
	{"friend.pop_add_friend", isStranger, addFriend},
	{"friend.pop_del_friend", isFriend, dropFriend},
	{"playerTips.spar", isAnyone, sparWith},
};
}

void fillFriendPopup(Tip &tip, const PlayerCard &player)
{
	addActions(tip, FRIEND, player);
}

void fillPlayerTip(Tip &tip, const PlayerCard &player)
{
	if(!player.player_id)
		return cclog("a player without an id has no tip");
	tip.write("ttfName", player.name);
	addActions(tip, PLAYER, player);
}
