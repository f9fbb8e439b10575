/*
 * Leads a player's generals through a chain of barriers, with all progress held in the player's
 * ExpeditionState. A challenge checks the team, sends both sides' remaining life and remembers the
 * barrier; the client's report then updates the wounds and passes the barrier once all its
 * defenders are dead. Passing, in a fight or by a sweep, only makes a box available. Opening the
 * box gives the rewards and enters the barrier in everPassed, which limits later sweeps. A reset
 * starts the chain again but keeps everPassed and the last team.
 */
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
constexpr size_t MAX_TEAM_SIZE = 3;
constexpr int SWEEP_VIP = 7; // VIP level that allows sweeps

// Kept as daily data, so each new day begins with one reset again.
struct ResetsToday {
	int left = 1;
};

// ---------------------------------------------------------------- progress

// Barriers are passed in the order of their ids. Each passed barrier has a reward box.
int nextExpeditionBarrier(Player &player)
{
	const auto &barriers = player.data<ExpeditionState>().barriers;
	// Counts boxes rather than map entries, because a barrier also gets an entry when it is merely
	// shown or fought in vain. With barriers 1 and 2 passed and 3 only wounded, the count is 2 and
	// the next barrier is 3. This relies on ids that run from 1 without gaps.
	const int passedBarriers = std::ranges::count_if(
		barriers, [](auto &it) { return it.second.box != ExpeditionReward::REWARD_STATE_NO_REWARD; });
	return passedBarriers + 1;
}

// Used to refuse a reset, which would delete the box together with its barrier's state.
bool hasUnopenedBox(Player &player)
{
	return std::ranges::any_of(player.data<ExpeditionState>().barriers, [](auto &it) {
		return it.second.box == ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;
	});
}

// The last barrier that can be swept, 0 for none. Only barriers passed before the last reset can be swept.
int lastSweepableBarrier(Player &player)
{
	const auto &everPassed = player.data<ExpeditionState>().everPassed;
	if(everPassed.empty())
		return 0;
	const int lastPassed = *everPassed.rbegin();
	// The set is sorted, so its last element is the highest id. If that is 5 and the next barrier
	// is 3, barriers 3 to 5 can be swept. Once 5 is passed again, the next one is 6 and nothing is
	// left.
	return lastPassed >= nextExpeditionBarrier(player) ? lastPassed : 0;
}

// Besides its fixed rewards, a barrier's box contains one of these, chosen at random.
std::vector<DATA_REWARD_ITEM> possibleBoxRewards(int barrier)
{
	const bool isFar = barrier > 5;
	// passExpeditionBarrier picks an entry by its index, so a change in the order or number of
	// entries changes which reward a barrier gets. Barrier 6 offers 2200 coins or 5 gold, for
	// example.
	return {{RewardType::eGoods, isFar ? 2 : 1, 87010001},
			{RewardType::eGoods, 1, 87010002},
			{RewardType::eGoods, isFar ? 1 : 3, isFar ? 87020002 : 87020001},
			{RewardType::eGoods, 2, 91170001},
			{RewardType::eGoods, 1, 89020001},
			{RewardType::eCoin, 1000 + 200 * barrier, 0},
			{RewardType::eGold, 2 + barrier / 2, 0}};
}

// ---------------------------------------------------------------- wounds

int64_t remainingLife(const ExpeditionState &expedition, const DATA_GENERAL_INFO &general)
{
	const auto wounds = expedition.wounds.find(general.base_id);
	if(wounds == expedition.wounds.end())
		return general.ba.hpLim;
	// Rounded up, so that a general with any life left has at least 1 and doesn't count as
	// defeated: a share of 0.001 of 500 gives 1, not 0.
	return std::ceil(wounds->second.remainingShare * general.ba.hpLim);
}

// Defenders' life is stored as an absolute number, not as a share like that of the generals. A
// defender without an entry is unhurt.
int64_t remainingLife(const ExpeditionState &expedition, int barrier, const MonsterRow &defender)
{
	const auto state = expedition.barriers.find(barrier);
	if(state == expedition.barriers.end() || !state->second.defenderLife.contains(defender.id))
		return defender.hpLim;
	return state->second.defenderLife.at(defender.id);
}

