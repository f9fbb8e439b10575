#pragma once

constexpr int PREFERENTIAL_GIFT = 5; // a subtype: gifts that can be opened after a recharge

int inBag(int goodsId); // how many

// What of the bag is worth a mark: better equipment, gifts to open, material that can be used now.

// Whether a piece is better than what the hero or his mount wears in its place, and may be worn already.
bool isEquipMorePowerful(int goodsId);
bool any_equip_more_powerful();

bool isGiftBagCanUse(int goodsId); // stamina isn't counted among them
bool isAnythingCanUse(); // the badge of the bag
bool any_mount_train_material();
