#pragma once
#include "core/Event.h"

struct DATA_SACRED_WEAPON;

// The server has sent all weapons again.
inline constexpr EventName<> ON_SACRED_WEAPON_INFO_UPDATE{"ON_SACRED_WEAPON_INFO_UPDATE"};
inline constexpr EventName<const DATA_SACRED_WEAPON &> ON_SACRED_WEAPON_ACTIVATED_SUCCESS{
	"ON_SACRED_WEAPON_ACTIVATED_SUCCESS"};
// Passes the weapon after and before the change.
using SacredGrowth = EventName<const DATA_SACRED_WEAPON &, const DATA_SACRED_WEAPON &>;
inline constexpr SacredGrowth ON_SACRED_WEAPON_UPSTAR_SUCCESS{"ON_SACRED_WEAPON_UPSTAR_SUCCESS"};
inline constexpr SacredGrowth ON_SACRED_WEAPON_UPLEVEL_SUCCESS{"ON_SACRED_WEAPON_UPLEVEL_SUCCESS"};
inline constexpr EventName<> ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS{"ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS"};
// Passes false each time that the furnace has composed something, and true once the wanted material is done and the
// furnace's screen has closed.
inline constexpr EventName<bool> ON_SACRED_WEAPON_COMPOSE_SUCCESS{"ON_SACRED_WEAPON_COMPOSE_SUCCESS"};
// The player has chosen a weapon for a skill slot. The choice isn't saved yet.
inline constexpr EventName<int, const DATA_SACRED_WEAPON &> ON_SACRED_WEAPON_SKILL_SETTING_CHANGE{
	"ON_SACRED_WEAPON_SKILL_SETTING_CHANGE"};
