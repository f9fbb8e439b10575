/*
 * Measures a battle on the server side alone, without a client or drawing. The setup creates the
 * roles, sends the division into teams to the host, and only then lets each fighter join and hands
 * it to a bot. The timed loop advances the clock by one frame and updates the battle, while two
 * handlers count hits and deaths.
 */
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
	constexpr double INDESTRUCTIBLE = 1e4; // health factor of the flags, so that none is destroyed
	const Runtime run;

	the<Files>().setSearchPaths({SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/", SOURCE_ROOT "/res/armature/"});
	the<Log>().onConsoleLine = [](const std::string &) {};
	the<WallClock>().setTime(1700000000);
	const auto server = startGameServer();
	server->newRoleLevel = 40;
	const auto battle = std::make_shared<Battle>(*server, ObjId(TEAM_3V3_SCENE_ID),
												 Battle::FoeFactors{.life = INDESTRUCTIBLE, .attack = 1});

	std::vector<std::shared_ptr<Player>> fighters;
	SetFlagBattleTeams teams;
	for(int i = 0; i < FIGHTERS; i++) {
		const auto fighter = server->createRole("bench", "侠士" + std::to_string(i), 1 + i % 3, 1 + i % 2);
		// Even indices go to the red team, odd ones to the blue, three each.
		auto &team = i % 2 ? teams.blue_team_info : teams.red_team_info;
		team.team_members.push_back({.player_id = fighter->id});
		fighters.push_back(fighter);
	}
	battle->sendToHost(teams);

	int deaths = 0, hits = 0;
	battle->on<FighterDied>([&](const FighterDied &) { deaths++; });
	battle->on<FighterLifeChanged>([&](const FighterLifeChanged &) { hits++; });

	for(auto &fighter : fighters) {
		recalculateAttributes(*fighter);
		DATA_SCENE_USER user = makeSceneUser(*fighter);
		// The remainder of the id picks one of six places from 500 to 1250: an id of 15 gives 500
		// + 150 * 3 = 950.
		user.x = 500 + 150 * int(fighter->id.value() % FIGHTERS);
		user.y = 100;
		// Taken after the recalculation above, so the fighter enters with its current attributes.
		user.battle_attr = fighter->role.ba;
		battle->join(user);
		battle->activateBot(fighter->id, skillsOf(*fighter));
	}

	for(auto _ : state) {
		the<WallClock>().advance(FRAME);
		battle->update();
	}
	// Simulated seconds per measured second: if the 300 simulated seconds take 3, the counter
	// shows 100.
	state.counters["battles at once"] = benchmark::Counter(state.iterations() * FRAME, benchmark::Counter::kIsRate);
	state.counters["hits"] = hits;
	state.counters["deaths"] = deaths;
}
// The fixed count makes the five minutes: 9,000 frames of 1/30 s.
BENCHMARK(sixFightForFlags)->Iterations(9000)->Unit(benchmark::kMicrosecond);
}
