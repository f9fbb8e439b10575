#pragma once

class Player;

int remainingPrizeDraws(Player &player); // draws left today on the prize board
