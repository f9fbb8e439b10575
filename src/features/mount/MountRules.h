#pragma once

// What can be done for the mounts, with the bag, the training and the money at hand.

constexpr int MOUNT_FODDER = 88050001, MOUNT_PILL = 88061001; // what training takes, and what a higher rank does

bool checkCanTrain(); // the rank allows more training
bool isMountCanTrainOrUpgrade();
bool checkMountEquipBagIsFull(); // false until it is known

bool checkEquipPartCanbeStrengthen(int part); // MountEquipSubtype
bool checkAnyEquipPartCanbeStrengthen();
bool checkEquipPartCanbeEquipped(int part); // there is something better for it
bool checkAnyEquipPartCanbeEquipped();
bool checkAnyEquipCanDo();

bool checkAnyCanDo(); // the badge of the mounts
