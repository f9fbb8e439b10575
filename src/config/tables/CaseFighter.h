#pragma once
#include "config/Table.h"
#include "core/BattleAttr.h"
#include <array>

// A fighter in a simulated battle, which runs without a player.
struct CaseFighter {
	int career = 0, lv = 0;
	BattleAttr attr; // the fighter starts with full hit points and force
	// One text for each skill slot: "30101 3" is skill 30101 at level 3. An empty text leaves the slot unchanged.
	std::array<std::string, 4> skills;
};

// Which fighter of a row to read. A row for a duel describes two, with keys such as "attacker_hp" and "defender_hp".
enum class CaseSide { only, attacker, defender };

template <class Fields> void listFighterFields(Fields &key, CaseFighter &fighter, CaseSide side = CaseSide::only)
{
	constexpr struct {
		const char *keys[3];
		double BattleAttr::*value;
	} VALUES[] = {
		{{"hp", "attacker_hp", "defender_hp"}, &BattleAttr::hp},
		{{"force", "attacker_force", "defender_force"}, &BattleAttr::force},
		{{"ext_attack", "attacker_ext_attack", "defender_ext_attack"}, &BattleAttr::ext_attack},
		{{"int_attack", "attacker_int_attack", "defender_int_attack"}, &BattleAttr::int_attack},
		{{"total_defence", "attacker_total_defence", "defender_total_defence"}, &BattleAttr::total_defence},
		{{"int_defence", "attacker_int_defence", "defender_int_defence"}, &BattleAttr::int_defence},
		{{"hit", "attacker_hit", "defender_hit"}, &BattleAttr::hit},
		{{"dodge", "attacker_dodge", "defender_dodge"}, &BattleAttr::dodge},
		{{"crit", "attacker_crit", "defender_crit"}, &BattleAttr::crit},
		{{"tenacity", "attacker_tenacity", "defender_tenacity"}, &BattleAttr::tenacity},
		{{"ap", "attacker_ap", "defender_ap"}, &BattleAttr::ap},
		{{"block", "attacker_block", "defender_block"}, &BattleAttr::block},
		{{"blessing", "attacker_blessing", "defender_blessing"}, &BattleAttr::blessing},
		{{"total_attack", "attacker_total_attack", "defender_total_attack"}, &BattleAttr::total_attack},
		{{"accuracy", "attacker_accuracy", "defender_accuracy"}, &BattleAttr::accuracy},
		{{"cursing", "attacker_cursing", "defender_cursing"}, &BattleAttr::cursing},
	};
	constexpr const char *SKILLS[4][3] = {{"skill_1", "attacker_skill_1", "defender_skill_1"},
										  {"skill_2", "attacker_skill_2", "defender_skill_2"},
										  {"skill_3", "attacker_skill_3", "defender_skill_3"},
										  {"skill_4", "attacker_skill_4", "defender_skill_4"}};
	constexpr const char *CAREER[] = {"career", "attacker_career", "defender_career"};
	constexpr const char *LEVEL[] = {"lv", "attacker_lv", "defender_lv"};
	const int sideIndex = int(side); // in each of these lists
	key(CAREER[sideIndex], fighter.career);
	key(LEVEL[sideIndex], fighter.lv);
	for(auto &attribute : VALUES)
		key(attribute.keys[sideIndex], fighter.attr.*attribute.value);
	for(size_t i = 0; i < fighter.skills.size(); i++)
		key(SKILLS[i][sideIndex], fighter.skills[i]);
	fighter.attr.hpLim = fighter.attr.hp;
	fighter.attr.forceLim = fighter.attr.force;
}
