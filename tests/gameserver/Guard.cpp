/*
 * Runs a mode in which a player beats waves of a level one after the other. Entering a level uses
 * up a run, starts the cooldown and resets the state of the current run in LampGuardProgress. Then
 * the client reports the waves in order, and each accepted report pays its rewards and may raise
 * the best wave. That best wave opens the next level and sets how much a sweep pays. Runs and
 * purchases are daily data shared by all levels, while best wave and cooldown belong to a single
 * level and are archived.
 */
#include "gameserver/Guard.h"
#include "config/tables/GuardBarrierCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

// Guarding the lamp in the snow. Each beaten wave is rewarded at once. A run starts a cooldown for its level.
namespace {
constexpr int COOLDOWN_SECONDS = 600;
constexpr int PRICE_STEP = 20; // gold for the first additional run; each further one costs as much more

// Sets the price of the next run and is compared with the limits of the VIP levels.
struct GuardRunsBought {
	int times = 0;
};

uint8_t &remainingGuardRuns(Player &player)
{
	// A reference, so that callers can change the number. It is unsigned: lowering it at 0 would
	// wrap around to 255, so check it before useGuardRun.
	return player.dailyData<ModeTimes>().remaining[FunctionIDS::GuardBarrier];
}

int extraRunPrice(Player &player)
{
	// The first additional run costs 20 gold, the second 40, the third 60.
	return PRICE_STEP * (1 + player.dailyData<GuardRunsBought>().times);
}

int remainingCooldown(const LampGuardProgress::Level &level)
{
	// Callers treat a level as blocked while this is above 0.
	return secondsUntil(level.cooldownEnd);
}

// Must match the number of waves in the map of this level.
int waveCount(int level)
{
	// Level 19 has 10 waves, levels 20 to 27 have 12, and level 28 has 15. The number also decides
	// when the next level opens and when the first pass is rewarded.
	if(level < 20)
		return 10;
	return level < 28 ? 12 : 15;
}

// ---------------------------------------------------------------- rewards

// Coins for each wave, a jade for every second one, and a better jade for every fifth.
std::vector<DATA_REWARD_ITEM> waveRewards(int level, int wave)
{
	constexpr int COINS_PER_LEVEL = 90;
	constexpr int ATTACK_JADE = 82110101, DEFENCE_JADE = 82050101, BETTER_DEFENCE_JADE = 82050201; // goods ids
	std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eCoin, COINS_PER_LEVEL * level, 0}};
	// The order of the tests matters, since a wave gets one jade at most. Wave 10 is also even but
	// gets the better jade, and waves 4, 8 and 12 get the defence jade instead of the attack jade.
	if(wave % 5 == 0)
		rewards.push_back({RewardType::eGoods, 1, BETTER_DEFENCE_JADE});
	else if(wave % 4 == 0)
		rewards.push_back({RewardType::eGoods, 1, DEFENCE_JADE});
	else if(wave % 2 == 0)
		rewards.push_back({RewardType::eGoods, 1, ATTACK_JADE});
	return rewards;
}

std::vector<DATA_REWARD_ITEM> rewardsUpToWave(int level, int lastWave)
{
	// Level 20 with all 12 waves comes to 21600 coins, 2 better defence jades (waves 5 and 10), 3
	// defence jades (4, 8, 12) and 2 attack jades (2, 6). With lastWave 0 the list is empty.
	std::vector<DATA_REWARD_ITEM> rewards;
	for(int wave = 1; wave <= lastWave; wave++)
		mergeRewards(rewards, waveRewards(level, wave));
	return rewards;
}

// ---------------------------------------------------------------- levels

// A level is open once all waves of the previous one were beaten.
bool isGuardLevelOpen(Player &player, int level)
{
	const auto &levels = table<GuardBarrierCfg>().all();
	const auto row = levels.find(level);
	// A level without a row counts as closed, so enterGuardLevel can read the row of an accepted
	// level without a check.
	if(row == levels.end())
		return false;
	if(row == levels.begin())
		return true;

	// The previous level is the row before this one, not level - 1, so the table may have gaps.
	const int previousLevel = std::prev(row)->first;
	// A level that wasn't played yet gets an empty entry here, whose best wave of 0 keeps the next
	// level closed.
	return player.data<LampGuardProgress>().levels[previousLevel].bestWave >= waveCount(previousLevel);
}

GuardedLampLevels makeGuardLevelList(Player &player)
{
	GuardedLampLevels reply;
	const uint8_t remainingRuns = remainingGuardRuns(player);
	// One run is free and the others are bought: after two purchases the maximum is 3. It is
	// raised to the remaining runs if those are more, so the client doesn't see more runs left
	// than the maximum.
	const uint8_t maxRuns = std::max<uint8_t>(1 + player.dailyData<GuardRunsBought>().times, remainingRuns);
	for(auto &[level, row] : table<GuardBarrierCfg>().all()) {
		const auto &levelProgress = player.data<LampGuardProgress>().levels[level];
		reply.guard_items.push_back({.level = int16_t(level),
									 .max_fight_times = maxRuns,
									 .remain_fight_times = remainingRuns,
									 .passed_max_wave = uint8_t(levelProgress.bestWave),
									 .max_wave = uint8_t(waveCount(level)),
									 .buy_cost = int16_t(extraRunPrice(player)),
									 .remain_cd = remainingCooldown(levelProgress),
									 .reward_items = rewardsUpToWave(level, waveCount(level))});
	}
	return reply;
}

