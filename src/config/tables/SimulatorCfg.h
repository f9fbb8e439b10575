#pragma once
#include "config/tables/CaseFighter.h"

struct ArenaCase {
	int id = 0;
	int repeat_times = 0; // number of simulated duels
	CaseFighter attacker, defender;
};

struct WorldbossRole {
	int id = 0;
	CaseFighter role;
};

struct GeneralSimRow {
	int id = 0;
	int monId = 0; // id of the general's row in MonsterCfg
	CaseFighter general;
	int active_skill = 0;
};

// The fighters for the battle simulators. Other runs don't load this table.
class SimulatorCfg : public DesignTable {
public:
	void load() override;
	const ArenaCase *get_arena_test_case(int id) const { return findRow(arena_test_cases, id); }
	const std::map<int, ArenaCase> &get_all_arena_cases() const { return arena_test_cases; }
	const std::map<int, WorldbossRole> &get_all_worldboss_roles() const { return worldboss_roles; }
	const std::map<int, GeneralSimRow> &get_general_sim_data() const { return general_sim_data; }

private:
	std::map<int, ArenaCase> arena_test_cases;
	std::map<int, WorldbossRole> worldboss_roles;
	std::map<int, GeneralSimRow> general_sim_data;
};
