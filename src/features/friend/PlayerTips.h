#pragma once

struct PlayerCard;

// What can be done with somebody whose name or figure was tapped, or with a row of friends or of the guild.
void showPlayerTips(const PlayerCard &player);
void showFriendPopup(const PlayerCard &player);
