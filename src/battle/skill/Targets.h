#pragma once
#include "engine/Geometry.h"
#include <vector>

class Obj;
class SkillMove;
class TargetFilters;
struct SkillEffectRow;

// A skill effect that is due now.
struct SkillPoint {
	Obj &user; // the fighter, or its bullet
	SkillMove &move;
	const SkillEffectRow &effect;
	Obj *struck = nullptr; // the target hit by the bullet that carries the effect; the effect reaches nobody else
};

Rect getEffectRect(const Obj &user, const SkillEffectRow &effect); // in map coordinates

bool checkTargetFilter(const Obj &attacker, const Obj &target, TargetFilters filters);

// Targets of the effect, sorted by id. `undodged` leaves out those that have just dodged the user.
std::vector<Obj *> targetsOf(const SkillPoint &at);
std::vector<Obj *> targetsOf(const SkillPoint &at, TargetFilters filters);
std::vector<Obj *> undodged(const SkillPoint &at);
