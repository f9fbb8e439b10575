#pragma once

struct PlayerCard;

void showPlayerTips(const PlayerCard &player); // what can be done with somebody whose name or figure was tapped
