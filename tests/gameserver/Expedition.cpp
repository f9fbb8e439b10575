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

int current(Player &player)
{
	return 1 + std::ranges::count_if(player.its<March>().barriers, [](auto &it) { return it.second.box != 0; });
}

bool boxWaits(Player &player)
{
	return std::ranges::any_of(player.its<March>().barriers, [](auto &it) {
		return it.second.box == ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
	});
}

// The last barrier that can be swept, 0 for none. Only barriers passed before the last reset can be swept.
int sweepable(Player &player)
{
	const auto &passed = player.its<March>().everPassed;
	const int last = passed.empty() ? 0 : *passed.rbegin();
	return last >= current(player) ? last : 0;
}

// The possible random rewards in a barrier's box. It holds one of them besides its fixed rewards.
std::vector<DATA_REWARD_ITEM> spoils(int barrier)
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

int64_t lifeOf(const March &his, const DATA_GENERAL_INFO &general)
{
	const auto it = his.generals.find(general.base_id);
	return it == his.generals.end() ? general.ba.hpLim : std::ceil(it->second.life * general.ba.hpLim);
}

int restOf(const March &his, int general) // cooldown of this general's special skill
{
	const auto it = his.generals.find(general);
	return it == his.generals.end() ? 0 : it->second.cd;
}

int64_t lifeOf(const March &his, int barrier, const MonsterRow &defender)
{
	const auto it = his.barriers.find(barrier);
	if(it == his.barriers.end() || !it->second.life.contains(defender.id))
		return defender.hpLim;
	return it->second.life.at(defender.id);
}

SCMD12580 record(Player &player)
{
	auto &his = player.its<March>();
	SCMD12580 told{.reset_times = uint8_t(player.today<ResetsToday>().left),
				   .default_attackers = his.team,
				   .max_sweep_barrier = sweepable(player)};
	for(auto &[id, general] : player.its<Generals>().won)
		told.general_hp_info.push_back({id, lifeOf(his, general), restOf(his, id)});
	for(auto &[id, row] : table<ExpeditionCfg>().all()) {
		const auto &barrier = his.barriers[id];
		DATA_EXPEDITION_BARRIER_INFO info{.barrier_id = id,
										  .reward_state = barrier.box,
										  .rand_rewards = barrier.box ? std::vector{barrier.found} : spoils(id),
										  .first_pass_reward_taken = his.everPassed.contains(id)};
		for(int monster : row.mons)
			if(const MonsterRow *defender = table<MonsterCfg>().get(monster))
				info.defender_hp_info.push_back({monster, lifeOf(his, id, *defender), 0});
		told.barrier_info.push_back(info);
	}
	return told;
}

int refusal(Player &player, const CCMD12582 &asked)
{
	constexpr size_t TEAM = 3;
	const int now = current(player);
	if(asked.barrier_id != now || !table<ExpeditionCfg>().get(now))
		return asked.barrier_id < now ? Challenge::PASSED : Challenge::CLOSED;
	const auto &won = player.its<Generals>().won;
	const std::set<int> team(asked.general_list.begin(), asked.general_list.end());
	if(team.empty() || team.size() != asked.general_list.size() || team.size() > TEAM ||
	   !std::ranges::all_of(team, [&](int id) { return won.contains(id); }))
		return Challenge::WRONG;
	const auto fell = [&](int id) { return lifeOf(player.its<March>(), won.at(id)) <= 0; };
	return std::ranges::any_of(team, fell) ? Challenge::FALLEN : 0;
}

void challenge(Player &player, const CCMD12582 &asked)
{
	auto &his = player.its<March>();
	if(const int no = refusal(player, asked))
		return player.push(SCMD12582{uint8_t(no)});
	const ExpeditionRow &row = *table<ExpeditionCfg>().get(asked.barrier_id);
	SCMD12582 reply{.rand_rewards = spoils(row.id)};
	for(int id : asked.general_list) {
		const auto &general = player.its<Generals>().won[id];
		reply.general_battle_info.push_back({id, restOf(his, id), general.ba});
		reply.general_battle_info.back().ba.hp = lifeOf(his, general);
	}
	for(int monster : row.mons) {
		const MonsterRow &defender = *table<MonsterCfg>().get(monster);
		DATA_BATTLE_ATTR ba;
		setStrength(ba, defender);
		ba.hp = lifeOf(his, row.id, defender);
		reply.defender_battle_info.push_back({monster, 0, ba});
	}
	his.team = asked.general_list;
	his.fights = row.id;
	player.push(reply);
	enterScene(player, ObjId(row.scene_id));
}

