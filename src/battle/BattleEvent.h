#pragma once
#include "core/Enums.h"
#include "core/Event.h"

class Obj;

// An event of a battle, sent by scene objects to the HUDs and the referee.
struct BattleEvent {
	EventType::Value type;
	Obj *obj = nullptr; // the object that the event is about
	Obj *attacker = nullptr; // null for a change of life without a blow, as by a potion or poison
	double value = 0; // depends on the type: score, power, skill slot or remaining uses of a weapon
	int skill = 0; // skill of a weapon that was picked up, 0 for none
};

inline constexpr EventName<Obj &> ON_HP_CHANGE{"ON_HP_CHANGE"};
inline constexpr EventName<Obj &, Obj &, double> OBJ_BE_ATTACKED{"OBJ_BE_ATTACKED"}; // attacker, target, damage
