/*
 * Loads the monsters and estimates their combat power. `fields` copies the values of one monster
 * into its row, and the helpers above it turn the compact texts for skills, drops and rage into
 * structures. When all rows are read, load() derives the sorted skill list and the sum of the
 * weights from the skills in file order. getMonsterPower() works on the finished rows and adds up
 * the power of single attributes.
 */
#include "config/tables/MonsterCfg.h"
#include "config/Literal.h"
#include "core/Enums.h"
#include "core/Log.h"
#include <algorithm>

namespace {
// Parses skills with their weights: "1001:30,1002:70". Parts in another format are skipped.
std::vector<MonsterSkill> parseSkills(const std::string &text)
{
	std::vector<MonsterSkill> skills;
	for(const std::string &word : parseWords(text)) {
		const std::vector<int> numbers = parseIntegers(word);
		// Building the text again from the two numbers and comparing it checks the format exactly.
		// "1001:30" comes back unchanged and is accepted, while "1001-30" or "1001:030" differs
		// from the rebuilt text and is skipped.
		if(numbers.size() == 2 && word == fillPlaceholders("%d:%d", {numbers[0], numbers[1]}))
			skills.push_back({numbers[0], numbers[1]});
	}
	return skills;
}

DropGroup parseDropGroup(const std::string &text)
{
	DropGroup group;
	const Literal rows = parseSquareBracketLiteral(text);
	for(const Literal &row : rows.list()) {
		const auto number = [&](int position) { return toInt(row[position].num()); };
		// The positions come from MonDropItemIndex, so the order of numbers in the file is defined
		// there, not here.
		group.dropConf.push_back({number(MonDropItemIndex::eType), number(MonDropItemIndex::eId),
								  number(MonDropItemIndex::eNum), number(MonDropItemIndex::eProb)});
		// The total is the range for a choice by weight: weights of 7000 and 3000 add up to 10000,
		// so the first reward has a chance of 70 percent.
		group.totalPer += group.dropConf.back().prob;
	}
	return group;
}

// Parses "50#[{2,0,10,7000},{0,0,0,3000}]": when the monster has 50 percent of its hit points left, it drops one of the
// rewards in the list, chosen by weight. There can be several such groups.
DropTable parseDrops(const std::string &text)
{
	DropTable table;
	for(size_t mark = text.find("#["); mark != text.npos; mark = text.find("#[", mark + 1)) {
		// Walks back from the mark over the digits in front of it. In "50#[" the mark is at 2 and
		// the walk stops at 0, so the number is "50".
		size_t percentStart = mark;
		while(percentStart > 0 && std::isdigit(static_cast<unsigned char>(text[percentStart - 1])))
			percentStart--;
		const size_t listEnd = text.find(']', mark);
		// A group without a number or without a closing bracket is skipped, and the search goes on
		// behind its mark. The first test also protects std::stoi, which throws on an empty text.
		if(percentStart == mark || listEnd == text.npos)
			continue;

		// The part starts at the opening bracket and includes the closing one. With the mark at 2
		// and the closing bracket at 30, it is 28 characters long, from 3 to 30. The first closing
		// bracket ends the list, so entries can't contain square brackets.
		DropGroup group = parseDropGroup(text.substr(mark + 1, listEnd - mark));
		const int percent = std::stoi(text.substr(percentStart, mark - percentStart));
		// If a percentage occurs twice in the text, the later group replaces the earlier one.
		table[percent] = std::move(group);
	}
	return table;
}

std::vector<double> readRage(const std::string &text, int monster)
{
	// The result has four numbers in every case, because the caller reads all four positions.
	// Values missing from the text stay 0, and additional ones are ignored.
	std::vector<double> numbers(4);
	try {
		const std::vector<Literal> values = parseLiterals(text);
		for(size_t i = 0; i < std::min(values.size(), numbers.size()); i++)
			numbers[i] = values[i].num();
	} catch(const LiteralError &) {
		// A faulty text costs the monster its rage values, not the whole table: the error is
		// logged and loading continues. If parseLiterals itself fails, nothing has been written
		// yet and all four numbers are 0.
		ccerr("error monster rampage config for monster %d", monster);
	}
	return numbers;
}
}

