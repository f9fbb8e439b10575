/*
 * Opens the tips for a player, with a separate tips type for each function.
 */
#include "features/friend/PlayerTips.h"
#include "ui/TipsManager.h"

void showPlayerActions(const PlayerCard &player)
{
	the<TipsManager>().showTips(TipsType::eFriend, player);
}

void showFriendActions(const PlayerCard &player)
{
	the<TipsManager>().showTips(TipsType::eFriendPopup, player);
}