// ---------------------------------------------------------------- runs

void useGuardRun(Player &player, int level)
{
	// The caller must have checked that a run is left. The cooldown starts at once, not at the end
	// of the fight, so leaving early doesn't avoid it.
	remainingGuardRuns(player)--;
	player.data<LampGuardProgress>().levels[level].cooldownEnd = now() + COOLDOWN_SECONDS;
	countDailyTaskProgress(player, FunctionIDS::GuardBarrier);
}

// Returns 0, or the reason why the player can't enter the level.
uint8_t refusalToEnter(Player &player, int level)
{
	enum Refusal : uint8_t { LEVEL_CLOSED = 1, NO_RUNS_LEFT, COOLING_DOWN, HERO_LEVEL_TOO_LOW };
	// Comes first so that an unknown level is refused before the progress below is looked up,
	// which would create an entry for it.
	if(!isGuardLevelOpen(player, level))
		return LEVEL_CLOSED;
	if(player.role.ga.lv < level)
		return HERO_LEVEL_TOO_LOW;
	if(!remainingGuardRuns(player))
		return NO_RUNS_LEFT;
	if(remainingCooldown(player.data<LampGuardProgress>().levels[level]) > 0)
		return COOLING_DOWN;
	return 0;
}

void enterGuardLevel(Player &player, const EnterGuardedLampLevel &request)
{
	const uint8_t refusal = refusalToEnter(player, request.level);
	// The answer goes out before the scene changes, and on refusal it is all that is sent.
	player.push(GuardedLampLevelEntered{refusal});
	if(refusal)
		return;

	useGuardRun(player, request.level);
	auto &progress = player.data<LampGuardProgress>();
	progress.currentLevel = request.level;
	// Wave reports start again at 1, and the sum of rewards starts empty. The best wave of the
	// level is kept.
	progress.lastBeatenWave = 0;
	progress.rewards.clear();

	const int sceneId = table<GuardBarrierCfg>().get(request.level)->scene_id;
	const SceneRow &scene = *table<SceneCfg>().get(sceneId);
	enterScene(player, ObjId(sceneId), scene.bornX, scene.bornY); // beside the lamp
}

GuardedLampWaveWon rewardWave(Player &player, const ReportGuardedLampWave &request)
{
	enum Refusal : uint8_t { NOT_IN_FIGHT = 1, ALREADY_REWARDED, WRONG_WAVE };
	auto &progress = player.data<LampGuardProgress>();
	const int level = progress.currentLevel, wave = request.wave;
	// currentLevel keeps its value after a run, so the scene tells whether the player has gone
	// back to town.
	if(!level || player.scene == TOWN)
		return {NOT_IN_FIGHT, request.wave};
	// A repeated report must not pay twice. After wave 3, reports for 1 to 3 end here, 4 is
	// accepted, and 5 is refused below as skipping a wave.
	if(wave <= progress.lastBeatenWave)
		return {ALREADY_REWARDED, request.wave};
	if(wave != progress.lastBeatenWave + 1 || wave > waveCount(level))
		return {WRONG_WAVE, request.wave};

	progress.lastBeatenWave = wave;
	auto rewards = waveRewards(level, wave);
	int &bestWave = progress.levels[level].bestWave;
	// Must be determined before bestWave is raised, otherwise the first pass would look like a
	// repetition. Later runs find bestWave at the last wave and get the normal rewards only.
	const bool isFirstPass = wave == waveCount(level) && bestWave < wave;
	if(isFirstPass) {
		const auto &firstPassRewards = table<GuardBarrierCfg>().get(level)->first_passed_rewards;
		mergeRewards(rewards, rewardsForCareer(firstPassRewards, player.role.ga.career));
	}
	// A run that ends earlier than the best one must not lower the record, which would close the
	// next level again.
	bestWave = std::max(bestWave, wave);

	// The sum is for display. Just the rewards of this wave are given.
	mergeRewards(progress.rewards, rewards);
	giveRewards(player, rewards);
	return {.wave = request.wave, .reward_items = rewards, .acc_reward_items = progress.rewards};
}

// Returns 0, or the reason why the player can't sweep the level.
uint8_t refusalToSweep(Player &player, const LampGuardProgress::Level &levelProgress)
{
	enum Refusal : uint8_t { NO_RUNS_LEFT = 1, NO_WAVE_BEATEN, COOLING_DOWN };
	if(!remainingGuardRuns(player))
		return NO_RUNS_LEFT;
	// Also refuses levels that are closed or unknown, as their best wave is 0.
	if(!levelProgress.bestWave)
		return NO_WAVE_BEATEN;
	return remainingCooldown(levelProgress) > 0 ? COOLING_DOWN : 0;
}