int generalSkillCooldown(const ExpeditionState &expedition, int general)
{
	const auto wounds = expedition.wounds.find(general);
	return wounds == expedition.wounds.end() ? 0 : wounds->second.skillCooldown;
}

// ---------------------------------------------------------------- the state for the client

DATA_EXPEDITION_BARRIER_INFO makeBarrierInfo(ExpeditionState &expedition, const ExpeditionRow &row)
{
	// Adds an empty entry if the barrier has none yet.
	const auto &barrier = expedition.barriers[row.id];
	DATA_EXPEDITION_BARRIER_INFO info{.barrier_id = row.id,
									  .reward_state = barrier.box,
									  .first_pass_reward_taken = expedition.everPassed.contains(row.id)};
	const bool isPassed = barrier.box != ExpeditionReward::REWARD_STATE_NO_REWARD;
	// After the pass the reward is settled, so only that one is shown; before it, all candidates
	// are.
	if(isPassed)
		info.rand_rewards = {barrier.randomReward};
	else
		info.rand_rewards = possibleBoxRewards(row.id);

	for(int monster : row.mons)
		if(const MonsterRow *defender = table<MonsterCfg>().get(monster))
			info.defender_hp_info.push_back({.id = monster, .hp = remainingLife(expedition, row.id, *defender)});
	return info;
}

ExpeditionProgress makeExpeditionProgress(Player &player)
{
	auto &expedition = player.data<ExpeditionState>();
	ExpeditionProgress reply{.reset_times = uint8_t(player.dailyData<ResetsToday>().left),
							 .default_attackers = expedition.lastTeam,
							 .max_sweep_barrier = lastSweepableBarrier(player)};
	for(auto &[id, general] : player.data<Generals>().owned)
		reply.general_hp_info.push_back({id, remainingLife(expedition, general), generalSkillCooldown(expedition, id)});
	for(auto &[id, row] : table<ExpeditionCfg>().all())
		reply.barrier_info.push_back(makeBarrierInfo(expedition, row));
	return reply;
}

// ---------------------------------------------------------------- fights

// Whether the player owns all these generals, none is chosen twice, and there aren't too many.
bool isValidTeam(Player &player, const std::vector<int> &generals)
{
	// The set drops duplicates, so a general chosen twice makes it smaller than the list: {5, 5}
	// becomes one element against two.
	const std::set<int> team(generals.begin(), generals.end());
	if(team.empty() || team.size() != generals.size() || team.size() > MAX_TEAM_SIZE)
		return false;
	const auto &owned = player.data<Generals>().owned;
	return std::ranges::all_of(team, [&](int general) { return owned.contains(general); });
}

// Returns 0, or the reason why the player can't start the fight.
uint8_t refusalToChallenge(Player &player, const ChallengeExpeditionBarrier &request)
{
	// These numbers are sent to the client, so their order matters.
	enum Refusal : uint8_t { NOT_OPEN = 1, ALREADY_PASSED, GENERAL_DEFEATED, WRONG_TEAM };
	const int nextBarrier = nextExpeditionBarrier(player);
	if(request.barrier_id < nextBarrier)
		return ALREADY_PASSED;
	// After the last barrier, nextBarrier has no table row, and a request for it ends here too.
	if(request.barrier_id > nextBarrier || !table<ExpeditionCfg>().get(nextBarrier))
		return NOT_OPEN;
	// Must come before the loop, since at() throws for a general whom the player doesn't own.
	if(!isValidTeam(player, request.general_list))
		return WRONG_TEAM;
	for(int general : request.general_list)
		if(remainingLife(player.data<ExpeditionState>(), player.data<Generals>().owned.at(general)) <= 0)
			return GENERAL_DEFEATED;
	return 0;
}

