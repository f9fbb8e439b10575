#include "gameserver/Trials.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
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
using namespace TrialType;
enum Refusal : uint8_t {
	CLOSED = 1,
	NO_TIMES,
	RESTS,
	TOO_LOW,
	NOT_THE_FIRST,
	POOR = 1,
	NOTHING_TO_CLEAR,
	NONE_PASSED = 1,
	NO_GOLD = 3,
	CLOSED_FOR_SWEEPS
};
constexpr int TIMES = 2, REST = 300, SWEEP_PRICE = 10; // entries per day; seconds between fights; gold per entry
constexpr int FODDER = 88050001;

struct TrialsToday {
	std::map<int, int> used; // number of used entries, by trial
};

// Two trials are only open on certain weekdays. On Sundays all are open.
bool isOpen(int trial)
{
	if(the<ActivityCalendar>().allOpen)
		return true;
	const int day = the<Days>().date().tm_wday;
	return trial == TIAN_LU ? day == 0 || day == 1 || day == 4 : trial != QI_LING || day == 0 || day == 2 || day == 5;
}

int remainingEntries(Player &player, int trial)
{
	return std::max(0, TIMES - player.dailyData<TrialsToday>().used[trial]);
}

int remainingCooldown(Player &player, int trial)
{
	return secondsUntil(player.data<TrialRecord>().cooldownEnds[trial]);
}

const TrialVipWelfareRow *vipBenefit(const Player &player, int trial) // null without a benefit
{
	const TrialVipWelfareRow *row = table<TrialBarrierCfg>().getBarrierVipWelfare(trial);
	return row && player.role.ga.vip >= row->vip_req ? row : nullptr;
}

// Extra fodder for VIPs in the trial that is played as a runner game; more at higher difficulties.
int extraFodder(const Player &player, const TrialDungeonRow &dungeon)
{
	int bundles = 0;
	if(const auto *vip = vipBenefit(player, dungeon.type))
		for(auto &extra : vip->params.rewards)
			bundles += extra.num * dungeon.difficulty;
	return bundles;
}

// The reward grows with the hero's level, but only until the next difficulty opens. So the next one always pays more.
std::vector<DATA_REWARD_ITEM> makeRewards(Player &player, const TrialDungeonRow &dungeon)
{
	int level = player.role.ga.lv;
	for(auto &[difficulty, row] : table<TrialBarrierCfg>().get_barrier(dungeon.type)->dungeons)
		if(difficulty == dungeon.difficulty + 1)
			level = std::min(level, row->open_lv - 1);
	const TrialVipWelfareRow *vip = vipBenefit(player, dungeon.type);
	const auto share = [&](int amount) { return int(amount * (vip ? 1 + vip->params.percentage : 1)); };
	switch(dungeon.type) {
	case TIAN_LU: return {{RewardType::eCoin, share(450 * level), 0}};
	case QI_LING: return {{RewardType::eExperience, share(2 * level), 0}};
	case PI_XIE: return {{RewardType::eGoods, std::max(1, level / 2) + extraFodder(player, dungeon), FODDER}};
	default:
		return {{RewardType::eVitality,
				 share(15 * level * (100 + guildSkillBonusPercent(player, RewardType::eVitality)) / 100), 0}};
	}
}

int refusalForDungeon(Player &player, const TrialDungeonRow &dungeon)
{
	const int easierDungeonId = dungeon.id - 1;
	return !isOpen(dungeon.type)																	? CLOSED
		   : !remainingEntries(player, dungeon.type)												? NO_TIMES
		   : remainingCooldown(player, dungeon.type)												? RESTS
		   : player.role.ga.lv < dungeon.open_lv													? TOO_LOW
		   : dungeon.difficulty > 1 && !player.data<TrialRecord>().passed.contains(easierDungeonId) ? NOT_THE_FIRST
																									: 0;
}

void enterDungeon(Player &player, int id)
{
	const TrialDungeonRow *dungeon = table<TrialBarrierCfg>().get_dungeon_by_id(id);
	const int refusal = dungeon ? refusalForDungeon(player, *dungeon) : CLOSED;
	if(refusal)
		return player.push(TrialDungeonEntered{uint8_t(refusal), id});
	auto &record = player.data<TrialRecord>();
	record.currentDungeon = dungeon;
	record.key = 1000 + id + 7 * int(record.passed.size());
	player.push(
		TrialDungeonEntered{.dungeon_id = id, .cipher_key = record.key, .rewards = makeRewards(player, *dungeon)});
	if(dungeon->type != PI_XIE) // for the runner game, the client requests the scene itself
		enterScene(player, ObjId(dungeon->scene_id));
}

