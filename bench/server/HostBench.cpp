#include "core/Enums.h"
#include "core/Log.h"
#include "core/WallClock.h"
#include "engine/Files.h"
#include "gameserver/Battle.h"
#include "gameserver/InMemory.h"
#include "gameserver/Skills.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_24.h"
#include <benchmark/benchmark.h>

namespace {
constexpr double FRAME = 1 / 30.0;

// Five minutes of the battle for flags with six automatic fighters. The counter "battles at once" tells how many such
// battles one core can run.
void sixFightForFlags(benchmark::State &state)
{
	constexpr int FIGHTERS = 6;
	constexpr double ENDLESS = 1e4; // health factor of the flags, so that none is destroyed
	const Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/", SOURCE_ROOT "/res/armature/"});
	the<Log>().onConsoleLine = [](const std::string &) {};
	the<WallClock>().setTime(1700000000);
	const auto server = startGameServer();
	server->newRoleLevel = 40;
	const auto battle =
		std::make_shared<Battle>(*server, ObjId(TEAM_3V3_SCENE_ID), Battle::FoeFactors{.life = ENDLESS, .attack = 1});
	std::vector<std::shared_ptr<Player>> fighters;
	SetFlagBattleTeams teams;
	for(int i = 0; i < FIGHTERS; i++) {
		fighters.push_back(server->createRole("bench", "侠士" + std::to_string(i), 1 + i % 3, 1 + i % 2));
		(i % 2 ? teams.blue_team_info : teams.red_team_info).team_members.push_back({.player_id = fighters[i]->id});
	}
	battle->sendToHost(teams);
	int falls = 0, blows = 0;
	battle->on<FighterDied>([&](const FighterDied &) { falls++; });
	battle->on<FighterLifeChanged>([&](const FighterLifeChanged &) { blows++; });
	for(auto &it : fighters) {
		recalculateAttributes(*it);
		DATA_SCENE_USER user = makeSceneUser(*it);
		user.x = 500 + 150 * int(it->id.value() % FIGHTERS);
		user.y = 100;
		user.battle_attr = it->role.ba;
		battle->join(user);
		battle->activateBot(it->id, skillsOf(*it));
	}
	for(auto _ : state) {
		the<WallClock>().advance(FRAME);
		battle->update();
	}
	state.counters["battles at once"] = benchmark::Counter(state.iterations() * FRAME, benchmark::Counter::kIsRate);
	state.counters["blows"] = blows;
	state.counters["falls"] = falls;
}
BENCHMARK(sixFightForFlags)->Iterations(9000)->Unit(benchmark::kMicrosecond);
}
