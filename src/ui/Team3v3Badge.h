#pragma once
#include "engine/Node.h"

// The badge of a rank in the battles of three against three, with its name; empty for a rank that the table lacks.
std::shared_ptr<Node> createTeam3v3BadgeSprite(int level, Size size);
