/*
 * Common steps for battles without a player: load the tables, turn a table row into the hero, and
 * log results. The tables have to be loaded before a hero is created, and openResultFile has to
 * come before writeResult. replaceHero writes into the same role and skill controllers that the
 * game uses, then creates the game anew.
 */
#include "harness/BattleRun.h"
#include "app/GameMgr.h"
#include "battle/fighter/Obj.h"
#include "battle/show/LifeBar.h"
#include "config/GameCfg.h"
#include "core/WallClock.h"
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "scene/Game.h"
#include "ui/AlertManager.h"

void BattleRun::loadTablesAndSheets(std::initializer_list<const char *> sheets)
{
	for(const char *sheet : sheets)
		the<Frames>().addSheet(sheet);
	the<GameCfg>().loadAllTablesAtOnce();
}

// Replaces the player's hero, and overwrites all data of the previous one.
void BattleRun::replaceHero(const std::string &name, const CaseFighter &values, int64_t id)
{
	auto &player = the<RoleController>();
	RoleInfo &role = player.getRoleInfo();
	const BattleAttr &attr = values.attr;
	// Clears the fields that are not assigned below, so nothing of the previous hero remains in
	// them.
	role = {};
	role.name = name;
	role.career = values.career;
	role.gender = values.career == Career::eSword ? GenderType::Female : GenderType::Male;
	role.lv = values.lv;

	// The hero starts with full life and force; the row's own limits are not used.
	role.hp = role.hpLim = attr.hp;
	role.force = role.forceLim = attr.force;
	role.ext_attack = attr.ext_attack;
	role.int_attack = attr.int_attack;
	role.total_defence = attr.total_defence;
	role.int_defence = attr.int_defence;
	role.hit = attr.hit;
	role.dodge = attr.dodge;
	role.crit = attr.crit;
	role.tenacity = attr.tenacity;
	role.ap = attr.ap;
	role.block = attr.block;
	role.blessing = attr.blessing;
	role.total_attack = attr.total_attack;
	role.accuracy = attr.accuracy;
	role.cursing = attr.cursing;

	player.setRoleID(ObjId(id));

	auto &skills = the<SkillController>();
	for(auto &skill : readSkills(values)) {
		// The skill controller is not reset with the role. The old skill is stored again without a
		// slot but with its level, so that two skills never claim the same slot.
		if(const SkillInfo *oldSkill = skills.get_skill_info_by_seq(skill.seq)) // remove it from the slot
			skills.set_skill_info({.id = oldSkill->id, .level = oldSkill->level, .activated = oldSkill->activated});
		skills.set_skill_info(skill);
	}

	// Comes last, so that the new hero is created from the values and skills set above.
	the<Game>().clearMainRole();
	the<GameMgr>().createGame();
}

std::vector<SkillInfo> BattleRun::readSkills(const CaseFighter &fighter)
{
	std::vector<SkillInfo> skills;
	// The position in the row decides the slot: an empty first entry and a filled second one give
	// a single skill with seq 2.
	for(size_t slot = 0; slot < fighter.skills.size(); slot++) {
		if(fighter.skills[slot].empty())
			continue;
		std::vector<int> idAndLevel = parseIntegers(fighter.skills[slot]);
		// An entry with just an id gets level 0, and numbers after the second are dropped.
		idAndLevel.resize(2);
		skills.push_back(
			{.id = idAndLevel[0], .level = uint8_t(idAndLevel[1]), .activated = 1, .seq = uint8_t(slot + 1)});
	}
	return skills;
}

void BattleRun::openResultFile(const std::string &kind, const std::string &header)
{
	const std::tm now = the<WallClock>().localTime();
	char date[32];
	// The text has 15 characters and a terminating zero, which fit into the buffer.
	std::strftime(date, sizeof date, "%Y%m%d_%H%M%S", &now);
	// Assigning a new stream closes the file of an earlier run, if one was open.
	results = std::ofstream(the<Files>().writablePath() + kind + "_result_" + date + ".csv");
	if(!header.empty())
		writeResult(header);
}

void BattleRun::writeResult(const std::string &result)
{
	// std::endl flushes the stream; a plain newline could leave the line in the buffer.
	results << result << std::endl;
}

void BattleRun::attachHPBar(Obj &fighter)
{
	constexpr Vec2 POSITION{0, 280};
	constexpr Size SCALE{0.3, 0.6};
	attachLifeBar(fighter, POSITION, SCALE);
}

void BattleRun::showEndAlert()
{
	if(!the<Theatre>().stage()) // a run with wrong settings ends before it has created the game's stage
		the<Theatre>().showStage(std::make_shared<Stage>());
	showAlert(AlertOK{.content = "测试结束", .inFights = true, .okCallback = [] { the<GameMgr>().quit(); }});
}
