#pragma once
#include "core/BattleAttr.h"

struct DATA_BATTLE_ATTR;
void fillAttributeRecord(DATA_BATTLE_ATTR &target, const BattleAttr &hero); // also calculates the hero's power

// Attributes that a hero has from the level alone, without equipment. The barriers are balanced for such heroes.
inline BattleAttr heroAttributesAtLevel(int level)
{
	const double grown = level - 1;
	BattleAttr hero;
	hero.hp = hero.hpLim = 1200 + 190 * grown;
	hero.force = hero.forceLim = 100 + 2 * grown;
	hero.total_attack = 100 + 24 * grown;
	hero.total_defence = 40 + 12 * grown;
	hero.hit = 100 + 12 * grown;
	hero.dodge = 50 + 6 * grown;
	hero.crit = 100 + 12 * grown;
	hero.tenacity = 50 + 10 * grown;
	hero.accuracy = 100 + 12 * grown;
	hero.block = 50 + 6 * grown;
	return hero;
}
