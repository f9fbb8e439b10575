#pragma once

struct PlayerCard;

// Show buttons for all that can be done with a player: showPlayerTips after a tap on a name or a figure,
// showFriendPopup after a tap on a row in the list of friends or of guild members.
void showPlayerTips(const PlayerCard &player);
void showFriendPopup(const PlayerCard &player);
