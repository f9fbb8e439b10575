#pragma once
#include "engine/Node.h"

// The badge of a 3v3 rank with its name. Empty if the table has no such rank.
std::shared_ptr<Node> createTeam3v3BadgeSprite(int level, Size size);
