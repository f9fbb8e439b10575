#pragma once
#include "engine/Stage.h"

// A developer scene for working on fights: the hero and two allies fight against a steady supply of bandits. The hero
// is controlled as in the game.
std::shared_ptr<Stage> createBrawlScene();

constexpr Rect BRAWL_GROUND{40, 20, 1060, 150};

// Creates a stage for fights, which shows a bamboo ridge, and loads the design tables that fighters need.
std::shared_ptr<Stage> createBattleground(const Rect &ground);
