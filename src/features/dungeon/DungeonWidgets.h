#pragma once
#include "engine/Node.h"
#include "net/messages/pt_12.h"

struct BarrierRow;

// What several screens of the campaign show alike.

std::shared_ptr<Node> create_dungeon_evaluation_stars(int stars); // of three, from its place to the right
std::shared_ptr<Node> create_dungeon_star_rewards(int chapter); // its boxes over a bar of stars
void addBoxGlow(Node &on, float scale); // there is something to fetch
void dropGlow(Node &from);

// Of all chapters of a DungeonType, in the order in which they open.
std::vector<const BarrierRow *> barriersOfKind(int kind);
const DATA_BARRIER_INFO &barrierInfo(int barrier); // a closed one's when nothing is known
// Which of them, from 1, a list shows first: the one asked for, else the first that is still to be won, else the last
// open one.
int firstToShow(const std::vector<const BarrierRow *> &barriers, int target);
void showGuard(Node &place, const BarrierRow &barrier); // who waits there, as a shadow while it is closed

// Whether the player can pay for the barrier; if so its files are fetched, and its first map is entered.
void enterBarrier(int barrier, std::function<void()> entered = {});
