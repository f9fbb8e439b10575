#pragma once
#include "net/messages/Records.h"

// Rules for decomposing many items at once. All of them are of the same kind, which is a GoodType.

// The items of this kind that aren't worn, the least valuable first.
std::vector<DATA_GOODS_BRIEF> getDecomposableItems(int kind);
// The question that the player has to answer before precious or needed items are decomposed. Empty if there are none. A
// needed fragment is named as often as the list contains it.
std::string getDecomposeWarning(int kind, const std::vector<DATA_GOODS_BRIEF> &items);
