#include "gameserver/Hunt.h"
#include "config/tables/HuntCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_13.h"

// The hunt: lets players in, sells nets and time, and checks the results that clients report.
namespace {
enum Refusal : uint8_t { NO_TIMES = 1, RESTS, TOO_LOW, POOR = 1, OVER = 3, WRONG = 1, COUNTED, NO_REST = 2 };
// The prices are in gold.
constexpr int SECONDS = 60, HUNTING_COOLDOWN = 300, NET_PRICE = 10, TIME_PRICE = 20, COOLDOWN_END_PRICE = 20;

uint8_t &remainingHunts(Player &player)
{
	return player.dailyData<ModeTimes>().remaining[FunctionIDS::Hunt];
}

int huntingCooldown(const HuntRecord &hunt)
{
	return secondsUntil(hunt.cooldownEnd);
}

HuntStarted enterHuntingGround(Player &player, const StartHunt &asked)
{
	auto &hunt = player.data<HuntRecord>();
	const HuntGroundRow *ground = table<HuntCfg>().get(asked.ground_id);
	if(!ground || player.role.ga.lv < ground->lv)
		return {TOO_LOW};
	if(!remainingHunts(player) || huntingCooldown(hunt))
		return {uint8_t(remainingHunts(player) ? RESTS : NO_TIMES)};
	remainingHunts(player)--;
	hunt.currentGround = ground->id;
	hunt.huntKey = 700 + hunt.huntKey % 100 + ground->id;
	hunt.cooldownEnd = the<WallClock>().now() + HUNTING_COOLDOWN;
	return {0, asked.ground_id, hunt.huntKey};
}

// Checks whether the reported animals live on this ground and are worth the reported points.
bool isPlausibleHunt(const ReportHunt &report, int ground)
{
	int points = 0;
	for(int id : report.id_list) {
		const HuntAnimalRow *animal = table<HuntCfg>().get_animal(id);
		if(!animal || animal->ground_id != ground)
			return false;
		points += animal->point;
	}
	return points == report.points;
}

HuntReported finishHunt(Player &player, const ReportHunt &report)
{
	auto &hunt = player.data<HuntRecord>();
	if(!hunt.currentGround)
		return {COUNTED};
	if(report.cipher_key != hunt.huntKey || !isPlausibleHunt(report, hunt.currentGround))
		return {WRONG};
	giveRewards(player, rewardsForCareer(table<HuntCfg>().getRewardByPoint(report.points, hunt.currentGround),
										 player.role.ga.career));
	hunt.currentGround = 0;
	hunt.bestPoints = std::max(hunt.bestPoints, report.points);
	countDailyTaskProgress(player, FunctionIDS::Hunt);
	return {0, report.points, remainingHunts(player)};
}

uint8_t buyHuntItem(Player &player, int price)
{
	return !player.data<HuntRecord>().currentGround ? OVER : pay(player, RewardType::eGold, price) ? 0 : POOR;
}

const Kept best("hunt", [](Player &player, Archive &archive) {
	auto &hunt = player.data<HuntRecord>();
	archive(hunt.bestPoints, hunt.cooldownEnd);
});

const Feature hunt([](GameServer &server) {
	answerAndUpdateDaily<RequestHuntState>(server, [](Player &player) {
		const auto &hunt = player.data<HuntRecord>();
		return HuntState{remainingHunts(player), hunt.bestPoints, SECONDS, huntingCooldown(hunt)};
	});
	server.answer<StartHunt>(enterHuntingGround);
	server.answer<BuyHuntNet>(
		[](Player &player, const BuyHuntNet &) { return HuntNetBought{buyHuntItem(player, NET_PRICE)}; });
	server.answer<ReportHunt>(finishHunt);
	server.answer<BuyHuntTime>(
		[](Player &player, const BuyHuntTime &) { return HuntTimeBought{buyHuntItem(player, TIME_PRICE)}; });
	server.answer<ClearHuntCooldown>([](Player &player, const ClearHuntCooldown &) {
		auto &hunt = player.data<HuntRecord>();
		if(!huntingCooldown(hunt) || !pay(player, RewardType::eGold, COOLDOWN_END_PRICE))
			return HuntCooldownCleared{uint8_t(huntingCooldown(hunt) ? POOR : NO_REST)};
		hunt.cooldownEnd = 0;
		return HuntCooldownCleared{};
	});
});
}
