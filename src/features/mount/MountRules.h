#pragma once
#include <string>
#include <vector>

struct MountRow;

// These functions tell how the player can improve the mounts with the current goods, training and money.

// Ids of goods: fodder is used for training, pills to reach the next rank.
constexpr int MOUNT_FODDER = 88050001, MOUNT_PILL = 88061001;
constexpr int MOUNT_SUCCESS_EFFECT = 38;
constexpr int MOUNT_SUMMONS = 90073101; // goods that lend a mount for some days

bool checkCanTrain(); // the mount's rank allows more training
std::string formatTrainingExp(int level, int exp); // such as "250/320"
bool canUpgradeMount();
bool isMountCanTrainOrUpgrade(); // also true if fodder can't be used because the rank allows no more training
bool checkMountEquipBagIsFull(); // false until the bag is known

bool checkEquipPartCanbeStrengthen(int part); // `part` is a MountEquipSubtype
bool checkAnyEquipPartCanbeStrengthen();
bool checkEquipPartCanbeEquipped(int part); // the bag has a better piece for this part
bool checkAnyEquipPartCanbeEquipped();
bool checkAnyEquipCanDo(); // a part can be equipped or strengthened

bool checkAnyCanDo(); // a mount or its equipment can be improved; the icon of the mounts has a badge then

// Mounts in display order: first those that are unlocked rank by rank, then those that are lent.
std::vector<const MountRow *> listMounts();
bool isRankedMount(const MountRow &mount); // unlocked rank by rank
bool isLentMount(const MountRow &mount);
const MountRow *findMountOfRankBelow(const MountRow &mount); // null for the first mount
bool canActivateMount(const MountRow &mount); // the player has everything that this mount requires
