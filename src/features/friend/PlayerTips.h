#pragma once

struct PlayerCard;

void showPlayerTips(const PlayerCard &player); // what can be done with somebody whose name or figure was tapped
void showFriendPopup(const PlayerCard &player); // the same for a row of friends or of the guild
