#pragma once
#include "config/Table.h"
#include "core/BattleAttr.h"
#include "core/Drops.h"
#include "engine/Geometry.h"

struct MonsterSkill {
	int id = 0;
	int p = 0; // weight
};

// Released where the monster dies.
struct MonsterTrap {
	int type = 0; // ObjType
	int id = 0;
};

struct MonsterRow : BattleAttr {
	int id = 0;
	int monsterType = 0; // MonsterType
	int res_id = 0;
	std::string name;
	int lvl = 0;
	int color = 1; // how strong it is among its like: shown as stars
	std::string headImg, monster_img; // in images/headandhalf/

	std::vector<MonsterSkill> skill; // the heaviest first
	std::vector<MonsterSkill> skillUnsort; // as written
	int skillTotalP = 0;

	double beAtkRangeX = 0, beAtkRangeY = 0; // the body that can be hit, centred on the foot
	Rect beAtkRect() const { return {float(-beAtkRangeX / 2), 0, float(beAtkRangeX), float(beAtkRangeY)}; }
	double atkProbality = 0; // percent, each time the period has passed
	double atkPeriod = 0, actionPeriod = 0; // seconds
	double patrolLength = 0, followProbality = 0, vision = 0;
	double changingRoundX = 0, changingRoundY = 0;
	double walkSpeed = 0;

	int hp_tile = 1; // layers of a boss's life bar
	double lay_time = 0; // seconds on the ground; 0 for the common time
	bool super_body = false;
	double standup_super_body_time = 0;
	std::vector<int> standup_skill;

	DropTable monDrop, monDrop_independent;
	std::vector<MonsterTrap> trap_conf;
	int role_audio = 0, dead_audio = 0, hitted_audio = 0;

	// Rage: at or below this hp, attacks come so much sooner, for so long, again after the pause.
	double rampageHp = 0, rampageHpAtkPeriodDelta = 0, rampageDuration = 0, rampageCD = 0;
};

class MonsterCfg : public Table<MonsterRow> {
public:
	void load() override;
	double getMonsterPower(int id) const;
};
