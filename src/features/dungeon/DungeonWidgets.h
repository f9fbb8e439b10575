#pragma once
#include "engine/Node.h"

// What several screens of the campaign show alike.

std::shared_ptr<Node> create_dungeon_evaluation_stars(int stars); // of three, from its place to the right
std::shared_ptr<Node> create_dungeon_star_rewards(int chapter); // its boxes over a bar of stars
void addBoxGlow(Node &on, float scale); // there is something to fetch
void dropGlow(Node &from);

// Whether the player can pay for the barrier; if so its files are fetched, and its first map is entered.
void enterBarrier(int barrier, std::function<void()> entered = {});
