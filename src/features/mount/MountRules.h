#pragma once
#include <string>
#include <vector>

struct MountRow;

// What can be done for the mounts, with the bag, the training and the money at hand.

constexpr int MOUNT_FODDER = 88050001, MOUNT_PILL = 88061001; // what training takes, and what a higher rank does
constexpr int MOUNT_SUCCESS = 38; // an effect
constexpr int MOUNT_SUMMONS = 90073101; // lends a mount for some days

bool checkCanTrain(); // the rank allows more training
std::string trainedSoFar(int level, int exp); // "250/320"
bool isMountCanUpgrade();
bool isMountCanTrainOrUpgrade();
bool checkMountEquipBagIsFull(); // false until it is known

bool checkEquipPartCanbeStrengthen(int part); // MountEquipSubtype
bool checkAnyEquipPartCanbeStrengthen();
bool checkEquipPartCanbeEquipped(int part); // there is something better for it
bool checkAnyEquipPartCanbeEquipped();
bool checkAnyEquipCanDo();

bool checkAnyCanDo(); // the badge of the mounts

// Mounts as screens list them: those that are reached rank by rank, then those that are lent.
std::vector<const MountRow *> listedMounts();
bool isLent(const MountRow &mount);
const MountRow *mountBefore(const MountRow &mount); // the one of the rank below; null for the first
bool canActivate(const MountRow &mount); // one that the player lacks: he has all that it takes