void startExpeditionFight(Player &player, const ChallengeExpeditionBarrier &request)
{
	if(const uint8_t refusal = refusalToChallenge(player, request)) {
		player.push(ExpeditionBarrierChallenged{refusal});
		return;
	}

	auto &expedition = player.data<ExpeditionState>();
	// The row exists, because refusalToChallenge has looked it up for this same id.
	const ExpeditionRow &row = *table<ExpeditionCfg>().get(request.barrier_id);
	ExpeditionBarrierChallenged reply{.rand_rewards = possibleBoxRewards(row.id)};
	for(int id : request.general_list) {
		const auto &general = player.data<Generals>().owned[id];
		DATA_BATTLE_ATTR attributes = general.ba;
		attributes.hp = remainingLife(expedition, general);
		reply.general_battle_info.push_back({id, generalSkillCooldown(expedition, id), attributes});
	}
	for(int monster : row.mons) {
		const MonsterRow &defender = *table<MonsterCfg>().get(monster);
		DATA_BATTLE_ATTR attributes;
		fillAttributeRecord(attributes, defender);
		attributes.hp = remainingLife(expedition, row.id, defender);
		reply.defender_battle_info.push_back({.id = monster, .ba = attributes});
	}

	expedition.lastTeam = request.general_list;
	// finishExpeditionFight accepts a report only while this is set.
	expedition.currentBarrier = row.id;
	player.push(reply);
	enterScene(player, ObjId(row.scene_id));
}

void passExpeditionBarrier(Player &player, int barrier)
{
	auto &expedition = player.data<ExpeditionState>();
	auto &barrierState = expedition.barriers[barrier];
	barrierState.box = ExpeditionReward::REWARD_STATE_REWARD_AVAILABLE;

	const auto possibleRewards = possibleBoxRewards(barrier);
	// The choice is computed from the state, not drawn: barrier 4 with 3 barriers in everPassed
	// gives (12 + 3) % 7 = 1, the second entry. It is stored now, so that the box shows and later
	// gives the same item.
	const size_t index = (barrier * 3 + expedition.everPassed.size()) % possibleRewards.size();
	barrierState.randomReward = possibleRewards[index];
	countDailyTaskProgress(player, FunctionIDS::Expedition);
}

void finishExpeditionFight(Player &player, const ReportExpeditionFight &request)
{
	auto &expedition = player.data<ExpeditionState>();
	// Clearing the barrier here makes each fight count once: a second report finds 0 and is
	// ignored. So is a report for a fight that began before a reset.
	const int barrier = std::exchange(expedition.currentBarrier, 0);
	if(!barrier)
		return;

	const auto &ownedGenerals = player.data<Generals>().owned;
	for(auto &report : request.general_hp_info) {
		const auto general = ownedGenerals.find(report.id);
		if(general == ownedGenerals.end())
			continue;
		// With 300 of 1200 life left the share is 0.25. If the full life grows to 2000 before the
		// next fight, the general enters it with 500.
		const double remainingShare = double(report.hp) / general->second.ba.hpLim;
		expedition.wounds[report.id] = {std::clamp(remainingShare, 0.0, 1.0), report.cd};
	}
	// The remaining generals are offered as the next team, so the defeated ones are removed. A
	// general missing from the report gets a new entry with the full share here and stays.
	std::erase_if(expedition.lastTeam, [&](int id) { return expedition.wounds[id].remainingShare <= 0; });

	auto &defenderLife = expedition.barriers[barrier].defenderLife;
	for(auto &report : request.defender_hp_info)
		defenderLife[report.id] = report.hp;
	// A defender without a reported life counts as alive. If one survives, the barrier stays the
	// next one, and the losses recorded above carry over to the next attempt.
	for(int monster : table<ExpeditionCfg>().get(barrier)->mons)
		if(!defenderLife.contains(monster) || defenderLife[monster] > 0)
			return;
	passExpeditionBarrier(player, barrier);
}

// ---------------------------------------------------------------- boxes, sweeps and resets

ExpeditionBoxClaimed openExpeditionBox(Player &player, const ClaimExpeditionBox &request)
{
	enum Refusal : uint8_t { NOT_PASSED = 1, ALREADY_OPENED, NO_BOX = 4 };
	const int barrier = request.barrier_id;
	// Checked before barriers[barrier] below, which would otherwise create an entry for an unknown
	// id.
	const ExpeditionRow *row = table<ExpeditionCfg>().get(barrier);
	if(!row)
		return {NO_BOX, barrier};
	auto &expedition = player.data<ExpeditionState>();
	auto &barrierState = expedition.barriers[barrier];
	if(barrierState.box == ExpeditionReward::REWARD_STATE_NO_REWARD)
		return {NOT_PASSED, barrier};
	if(barrierState.box == ExpeditionReward::REWARD_STATE_REWARD_TOKEN)
		return {ALREADY_OPENED, barrier};

	barrierState.box = ExpeditionReward::REWARD_STATE_REWARD_TOKEN;
	auto rewards = rewardsForCareer(row->reward, player.role.ga.career);
	// insert() reports whether the id is new, so the first-pass reward comes once, however often
	// the expedition is reset. Until its box is opened, a barrier can't be swept after a reset.
	const bool isFirstPass = expedition.everPassed.insert(barrier).second;
	if(isFirstPass)
		for(auto &item : rewardsForCareer(row->first_pass_reward, player.role.ga.career))
			rewards.push_back(item);
	rewards.push_back(barrierState.randomReward);
	giveRewards(player, rewards);
	return {.barrier_id = barrier, .rewards = rewards};
}

