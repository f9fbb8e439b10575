#include "features/friend/PlayerTips.h"
#include "features/friend/FriendPopup.h"

void showPlayerTips(const PlayerCard &player)
{
	FriendPopup::show(player);
}
