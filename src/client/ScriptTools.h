#pragma once
#include "engine/Node.h"
#include <string>

// What the script commands have in common: finding things on the screen, tapping them, and looking at the hero.

constexpr int SCRIPT_FINGER = 101; // a touch id that no real finger has

// Finds a visible node by its name or text. "nodeList 2" means the second cell of the list in "nodeList". If several
// nodes match, returns the one in front; null if there is none.
Node *findVisibleNode(const std::string &description);

// Where to tap a node. For the name above a character, this is the middle of the character.
Vec2 getTapPosition(const Node &node);
void tap(Vec2 position);
void skipStory(); // taps once if a story is playing

bool canHeroAct();
// Whether the screen about a newly unlocked function is open or will open soon. When it opens, it closes all others.
bool isShowingNews();
bool isHeroFreeInTown(); // nothing keeps the hero from walking
