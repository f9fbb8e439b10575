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
constexpr int RESTS = 600; // seconds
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

struct Bought {
	int times = 0;
};

// The number of waves in the level's map.
int wavesOf(int level)
{
	return level < 20 ? 10 : level < 28 ? 12 : 15;
}

// Coins for each wave, a jade for every second one, and a better jade for every fifth.
std::vector<DATA_REWARD_ITEM> gainsOf(int level, int wave)
{
	constexpr int COPPER = 90, ATTACK = 82110101, DEFENCE = 82050101, BETTER = 100;
	std::vector<DATA_REWARD_ITEM> gains{{RewardType::eCoin, COPPER * level, 0}};
	if(wave % 5 == 0)
		gains.push_back({RewardType::eGoods, 1, DEFENCE + BETTER});
	else if(wave % 2 == 0)
		gains.push_back({RewardType::eGoods, 1, wave % 4 ? ATTACK : DEFENCE});
	return gains;
}

std::vector<DATA_REWARD_ITEM> upTo(int level, int wave)
{
	std::vector<DATA_REWARD_ITEM> all;
	for(int i = 1; i <= wave; i++)
		pile(all, gainsOf(level, i));
	return all;
}

uint8_t &runsLeft(Player &player)
{
	return player.today<ModeTimes>().left[FunctionIDS::GuardBarrier];
}

int price(Player &player)
{
	return FIRST_PRICE * (1 + player.today<Bought>().times);
}

int restOf(const Vigils::Level &level)
{
	return secondsUntil(level.rested);
}

bool isOpen(Player &player, int level)
{
	const auto &all = table<GuardBarrierCfg>().all();
	const auto it = all.find(level);
	if(it == all.end())
		return false;
	return it == all.begin() || player.its<Vigils>().levels[std::prev(it)->first].best >= wavesOf(std::prev(it)->first);
}

SCMD12521 levels(Player &player)
{
	SCMD12521 told;
	for(auto &[level, row] : table<GuardBarrierCfg>().all()) {
		const auto &his = player.its<Vigils>().levels[level];
		const uint8_t waves = wavesOf(level), left = runsLeft(player);
		told.guard_items.push_back({.level = int16_t(level),
									.max_fight_times = std::max<uint8_t>(1 + player.today<Bought>().times, left),
									.remain_fight_times = left,
									.passed_max_wave = uint8_t(his.best),
									.max_wave = waves,
									.buy_cost = int16_t(price(player)),
									.remain_cd = restOf(his),
									.reward_items = upTo(level, waves)});
	}
	return told;
}

void begun(Player &player, int level)
{
	runsLeft(player)--;
	player.its<Vigils>().levels[level].rested = the<WallClock>().now() + RESTS;
	everydayTaskDone(player, FunctionIDS::GuardBarrier);
}

void enter(Player &player, int level)
{
	auto &his = player.its<Vigils>();
	const GuardBarrierRow *row = table<GuardBarrierCfg>().get(level);
	const int refusal = !isOpen(player, level)			? Enter::CLOSED
						: player.role.ga.lv < level		? Enter::TOO_LOW
						: !runsLeft(player)				? Enter::NO_TIMES
						: restOf(his.levels[level]) > 0 ? Enter::RESTING
														: 0;
	player.push(SCMD12522{uint8_t(refusal)});
	if(refusal)
		return;
	begun(player, level);
	his.now = level;
	his.wave = 0;
	his.gains.clear();
	const SceneRow &yard = *table<SceneCfg>().get(row->scene_id);
	enterScene(player, ObjId(row->scene_id), yard.bornX, yard.bornY); // beside the lamp
}

SCMD12523 beaten(Player &player, int wave)
{
	auto &his = player.its<Vigils>();
	if(!his.now || player.scene == TOWN)
		return {Wave::NOT_THERE, uint8_t(wave)};
	if(wave != his.wave + 1 || wave > wavesOf(his.now))
		return {uint8_t(wave <= his.wave ? Wave::PAID : Wave::WRONG), uint8_t(wave)};
	his.wave = wave;
	auto gains = gainsOf(his.now, wave);
	int &best = his.levels[his.now].best;
	if(wave == wavesOf(his.now) && best < wave)
		pile(gains, rewardsOf(table<GuardBarrierCfg>().get(his.now)->first_passed_rewards, player.role.ga.career));
	best = std::max(best, wave);
	pile(his.gains, gains);
	give(player, gains);
	return {0, uint8_t(wave), gains, his.gains};
}

void sweep(Player &player, int level)
{
	auto &his = player.its<Vigils>().levels[level];
	const int refusal = !runsLeft(player) ? Sweep::NO_TIMES
						: !his.best		  ? Sweep::NOTHING
						: restOf(his) > 0 ? Sweep::RESTING
										  : 0;
	if(refusal)
		return player.push(SCMD12524{uint8_t(refusal), int16_t(level)});
	begun(player, level);
	const auto gains = upTo(level, his.best);
	give(player, gains);
	player.push(SCMD12524{0, int16_t(level), gains, restOf(his)});
	player.push(levels(player)); // all levels share the remaining runs
}

const Kept vigils("vigils", [](Player &player, Chest &archive) {
	auto &levels = player.its<Vigils>().levels;
	std::map<int, int> best;
	std::map<int, double> rested;
	for(auto &[level, progress] : levels) {
		best[level] = progress.best;
		rested[level] = progress.rested;
	}
	archive(best, rested);
	for(auto &[level, wave] : best)
		levels[level] = {.best = wave, .rested = rested[level]};
});

const Kept bought("vigilsBought", keepToday<Bought, &Bought::times>);

const Feature guard([](GameServer &server) {
	answerByDay<CCMD12521>(server, levels);
	server.answer<CCMD12522>([](Player &player, const CCMD12522 &asked) { enter(player, asked.level); });
	server.answer<CCMD12523>([](Player &player, const CCMD12523 &report) { return beaten(player, report.wave); });
	server.answer<CCMD12524>([](Player &player, const CCMD12524 &asked) { sweep(player, asked.level); });
	server.answer<CCMD12525>([](Player &player, const CCMD12525 &asked) {
		const auto &vips = table<VipCfg>().all();
		const auto vip = vips.find(player.role.ga.vip);
		const int most = vip == vips.end() ? 0 : vip->second.guard_dungeon_buy_times;
		int &times = player.today<Bought>().times;
		const int refusal = times >= vips.rbegin()->second.guard_dungeon_buy_times ? Buy::NO_MORE
							: times >= most										   ? Buy::VIP_TOO_LOW
							: !pay(player, RewardType::eGold, price(player))	   ? Buy::TOO_POOR
																				   : 0;
		if(refusal)
			return player.push(SCMD12525{uint8_t(refusal), asked.level});
		times++;
		runsLeft(player)++;
		player.push(SCMD12525{0, asked.level, int16_t(price(player))});
		player.push(levels(player));
	});
	server.answer<CCMD12526>([](Player &player, const CCMD12526 &asked) {
		auto &progress = player.its<Vigils>().levels[asked.level];
		const int minutes = (restOf(progress) + 59) / 60;
		const int refusal = !minutes ? Rest::NONE : !pay(player, RewardType::eGold, minutes) ? Rest::TOO_POOR : 0;
		if(!refusal)
			progress.rested = 0;
		return SCMD12526{uint8_t(refusal), asked.level};
	});
});
}
