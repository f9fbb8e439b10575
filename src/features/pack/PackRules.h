#pragma once

constexpr int PREFERENTIAL_GIFT = 5; // goods subtype of gifts that can be opened after a recharge

int countInBag(int goodsId);

// These functions tell which items in the bag get a notice mark: better equipment, gifts to open, and material that can
// be used now.

// Whether the player can already use this equipment, and it is better than what the hero or his mount wears.
bool isEquipMorePowerful(int goodsId);
bool any_equip_more_powerful();

bool isGiftBagCanUse(int goodsId); // never true for stamina items
bool hasUseMark(int goodsId); // a gift that can be opened, or the ticket for ten draws in the lottery
bool isAnythingCanUse(); // true if the button of the bag needs a badge
bool any_mount_train_material(); // material to train the mount, or enough to upgrade it
