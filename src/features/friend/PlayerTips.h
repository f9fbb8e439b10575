#pragma once

struct PlayerCard;

// Show what can be done with a player: the first one for a name or a figure that was tapped, the second one for a row
// in the list of friends or of the guild.
void showPlayerTips(const PlayerCard &player);
void showFriendPopup(const PlayerCard &player);
