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
constexpr int TOKEN_PRICE = 20, PURCHASES = 5, REST = 180; // in gold; per day; in seconds
constexpr int16_t REVIVALS[] = {20, 40, 60}; // price of each revival in gold

int restOf(const RunnerRecord &his)
{
	return secondsUntil(his.rested);
}

// A run that belongs to a trial needs no token: the player has already been admitted to the trial.
void enter(Player &player, int level)
{
	auto &his = player.its<RunnerRecord>();
	auto &tokens = player.today<RunnerTokens>().left;
	const ParkourBarrierRow *road = table<ParkourCfg>().get_barrier(level);
	const auto *trial = player.its<TrialRecord>().fights;
	const bool free = trial && trial->scene_id == level;
	if(!road || (!free && (player.role.ga.lv < level || tokens < 1 || restOf(his))))
		return player.push(SCMD12530{!road || player.role.ga.lv < level ? TOO_LOW : tokens < 1 ? NO_TOKEN : RESTS});
	if(!free)
		tokens--;
	his.level = level;
	his.key = 500 + his.key % 100 + level;
	his.revivals = 0;
	player.push(SCMD12530{.cipher_key = his.key, .max_score = his.best[level]});
	const SceneRow *scene = table<SceneCfg>().get(road->scene_id);
	enterScene(player, ObjId(road->scene_id), scene->bornX, scene->bornY);
}

SCMD12531 revive(Player &player, const CCMD12531 &asked)
{
	auto &his = player.its<RunnerRecord>();
	if(!his.key || asked.cipher_key != his.key)
		return {OVER};
	if(his.revivals >= int(std::size(REVIVALS)))
		return {TOO_OFTEN};
	if(!pay(player, RewardType::eGold, REVIVALS[his.revivals]))
		return {POOR};
	his.revivals++;
	return {};
}

SCMD12533 finish(Player &player, const CCMD12533 &told)
{
	auto &his = player.its<RunnerRecord>();
	const auto *chests = table<ParkourCfg>().getScoreRewardsByLevel(his.level);
	if(!his.key || told.cipher_key != his.key || told.score < 0 || !chests || told.score > chests->front().score)
		return {WRONG};
	his.key = 0;
	int open = 0;
	for(auto &chest : *chests)
		if(told.score >= chest.score) {
			give(player, rewardsOf(chest.reward, player.role.ga.career));
			open++;
		}
	his.best[his.level] = std::max(his.best[his.level], told.score);
	his.rested = the<WallClock>().now() + REST;
	runWasTrial(player, open > 0);
	return {};
}

const Kept best("runner", [](Player &player, Chest &chest) { chest(player.its<RunnerRecord>().best); });

const Kept tokens("runnerTokens", keepToday<RunnerTokens, &RunnerTokens::left, &RunnerTokens::bought>);

const Feature runner([](GameServer &server) {
	answerByDay<CCMD12529>(server, [](Player &player) {
		const auto &today = player.today<RunnerTokens>();
		return SCMD12529{.token = int16_t(today.left),
						 .buy_remain_times = uint8_t(PURCHASES - today.bought),
						 .buy_token_cost = TOKEN_PRICE,
						 .reborn_gold_list = {std::begin(REVIVALS), std::end(REVIVALS)},
						 .remain_cd = restOf(player.its<RunnerRecord>())};
	});
	server.answer<CCMD12530>([](Player &player, const CCMD12530 &asked) { enter(player, asked.level); });
	server.answer<CCMD12531>(revive);
	server.answer<CCMD12533>(finish);
	server.answer<CCMD12534>([](Player &player, const CCMD12534 &) {
		auto &today = player.today<RunnerTokens>();
		if(today.bought >= PURCHASES || !pay(player, RewardType::eGold, TOKEN_PRICE))
			return SCMD12534{uint8_t(today.bought >= PURCHASES ? NO_PURCHASE : NO_GOLD)};
		today.bought++;
		today.left++;
		return SCMD12534{0, int16_t(today.left), TOKEN_PRICE, restOf(player.its<RunnerRecord>())};
	});
	server.answer<CCMD12535>([](Player &player, const CCMD12535 &) {
		auto &his = player.its<RunnerRecord>();
		const int left = restOf(his);
		if(!left || !pay(player, RewardType::eGold, (10 * left + 179) / 180))
			return SCMD12535{uint8_t(left ? POOR : TOO_OFTEN)};
		his.rested = 0;
		return SCMD12535{};
	});
});
}
