#pragma once
#include "core/BattleAttr.h"
#include "core/Enums.h"
#include "core/Random.h"

// What an attack effect adds to the attacker's own strength.
struct AttackPower {
	double flat = 0, factor = 1; // the first for each level of the move
	int level = 1;
};

struct Hit {
	HitType::Value type = HitType::eNormal;
	double damage = 0;
	bool operator==(const Hit &) const = default;
};

// One blow against somebody who lives. Draws a whole number for its kind and, unless it is dodged, one for the spread.
Hit rollHit(const BattleAttr &attacker, const BattleAttr &target, const AttackPower &power, RandomSource &chance);
