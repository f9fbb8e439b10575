#include "gameserver/Runner.h"
#include "config/tables/ParkourCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"
#include "gameserver/Trials.h"
#include "net/messages/pt_12.h"

// The runner game: tokens for each run, revivals for gold, and chests for the score.
namespace {
enum Refusal : uint8_t { NO_TOKEN = 1, RESTS, TOO_LOW, POOR = 1, TOO_OFTEN, OVER, WRONG = 1, NO_PURCHASE = 1, NO_GOLD };
constexpr int TOKEN_PRICE = 20, PURCHASES = 5, REST = 180; // price in gold; purchases per day; cooldown in seconds
constexpr int16_t REVIVALS[] = {20, 40, 60}; // price of each revival in gold

int runnerCooldown(const RunnerRecord &record)
{
	return secondsUntil(record.cooldownEnd);
}

// A run that belongs to a trial needs no token: the player has already been admitted to the trial.
void startRun(Player &player, int level)
{
	auto &record = player.data<RunnerRecord>();
	auto &tokens = player.dailyData<RunnerTokens>().left;
	const ParkourBarrierRow *row = table<ParkourCfg>().get_barrier(level);
	const auto *trial = player.data<TrialRecord>().currentDungeon;
	const bool free = trial && trial->scene_id == level;
	if(!row || (!free && (player.role.ga.lv < level || tokens < 1 || runnerCooldown(record))))
		return player.push(RunnerCourseEntered{!row || player.role.ga.lv < level ? TOO_LOW
											   : tokens < 1						 ? NO_TOKEN
																				 : RESTS});
	if(!free)
		tokens--;
	record.level = level;
	record.key = 500 + record.key % 100 + level;
	record.revivals = 0;
	player.push(RunnerCourseEntered{.cipher_key = record.key, .max_score = record.bestScores[level]});
	const SceneRow *scene = table<SceneCfg>().get(row->scene_id);
	enterScene(player, ObjId(row->scene_id), scene->bornX, scene->bornY);
}

RunnerRevived revive(Player &player, const ReviveRunner &asked)
{
	auto &record = player.data<RunnerRecord>();
	if(!record.key || asked.cipher_key != record.key)
		return {OVER};
	if(record.revivals >= int(std::size(REVIVALS)))
		return {TOO_OFTEN};
	if(!pay(player, RewardType::eGold, REVIVALS[record.revivals]))
		return {POOR};
	record.revivals++;
	return {};
}

RunnerResultAccepted finishRun(Player &player, const ReportRunnerResult &report)
{
	auto &record = player.data<RunnerRecord>();
	const auto *chests = table<ParkourCfg>().getScoreRewardsByLevel(record.level);
	if(!record.key || report.cipher_key != record.key || report.score < 0 || !chests ||
	   report.score > chests->front().score)
		return {WRONG};
	record.key = 0;
	int openedChests = 0;
	for(auto &chest : *chests)
		if(report.score >= chest.score) {
			giveRewards(player, rewardsForCareer(chest.reward, player.role.ga.career));
			openedChests++;
		}
	record.bestScores[record.level] = std::max(record.bestScores[record.level], report.score);
	record.cooldownEnd = the<WallClock>().now() + REST;
	onRunnerGameEnded(player, openedChests > 0);
	return {};
}

const Kept best("runner", [](Player &player, Archive &chest) { chest(player.data<RunnerRecord>().bestScores); });

const Kept tokens("runnerTokens", serializeToday<RunnerTokens, &RunnerTokens::left, &RunnerTokens::bought>);

const Feature runner([](GameServer &server) {
	answerAndUpdateDaily<RequestRunnerState>(server, [](Player &player) {
		const auto &today = player.dailyData<RunnerTokens>();
		return RunnerState{.token = int16_t(today.left),
						   .buy_remain_times = uint8_t(PURCHASES - today.bought),
						   .buy_token_cost = TOKEN_PRICE,
						   .reborn_gold_list = {std::begin(REVIVALS), std::end(REVIVALS)},
						   .remain_cd = runnerCooldown(player.data<RunnerRecord>())};
	});
	server.answer<EnterRunnerCourse>(
		[](Player &player, const EnterRunnerCourse &asked) { startRun(player, asked.level); });
	server.answer<ReviveRunner>(revive);
	server.answer<ReportRunnerResult>(finishRun);
	server.answer<BuyRunnerToken>([](Player &player, const BuyRunnerToken &) {
		auto &today = player.dailyData<RunnerTokens>();
		if(today.bought >= PURCHASES || !pay(player, RewardType::eGold, TOKEN_PRICE))
			return RunnerTokenBought{uint8_t(today.bought >= PURCHASES ? NO_PURCHASE : NO_GOLD)};
		today.bought++;
		today.left++;
		return RunnerTokenBought{0, int16_t(today.left), TOKEN_PRICE, runnerCooldown(player.data<RunnerRecord>())};
	});
	server.answer<ClearRunnerCooldown>([](Player &player, const ClearRunnerCooldown &) {
		auto &his = player.data<RunnerRecord>();
		const int left = runnerCooldown(his);
		if(!left || !pay(player, RewardType::eGold, (10 * left + 179) / 180))
			return RunnerCooldownCleared{uint8_t(left ? POOR : TOO_OFTEN)};
		his.cooldownEnd = 0;
		return RunnerCooldownCleared{};
	});
});
}
