#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Activities.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"
#include <bit>

// Shots at a halberd: the player guesses one of three targets. The first shots of a day are free. A right guess brings
// four times as many points as a wrong one. Price and points are multiplied by the stake.
namespace {
constexpr int FREE_SHOTS_PER_DAY = 3, TARGETS = 3, MAX_STAKE = 16;
constexpr size_t MAX_SHOTS_STORED = 30;

struct Shots {
	std::vector<DATA_SHOOT_RECORD_ITEM> all; // the newest first
};
struct ShotsToday {
	int count = 0;
};

uint8_t remainingFreeShots(Player &player)
{
	return std::max(0, FREE_SHOTS_PER_DAY - player.dailyData<ShotsToday>().count);
}

// Fills in the fields that both replies of this game have.
template <class Reply> void addShotScore(Player &player, Reply &reply)
{
	const auto info = makeActivityInfo(player, ActivityKind::halberd);
	reply.remain_free_times = remainingFreeShots(player);
	reply.total_points = info ? info->value.front() : 0;
	// Can be negative, since the player may still have points from an earlier event.
	reply.used_points = reply.total_points - *currencyAmount(player, RewardType::eShootHalberdPoint);
	reply.shoot_record = player.data<Shots>().all;
}

HalberdGameState makeHalberdState(Player &player)
{
	constexpr uint8_t EVENT_CLOSED = 1;
	const auto info = makeActivityInfo(player, ActivityKind::halberd);
	if(!info)
		return {EVENT_CLOSED};
	HalberdGameState reply{.start_time = info->start_time, .end_time = info->end_time};
	addShotScore(player, reply);
	return reply;
}

// Shoots at a random target and stores the result.
DATA_SHOOT_RECORD_ITEM shoot(Player &player, int guessedTarget, int stake, int averagePoints)
{
	auto &shots = player.data<Shots>().all;
	DATA_SHOOT_RECORD_ITEM shot{.index = shots.empty() ? 1 : shots.front().index + 1,
								.sys = uint8_t(the<GameRandom>().fromOneTo(TARGETS)),
								.choose = uint8_t(guessedTarget)};
	const bool isRight = shot.sys == guessedTarget;
	shot.points = stake * (isRight ? averagePoints * 2 : averagePoints / 2);

	shots.insert(shots.begin(), shot);
	shots.resize(std::min(shots.size(), MAX_SHOTS_STORED));
	return shot;
}

enum Refusal : uint8_t { NONE, NO_GOLD, EVENT_CLOSED, INVALID_GUESS };

Refusal payAndShoot(Player &player, int guessedTarget, int stake)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::halberd);
	if(!event)
		return EVENT_CLOSED;
	const bool isValidStake = stake >= 1 && stake <= MAX_STAKE && std::has_single_bit(unsigned(stake));
	if(!isValidStake || guessedTarget < 1 || guessedTarget > TARGETS)
		return INVALID_GUESS;

	// The event's first step contains the price and the average points of a shot with a stake of one.
	const ActivityStep shotRules = parseActivitySteps(*event->row).front();
	const int paidStake = remainingFreeShots(player) > 0 ? stake - 1 : stake;
	if(!pay(player, RewardType::eGold, shotRules.level * paidStake))
		return NO_GOLD;

	player.dailyData<ShotsToday>().count++;
	const auto shot = shoot(player, guessedTarget, stake, shotRules.rewards.front().num);
	giveRewards(player, {{RewardType::eShootHalberdPoint, shot.points}});
	countActivityProgress(player, ActivityKind::halberd, shot.points);
	sendHalberdAvailability(player);
	return NONE;
}

HalberdShot answerGuess(Player &player, const GuessHalberdShot &request)
{
	HalberdShot reply{payAndShoot(player, request.choose, request.multi)};
	addShotScore(player, reply);
	return reply;
}

const Kept keptShots("shots", [](Player &player, Archive &archive) { archive(player.data<Shots>().all); });

const Kept keptShotsToday("shotsToday", serializeToday<ShotsToday, &ShotsToday::count>);

const Feature halberd([](GameServer &server) {
	answerAndUpdateDaily<RequestHalberdGameState>(server, makeHalberdState);
	server.answer<GuessHalberdShot>(answerGuess);
});
}

void sendHalberdAvailability(Player &player)
{
	HalberdGameOpen message;
	if(const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::halberd))
		message = {.active = 1,
				   .act_suite_id = event->suite->id,
				   .act_ins_id = int16_t(event->row->id),
				   .act_temp_id = ActivityKind::halberd,
				   .remain_free_times = remainingFreeShots(player)};
	player.push(message);
}
