#include "gameserver/Trials.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_12.h"

// The trials: which are open today, who may enter, and what the rewards are.
namespace {
using namespace TrialType; // TIAN_LU gives coins, QI_LING experience, PI_XIE fodder and WU_SHEN vitality

constexpr auto RUNNER_TRIAL = PI_XIE; // the trial that is played as a runner game
constexpr int ENTRIES_PER_DAY = 2; // for each trial
constexpr int COOLDOWN_SECONDS = 300; // between two fights in the same trial
constexpr int SWEEP_PRICE = 10; // gold for each entry
constexpr int FODDER = 88050001; // goods id

struct TrialsToday {
	std::map<int, int> used; // number of used entries, by trial
};

// Two trials are only open on certain weekdays. On Sundays all are open.
bool isOpen(int trial)
{
	enum Weekday { SUNDAY, MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY };
	if(the<ActivityCalendar>().allOpen)
		return true;

	const int weekday = the<Days>().date().tm_wday;
	switch(trial) {
	case TIAN_LU: return weekday == SUNDAY || weekday == MONDAY || weekday == THURSDAY;
	case QI_LING: return weekday == SUNDAY || weekday == TUESDAY || weekday == FRIDAY;
	default: return true;
	}
}

int remainingEntries(Player &player, int trial)
{
	return std::max(0, ENTRIES_PER_DAY - player.dailyData<TrialsToday>().used[trial]);
}

int remainingCooldown(Player &player, int trial)
{
	return secondsUntil(player.data<TrialRecord>().cooldownEnds[trial]);
}

TrialList makeTrialList(Player &player)
{
	TrialList reply;
	for(auto &[id, row] : table<TrialBarrierCfg>().get_all_barriers())
		reply.trial_barriers.push_back({.type = TrialType::Value(id),
										.state = isOpen(id),
										.cd = remainingCooldown(player, id),
										.enter_times = uint8_t(remainingEntries(player, id)),
										.total_enter_times = ENTRIES_PER_DAY});
	return reply;
}

// ---------------------------------------------------------------- rewards

const TrialVipWelfareRow *vipBenefit(const Player &player, int trial) // null without a benefit
{
	const TrialVipWelfareRow *row = table<TrialBarrierCfg>().getBarrierVipWelfare(trial);
	return row && player.role.ga.vip >= row->vip_req ? row : nullptr;
}

// Extra fodder for VIPs; more at higher difficulties. The design tables only grant it in the runner game.
int extraFodder(const Player &player, const TrialDungeonRow &dungeon)
{
	const auto *vip = vipBenefit(player, dungeon.type);
	if(!vip)
		return 0;

	int bundles = 0;
	for(auto &extra : vip->params.rewards)
		bundles += extra.num * dungeon.difficulty;
	return bundles;
}

// The reward grows with the hero's level, but only until the next difficulty opens. So the next one always pays more.
int rewardLevel(const Player &player, const TrialDungeonRow &dungeon)
{
	int level = player.role.ga.lv;
	for(auto &[difficulty, row] : table<TrialBarrierCfg>().get_barrier(dungeon.type)->dungeons)
		if(difficulty == dungeon.difficulty + 1)
			level = std::min(level, row->open_lv - 1);
	return level;
}

std::vector<DATA_REWARD_ITEM> makeRewards(Player &player, const TrialDungeonRow &dungeon)
{
	const int level = rewardLevel(player, dungeon);
	const TrialVipWelfareRow *vip = vipBenefit(player, dungeon.type);
	const double bonusShare = vip ? vip->params.percentage : 0; // 0.5 for 50%
	const auto withVipBonus = [&](int amount) { return int(amount * (1 + bonusShare)); };

	switch(dungeon.type) {
	case TIAN_LU: return {{RewardType::eCoin, withVipBonus(450 * level), 0}};
	case QI_LING: return {{RewardType::eExperience, withVipBonus(2 * level), 0}};
	case PI_XIE: return {{RewardType::eGoods, std::max(1, level / 2) + extraFodder(player, dungeon), FODDER}};
	default: {
		const int guildBonusPercent = guildSkillBonusPercent(player, RewardType::eVitality);
		return {{RewardType::eVitality, withVipBonus(15 * level * (100 + guildBonusPercent) / 100), 0}};
	}
	}
}

// ---------------------------------------------------------------- fights

// Returns 0, or the reason why the player can't enter the dungeon. `dungeon` is null if there is no such dungeon.
uint8_t refusalToEnter(Player &player, const TrialDungeonRow *dungeon)
{
	enum Refusal : uint8_t { CLOSED_TODAY = 1, NO_ENTRIES_LEFT, COOLING_DOWN, LEVEL_TOO_LOW, EASIER_ONE_NOT_PASSED };
	if(!dungeon || !isOpen(dungeon->type))
		return CLOSED_TODAY;
	if(!remainingEntries(player, dungeon->type))
		return NO_ENTRIES_LEFT;
	if(remainingCooldown(player, dungeon->type))
		return COOLING_DOWN;
	if(player.role.ga.lv < dungeon->open_lv)
		return LEVEL_TOO_LOW;
	const int easierDungeonId = dungeon->id - 1;
	if(dungeon->difficulty > 1 && !player.data<TrialRecord>().passed.contains(easierDungeonId))
		return EASIER_ONE_NOT_PASSED;
	return 0;
}

void enterDungeon(Player &player, const EnterTrialDungeon &request)
{
	const TrialDungeonRow *dungeon = table<TrialBarrierCfg>().get_dungeon_by_id(request.id);
	if(const uint8_t refusal = refusalToEnter(player, dungeon)) {
		player.push(TrialDungeonEntered{refusal, request.id});
		return;
	}

	auto &record = player.data<TrialRecord>();
	record.currentDungeon = dungeon;
	record.key = 1000 + request.id + 7 * int(record.passed.size()); // any number except 0 would do
	player.push(TrialDungeonEntered{
		.dungeon_id = request.id, .cipher_key = record.key, .rewards = makeRewards(player, *dungeon)});
	if(dungeon->type != RUNNER_TRIAL) // for the runner game, the client requests the scene itself
		enterScene(player, ObjId(dungeon->scene_id));
}

// A lost trial doesn't use up an entry, with one exception: a runner game in which the player opened no chest isn't
// won, but VIPs get their extra fodder even then, because the client's result screen shows it.
void finishTrial(Player &player, bool won)
{
	auto &record = player.data<TrialRecord>();
	const TrialDungeonRow *dungeon = std::exchange(record.currentDungeon, nullptr);
	record.key = 0;
	if(!dungeon)
		return;

	const int fodder = extraFodder(player, *dungeon);
	const bool usesUpEntry = won || fodder > 0;
	if(!usesUpEntry)
		return;

	if(won) {
		giveRewards(player, makeRewards(player, *dungeon));
		record.passed.insert(dungeon->id);
	} else
		giveRewards(player, {{RewardType::eGoods, fodder, FODDER}});

	record.cooldownEnds[dungeon->type] = now() + COOLDOWN_SECONDS;
	player.dailyData<TrialsToday>().used[dungeon->type]++;
	countDailyTaskProgress(player, FunctionIDS::TrialBarrier);
}

// For all trials except the runner game, whose result arrives through onRunnerGameEnded.
TrialResultAccepted acceptResult(Player &player, const ReportTrialResult &request)
{
	enum Refusal : uint8_t { WRONG_KEY = 1 };
	auto &record = player.data<TrialRecord>();
	if(!record.currentDungeon || !record.key || request.cipher_key != record.key)
		return {WRONG_KEY};

	const auto type = TrialType::Value(record.currentDungeon->type);
	finishTrial(player, request.result == 1);
	return {.result = request.result, .type = type, .cd = remainingCooldown(player, type)};
}

TrialCooldownCleared clearCooldown(Player &player, const ClearTrialCooldown &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_COOLDOWN };
	const int seconds = remainingCooldown(player, request.type);
	if(!seconds)
		return {NO_COOLDOWN, request.type};
	if(!pay(player, RewardType::eGold, cooldownPrice(seconds)))
		return {NO_GOLD, request.type};

