/*
 * Takes a player through one hunt at a time, with the state in HuntRecord. startHunt uses up one
 * of the day's hunts and sets the ground, the key and the cooldown; finishHunt needs the same key,
 * gives the rewards and clears the ground. A ground other than 0 means that a hunt is running, and
 * payDuringHunt and finishHunt both depend on it.
 */
#include "gameserver/Hunt.h"
#include "config/tables/HuntCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_13.h"

// The hunt: lets players in, sells nets and time, and checks the results that clients report.
namespace {
constexpr int HUNT_SECONDS = 60, COOLDOWN_SECONDS = 300;
constexpr int NET_PRICE = 10, EXTRA_TIME_PRICE = 20, COOLDOWN_PRICE = 20; // in gold

// Returns a reference, so that startHunt can count down the stored number.
uint8_t &remainingHunts(Player &player)
{
	return player.dailyData<ModeTimes>().remaining[FunctionIDS::Hunt];
}

int remainingCooldown(const HuntRecord &hunt)
{
	return secondsUntil(hunt.cooldownEnd);
}

HuntState makeHuntState(Player &player)
{
	const auto &hunt = player.data<HuntRecord>();
	return {.remain_times = remainingHunts(player),
			.max_points = hunt.bestPoints,
			.duration = HUNT_SECONDS,
			.remain_cd = remainingCooldown(hunt)};
}

HuntStarted startHunt(Player &player, const StartHunt &request)
{
	enum Refusal : uint8_t { NO_HUNTS_LEFT = 1, COOLING_DOWN, LEVEL_TOO_LOW };
	auto &hunt = player.data<HuntRecord>();
	const HuntGroundRow *ground = table<HuntCfg>().get(request.ground_id);
	// A ground that isn't in the table gets the same refusal as one for higher levels.
	if(!ground || player.role.ga.lv < ground->lv)
		return {LEVEL_TOO_LOW};
	if(!remainingHunts(player))
		return {NO_HUNTS_LEFT};
	if(remainingCooldown(hunt))
		return {COOLING_DOWN};

	// All checks come before this, because at 0 the unsigned number would wrap around to 255.
	remainingHunts(player)--;
	hunt.currentGround = ground->id;
	// On ground 3 the keys are 703, 706, 709 and so on. They differ as long as the ground's id
	// isn't a multiple of 100.
	hunt.huntKey = 700 + hunt.huntKey % 100 + ground->id; // differs from the last key
	// Counted from the start of the hunt, so about 240 seconds remain after a hunt of full length.
	hunt.cooldownEnd = now() + COOLDOWN_SECONDS;
	return {.ground_id = request.ground_id, .cipher_key = hunt.huntKey};
}

// Checks whether the reported animals live on this ground and are worth the reported points.
bool isPlausibleHunt(const ReportHunt &request, int ground)
{
	int points = 0;
	for(int id : request.id_list) {
		const HuntAnimalRow *animal = table<HuntCfg>().get_animal(id);
		if(!animal || animal->ground_id != ground)
			return false;
		points += animal->point;
	}
	// The sum must match exactly. An animal listed twice counts twice, and an empty list fits only
	// 0 points.
	return points == request.points;
}

HuntReported finishHunt(Player &player, const ReportHunt &request)
{
	enum Refusal : uint8_t { WRONG_RESULT = 1, ALREADY_REPORTED };
	auto &hunt = player.data<HuntRecord>();
	if(!hunt.currentGround)
		return {ALREADY_REPORTED};
	// A refused report leaves the hunt open, and the client can report again.
	if(request.cipher_key != hunt.huntKey || !isPlausibleHunt(request, hunt.currentGround))
		return {WRONG_RESULT};

	const auto &rewards = table<HuntCfg>().getRewardByPoint(request.points, hunt.currentGround);
	giveRewards(player, rewardsForCareer(rewards, player.role.ga.career));
	// From here on, a second report and further purchases are refused.
	hunt.currentGround = 0;
	hunt.bestPoints = std::max(hunt.bestPoints, request.points);
	countDailyTaskProgress(player, FunctionIDS::Hunt);
	return {.total_points = request.points, .remain_times = remainingHunts(player)};
}

// Pays for something during a hunt. Returns 0, or the reason why the player can't buy it.
uint8_t payDuringHunt(Player &player, int price)
{
	enum Refusal : uint8_t { NO_GOLD = 1, HUNT_IS_OVER = 3 };
	// A hunt is over once its result was accepted, not when its seconds have passed. Checked
	// first, so that no gold is taken then.
	if(!player.data<HuntRecord>().currentGround)
		return HUNT_IS_OVER;
	return pay(player, RewardType::eGold, price) ? 0 : NO_GOLD;
}

HuntNetBought buyNet(Player &player, const BuyHuntNet &)
{
	// Only the payment happens here; the record doesn't count nets.
	return {payDuringHunt(player, NET_PRICE)};
}

HuntTimeBought buyTime(Player &player, const BuyHuntTime &)
{
	return {payDuringHunt(player, EXTRA_TIME_PRICE)};
}

HuntCooldownCleared clearCooldown(Player &player, const ClearHuntCooldown &)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_COOLDOWN };
	auto &hunt = player.data<HuntRecord>();
	// Checked before paying, so that nobody pays for a cooldown that has already ended.
	if(!remainingCooldown(hunt))
		return {NO_COOLDOWN};
	if(!pay(player, RewardType::eGold, COOLDOWN_PRICE))
		return {NO_GOLD};

	hunt.cooldownEnd = 0;
	return {};
}

// Ground and key aren't kept, so a hunt that was running when the server stopped can't be reported
// afterwards.
const Kept best("hunt", [](Player &player, Archive &archive) {
	auto &hunt = player.data<HuntRecord>();
	archive(hunt.bestPoints, hunt.cooldownEnd);
});

const Feature hunt([](GameServer &server) {
	answerAndUpdateDaily<RequestHuntState>(server, makeHuntState);
	server.answer<StartHunt>(startHunt);
	server.answer<BuyHuntNet>(buyNet);
	server.answer<BuyHuntTime>(buyTime);
	server.answer<ReportHunt>(finishHunt);
	server.answer<ClearHuntCooldown>(clearCooldown);
});
}
