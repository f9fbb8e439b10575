#pragma once
#include "engine/Geometry.h"
#include <vector>

class Obj;
class SkillMove;
class TargetFilters;
struct SkillEffectRow;

struct DueSkillEffect {
	Obj &user; // the fighter, or its bullet
	SkillMove &move;
	const SkillEffectRow &effect;
	Obj *bulletTarget = nullptr; // the target hit by the bullet that carries the effect; the effect reaches nobody else
};

Rect getEffectRect(const Obj &user, const SkillEffectRow &effect); // in map coordinates

bool checkTargetFilter(const Obj &attacker, const Obj &target, TargetFilters filters);

// Targets of the effect, sorted by id. `findUndodgedTargets` leaves out those that have just dodged the user.
std::vector<Obj *> findTargets(const DueSkillEffect &due);
std::vector<Obj *> findTargets(const DueSkillEffect &due, TargetFilters filters);
std::vector<Obj *> findUndodgedTargets(const DueSkillEffect &due);
