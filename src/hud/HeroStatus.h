#pragma once
#include "hud/BuffIcons.h"

class Gauge;
class HPBarMove;
class Hud;
class Label;

// The hero's name, level, life, force and buffs in the upper left corner of the battle's HUD.
class HeroStatus {
public:
	explicit HeroStatus(Hud &hud);

	void showHeroLevel();
	void updateMainRoleInfo(bool animated = false); // life and force
	void updateHeroForce();
	void showBuffs(const Obj &hero) { buffs.showBuffsOf(hero); }
	void hideBuffs() { buffs.hide(); }

private:
	Node &block;
	Label &name, &level, &lifeLabel, &forceLabel;
	HPBarMove &life;
	Gauge &force;
	BuffIcons buffs;
};
