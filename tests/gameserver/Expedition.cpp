#include "gameserver/Expedition.h"
#include "config/tables/ExpeditionCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Enums.h"
#include "gameserver/Generals.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include <cmath>

// The generals' expedition. Wounds on both sides last until the player resets the expedition.
namespace {
constexpr int SWEEPS_FROM_VIP = 7;

namespace Challenge {
enum { CLOSED = 1, PASSED, FALLEN, WRONG };
}
namespace Reset {
enum { NO_TIMES = 1, NOT_BEGUN, BOX_WAITS };
}
namespace Box {
enum { NOT_PASSED = 1, OPENED, NONE = 4 };
}
namespace Sweep {
enum { NO_VIP = 1, NOTHING };
}

struct ResetsToday {
	int left = 1;
};

int nextExpeditionBarrier(Player &player)
{
	return 1 +
		   std::ranges::count_if(player.data<ExpeditionState>().barriers, [](auto &it) { return it.second.box != 0; });
}

bool hasUnopenedBox(Player &player)
{
	return std::ranges::any_of(player.data<ExpeditionState>().barriers, [](auto &it) {
		return it.second.box == ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
	});
}

// The last barrier that can be swept, 0 for none. Only barriers passed before the last reset can be swept.
int lastSweepableBarrier(Player &player)
{
	const auto &passed = player.data<ExpeditionState>().everPassed;
	const int last = passed.empty() ? 0 : *passed.rbegin();
	return last >= nextExpeditionBarrier(player) ? last : 0;
}

// Besides its fixed rewards, a barrier's box contains one of these, chosen at random.
std::vector<DATA_REWARD_ITEM> possibleBoxRewards(int barrier)
{
	const bool far = barrier > 5;
	return {{RewardType::eGoods, far ? 2 : 1, 87010001},
			{RewardType::eGoods, 1, 87010002},
			{RewardType::eGoods, far ? 1 : 3, far ? 87020002 : 87020001},
			{RewardType::eGoods, 2, 91170001},
			{RewardType::eGoods, 1, 89020001},
			{RewardType::eCoin, 1000 + 200 * barrier, 0},
			{RewardType::eGold, 2 + barrier / 2, 0}};
}

int64_t remainingLife(const ExpeditionState &expedition, const DATA_GENERAL_INFO &general)
{
	const auto it = expedition.wounds.find(general.base_id);
	return it == expedition.wounds.end() ? general.ba.hpLim : std::ceil(it->second.remainingShare * general.ba.hpLim);
}

int generalSkillCooldown(const ExpeditionState &expedition, int general)
{
	const auto it = expedition.wounds.find(general);
	return it == expedition.wounds.end() ? 0 : it->second.skillCooldown;
}

int64_t remainingLife(const ExpeditionState &expedition, int barrier, const MonsterRow &defender)
{
	const auto it = expedition.barriers.find(barrier);
	if(it == expedition.barriers.end() || !it->second.defenderLife.contains(defender.id))
		return defender.hpLim;
	return it->second.defenderLife.at(defender.id);
}

ExpeditionProgress makeExpeditionInfo(Player &player)
{
	auto &expedition = player.data<ExpeditionState>();
	ExpeditionProgress message{.reset_times = uint8_t(player.dailyData<ResetsToday>().left),
							   .default_attackers = expedition.lastTeam,
							   .max_sweep_barrier = lastSweepableBarrier(player)};
	for(auto &[id, general] : player.data<Generals>().owned)
		message.general_hp_info.push_back(
			{id, remainingLife(expedition, general), generalSkillCooldown(expedition, id)});
	for(auto &[id, row] : table<ExpeditionCfg>().all()) {
		const auto &barrier = expedition.barriers[id];
		DATA_EXPEDITION_BARRIER_INFO info{.barrier_id = id,
										  .reward_state = barrier.box,
										  .rand_rewards =
											  barrier.box ? std::vector{barrier.randomReward} : possibleBoxRewards(id),
										  .first_pass_reward_taken = expedition.everPassed.contains(id)};
		for(int monster : row.mons)
			if(const MonsterRow *defender = table<MonsterCfg>().get(monster))
				info.defender_hp_info.push_back({monster, remainingLife(expedition, id, *defender), 0});
		message.barrier_info.push_back(info);
	}
	return message;
}

int refusalToChallenge(Player &player, const ChallengeExpeditionBarrier &asked)
{
	constexpr size_t TEAM = 3;
	const int now = nextExpeditionBarrier(player);
	if(asked.barrier_id != now || !table<ExpeditionCfg>().get(now))
		return asked.barrier_id < now ? Challenge::PASSED : Challenge::CLOSED;
	const auto &won = player.data<Generals>().owned;
	const std::set<int> team(asked.general_list.begin(), asked.general_list.end());
	if(team.empty() || team.size() != asked.general_list.size() || team.size() > TEAM ||
	   !std::ranges::all_of(team, [&](int id) { return won.contains(id); }))
		return Challenge::WRONG;
	const auto fell = [&](int id) { return remainingLife(player.data<ExpeditionState>(), won.at(id)) <= 0; };
	return std::ranges::any_of(team, fell) ? Challenge::FALLEN : 0;
}

void startExpeditionFight(Player &player, const ChallengeExpeditionBarrier &asked)
{
	auto &expedition = player.data<ExpeditionState>();
	if(const int no = refusalToChallenge(player, asked))
		return player.push(ExpeditionBarrierChallenged{uint8_t(no)});
	const ExpeditionRow &row = *table<ExpeditionCfg>().get(asked.barrier_id);
	ExpeditionBarrierChallenged reply{.rand_rewards = possibleBoxRewards(row.id)};
	for(int id : asked.general_list) {
		const auto &general = player.data<Generals>().owned[id];
		reply.general_battle_info.push_back({id, generalSkillCooldown(expedition, id), general.ba});
		reply.general_battle_info.back().ba.hp = remainingLife(expedition, general);
	}
	for(int monster : row.mons) {
		const MonsterRow &defender = *table<MonsterCfg>().get(monster);
		DATA_BATTLE_ATTR ba;
		fillAttributeRecord(ba, defender);
		ba.hp = remainingLife(expedition, row.id, defender);
		reply.defender_battle_info.push_back({monster, 0, ba});
	}
	expedition.lastTeam = asked.general_list;
	expedition.currentBarrier = row.id;
	player.push(reply);
	enterScene(player, ObjId(row.scene_id));
}

void passExpeditionBarrier(Player &player, int barrier)
{
	auto &barrierState = player.data<ExpeditionState>().barriers[barrier];
	const auto all = possibleBoxRewards(barrier);
	barrierState.box = ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
	barrierState.randomReward = all[(barrier * 3 + player.data<ExpeditionState>().everPassed.size()) % all.size()];
	countDailyTaskProgress(player, FunctionIDS::Expedition);
}

void onExpeditionFightEnded(Player &player, const ReportExpeditionFight &report)
{
	auto &expedition = player.data<ExpeditionState>();
	const int barrier = std::exchange(expedition.currentBarrier, 0);
	if(!barrier)
		return;
	for(auto &it : report.general_hp_info)
		if(const auto general = player.data<Generals>().owned.find(it.id);
		   general != player.data<Generals>().owned.end())
			expedition.wounds[it.id] = {std::clamp(double(it.hp) / general->second.ba.hpLim, 0.0, 1.0), it.cd};
	std::erase_if(expedition.lastTeam, [&](int id) { return expedition.wounds[id].remainingShare <= 0; });
	auto &left = expedition.barriers[barrier].defenderLife;
	for(auto &it : report.defender_hp_info)
		left[it.id] = it.hp;
	if(std::ranges::all_of(table<ExpeditionCfg>().get(barrier)->mons,
						   [&](int id) { return left.contains(id) && left[id] <= 0; }))
		passExpeditionBarrier(player, barrier);
}

ExpeditionBoxClaimed openExpeditionBox(Player &player, int barrier)
{
	auto &expedition = player.data<ExpeditionState>();
	const ExpeditionRow *row = table<ExpeditionCfg>().get(barrier);
	if(!row)
		return {Box::NONE, barrier};
	auto &barrierState = expedition.barriers[barrier];
	if(barrierState.box != ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE)
		return {uint8_t(barrierState.box ? Box::OPENED : Box::NOT_PASSED), barrier};
	barrierState.box = ExpeditionReward::REWARD_STATE_REWARD_TOKEN;
	const int career = player.role.ga.career;
	auto rewards = rewardsForCareer(row->reward, career);
	if(expedition.everPassed.insert(barrier).second)
		for(auto &item : rewardsForCareer(row->first_pass_reward, career))
			rewards.push_back(item);
	rewards.push_back(barrierState.randomReward);
	giveRewards(player, rewards);
	return {0, barrier, rewards};
}

const Kept march("expedition", [](Player &player, Archive &archive) {
	constexpr double FINE = 1000000; // fractions of the full life are stored as whole millionths
	auto &expedition = player.data<ExpeditionState>();
	archive(expedition.everPassed, expedition.lastTeam);
	archive.serializeKeys(expedition.barriers);
	archive.serializeKeys(expedition.wounds);
	for(auto &[id, barrier] : expedition.barriers) {
		uint8_t box = barrier.box;
		archive(barrier.defenderLife, box, barrier.randomReward);
		barrier.box = ExpeditionReward::Value(box);
	}
	for(auto &[id, wounds] : expedition.wounds) {
		int life = std::ceil(wounds.remainingShare * FINE);
		archive(life, wounds.skillCooldown);
		wounds.remainingShare = life / FINE;
	}
});

const Kept resets("expeditionResets", serializeToday<ResetsToday, &ResetsToday::left>);

const Feature expedition([](GameServer &server) {
	answerAndUpdateDaily<RequestExpeditionProgress>(server, makeExpeditionInfo);
	server.answer<ResetExpedition>([](Player &player, const ResetExpedition &) {
		auto &expedition = player.data<ExpeditionState>();
		int &left = player.dailyData<ResetsToday>().left;
		const bool begun = nextExpeditionBarrier(player) > 1 || !expedition.wounds.empty();
		const int no = !left					? Reset::NO_TIMES
					   : !begun					? Reset::NOT_BEGUN
					   : hasUnopenedBox(player) ? Reset::BOX_WAITS
												: 0;
		if(no)
			return ExpeditionReset{uint8_t(no)};
		left--;
		expedition = {.everPassed = expedition.everPassed, .lastTeam = expedition.lastTeam};
		return ExpeditionReset{0, lastSweepableBarrier(player)};
	});
	server.answer<ChallengeExpeditionBarrier>(startExpeditionFight);
	server.answer<ReportExpeditionFight>(onExpeditionFightEnded);
	server.answer<ClaimExpeditionBox>(
		[](Player &player, const ClaimExpeditionBox &asked) { return openExpeditionBox(player, asked.barrier_id); });
	server.answer<SweepExpedition>([](Player &player, const SweepExpedition &) {
		const int last = lastSweepableBarrier(player);
		const int no = player.role.ga.vip < SWEEPS_FROM_VIP ? Sweep::NO_VIP : !last ? Sweep::NOTHING : 0;
		for(int barrier = nextExpeditionBarrier(player); !no && barrier <= last; barrier++)
			passExpeditionBarrier(player, barrier);
		return ExpeditionSwept{uint8_t(no)};
	});
});
}
