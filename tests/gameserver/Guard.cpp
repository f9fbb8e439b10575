#include "gameserver/Guard.h"
#include "config/tables/GuardBarrierCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

// Guarding the lamp in the snow. Each beaten wave is rewarded at once. A run starts a cooldown for its level.
namespace {
constexpr int GUARD_COOLDOWN = 600; // seconds
constexpr int FIRST_PRICE = 20; // gold for the first additional run; each further one costs 20 more

namespace Enter {
enum { CLOSED = 1, NO_TIMES, RESTING, TOO_LOW };
}
namespace Wave {
enum { NOT_THERE = 1, PAID, WRONG };
}
namespace Sweep {
enum { NO_TIMES = 1, NOTHING, RESTING };
}
namespace Buy {
enum { TOO_POOR = 1, NO_MORE, VIP_TOO_LOW };
}
namespace Rest {
enum { TOO_POOR = 1, NONE };
}

struct GuardRunsBought {
	int times = 0;
};

// Must match the number of waves in the map of this level.
int waveCount(int level)
{
	return level < 20 ? 10 : level < 28 ? 12 : 15;
}

// Coins for each wave, a jade for every second one, and a better jade for every fifth.
std::vector<DATA_REWARD_ITEM> waveRewards(int level, int wave)
{
	constexpr int COPPER = 90, ATTACK = 82110101, DEFENCE = 82050101, BETTER = 100;
	std::vector<DATA_REWARD_ITEM> gains{{RewardType::eCoin, COPPER * level, 0}};
	if(wave % 5 == 0)
		gains.push_back({RewardType::eGoods, 1, DEFENCE + BETTER});
	else if(wave % 2 == 0)
		gains.push_back({RewardType::eGoods, 1, wave % 4 ? ATTACK : DEFENCE});
	return gains;
}

std::vector<DATA_REWARD_ITEM> rewardsUpToWave(int level, int wave)
{
	std::vector<DATA_REWARD_ITEM> all;
	for(int i = 1; i <= wave; i++)
		mergeRewards(all, waveRewards(level, i));
	return all;
}

uint8_t &remainingGuardRuns(Player &player)
{
	return player.dailyData<ModeTimes>().remaining[FunctionIDS::GuardBarrier];
}

int extraRunPrice(Player &player)
{
	return FIRST_PRICE * (1 + player.dailyData<GuardRunsBought>().times);
}

int levelCooldown(const LampGuardProgress::Level &level)
{
	return secondsUntil(level.cooldownEnd);
}

bool isGuardLevelOpen(Player &player, int level)
{
	const auto &all = table<GuardBarrierCfg>().all();
	const auto it = all.find(level);
	if(it == all.end())
		return false;
	return it == all.begin() ||
		   player.data<LampGuardProgress>().levels[std::prev(it)->first].bestWave >= waveCount(std::prev(it)->first);
}

GuardedLampLevels makeGuardLevelList(Player &player)
{
	GuardedLampLevels message;
	for(auto &[level, row] : table<GuardBarrierCfg>().all()) {
		const auto &levelProgress = player.data<LampGuardProgress>().levels[level];
		const uint8_t waves = waveCount(level), left = remainingGuardRuns(player);
		message.guard_items.push_back(
			{.level = int16_t(level),
			 .max_fight_times = std::max<uint8_t>(1 + player.dailyData<GuardRunsBought>().times, left),
			 .remain_fight_times = left,
			 .passed_max_wave = uint8_t(levelProgress.bestWave),
			 .max_wave = waves,
			 .buy_cost = int16_t(extraRunPrice(player)),
			 .remain_cd = levelCooldown(levelProgress),
			 .reward_items = rewardsUpToWave(level, waves)});
	}
	return message;
}

void startGuardRun(Player &player, int level)
{
	remainingGuardRuns(player)--;
	player.data<LampGuardProgress>().levels[level].cooldownEnd = the<WallClock>().now() + GUARD_COOLDOWN;
	countDailyTaskProgress(player, FunctionIDS::GuardBarrier);
}

void enterGuardLevel(Player &player, int level)
{
	auto &progress = player.data<LampGuardProgress>();
	const GuardBarrierRow *row = table<GuardBarrierCfg>().get(level);
	const int refusal = !isGuardLevelOpen(player, level)			? Enter::CLOSED
						: player.role.ga.lv < level					? Enter::TOO_LOW
						: !remainingGuardRuns(player)				? Enter::NO_TIMES
						: levelCooldown(progress.levels[level]) > 0 ? Enter::RESTING
																	: 0;
	player.push(GuardedLampLevelEntered{uint8_t(refusal)});
	if(refusal)
		return;
	startGuardRun(player, level);
	progress.currentLevel = level;
	progress.lastBeatenWave = 0;
	progress.rewards.clear();
	const SceneRow &yard = *table<SceneCfg>().get(row->scene_id);
	enterScene(player, ObjId(row->scene_id), yard.bornX, yard.bornY); // beside the lamp
}

GuardedLampWaveWon onWaveBeaten(Player &player, int wave)
{
	auto &progress = player.data<LampGuardProgress>();
	if(!progress.currentLevel || player.scene == TOWN)
		return {Wave::NOT_THERE, uint8_t(wave)};
	if(wave != progress.lastBeatenWave + 1 || wave > waveCount(progress.currentLevel))
		return {uint8_t(wave <= progress.lastBeatenWave ? Wave::PAID : Wave::WRONG), uint8_t(wave)};
	progress.lastBeatenWave = wave;
	auto gains = waveRewards(progress.currentLevel, wave);
	int &best = progress.levels[progress.currentLevel].bestWave;
	if(wave == waveCount(progress.currentLevel) && best < wave)
		mergeRewards(gains, rewardsForCareer(table<GuardBarrierCfg>().get(progress.currentLevel)->first_passed_rewards,
											 player.role.ga.career));
	best = std::max(best, wave);
	mergeRewards(progress.rewards, gains);
	giveRewards(player, gains);
	return {0, uint8_t(wave), gains, progress.rewards};
}

void sweepGuardLevel(Player &player, int level)
{
	auto &levelProgress = player.data<LampGuardProgress>().levels[level];
	const int refusal = !remainingGuardRuns(player)		   ? Sweep::NO_TIMES
						: !levelProgress.bestWave		   ? Sweep::NOTHING
						: levelCooldown(levelProgress) > 0 ? Sweep::RESTING
														   : 0;
	if(refusal)
		return player.push(GuardedLampLevelSwept{uint8_t(refusal), int16_t(level)});
	startGuardRun(player, level);
	const auto gains = rewardsUpToWave(level, levelProgress.bestWave);
	giveRewards(player, gains);
	player.push(GuardedLampLevelSwept{0, int16_t(level), gains, levelCooldown(levelProgress)});
	player.push(makeGuardLevelList(player)); // all levels share the remaining runs
}

const Kept vigils("vigils", [](Player &player, Archive &archive) {
	auto &levels = player.data<LampGuardProgress>().levels;
	std::map<int, int> best;
	std::map<int, double> rested;
	for(auto &[level, progress] : levels) {
		best[level] = progress.bestWave;
		rested[level] = progress.cooldownEnd;
	}
	archive(best, rested);
	for(auto &[level, wave] : best)
		levels[level] = {.bestWave = wave, .cooldownEnd = rested[level]};
});

const Kept bought("vigilsBought", serializeToday<GuardRunsBought, &GuardRunsBought::times>);

const Feature guard([](GameServer &server) {
	answerAndUpdateDaily<RequestGuardedLampLevels>(server, makeGuardLevelList);
	server.answer<EnterGuardedLampLevel>(
		[](Player &player, const EnterGuardedLampLevel &asked) { enterGuardLevel(player, asked.level); });
	server.answer<ReportGuardedLampWave>(
		[](Player &player, const ReportGuardedLampWave &report) { return onWaveBeaten(player, report.wave); });
	server.answer<SweepGuardedLampLevel>(
		[](Player &player, const SweepGuardedLampLevel &asked) { sweepGuardLevel(player, asked.level); });
	server.answer<BuyGuardedLampFight>([](Player &player, const BuyGuardedLampFight &asked) {
		const auto &vips = table<VipCfg>().all();
		const auto vip = vips.find(player.role.ga.vip);
		const int most = vip == vips.end() ? 0 : vip->second.guard_dungeon_buy_times;
		int &times = player.dailyData<GuardRunsBought>().times;
		const int refusal = times >= vips.rbegin()->second.guard_dungeon_buy_times	 ? Buy::NO_MORE
							: times >= most											 ? Buy::VIP_TOO_LOW
							: !pay(player, RewardType::eGold, extraRunPrice(player)) ? Buy::TOO_POOR
																					 : 0;
		if(refusal)
			return player.push(GuardedLampFightBought{uint8_t(refusal), asked.level});
		times++;
		remainingGuardRuns(player)++;
		player.push(GuardedLampFightBought{0, asked.level, int16_t(extraRunPrice(player))});
		player.push(makeGuardLevelList(player));
	});
	server.answer<ClearGuardedLampCooldown>([](Player &player, const ClearGuardedLampCooldown &asked) {
		auto &progress = player.data<LampGuardProgress>().levels[asked.level];
		const int minutes = (levelCooldown(progress) + 59) / 60;
		const int refusal = !minutes ? Rest::NONE : !pay(player, RewardType::eGold, minutes) ? Rest::TOO_POOR : 0;
		if(!refusal)
			progress.cooldownEnd = 0;
		return GuardedLampCooldownCleared{uint8_t(refusal), asked.level};
	});
});
}