	player.data<TrialRecord>().cooldownEnds.erase(request.type);
	return {.type = request.type};
}

// ---------------------------------------------------------------- sweeps

const TrialDungeonRow *hardestPassed(Player &player, int trial) // null if the player has passed none
{
	const TrialBarrierRow *row = table<TrialBarrierCfg>().get_barrier(trial);
	if(!row)
		return nullptr;

	const TrialDungeonRow *hardest = nullptr;
	for(auto &[difficulty, dungeon] : row->dungeons)
		if(player.data<TrialRecord>().passed.contains(dungeon->id))
			hardest = dungeon;
	return hardest;
}

TrialSweepPrice makeSweepPrice(Player &player, const RequestTrialSweepPrice &request)
{
	const TrialDungeonRow *dungeon = hardestPassed(player, request.type);
	const int entries = remainingEntries(player, request.type);
	return {dungeon ? dungeon->id : 0, uint8_t(entries), entries * SWEEP_PRICE};
}

// Uses all remaining entries for the hardest dungeon that the player has passed.
TrialSwept sweepTrial(Player &player, const SweepTrial &request)
{
	enum Refusal : uint8_t { NONE_PASSED = 1, NO_ENTRIES_LEFT, NO_GOLD, CLOSED_TODAY };
	const TrialDungeonRow *dungeon = hardestPassed(player, request.type);
	const int entries = remainingEntries(player, request.type);
	if(!dungeon)
		return {NONE_PASSED, request.type};
	if(!entries)
		return {NO_ENTRIES_LEFT, request.type};
	if(!isOpen(request.type))
		return {CLOSED_TODAY, request.type};
	if(!pay(player, RewardType::eGold, entries * SWEEP_PRICE))
		return {NO_GOLD, request.type};

	auto rewards = makeRewards(player, *dungeon);
	for(auto &item : rewards)
		item.num *= entries;
	giveRewards(player, rewards);
	player.dailyData<TrialsToday>().used[request.type] += entries;
	countDailyTaskProgress(player, FunctionIDS::TrialBarrier, entries);
	return {.type = request.type, .rewards = rewards};
}

