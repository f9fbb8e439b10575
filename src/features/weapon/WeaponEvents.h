#pragma once
#include "core/Event.h"

// The first event tells that the weapon's stones or its power have changed, the second one that the stone bag has.
inline constexpr EventName<> ON_WEAPON_LOAD_STONE_CHANGE{"ON_WEAPON_LOAD_STONE_CHANGE"};
inline constexpr EventName<> ON_WEAPON_STONE_BAG_CHANGE{"ON_WEAPON_STONE_BAG_CHANGE"};
