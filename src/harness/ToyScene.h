#pragma once
#include "engine/Stage.h"

// Small games that nothing in the game opens, to be played again and again: gold leaf that falls, or stars to be
// joined.
std::shared_ptr<Stage> fallingLeaves();
std::shared_ptr<Stage> starsToJoin();
