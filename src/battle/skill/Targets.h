#pragma once
#include "engine/Geometry.h"
#include <vector>

class Obj;
class SkillMove;
class TargetFilters;
struct SkillEffectRow;

// A skill's effect whose time has come.
struct SkillPoint {
	Obj &user; // the fighter, or its bullet
	SkillMove &move;
	const SkillEffectRow &effect;
	Obj *struck = nullptr; // by the bullet that carries the effect: it reaches nobody else
};

Rect getEffectRect(const Obj &user, const SkillEffectRow &effect); // on the map

bool checkTargetFilter(const Obj &attacker, const Obj &target, TargetFilters filters);

// Whom the effect reaches, by id. `undodged` leaves out who has just dodged the user.
std::vector<Obj *> targetsOf(const SkillPoint &at);
std::vector<Obj *> targetsOf(const SkillPoint &at, TargetFilters filters);
std::vector<Obj *> undodged(const SkillPoint &at);
