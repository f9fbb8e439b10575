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
bool isMet(const PlayerCard &player) // not only read of in a ranking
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
}

void fillPlayerTip(Tip &tip, const PlayerCard &player)
{
	if(!player.player_id)
		return;
	tip.write("ttfName", player.name);
	addActions(tip, PLAYER, player);
}
