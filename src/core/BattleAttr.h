#pragma once

// The battle attributes of fighters, bullets and monster records. The attributes from `hit` on are rates in units of
// 1/10000, except `ap`.
struct BattleAttr {
	double hp = 0, hpLim = 0;
	double force = 0, forceLim = 0;
	double total_attack = 0, int_attack = 0, ext_attack = 0;
	double total_defence = 0, int_defence = 0;
	double hit = 0, dodge = 0, crit = 0, tenacity = 0, ap = 0, block = 0, blessing = 0, accuracy = 0, cursing = 0;

	// Copies the attributes of another object or record, except hp, force, int_attack, ext_attack and int_defence. The
	// caller has to set hp and force.
	void cloneBA(const BattleAttr &source);
};

// How much an attribute (BattleAttribute) with this value adds to the combat power, rounded up.
double count_ba_attr_power(int attribute, double value);
