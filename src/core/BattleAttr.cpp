/*
 * Copies attributes between fighters and rates them as combat power.
 */
#include "core/BattleAttr.h"
#include "core/Enums.h"
#include <cmath>

void BattleAttr::cloneBA(const BattleAttr &source)
{
	// Starts from a full copy and puts back the five values to keep, so a newly added attribute is
	// copied by default.
	BattleAttr copy = source;
	copy.hp = hp;
	copy.force = force;
	copy.int_attack = int_attack;
	copy.ext_attack = ext_attack;
	copy.int_defence = int_defence;
	*this = copy;
}

double count_ba_attr_power(int attribute, double value)
{
	switch(attribute) {
	// An hp value of 101 gives 11. Attributes without a case, such as hit and dodge, add nothing.
	case BattleAttribute::hp: return std::ceil(value / 10);
	case BattleAttribute::total_defence:
	case BattleAttribute::crit:
	case BattleAttribute::tenacity:
	case BattleAttribute::ap:
	case BattleAttribute::block:
	case BattleAttribute::blessing:
	case BattleAttribute::total_attack:
	case BattleAttribute::accuracy:
	case BattleAttribute::cursing: return std::ceil(value * 2);
	default: return 0;
	}
}
