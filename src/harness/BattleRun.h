#pragma once
#include "config/tables/CaseFighter.h"
#include "features/skill/SkillController.h"
#include "net/ObjId.h"
#include <fstream>

class Obj;

// Base class for battles that run without a player and without a server. The hero's values come from a table. Each
// result is written as one line of a file.
class BattleRun {
public:
	static constexpr int64_t HERO = 100001; // player id of the hero

	virtual ~BattleRun() = default;

protected:
	BattleRun() = default;

	static void loadTablesAndSheets(std::initializer_list<const char *> sheets);
	static void replaceHero(const std::string &name, const CaseFighter &values, int64_t id = HERO);
	static std::vector<SkillInfo> readSkills(const CaseFighter &fighter); // the fighter's skills with their slots

	// Creates a file for the results, for example sanity_result_DATE.csv for the kind "sanity".
	void openResultFile(const std::string &kind, const std::string &header);
	// saved to the file at once, so that no result is lost if the run stops early
	void writeResult(const std::string &result);

	static void attachHPBar(Obj &fighter);

	static void showEndAlert(); // shows an alert with a button that quits the game
private:
	std::ofstream results;
};
