#pragma once

// These functions tell what the player can do with the equipment of mounts. Each of them controls a mark on the screens
// of the mounts.

bool checkMountEquipBagIsFull(); // false until the bag is known

// `part` is a MountEquipSubtype.
bool checkEquipPartCanbeStrengthen(int part); // the player can pay for the next step of the worn piece
bool checkEquipPartCanbeEquipped(int part); // the bag has a better piece than the worn one

bool checkAnyEquipPartCanbeStrengthen();
bool checkAnyEquipPartCanbeEquipped();
bool checkAnyEquipCanDo(); // a part can be equipped or strengthened