ExpeditionSwept sweepExpedition(Player &player, const SweepExpedition &)
{
	enum Refusal : uint8_t { VIP_LEVEL_TOO_LOW = 1, NOTHING_TO_SWEEP };
	if(player.role.ga.vip < SWEEP_VIP)
		return {VIP_LEVEL_TOO_LOW};
	const int lastBarrier = lastSweepableBarrier(player);
	if(!lastBarrier)
		return {NOTHING_TO_SWEEP};

	// Neither bound moves during the loop: the start is read once, and passing a barrier doesn't
	// change everPassed. Each swept barrier gets its own box, which the player must still open.
	for(int barrier = nextExpeditionBarrier(player); barrier <= lastBarrier; barrier++)
		passExpeditionBarrier(player, barrier);
	return {};
}

ExpeditionReset resetExpedition(Player &player, const ResetExpedition &)
{
	enum Refusal : uint8_t { NO_RESETS_LEFT = 1, NOT_BEGUN, UNOPENED_BOX };
	auto &expedition = player.data<ExpeditionState>();
	int &remainingResets = player.dailyData<ResetsToday>().left;
	if(!remainingResets)
		return {NO_RESETS_LEFT};
	// A lost fight at the first barrier leaves wounds behind, so it counts as a beginning and can
	// be reset.
	if(nextExpeditionBarrier(player) == 1 && expedition.wounds.empty())
		return {NOT_BEGUN};
	if(hasUnopenedBox(player))
		return {UNOPENED_BOX};

	remainingResets--;
	// Both members are copied before the assignment replaces the state. Wounds, barriers and the
	// current fight go back to their defaults.
	expedition = {.everPassed = expedition.everPassed, .lastTeam = expedition.lastTeam};
	return {.max_sweep_barrier = lastSweepableBarrier(player)};
}

const Kept march("expedition", [](Player &player, Archive &archive) {
	constexpr double MILLIONTHS = 1000000; // fractions of the full life are stored as whole millionths
	auto &expedition = player.data<ExpeditionState>();
	archive(expedition.everPassed, expedition.lastTeam);
	// The keys come first, so that the loops below find the entries whose values they fill when
	// restoring.
	archive.serializeKeys(expedition.barriers);
	archive.serializeKeys(expedition.wounds);
	for(auto &[id, barrier] : expedition.barriers) {
		uint8_t box = barrier.box;
		archive(barrier.defenderLife, box, barrier.randomReward);
		barrier.box = ExpeditionReward::Value(box);
	}
	for(auto &[id, wounds] : expedition.wounds) {
		// Rounded up, so that a tiny share isn't stored as 0, which would mean defeat. Saving
		// rounds the share in memory as well: a third becomes 333334 millionths, then 0.333334.
		int remainingLife = std::ceil(wounds.remainingShare * MILLIONTHS);
		archive(remainingLife, wounds.skillCooldown);
		wounds.remainingShare = remainingLife / MILLIONTHS;
	}
});

const Kept resets("expeditionResets", serializeToday<ResetsToday, &ResetsToday::left>);

const Feature expedition([](GameServer &server) {
	answerAndUpdateDaily<RequestExpeditionProgress>(server, makeExpeditionProgress);
	// The two fight handlers return no answer: the first pushes its own before it changes the
	// scene, the second only updates the state.
	server.answer<ChallengeExpeditionBarrier>(startExpeditionFight);
	server.answer<ReportExpeditionFight>(finishExpeditionFight);
	server.answer<ClaimExpeditionBox>(openExpeditionBox);
	server.answer<SweepExpedition>(sweepExpedition);
	server.answer<ResetExpedition>(resetExpedition);
});
}
