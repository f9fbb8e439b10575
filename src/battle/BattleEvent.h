#pragma once
#include "core/Enums.h"
#include "core/Event.h"

class Obj;

// What a scene object tells of the fight, to HUDs and referee.
struct BattleEvent {
	EventType::Value type;
	Obj *obj = nullptr; // whom it is about
	Obj *attacker = nullptr; // none when only the display has to follow
	double value = 0; // a score, a power, a skill's slot, the uses left of a weapon
	int skill = 0; // of a weapon that was picked up, 0 for none
};

inline constexpr EventName<Obj &> ON_HP_CHANGE{"ON_HP_CHANGE"};
inline constexpr EventName<Obj &, Obj &, double> OBJ_BE_ATTACKED{"OBJ_BE_ATTACKED"}; // attacker, target, damage