const Kept passed("trials", [](Player &player, Archive &archive) {
	auto &record = player.data<TrialRecord>();
	archive(record.passed, record.cooldownEnds);
});

const Kept used("trialsToday", serializeToday<TrialsToday, &TrialsToday::used>);

const Feature trials([](GameServer &server) {
	answerAndUpdateDaily<RequestTrials>(server, makeTrialList);
	server.answer<EnterTrialDungeon>(enterDungeon);
	server.answer<ReportTrialResult>(acceptResult);
	server.answer<ClearTrialCooldown>(clearCooldown);
	server.answer<RequestTrialSweepPrice>(makeSweepPrice);
	server.answer<SweepTrial>(sweepTrial);
});
}

int cooldownPrice(int seconds)
{
	constexpr int GOLD = 10, SECONDS = 180; // 10 gold for 180 seconds, so 1 gold for every 18 seconds that have begun
	return (GOLD * seconds + SECONDS - 1) / SECONDS;
}

int remainingTrialEntries(Player &player)
{
	int sum = 0;
	for(auto &[id, row] : table<TrialBarrierCfg>().get_all_barriers())
		if(isOpen(id) && player.role.ga.lv >= row.open_lv)
			sum += remainingEntries(player, id);
	return sum;
}

void onRunnerGameEnded(Player &player, bool won)
{
	const auto *dungeon = player.data<TrialRecord>().currentDungeon;
	if(dungeon && dungeon->type == RUNNER_TRIAL)
		finishTrial(player, won);
}
