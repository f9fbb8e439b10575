/*
 * Runs the tower on the TowerClimb data of each player, where `floor` is the next floor to clear
 * and `highest` the best one so far. A fight goes from enterFloor to completeFloor, linked by
 * `inFight`, and a win moves both numbers up. A reset only puts `floor` back to 1, and the gap up
 * to `highest` is what a sweep can collect. Sweeps advance on player ticks or all at once, and
 * their rewards pile up in `sweepRewards` until they are claimed.
 */
#include "gameserver/Tower.h"
#include "config/tables/TowerCfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_12.h"

// The tower: the players' progress and ranking, and sweeps, which collect the usual rewards of cleared floors again.
namespace {
// Returns a reference into today's data, so that resetTower can count it down directly.
uint8_t &remainingResets(Player &player)
{
	return player.dailyData<ModeTimes>().remaining[FunctionIDS::Tower];
}

std::vector<DATA_REWARD_ITEM> usualRewards(const Player &player, int floor)
{
	const TowerFloorRow *row = table<TowerCfg>().get(floor);
	return row ? rewardsForCareer(row->reward, player.role.ga.career) : std::vector<DATA_REWARD_ITEM>();
}

// Some floors have a special reward. Each victory brings it, as the client announces, but a sweep doesn't.
std::vector<DATA_REWARD_ITEM> specialRewards(const Player &player, int floor)
{
	const TowerFloorRow *row = table<TowerCfg>().get(floor);
	return row ? rewardsForCareer(row->spec_reward, player.role.ga.career) : std::vector<DATA_REWARD_ITEM>();
}

// ---------------------------------------------------------------- state and ranking

// The highest cleared floor. For bots it is calculated from their level.
int highestFloor(Player &player)
{
	const int clearedFloor = player.data<TowerClimb>().highest;
	if(isHuman(player))
		return clearedFloor;

	constexpr int FIRST_LEVEL = 12; // the hero level that opens the tower
	// A bot of level 32 gets (32 - 12) * 3 / 5 = floor 12. The division rounds down, so level 13
	// still gives 0, and the clamp catches levels below 12.
	const int floorForLevel = (player.role.ga.lv - FIRST_LEVEL) * 3 / 5;
	return std::max(clearedFloor, std::clamp(floorForLevel, 0, table<TowerCfg>().getTowerFloors()));
}

std::vector<DATA_TOWER_RANK> makeTowerRanking(Player &player)
{
	auto everybody = bots(player.server);
	for(auto &human : humanPlayers(player.server))
		everybody.push_back(human);

	std::vector<DATA_TOWER_RANK> ranking;
	for(auto &climber : everybody) {
		const auto &role = climber->role.ga;
		const int highest = highestFloor(*climber);
		// Whoever has cleared nothing is left out of the ranking; makeTowerState then reports rank
		// 0.
		if(highest)
			ranking.push_back({.player_id = climber->id,
							   .player_name = role.name,
							   .player_career = role.career,
							   .player_lv = role.lv,
							   .max_barrier = highest});
	}
	// The sort is stable and bots were added first, so a bot stays ahead of a human with the same
	// floor. Ranks are consecutive even then.
	std::ranges::stable_sort(ranking, std::greater(), &DATA_TOWER_RANK::max_barrier);
	for(size_t i = 0; i < ranking.size(); i++)
		ranking[i].rank = i + 1;
	return ranking;
}

TowerState makeTowerState(Player &player)
{
	const auto &climb = player.data<TowerClimb>();
	const auto ranking = makeTowerRanking(player);
	const auto ownRow = std::ranges::find(ranking, player.id, &DATA_TOWER_RANK::player_id);
	return {.cur_barrier = int16_t(climb.floor),
			.max_barrier = int16_t(climb.highest),
			.remain_reset_times = remainingResets(player),
			.my_power = player.role.ba.power,
			.sweep_status = climb.isSweeping(),
			.sweep_remain_time = int16_t(secondsUntil(climb.floorSweepEnds)),
			.has_reward = !climb.sweepRewards.empty(),
			.total_rewards = climb.sweepRewards,
			.rank = ranking,
			.my_rank = ownRow == ranking.end() ? 0 : ownRow->rank};
}

// ---------------------------------------------------------------- climbing

// Returns 0, or the reason why the player can't enter the floor.
uint8_t refusalToEnter(const TowerClimb &climb, int floor)
{
	enum Refusal : uint8_t { NOT_REACHED = 1, SWEEPING, ALREADY_AT_TOP };
	// Winning on the last floor leaves `floor` one past the table, so a missing row is taken as
	// the top. This is checked first, hence any unknown floor gets the same answer.
	if(!table<TowerCfg>().get(floor))
		return ALREADY_AT_TOP;
	if(climb.isSweeping())
		return SWEEPING;
	return floor == climb.floor ? 0 : NOT_REACHED;
}

void enterFloor(Player &player, const EnterTowerFloor &request)
{
	auto &climb = player.data<TowerClimb>();
	if(const uint8_t refusal = refusalToEnter(climb, request.barrier_id)) {
		player.push(TowerFloorEntered{refusal});
		return;
	}

	// Stays set if the fight is lost, so a later attempt simply sets it again. The daily task
	// counts the attempt, not the victory.
	climb.inFight = true;
	countDailyTaskProgress(player, FunctionIDS::Tower);

	const auto rivals = bots(player.server); // never empty
	// Only bots whose highest floor is strictly below the requested one count. With 7 of 30 such
	// bots, the client gets 700 / 30 = 23 percent.
	const int surpassedRivals =
		std::ranges::count_if(rivals, [&](auto &rival) { return highestFloor(*rival) < request.barrier_id; });
	player.push(TowerPercentSurpassed{int16_t(100 * surpassedRivals / std::ssize(rivals))});
	player.push(TowerFloorEntered{});
	// The row exists, because refusalToEnter has checked that the requested floor is in the table
	// and equals climb.floor.
	enterScene(player, ObjId(table<TowerCfg>().get(climb.floor)->scene_id));
}

// Gives the reward of the current floor. On the top floor the client sends this request twice, so only the first
// counts.
TowerFloorWon completeFloor(Player &player, const ReportTowerFloorWon &)
{
	auto &climb = player.data<TowerClimb>();
	if(!climb.inFight)
		return {};

	climb.inFight = false;
	// Both rewards and `highest` depend on the floor just won, so `floor` may only move on after
	// them.
	giveRewards(player, usualRewards(player, climb.floor));
	giveRewards(player, specialRewards(player, climb.floor));
	climb.highest = std::max(climb.highest, climb.floor);
	climb.floor++;
	return {};
}

TowerReset resetTower(Player &player, const ResetTower &)
{
	enum Refusal : uint8_t { NO_RESETS_LEFT = 1, SWEEPING, ON_FIRST_FLOOR, UNCLAIMED_REWARDS };
	auto &climb = player.data<TowerClimb>();
	if(!remainingResets(player))
		return {NO_RESETS_LEFT};
	if(climb.isSweeping())
		return {SWEEPING};
	if(climb.floor == 1)
		return {ON_FIRST_FLOOR};
	// Rewards have to be claimed first, so those of two rounds never mix.
	if(!climb.sweepRewards.empty())
		return {UNCLAIMED_REWARDS};

	remainingResets(player)--;
	climb.floor = 1;
	return {};
}

// ---------------------------------------------------------------- sweeps

int sweepSecondsPerFloor(const Player &player)
{
	constexpr int FAST_SWEEP_VIP = 9;
	return player.role.ga.vip >= FAST_SWEEP_VIP ? 1 : 30;
}

// Leaves the timer to the callers, which also make sure that the floor isn't above `highest`.
void sweepFloor(Player &player)
{
	auto &climb = player.data<TowerClimb>();
	mergeRewards(climb.sweepRewards, usualRewards(player, climb.floor));
	climb.floor++;
}

TowerSweepStarted startSweep(Player &player, const StartTowerSweep &)
{
	enum Refusal : uint8_t { NOTHING_TO_SWEEP = 1, ALREADY_SWEEPING, UNCLAIMED_REWARDS };
	auto &climb = player.data<TowerClimb>();
	// For example, with `highest` at 20 there is nothing to sweep on floor 21, but after a reset
	// to floor 1 there are 20 floors.
	if(climb.floor > climb.highest)
		return {NOTHING_TO_SWEEP};
	if(climb.isSweeping())
		return {ALREADY_SWEEPING};
	if(!climb.sweepRewards.empty())
		return {UNCLAIMED_REWARDS};

	// Only the first floor is timed here; updateSweep sets the end of each following one.
	climb.floorSweepEnds = now() + sweepSecondsPerFloor(player);
	return {};
}

void updateSweep(Player &player)
{
	constexpr uint8_t ENDED = 1; // the client ignores other values
	auto &climb = player.data<TowerClimb>();
	// A loop, because several floors may have ended since the last tick. The next end is added to
	// the previous one instead of now(), so no time is lost: at 30 seconds per floor, a tick 95
	// seconds after the start collects three floors, and the fourth ends at 120.
	while(climb.isSweeping() && climb.floorSweepEnds <= now()) {
		sweepFloor(player);
		if(climb.floor <= climb.highest)
			climb.floorSweepEnds += sweepSecondsPerFloor(player);
		else {
			climb.floorSweepEnds = 0;
			player.push(TowerSweepEnded{ENDED, int16_t(climb.floor)});
		}
	}
}

// The floor in progress brings nothing and stays the current one. Rewards of the floors before it
// can still be claimed.
TowerSweepStopped stopSweep(Player &player, const StopTowerSweep &)
{
	auto &climb = player.data<TowerClimb>();
	climb.floorSweepEnds = 0;
	return {.cur_barrier = int16_t(climb.floor)};
}

// Sweeps all remaining floors, also if a sweep is running.
TowerSweptAtOnce finishSweep(Player &player, const SweepTowerAtOnce &)
{
	enum Refusal : uint8_t { NOTHING_TO_SWEEP = 2, UNCLAIMED_REWARDS = 4 };
	auto &climb = player.data<TowerClimb>();
	// Rewards collected by a sweep that is still running are no obstacle, since the remaining
	// floors just add to them.
	const bool hasRewardsOfAnEarlierSweep = !climb.isSweeping() && !climb.sweepRewards.empty();
	if(hasRewardsOfAnEarlierSweep)
		return {UNCLAIMED_REWARDS, int16_t(climb.floor)};
	if(climb.floor > climb.highest)
		return {NOTHING_TO_SWEEP, int16_t(climb.floor)};

	climb.floorSweepEnds = 0;
	while(climb.floor <= climb.highest)
		sweepFloor(player);
	return {.cur_barrier = int16_t(climb.floor)};
}

TowerSweepRewardsClaimed claimSweepRewards(Player &player, const ClaimTowerSweepRewards &)
{
	enum Refusal : uint8_t { NO_REWARDS = 1 };
	// Empties the list before giving anything, so a repeated claim finds nothing. During a sweep
	// this pays out the floors collected so far, and the sweep goes on.
	const auto rewards = std::exchange(player.data<TowerClimb>().sweepRewards, {});
	if(rewards.empty())
		return {NO_REWARDS};

	giveRewards(player, rewards);
	return {.reward_items = rewards};
}

const Kept climb("tower", [](Player &player, Archive &archive) {
	auto &climb = player.data<TowerClimb>();
	// `inFight` isn't saved, so a victory only counts if the floor was entered since the player's
	// data was loaded.
	archive(climb.floor, climb.highest, climb.sweepRewards, climb.floorSweepEnds);
});

const Feature tower([](GameServer &server) {
	server.callOnPlayerTick(updateSweep);
	answerAndUpdateDaily<RequestTowerState>(server, makeTowerState);
	server.answer<EnterTowerFloor>(enterFloor);
	server.answer<ReportTowerFloorWon>(completeFloor);
	server.answer<ResetTower>(resetTower);
	server.answer<StartTowerSweep>(startSweep);
	server.answer<StopTowerSweep>(stopSweep);
	server.answer<SweepTowerAtOnce>(finishSweep);
	server.answer<ClaimTowerSweepRewards>(claimSweepRewards);
});
}