void sweepGuardLevel(Player &player, const SweepGuardedLampLevel &request)
{
	// A reference, so the reply below contains the cooldown that useGuardRun has just started.
	const auto &levelProgress = player.data<LampGuardProgress>().levels[request.level];
	if(const uint8_t refusal = refusalToSweep(player, levelProgress)) {
		player.push(GuardedLampLevelSwept{refusal, request.level});
		return;
	}

	useGuardRun(player, request.level);
	// A sweep pays the waves up to the best one, without the rewards for a first pass, and doesn't
	// change the record.
	const auto rewards = rewardsUpToWave(request.level, levelProgress.bestWave);
	giveRewards(player, rewards);
	player.push(GuardedLampLevelSwept{
		.level = request.level, .reward_items = rewards, .remain_cd = remainingCooldown(levelProgress)});
	player.push(makeGuardLevelList(player)); // all levels share the remaining runs
}

// ---------------------------------------------------------------- purchases

// Returns 0, or the reason why the player couldn't pay for another run.
uint8_t payForExtraRun(Player &player)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_PURCHASES_LEFT, VIP_LEVEL_TOO_LOW };
	const auto &vips = table<VipCfg>().all();
	const auto vip = vips.find(player.role.ga.vip);
	// A VIP level without a row may not buy any runs.
	const int purchasesOfVip = vip == vips.end() ? 0 : vip->second.guard_dungeon_buy_times;
	// The last row stands for the highest VIP level, so the table must not be empty.
	const int purchasesOfHighestVip = vips.rbegin()->second.guard_dungeon_buy_times;
	int &purchases = player.dailyData<GuardRunsBought>().times;
	// Tells apart whether a higher VIP level would help. If the player's level allows 1 purchase
	// and the highest allows 5, the second attempt gets VIP_LEVEL_TOO_LOW, and after 5 purchases
	// it is NO_PURCHASES_LEFT.
	if(purchases >= purchasesOfHighestVip)
		return NO_PURCHASES_LEFT;
	if(purchases >= purchasesOfVip)
		return VIP_LEVEL_TOO_LOW;
	if(!pay(player, RewardType::eGold, extraRunPrice(player)))
		return NO_GOLD;

	// Raised after the payment, because the price depends on it.
	purchases++;
	return 0;
}

void buyExtraRun(Player &player, const BuyGuardedLampFight &request)
{
	if(const uint8_t refusal = payForExtraRun(player)) {
		player.push(GuardedLampFightBought{refusal, request.level});
		return;
	}

	// The run counts for all levels; the level of the request is merely sent back. The price in
	// the reply is already that of the next purchase.
	remainingGuardRuns(player)++;
	player.push(GuardedLampFightBought{.level = request.level, .buy_cost = int16_t(extraRunPrice(player))});
	player.push(makeGuardLevelList(player));
}

GuardedLampCooldownCleared clearCooldown(Player &player, const ClearGuardedLampCooldown &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_COOLDOWN };
	auto &levelProgress = player.data<LampGuardProgress>().levels[request.level];
	// Rounds up to whole minutes: 60 seconds cost 1 gold, 61 cost 2, and the full 600 cost 10. The
	// result is 0 when there is nothing to clear.
	const int startedMinutes = (remainingCooldown(levelProgress) + 59) / 60;
	if(!startedMinutes)
		return {NO_COOLDOWN, request.level};
	if(!pay(player, RewardType::eGold, startedMinutes)) // one gold for each minute
		return {NO_GOLD, request.level};

	levelProgress.cooldownEnd = 0;
	return {.level = request.level};
}

// Serves saving and loading alike: the progress is split into two maps, the archive writes or
// fills them, and the result is copied back. The state of the current run isn't included. A level
// without a stored cooldown gets 0, so it isn't blocked.
const Kept vigils("vigils", [](Player &player, Archive &archive) {
	auto &levels = player.data<LampGuardProgress>().levels;
	std::map<int, int> bestWaves;
	std::map<int, double> cooldownEnds;
	for(auto &[level, progress] : levels) {
		bestWaves[level] = progress.bestWave;
		cooldownEnds[level] = progress.cooldownEnd;
	}
	archive(bestWaves, cooldownEnds);
	for(auto &[level, bestWave] : bestWaves)
		levels[level] = {.bestWave = bestWave, .cooldownEnd = cooldownEnds[level]};
});

const Kept bought("vigilsBought", serializeToday<GuardRunsBought, &GuardRunsBought::times>);

const Feature guard([](GameServer &server) {
	answerAndUpdateDaily<RequestGuardedLampLevels>(server, makeGuardLevelList);
	// Handlers without a return value push their messages themselves, as they have to send them
	// before a scene change or send several.
	server.answer<EnterGuardedLampLevel>(enterGuardLevel);
	server.answer<ReportGuardedLampWave>(rewardWave);
	server.answer<SweepGuardedLampLevel>(sweepGuardLevel);
	server.answer<BuyGuardedLampFight>(buyExtraRun);
	server.answer<ClearGuardedLampCooldown>(clearCooldown);
});
}