// A runner game in which the player opened no chest isn't won. VIPs get their extra fodder even then, because the
// client's result screen shows it. In this case the game also uses up an entry.
void finishTrial(Player &player, bool won)
{
	auto &record = player.data<TrialRecord>();
	const TrialDungeonRow *dungeon = std::exchange(record.currentDungeon, nullptr);
	record.key = 0;
	const int extra = dungeon ? extraFodder(player, *dungeon) : 0;
	if(!dungeon || (!won && !extra))
		return;
	if(won) {
		giveRewards(player, makeRewards(player, *dungeon));
		record.passed.insert(dungeon->id);
	} else
		giveRewards(player, {{RewardType::eGoods, extra, FODDER}});
	record.cooldownEnds[dungeon->type] = the<WallClock>().now() + REST;
	player.dailyData<TrialsToday>().used[dungeon->type]++;
	countDailyTaskProgress(player, FunctionIDS::TrialBarrier);
}

TrialResultAccepted answerResult(Player &player, const ReportTrialResult &report)
{
	auto &record = player.data<TrialRecord>();
	if(!record.currentDungeon || !record.key || report.cipher_key != record.key)
		return {1};
	const auto type = TrialType::Value(record.currentDungeon->type);
	finishTrial(player, report.result == 1);
	return {0, report.result, type, remainingCooldown(player, type)};
}

const TrialDungeonRow *hardestPassed(Player &player, int trial)
{
	const TrialDungeonRow *hardest = nullptr;
	const TrialBarrierRow *row = table<TrialBarrierCfg>().get_barrier(trial);
	for(auto &[difficulty, dungeon] : row ? row->dungeons : std::map<int, const TrialDungeonRow *>())
		if(player.data<TrialRecord>().passed.contains(dungeon->id))
			hardest = dungeon;
	return hardest;
}

TrialSwept sweepTrial(Player &player, TrialType::Value type)
{
	const TrialDungeonRow *dungeon = hardestPassed(player, type);
	const int times = remainingEntries(player, type);
	if(!dungeon || !times || !isOpen(type))
		return {uint8_t(!dungeon ? NONE_PASSED : !times ? NO_TIMES : CLOSED_FOR_SWEEPS), type};
	if(!pay(player, RewardType::eGold, times * SWEEP_PRICE))
		return {NO_GOLD, type};
	auto prize = makeRewards(player, *dungeon);
	for(auto &item : prize)
		item.num *= times;
	giveRewards(player, prize);
	player.dailyData<TrialsToday>().used[type] += times;
	countDailyTaskProgress(player, FunctionIDS::TrialBarrier, times);
	return {0, type, prize};
}

const Kept passed("trials", [](Player &player, Archive &chest) {
	chest(player.data<TrialRecord>().passed, player.data<TrialRecord>().cooldownEnds);
});

const Kept used("trialsToday", serializeToday<TrialsToday, &TrialsToday::used>);

const Feature trials([](GameServer &server) {
	answerAndUpdateDaily<RequestTrials>(server, [](Player &player) {
		TrialList told;
		for(auto &[id, row] : table<TrialBarrierCfg>().get_all_barriers())
			told.trial_barriers.push_back({.type = TrialType::Value(id),
										   .state = isOpen(id),
										   .cd = remainingCooldown(player, id),
										   .enter_times = uint8_t(remainingEntries(player, id)),
										   .total_enter_times = TIMES});
		return told;
	});
	server.answer<EnterTrialDungeon>(
		[](Player &player, const EnterTrialDungeon &asked) { enterDungeon(player, asked.id); });
	server.answer<ReportTrialResult>(answerResult);
	server.answer<ClearTrialCooldown>([](Player &player, const ClearTrialCooldown &asked) {
		const int left = remainingCooldown(player, asked.type);
		if(!left || !pay(player, RewardType::eGold, (10 * left + 179) / 180))
			return TrialCooldownCleared{uint8_t(left ? POOR : NOTHING_TO_CLEAR), asked.type};
		player.data<TrialRecord>().cooldownEnds.erase(asked.type);
		return TrialCooldownCleared{0, asked.type};
	});
	server.answer<RequestTrialSweepPrice>([](Player &player, const RequestTrialSweepPrice &asked) {
		const TrialDungeonRow *dungeon = hardestPassed(player, asked.type);
		const int times = remainingEntries(player, asked.type);
		return TrialSweepPrice{dungeon ? dungeon->id : 0, uint8_t(times), times * SWEEP_PRICE};
	});
	server.answer<SweepTrial>([](Player &player, const SweepTrial &asked) { return sweepTrial(player, asked.type); });
});
}

int remainingTrialEntries(Player &player)
{
	int all = 0;
	for(auto &[id, row] : table<TrialBarrierCfg>().get_all_barriers())
		if(isOpen(id) && player.role.ga.lv >= row.open_lv)
			all += remainingEntries(player, id);
	return all;
}

void onRunnerGameEnded(Player &player, bool won)
{
	if(const auto *dungeon = player.data<TrialRecord>().currentDungeon; dungeon && dungeon->type == PI_XIE)
		finishTrial(player, won);
}
