#pragma once
#include "config/Table.h"
#include "core/BattleAttr.h"
#include "core/Drops.h"
#include "engine/Geometry.h"

struct MonsterSkill {
	int id = 0;
	int p = 0; // weight: a skill with weight 60 is chosen twice as often as a skill with weight 30
};

// An object that appears where the monster dies.
struct MonsterTrap {
	int type = 0; // an ObjType
	int id = 0;
};

struct MonsterRow : BattleAttr {
	int id = 0;
	int monsterType = 0; // a MonsterType
	int res_id = 0;
	std::string name;
	int lvl = 0;
	int color = 1; // strength among similar monsters, shown as stars
	std::string headImg, monster_img; // names of pictures in images/headandhalf/

	std::vector<MonsterSkill> skill; // sorted by weight, highest first
	std::vector<MonsterSkill> skillUnsort; // in the order of the file
	int skillTotalP = 0; // sum of the weights

	double beAtkRangeX = 0, beAtkRangeY = 0; // size of the area above the monster's feet that attacks can hit
	Rect getHittableArea() const { return {float(-beAtkRangeX / 2), 0, float(beAtkRangeX), float(beAtkRangeY)}; }
	double atkProbality = 0; // chance in percent that the monster attacks each time `atkPeriod` has passed
	double atkPeriod = 0, actionPeriod = 0; // in seconds
	double patrolLength = 0, followProbality = 0, vision = 0;
	double changingRoundX = 0, changingRoundY = 0;
	double walkSpeed = 0;

	int hp_tile = 1; // number of layers in the life bar of a boss
	double lay_time = 0; // seconds that the monster lies on the ground after a fall; 0 for the default
	bool super_body = false;
	double standup_super_body_time = 0;
	std::vector<int> standup_skill;

	DropTable monDrop, monDrop_independent;
	std::vector<MonsterTrap> trap_conf;
	int role_audio = 0, dead_audio = 0, hitted_audio = 0;

	// The monster becomes enraged when its hit points are at or below `rampageHp`. Then the pauses between its attacks
	// are shorter by `rampageHpAtkPeriodDelta`. The rage lasts `rampageDuration` and can't start again before
	// `rampageCD` has passed. All times are in seconds.
	double rampageHp = 0, rampageHpAtkPeriodDelta = 0, rampageDuration = 0, rampageCD = 0;
};

class MonsterCfg : public Table<MonsterRow> {
public:
	void load() override;
	double getMonsterPower(int id) const;
};
