#include "features/friend/PlayerTips.h"
#include "features/friend/PlayerCard.h"

void showPlayerTips(const PlayerCard &) {}
void showFriendPopup(const PlayerCard &) {}
