#pragma once
#include <string>
#include <vector>

struct MountRow;

// Goods for mounts: fodder trains them, pills bring the next rank, and a summons lends a mount for some days.
constexpr int MOUNT_FODDER = 88050001, MOUNT_PILL = 88061001, MOUNT_SUMMONS = 90073101;
constexpr int MOUNT_SUCCESS_EFFECT = 38;

// Mounts in display order: first those that are unlocked rank by rank, then those that are lent.
std::vector<const MountRow *> listMounts();
bool isRankedMount(const MountRow &mount); // unlocked rank by rank
bool isLentMount(const MountRow &mount);
const MountRow *findMountOfRankBelow(const MountRow &mount); // null for the first mount
bool canActivateMount(const MountRow &mount); // the player has everything that this mount requires

std::string formatTrainingExp(int level, int exp); // such as "250/320"
bool checkCanTrain(); // the current rank allows more training
bool canUpgradeMount(); // the player has everything that the next rank requires
// Whether the player has fodder or can reach the next rank. Fodder counts even if the rank allows no more training.
bool isMountCanTrainOrUpgrade();

bool checkAnyCanDo(); // a mount or its equipment can be improved; the icon of the mounts has a badge then
