#pragma once
#include "engine/Node.h"
#include "net/messages/pt_12.h"

struct BarrierRow;

// Parts that several screens of the campaign share.

inline constexpr int STARS_PER_BARRIER = 3;

std::shared_ptr<Node> create_dungeon_evaluation_stars(int stars); // a row of three stars, `stars` of them lit
std::shared_ptr<Node> create_dungeon_star_rewards(int chapter); // the chapter's reward boxes above a progress bar
void addBoxGlow(Node &box, float scale); // shows that a reward can be claimed
void removeBoxGlow(Node &box);

// The barriers of all chapters of a DungeonType, in the order in which they open.
std::vector<const BarrierRow *> getBarriersByType(int dungeonType);
// Returns the data of a closed barrier if the server has sent nothing about this one.
const DATA_BARRIER_INFO &getBarrierInfoOrDefault(int barrier);
// The position, from 1, of the barrier to select first: the target if there is one, otherwise the first open barrier
// that has not been passed, otherwise the last open one.
int findPositionToSelect(const std::vector<const BarrierRow *> &barriers, int targetBarrier);
// The portrait is dark while the barrier is closed.
void showEnemyPortrait(Node &parent, const BarrierRow &barrier);
void showBarrierPicture(Node &parent, const BarrierRow &barrier); // fills the frame around it

// Enters the first map of a barrier, after any missing files have been downloaded. Shows an error if the player lacks
// physical strength (ps).
void enterBarrier(int barrier, std::function<void()> onEntered = {});
