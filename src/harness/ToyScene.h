#pragma once
#include "engine/Stage.h"

// Developer scenes with minigames that the game itself doesn't use: collecting falling gold leaves, and joining stars.
// Each game starts again after its end.
std::shared_ptr<Stage> createFallingLeavesScene();
std::shared_ptr<Stage> createStarJoiningScene();