template <class Fields> void fields(Fields &key, MonsterRow &row)
{
	key.rowId(row.id);
	key("monster_type", row.monsterType);
	key("res_id", row.res_id);
	key("name", row.name);
	key("lvl", row.lvl);
	key("color", row.color);
	key("monster_head", row.headImg);
	key("monster_img", row.monster_img);
	key("skill", row.skillUnsort, parseSkills);
	key("be_atk_range_x", row.beAtkRangeX);
	key("be_atk_range_y", row.beAtkRangeY);
	key("atk_probality", row.atkProbality);
	key("atk_period", row.atkPeriod);
	key("actionperiod", row.actionPeriod);
	key("patrol_length", row.patrolLength);
	key("follow_probality", row.followProbality);
	key("vision", row.vision);
	key("changing_round_x", row.changingRoundX);
	key("changing_round_y", row.changingRoundY);
	key("walk_speed", row.walkSpeed);
	key("hp", row.hpLim);
	key("force", row.forceLim);
	key("int_attack", row.int_attack);
	key("int_defence", row.int_defence);
	// The keys for external attack and defence fill the total values, as they do for goods.
	key("ext_attack", row.total_attack);
	key("ext_defence", row.total_defence);
	key("hit", row.hit);
	key("dodge", row.dodge);
	key("crit", row.crit);
	key("tenacity", row.tenacity);
	key("ap", row.ap);
	key("block", row.block);
	key("blessing", row.blessing);
	key("accuracy", row.accuracy);
	key("cursing", row.cursing);
	key("hp_tile", row.hp_tile);
	key("lay_time", row.lay_time);
	key("super_body", row.super_body);
	key("standup_super_body_time", row.standup_super_body_time);
	key("standup_skill", row.standup_skill);
	key("mon_drop", row.monDrop, parseDrops);
	key("mon_drop_independent", row.monDrop_independent, parseDrops);
	key("trap_conf", row.trap_conf, parsePairs<MonsterTrap>);
	key("role_audio", row.role_audio);
	key("dead_audio", row.dead_audio);
	key("hitted_audios", row.hitted_audio);

	// One key holds four members, so they travel through a temporary vector. It starts with the
	// current values of the row; if the key leaves it untouched, the same values are written back.
	// The order here, in readRage and in the assignments below must agree.
	std::vector<double> rage{row.rampageHp, row.rampageHpAtkPeriodDelta, row.rampageDuration, row.rampageCD};
	key("rampage_conf", rage, [&](const std::string &text) { return readRage(text, row.id); });
	row.rampageHp = rage[0];
	row.rampageHpAtkPeriodDelta = rage[1];
	row.rampageDuration = rage[2];
	row.rampageCD = rage[3];
}

void MonsterCfg::load()
{
	readMainFile("ini/monster.ini");
	for(auto &[id, row] : rows) {
		row.skill = row.skillUnsort;
		// The stable sort keeps skills of equal weight in file order: weights 30, 70, 30 for
		// skills 1, 2, 3 give the order 2, 1, 3. The unsorted list remains available in
		// skillUnsort.
		std::stable_sort(row.skill.begin(), row.skill.end(), [](auto &a, auto &b) { return a.p > b.p; });
		// The sum builds on the 0 that a new row starts with; here it would be 130.
		for(const MonsterSkill &skill : row.skill)
			row.skillTotalP += skill.p;
	}
}

double MonsterCfg::getMonsterPower(int id) const
{
	const MonsterRow *row = get(id);
	if(!row)
		return 0;

	// Force, int_attack and int_defence are read from the file but don't count here. A new
	// attribute affects the power only if it is added to this list.
	const std::pair<int, double> attributes[] = {{BattleAttribute::hp, row->hpLim},
												 {BattleAttribute::total_defence, row->total_defence},
												 {BattleAttribute::hit, row->hit},
												 {BattleAttribute::dodge, row->dodge},
												 {BattleAttribute::crit, row->crit},
												 {BattleAttribute::tenacity, row->tenacity},
												 {BattleAttribute::ap, row->ap},
												 {BattleAttribute::block, row->block},
												 {BattleAttribute::blessing, row->blessing},
												 {BattleAttribute::total_attack, row->total_attack},
												 {BattleAttribute::accuracy, row->accuracy},
												 {BattleAttribute::cursing, row->cursing}};

	double power = 0;
	for(auto &[attribute, value] : attributes)
		power += count_ba_attr_power(attribute, value);
	return power;
}
