#pragma once

class Player;

int prizesToDraw(Player &player); // draws left today on the prize board
