#pragma once
#include "engine/Stage.h"

// A fight to look at while working on fights: the player's hero and two who help him against bandits who keep
// coming, run by the game's own frame. Stick, keys and buttons play him.
std::shared_ptr<Stage> brawlScene();

constexpr Rect BRAWL_GROUND{40, 20, 1060, 150};

// Where such fights take place: the game's runner on a bamboo ridge, with the tables that fighters need.
std::shared_ptr<Stage> battleground(const Rect &ground);
