#include "gameserver/Tower.h"
#include "config/tables/TowerCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_12.h"

// The tower: the players' progress and ranking, and sweeps, which collect the rewards of cleared floors again.
namespace {
enum Refusal : uint8_t {
	NO_RESETS = 1,
	NOT_HIS = 1,
	NOTHING_THERE = 1,
	NOTHING_TO_SWEEP,
	ON_THE_FIRST,
	AT_THE_TOP = 3,
	TAKE_IT_FIRST,
	SWEEPS = 2,
	OTHERS_FIRST
};

std::vector<DATA_REWARD_ITEM> floorRewards(const Player &player, int floor)
{
	const TowerFloorRow *row = table<TowerCfg>().get(floor);
	if(!row)
		return {};
	auto all = rewardsForCareer(row->reward, player.role.ga.career);
	for(auto &item : rewardsForCareer(row->spec_reward, player.role.ga.career))
		all.push_back(item);
	return all;
}

// The highest cleared floor. For bots it is calculated from their level.
int highestFloor(Player &player)
{
	constexpr int OPENS = 12;
	const int climbed = player.data<TowerClimb>().highest;
	const int able = std::clamp((player.role.ga.lv - OPENS) * 3 / 5, 0, table<TowerCfg>().getTowerFloors());
	return isHuman(player) ? climbed : std::max(climbed, able);
}

std::vector<DATA_TOWER_RANK> ranking(Player &player)
{
	std::vector<DATA_TOWER_RANK> all;
	auto everybody = bots(player.server);
	for(auto &it : humanPlayers(player.server))
		everybody.push_back(it);
	for(auto &it : everybody) {
		const auto &role = it->role.ga;
		if(const int highest = highestFloor(*it))
			all.push_back({.player_id = it->id,
						   .player_name = role.name,
						   .player_career = role.career,
						   .player_lv = role.lv,
						   .max_barrier = highest});
	}
	std::ranges::stable_sort(all, std::greater(), &DATA_TOWER_RANK::max_barrier);
	for(size_t i = 0; i < all.size(); i++)
		all[i].rank = i + 1;
	return all;
}

TowerState makeTowerInfo(Player &player)
{
	const auto &climb = player.data<TowerClimb>();
	const auto ranks = ranking(player);
	const auto own = std::ranges::find(ranks, player.id, &DATA_TOWER_RANK::player_id);
	return {.cur_barrier = int16_t(climb.floor),
			.max_barrier = int16_t(climb.highest),
			.remain_reset_times = player.dailyData<ModeTimes>().remaining[FunctionIDS::Tower],
			.my_power = player.role.ba.power,
			.sweep_status = climb.floorSweptAt > 0,
			.sweep_remain_time = int16_t(secondsUntil(climb.floorSweptAt)),
			.has_reward = !climb.sweepRewards.empty(),
			.total_rewards = climb.sweepRewards,
			.rank = ranks,
			.my_rank = own == ranks.end() ? 0 : own->rank};
}

void enterFloor(Player &player, int floor)
{
	auto &climb = player.data<TowerClimb>();
	const TowerFloorRow *row = table<TowerCfg>().get(floor);
	if(!row || floor != climb.floor || climb.floorSweptAt > 0)
		return player.push(TowerFloorEntered{uint8_t(!row ? AT_THE_TOP : climb.floorSweptAt > 0 ? SWEEPS : NOT_HIS)});
	climb.inFight = true;
	countDailyTaskProgress(player, FunctionIDS::Tower);
	const auto all = bots(player.server);
	const int below = std::ranges::count_if(all, [&](auto &it) { return highestFloor(*it) < floor; });
	player.push(TowerPercentSurpassed{int16_t(100 * below / std::ssize(all))});
	player.push(TowerFloorEntered{});
	enterScene(player, ObjId(row->scene_id));
}

// Gives the reward of the current floor. On the top floor the client sends this request twice, so only the first
// counts.
void completeFloor(Player &player)
{
	auto &climb = player.data<TowerClimb>();
	if(!std::exchange(climb.inFight, false))
		return;
	giveRewards(player, floorRewards(player, climb.floor));
	climb.highest = std::max(climb.highest, climb.floor++);
}

int sweepSecondsPerFloor(const Player &player)
{
	constexpr int QUICK_VIP = 9;
	return player.role.ga.vip >= QUICK_VIP ? 1 : 30;
}

void sweepFloor(Player &player)
{
	auto &climb = player.data<TowerClimb>();
	mergeRewards(climb.sweepRewards, floorRewards(player, climb.floor++));
}

TowerSweepStarted startSweep(Player &player)
{
	auto &climb = player.data<TowerClimb>();
	if(climb.floor > climb.highest || climb.floorSweptAt > 0 || !climb.sweepRewards.empty())
		return {uint8_t(climb.floor > climb.highest ? NOTHING_THERE : climb.floorSweptAt > 0 ? SWEEPS : OTHERS_FIRST)};
	climb.floorSweptAt = the<WallClock>().now() + sweepSecondsPerFloor(player);
	return {};
}

void updateSweep(Player &player)
{
	auto &climb = player.data<TowerClimb>();
	while(climb.floorSweptAt > 0 && climb.floorSweptAt <= the<WallClock>().now()) {
		sweepFloor(player);
		climb.floorSweptAt = climb.floor > climb.highest ? 0 : climb.floorSweptAt + sweepSecondsPerFloor(player);
		if(!climb.floorSweptAt)
			player.push(TowerSweepEnded{1, int16_t(climb.floor)});
	}
}

const Kept climb("tower", [](Player &player, Archive &chest) {
	auto &its = player.data<TowerClimb>();
	chest(its.floor, its.highest, its.sweepRewards, its.floorSweptAt);
});

const Feature tower([](GameServer &server) {
	server.callOnPlayerTick(updateSweep);
	server.answer<StartTowerSweep>([](Player &player, const StartTowerSweep &) { return startSweep(player); });
	server.answer<StopTowerSweep>([](Player &player, const StopTowerSweep &) {
		auto &his = player.data<TowerClimb>();
		his.floorSweptAt = 0;
		return TowerSweepStopped{0, int16_t(his.floor)};
	});
	answerAndUpdateDaily<RequestTowerState>(server, makeTowerInfo);
	server.answer<ResetTower>([](Player &player, const ResetTower &) {
		auto &his = player.data<TowerClimb>();
		auto &left = player.dailyData<ModeTimes>().remaining[FunctionIDS::Tower];
		if(!left || his.floor == 1 || !his.sweepRewards.empty())
			return TowerReset{uint8_t(!left ? NO_RESETS : his.floor == 1 ? ON_THE_FIRST : TAKE_IT_FIRST)};
		left--;
		his.floor = 1;
		return TowerReset{};
	});
	server.answer<EnterTowerFloor>(
		[](Player &player, const EnterTowerFloor &asked) { enterFloor(player, asked.barrier_id); });
	server.answer<ReportTowerFloorWon>([](Player &player, const ReportTowerFloorWon &) {
		completeFloor(player);
		return TowerFloorWon{};
	});
	server.answer<ClaimTowerSweepRewards>([](Player &player, const ClaimTowerSweepRewards &) {
		const auto basket = std::exchange(player.data<TowerClimb>().sweepRewards, {});
		giveRewards(player, basket);
		return TowerSweepRewardsClaimed{uint8_t(basket.empty() ? NOTHING_THERE : 0), basket};
	});
	server.answer<SweepTowerAtOnce>([](Player &player, const SweepTowerAtOnce &) {
		auto &his = player.data<TowerClimb>();
		if(his.floor > his.highest || (!his.sweepRewards.empty() && !his.floorSweptAt))
			return TowerSweptAtOnce{uint8_t(his.sweepRewards.empty() ? NOTHING_TO_SWEEP : TAKE_IT_FIRST),
									int16_t(his.floor)};
		his.floorSweptAt = 0;
		while(his.floor <= his.highest)
			sweepFloor(player);
		return TowerSweptAtOnce{0, int16_t(his.floor)};
	});
});
}
