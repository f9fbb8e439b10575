#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <string>

// How a game of the fair went: a word that crosses the screen. `then` is called when it has gone, whatever else has
// closed meanwhile.
void showOutcome(const std::string &picture, Vec2 fromMiddle, std::function<void()> then = {});
