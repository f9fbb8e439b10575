/*
 * Answers the requests of the runner game and applies its rules on tokens, cooldown, revivals and
 * rewards. startRun admits a player, stores a key in the RunnerRecord and sends it to the client;
 * revive and finishRun accept a request only with that key, and finishRun sets it back to 0.
 * buyToken and clearCooldown let the player remove, for gold, two of the reasons for which
 * refusalToStart turns a run down. Token counts belong to the day, while best scores and the
 * cooldown stay in the record.
 */
#include "gameserver/Runner.h"
#include "config/tables/ParkourCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"
#include "gameserver/Trials.h"
#include "net/messages/pt_12.h"

// The runner game: tokens for each run, revivals for gold, and chests for the score.
namespace {
constexpr int COOLDOWN_SECONDS = 180;
constexpr int TOKEN_PRICE = 20, PURCHASES_PER_DAY = 5; // price in gold
constexpr int16_t REVIVAL_PRICES[] = {20, 40, 60}; // gold for the first revival of a run, the second and the third

// Callers rely on 0 once cooldownEnd has passed, since they read any other value as a cooldown
// that is still running.
int remainingCooldown(const RunnerRecord &record)
{
	return secondsUntil(record.cooldownEnd);
}

RunnerState makeRunnerState(Player &player)
{
	const auto &tokens = player.dailyData<RunnerTokens>();
	return {.token = int16_t(tokens.left),
			.buy_remain_times = uint8_t(PURCHASES_PER_DAY - tokens.bought),
			.buy_token_cost = TOKEN_PRICE,
			.reborn_gold_list = {std::begin(REVIVAL_PRICES), std::end(REVIVAL_PRICES)},
			.remain_cd = remainingCooldown(player.data<RunnerRecord>())};
}

// ---------------------------------------------------------------- runs

// A run that belongs to a trial needs no token: the player has already been admitted to the trial.
bool isTrialRun(Player &player, int level)
{
	const auto *trial = player.data<TrialRecord>().currentDungeon;
	return trial && trial->scene_id == level;
}

// Returns 0, or the reason why the player can't start a run.
uint8_t refusalToStart(Player &player, int level)
{
	enum Refusal : uint8_t { NO_TOKEN = 1, COOLING_DOWN, LEVEL_TOO_LOW };
	// Comes before the trial check, so even a trial run needs a row here. startRun later uses that
	// row without testing it.
	if(!table<ParkourCfg>().get_barrier(level))
		return LEVEL_TOO_LOW;
	if(isTrialRun(player, level))
		return 0;
	// The level of a course is also the player level that it requires.
	if(player.role.ga.lv < level)
		return LEVEL_TOO_LOW;
	if(player.dailyData<RunnerTokens>().left < 1)
		return NO_TOKEN;
	return remainingCooldown(player.data<RunnerRecord>()) ? COOLING_DOWN : 0;
}

void startRun(Player &player, const EnterRunnerCourse &request)
{
	const int level = request.level;
	if(const uint8_t refusal = refusalToStart(player, level)) {
		player.push(RunnerCourseEntered{refusal});
		return;
	}

	if(!isTrialRun(player, level))
		player.dailyData<RunnerTokens>().left--;
	auto &record = player.data<RunnerRecord>();
	record.level = level;
	// Adding 500 keeps the key apart from 0, which means that no run is active. With a last key of
	// 510 and level 10, the new key is 500 + 10 + 10 = 520.
	record.key = 500 + record.key % 100 + level; // differs from the last key
	record.revivals = 0;
	player.push(RunnerCourseEntered{.cipher_key = record.key, .max_score = record.bestScores[level]});

	const int sceneId = table<ParkourCfg>().get_barrier(level)->scene_id;
	const SceneRow *scene = table<SceneCfg>().get(sceneId);
	enterScene(player, ObjId(sceneId), scene->bornX, scene->bornY);
}

RunnerRevived revive(Player &player, const ReviveRunner &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_REVIVALS_LEFT, RUN_IS_OVER };
	auto &record = player.data<RunnerRecord>();
	if(!record.key || request.cipher_key != record.key)
		return {RUN_IS_OVER};
	// Also guards the index into the prices below: after three revivals, for 120 gold in all,
	// there is no fourth price.
	if(record.revivals >= std::ssize(REVIVAL_PRICES))
		return {NO_REVIVALS_LEFT};
	if(!pay(player, RewardType::eGold, REVIVAL_PRICES[record.revivals]))
		return {NO_GOLD};

