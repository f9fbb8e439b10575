#include "features/friend/PlayerTips.h"
#include "ui/TipsManager.h"

void showPlayerTips(const PlayerCard &player)
{
	the<TipsManager>().showTips(TipsType::eFriend, player);
}

void showFriendPopup(const PlayerCard &player)
{
	the<TipsManager>().showTips(TipsType::eFriendPopup, player);
}
