#pragma once
#include "config/tables/CaseFighter.h"
#include "features/skill/SkillController.h"
#include "net/ObjId.h"
#include <fstream>

class Obj;

// What battles without a player share. They need no server: the hero is made from a table, scenes let him in by
// themselves, and each result is a line of a file.
class BattleRun {
public:
	static constexpr int64_t HERO = 100001; // his player id

	virtual ~BattleRun() = default;

protected:
	BattleRun() = default;

	static void prepare(std::initializer_list<const char *> sheets); // loads all design tables
	static void makeHero(const std::string &name, const CaseFighter &as, int64_t id = HERO);
	static std::vector<SkillInfo> skillsOf(const CaseFighter &fighter); // each in its slot

	void openResults(const std::string &kind, const std::string &header); // "sanity": sanity_result_DATE.csv
	void write(const std::string &result); // at once, so a run that stops early keeps it

	// Shows how much life he has, over his head.
	static void attachHPBar(Obj &fighter);

	static void end(); // an alert; its button quits
private:
	std::ofstream results;
};
