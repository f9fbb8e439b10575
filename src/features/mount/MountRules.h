#pragma once
#include <string>
#include <vector>

struct MountRow;

// What the player can do for his mounts with the goods, the training and the money that he has.

constexpr int MOUNT_FODDER = 88050001, MOUNT_PILL = 88061001; // goods for training, and for the next rank
constexpr int MOUNT_SUCCESS = 38; // an effect
constexpr int MOUNT_SUMMONS = 90073101; // goods that lend a mount for some days

bool checkCanTrain(); // the rank allows more training
std::string trainedSoFar(int level, int exp); // "250/320"
bool isMountCanUpgrade();
bool isMountCanTrainOrUpgrade();
bool checkMountEquipBagIsFull(); // false until the bag is known

bool checkEquipPartCanbeStrengthen(int part); // MountEquipSubtype
bool checkAnyEquipPartCanbeStrengthen();
bool checkEquipPartCanbeEquipped(int part); // the bag has a better piece for this part
bool checkAnyEquipPartCanbeEquipped();
bool checkAnyEquipCanDo();

bool checkAnyCanDo(); // the badge of the mounts

// Mounts in display order: first those that are unlocked rank by rank, then those that are lent.
std::vector<const MountRow *> listedMounts();
bool isLent(const MountRow &mount);
const MountRow *mountBefore(const MountRow &mount); // the one of the rank below; null for the first
bool canActivate(const MountRow &mount); // the player has everything that this mount requires