	record.revivals++;
	return {};
}

RunnerResultAccepted finishRun(Player &player, const ReportRunnerResult &request)
{
	enum Refusal : uint8_t { WRONG_RESULT = 1 };
	auto &record = player.data<RunnerRecord>();
	const auto *chests = table<ParkourCfg>().getScoreRewardsByLevel(record.level);
	if(!record.key || request.cipher_key != record.key || !chests)
		return {WRONG_RESULT};
	// The first chest is taken for the one with the highest score, so the table has to list it
	// first. A report above that score is refused, not reduced to it.
	const int highestScore = chests->front().score;
	if(request.score < 0 || request.score > highestScore)
		return {WRONG_RESULT};

	// Ends the run before anything is given, so that a second report with the same key is refused.
	record.key = 0;
	int openedChests = 0;
	// Gives each chest that the score reaches, not just the best one. If the chests needed 300,
	// 200 and 100 points, a score of 250 would open two.
	for(auto &chest : *chests)
		if(request.score >= chest.score) {
			giveRewards(player, rewardsForCareer(chest.reward, player.role.ga.career));
			openedChests++;
		}

	int &bestScore = record.bestScores[record.level];
	bestScore = std::max(bestScore, request.score);
	// A trial run starts the cooldown too, although refusalToStart doesn't let the cooldown hold
	// up a trial run.
	record.cooldownEnd = now() + COOLDOWN_SECONDS;
	onRunnerGameEnded(player, openedChests > 0);
	return {};
}

// ---------------------------------------------------------------- purchases

RunnerTokenBought buyToken(Player &player, const BuyRunnerToken &)
{
	// The codes are specific to each reply: NO_GOLD is 2 here, but 1 in revive and clearCooldown.
	enum Refusal : uint8_t { NO_PURCHASES_LEFT = 1, NO_GOLD };
	auto &tokens = player.dailyData<RunnerTokens>();
	if(tokens.bought >= PURCHASES_PER_DAY)
		return {NO_PURCHASES_LEFT};
	if(!pay(player, RewardType::eGold, TOKEN_PRICE))
		return {NO_GOLD};

	// `left` starts at 2, so five purchases allow seven runs a day outside of trials.
	tokens.bought++;
	tokens.left++;
	return {.token = int16_t(tokens.left),
			.buy_token_cost = TOKEN_PRICE,
			.remain_cd = remainingCooldown(player.data<RunnerRecord>())};
}

RunnerCooldownCleared clearCooldown(Player &player, const ClearRunnerCooldown &)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_COOLDOWN };
	auto &record = player.data<RunnerRecord>();
	const int seconds = remainingCooldown(record);
	if(!seconds)
		return {NO_COOLDOWN};
	if(!pay(player, RewardType::eGold, cooldownPrice(seconds)))
		return {NO_GOLD};

	record.cooldownEnd = 0;
	return {};
}

// The level, key and revivals of a run aren't archived. A record loaded into a fresh RunnerRecord
// has key 0, so an interrupted run can be neither revived nor reported.
const Kept best("runner", [](Player &player, Archive &archive) {
	auto &record = player.data<RunnerRecord>();
	archive(record.bestScores, record.cooldownEnd);
});

const Kept tokens("runnerTokens", serializeToday<RunnerTokens, &RunnerTokens::left, &RunnerTokens::bought>);

const Feature runner([](GameServer &server) {
	answerAndUpdateDaily<RequestRunnerState>(server, makeRunnerState);
	server.answer<EnterRunnerCourse>(startRun);
	server.answer<ReviveRunner>(revive);
	server.answer<ReportRunnerResult>(finishRun);
	server.answer<BuyRunnerToken>(buyToken);
	server.answer<ClearRunnerCooldown>(clearCooldown);
});
}
