#pragma once
#include "core/Event.h"

// The stones in the weapon, or the weapon's power, have changed.
inline constexpr EventName<> ON_WEAPON_LOAD_STONE_CHANGE{"ON_WEAPON_LOAD_STONE_CHANGE"};
inline constexpr EventName<> ON_WEAPON_STONE_BAG_CHANGE{"ON_WEAPON_STONE_BAG_CHANGE"};
