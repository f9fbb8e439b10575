/*
 * Reads the fighters for the battle simulators from three ini files into maps by id. Each row type
 * combines its own keys with those that listFighterFields adds for a CaseFighter.
 */
#include "config/tables/SimulatorCfg.h"

template <class Fields> void fields(Fields &key, ArenaCase &row)
{
	key.rowId(row.id);
	key("repeat_times", row.repeat_times);
	// A duel has two fighters in one row, so CaseSide tells listFighterFields which one it
	// handles.
	listFighterFields(key, row.attacker, CaseSide::attacker);
	listFighterFields(key, row.defender, CaseSide::defender);
}

template <class Fields> void fields(Fields &key, WorldbossRole &row)
{
	key.rowId(row.id);
	listFighterFields(key, row.role);
}

template <class Fields> void fields(Fields &key, GeneralSimRow &row)
{
	key.rowId(row.id);
	key("monId", row.monId);
	key("active_skill", row.active_skill);
	listFighterFields(key, row.general);
}

void SimulatorCfg::load()
{
	arena_test_cases = readMap<ArenaCase>("ini/base_arena_simulator_case.ini");
	worldboss_roles = readMap<WorldbossRole>("ini/base_worldboss_simulator_role.ini");
	general_sim_data = readMap<GeneralSimRow>("ini/base_general_simulator.ini");
}
