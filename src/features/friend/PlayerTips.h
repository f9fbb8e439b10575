#pragma once

struct PlayerCard;

// Show buttons for all that can be done with a player: showPlayerActions after a tap on a name or a figure,
// showFriendActions after a tap on a row in the list of friends or of guild members.
void showPlayerActions(const PlayerCard &player);
void showFriendActions(const PlayerCard &player);
