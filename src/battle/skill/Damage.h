#pragma once
#include "core/BattleAttr.h"
#include "core/Enums.h"
#include "core/Random.h"

// What an attack effect adds to the attacker's own strength.
struct AttackPower {
	double flat = 0, factor = 1; // `flat` is multiplied by the level
	int level = 1;
};

struct Hit {
	HitType::Value type = HitType::eNormal;
	double damage = 0;
	bool operator==(const Hit &) const = default;
};

// Calculates one blow against a living target. Draws one random number for the type of the hit and, unless it is
// dodged, one for the damage.
Hit rollHit(const BattleAttr &attacker, const BattleAttr &target, const AttackPower &power, RandomSource &random);
