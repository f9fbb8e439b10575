#include "battle/skill/Damage.h"
#include "config/ShippedTables.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "engine/TileMap.h"
#include "gameserver/HeroGrowth.h"

// Estimates the outcome of fights from average hits, using the game's real tables.
namespace {
constexpr double MOVE_SECONDS = 0.45; // seconds per hit of the normal attack, with its recovery
constexpr double ATTACK_SHARE = 0.6; // share of the time in which the hero attacks instead of walking
constexpr size_t ENEMIES_PER_HIT = 2; // enemies hit by one swing
constexpr size_t MAX_ATTACKERS = 3; // monsters that can attack the hero at once
constexpr double MONSTER_HIT_RATE = 0.2; // share of the monsters' attacks that hit, as measured in sanity runs
constexpr double WALK_SECONDS = 4; // seconds for the walk to the next area
using Wave = std::vector<int>; // ids of monsters

// The waves of monsters in a map, in the order in which the hero meets them.
std::vector<Wave> wavesIn(int scene)
{
	const auto map = the<TileMaps>().load("map/" + std::to_string(scene) + ".tmx");
	const auto &areas = map->findGroup("area")->objects;
	std::map<std::pair<int, int>, Wave> wavesByPlace; // by the area and the number of the wave
	for(auto &monster : map->findGroup("monster")->objects) {
		if(!monster.property("isBlocking").empty())
			continue; // a fence, not a monster
		const int area = std::ranges::count_if(areas, [&](auto &object) { return object.at.x <= monster.at.x; });
		wavesByPlace[{area, int(monster.numberProperty("inWave", 1))}].push_back(std::stoi(monster.name));
	}
	std::vector<Wave> waves;
	for(auto &[place, wave] : wavesByPlace)
		waves.push_back(wave);
	return waves;
}

double averageDamage(const BattleAttr &attacker, const BattleAttr &target, const SkillEffectRow &effect)
{
	constexpr int ROLLS = 100;
	const AttackPower power{effect.actValue1.number, effect.actValue2.number};
	double sum = 0;
	for(int roll = 0; roll < ROLLS; roll++)
		sum += rollHit(attacker, target, power, the<GameRandom>()).damage;
	return sum / ROLLS;
}

// The damage of a move to a single target.
double moveDamage(const BattleAttr &attacker, const BattleAttr &target, int skill, int step)
{
	const SkillMoveLevelRow *move = the<SkillCfg>().getSkillMoveLevel(skill, 1, step);
	double damageSum = 0;
	if(!move)
		return 0;
	for(const SkillEffectRow &effect : the<SkillCfg>().getEffects(*move)) {
		const bool isAttack =
			effect.actType == SkillEffectType::aNGAttack || effect.actType == SkillEffectType::aWGAttack;
		if(isAttack)
			damageSum += (effect.repeatTimes + 1) * averageDamage(attacker, target, effect);
	}
	return damageSum;
}

double monsterDamagePerSecond(const MonsterRow &monster, const BattleAttr &hero)
{
	double damage = 0;
	for(const MonsterSkill &skill : monster.skill)
		damage += moveDamage(monster, hero, skill.id, 1) * skill.p / monster.skillTotalP;
	// The monster attacks at one of these decisions.
	const double decisions = std::floor(monster.atkPeriod / monster.actionPeriod) + 1;
	return damage * monster.atkProbality / 100 / (decisions * monster.actionPeriod);
}

struct Outcome {
	double seconds = 0, hpLeft = 0;
};

Outcome fight(BattleAttr hero, int normalAttack, const std::vector<Wave> &waves)
{
	Outcome outcome;
	int step = 0;
	for(const Wave &wave : waves) {
		std::vector<MonsterRow> alive;
		for(const int id : wave) {
			alive.push_back(*the<MonsterCfg>().get(id));
			alive.back().hp = alive.back().hpLim;
		}

		outcome.seconds += WALK_SECONDS;
		while(!alive.empty() && hero.hp > 0) {
			step = step % 4 + 1;
			for(size_t i = 0; i < std::min(ENEMIES_PER_HIT, alive.size()); i++)
				alive[i].hp -= moveDamage(hero, alive[i], normalAttack, step);
			for(size_t i = 0; i < std::min(MAX_ATTACKERS, alive.size()); i++)
				hero.hp -= MONSTER_HIT_RATE * monsterDamagePerSecond(alive[i], hero) * MOVE_SECONDS / ATTACK_SHARE;
			std::erase_if(alive, [](auto &monster) { return monster.hp <= 0; });
			outcome.seconds += MOVE_SECONDS / ATTACK_SHARE;
		}
	}
	outcome.hpLeft = hero.hp / hero.hpLim;
	return outcome;
}
}

class Balance : public ShippedTables {};

TEST_F(Balance, NewHeroWinsTheFirstStageButIsTooWeakForTheNinth)
{
	const auto first = wavesIn(41000201);
	auto ninth = wavesIn(41000209);
	const auto roofs = wavesIn(410002091); // the last map of the ninth barrier
	ninth.insert(ninth.end(), roofs.begin(), roofs.end());

	the<GameRandom>().seed(1);
	const auto &skills = loadTable<SkillCfg>();
	loadTable<MonsterCfg>();
	for(int career : {Career::eSpear, Career::eSword, Career::eFefan}) {
		const int attack = skills.getNormalAttackId(career);
		const Outcome opening = fight(heroAttributesAtLevel(1), attack, first);
		EXPECT_GT(opening.hpLeft, 0.4) << career;
		EXPECT_LT(opening.hpLeft, 0.95) << career; // the barrier must not be too easy either
		EXPECT_GT(opening.seconds, 40) << career;
		EXPECT_LT(opening.seconds, 75) << career;
		EXPECT_LE(fight(heroAttributesAtLevel(1), attack, ninth).hpLeft, 0) << career;
		EXPECT_GT(fight(heroAttributesAtLevel(12), attack, ninth).hpLeft, 0) << career;
	}
}