void pass(Player &player, int barrier)
{
	auto &its = player.its<March>().barriers[barrier];
	const auto all = spoils(barrier);
	its.box = ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
	its.found = all[(barrier * 3 + player.its<March>().everPassed.size()) % all.size()];
	everydayTaskDone(player, FunctionIDS::Expedition);
}

void fought(Player &player, const CCMD12583 &told)
{
	auto &his = player.its<March>();
	const int barrier = std::exchange(his.fights, 0);
	if(!barrier)
		return;
	for(auto &it : told.general_hp_info)
		if(const auto general = player.its<Generals>().won.find(it.id); general != player.its<Generals>().won.end())
			his.generals[it.id] = {std::clamp(double(it.hp) / general->second.ba.hpLim, 0.0, 1.0), it.cd};
	std::erase_if(his.team, [&](int id) { return his.generals[id].life <= 0; });
	auto &left = his.barriers[barrier].life;
	for(auto &it : told.defender_hp_info)
		left[it.id] = it.hp;
	if(std::ranges::all_of(table<ExpeditionCfg>().get(barrier)->mons,
						   [&](int id) { return left.contains(id) && left[id] <= 0; }))
		pass(player, barrier);
}

SCMD12584 open(Player &player, int barrier)
{
	auto &his = player.its<March>();
	const ExpeditionRow *row = table<ExpeditionCfg>().get(barrier);
	if(!row)
		return {Box::NONE, barrier};
	auto &its = his.barriers[barrier];
	if(its.box != ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE)
		return {uint8_t(its.box ? Box::OPENED : Box::NOT_PASSED), barrier};
	its.box = ExpeditionReward::REWARD_STATE_REWARD_TOKEN;
	const int career = player.role.ga.career;
	auto rewards = rewardsOf(row->reward, career);
	if(his.everPassed.insert(barrier).second)
		for(auto &item : rewardsOf(row->first_pass_reward, career))
			rewards.push_back(item);
	rewards.push_back(its.found);
	give(player, rewards);
	return {0, barrier, rewards};
}

const Kept march("expedition", [](Player &player, Chest &archive) {
	constexpr double FINE = 1000000; // fractions of the full life are stored as whole millionths
	auto &expedition = player.its<March>();
	archive(expedition.everPassed, expedition.team);
	archive.keys(expedition.barriers);
	archive.keys(expedition.generals);
	for(auto &[id, barrier] : expedition.barriers) {
		uint8_t box = barrier.box;
		archive(barrier.life, box, barrier.found);
		barrier.box = ExpeditionReward::Value(box);
	}
	for(auto &[id, wounds] : expedition.generals) {
		int life = std::ceil(wounds.life * FINE);
		archive(life, wounds.cd);
		wounds.life = life / FINE;
	}
});

const Kept resets("expeditionResets", keepToday<ResetsToday, &ResetsToday::left>);

const Feature expedition([](GameServer &server) {
	answerByDay<CCMD12580>(server, record);
	server.answer<CCMD12581>([](Player &player, const CCMD12581 &) {
		auto &expedition = player.its<March>();
		int &left = player.today<ResetsToday>().left;
		const bool begun = current(player) > 1 || !expedition.generals.empty();
		const int no = !left ? Reset::NO_TIMES : !begun ? Reset::NOT_BEGUN : boxWaits(player) ? Reset::BOX_WAITS : 0;
		if(no)
			return SCMD12581{uint8_t(no)};
		left--;
		expedition = {.everPassed = expedition.everPassed, .team = expedition.team};
		return SCMD12581{0, sweepable(player)};
	});
	server.answer<CCMD12582>(challenge);
	server.answer<CCMD12583>(fought);
	server.answer<CCMD12584>([](Player &player, const CCMD12584 &asked) { return open(player, asked.barrier_id); });
	server.answer<CCMD12585>([](Player &player, const CCMD12585 &) {
		const int last = sweepable(player);
		const int no = player.role.ga.vip < SWEEPS_FROM_VIP ? Sweep::NO_VIP : !last ? Sweep::NOTHING : 0;
		for(int barrier = current(player); !no && barrier <= last; barrier++)
			pass(player, barrier);
		return SCMD12585{uint8_t(no)};
	});
});
}
