#pragma once
#include "engine/Stage.h"

// A fight to look at while working on fights: three heroes against bandits who keep coming, run by the game's own
// frame.
std::shared_ptr<Stage> brawlScene();
