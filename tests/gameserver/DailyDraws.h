#pragma once

class Player;

int prizesToDraw(Player &player); // on the prize board, today
