#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Activities.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"

// Shots at a halberd: the player guesses one of three targets. The first shots of a day are free. A right guess brings
// four times as many points as a wrong one. Price and points are multiplied by the stake.
namespace {
constexpr int FREE_SHOTS = 3, TARGETS = 3;
constexpr size_t MAX_SHOTS_STORED = 30;
enum Refusal : uint8_t { NONE, NO_GOLD, OVER, WRONG_STAKE };

struct Shots {
	std::vector<DATA_SHOOT_RECORD_ITEM> all; // the newest first
};
struct ShotsToday {
	int done = 0;
};

uint8_t remainingFreeShots(Player &player)
{
	return std::max(0, FREE_SHOTS - player.dailyData<ShotsToday>().done);
}

template <class Told> void addShotScore(Player &player, Told &message)
{
	const auto record = makeActivityInfo(player, ActivityKind::halberd);
	message.remain_free_times = remainingFreeShots(player);
	message.total_points = record ? record->value.front() : 0;
	// Can be negative, since the player may still have points from an earlier event.
	message.used_points = message.total_points - *currencyAmount(player, RewardType::eShootHalberdPoint);
	message.shoot_record = player.data<Shots>().all;
}

// Price in gold and average points of a shot with a stake of one.
ActivityStep basicShot()
{
	return parseActivitySteps(*the<ActivityCalendar>().findOpenEvent(ActivityKind::halberd)->row).front();
}

uint8_t shootHalberd(Player &player, int choice, int stake)
{
	if(!the<ActivityCalendar>().findOpenEvent(ActivityKind::halberd))
		return OVER;
	if(stake < 1 || stake > 16 || (stake & (stake - 1)) || choice < 1 || choice > TARGETS)
		return WRONG_STAKE;
	const ActivityStep usual = basicShot();
	if(!pay(player, RewardType::eGold, usual.level * (stake - (remainingFreeShots(player) > 0))))
		return NO_GOLD;
	player.dailyData<ShotsToday>().done++;
	auto &all = player.data<Shots>().all;
	DATA_SHOOT_RECORD_ITEM shot{.index = all.empty() ? 1 : all.front().index + 1,
								.sys = uint8_t(the<GameRandom>().fromOneTo(TARGETS)),
								.choose = uint8_t(choice)};
	const int points = usual.rewards.front().num;
	shot.points = stake * (shot.sys == choice ? points * 2 : points / 2);
	all.insert(all.begin(), shot);
	all.resize(std::min(all.size(), MAX_SHOTS_STORED));
	giveRewards(player, {{RewardType::eShootHalberdPoint, shot.points}});
	countActivityProgress(player, ActivityKind::halberd, shot.points);
	sendHalberdState(player);
	return NONE;
}

const Kept shots("shots", [](Player &player, Archive &archive) { archive(player.data<Shots>().all); });

const Kept today("shotsToday", serializeToday<ShotsToday, &ShotsToday::done>);

const Feature halberd([](GameServer &server) {
	answerAndUpdateDaily<RequestHalberdGameState>(server, [](Player &player) {
		const auto record = makeActivityInfo(player, ActivityKind::halberd);
		if(!record)
			return HalberdGameState{1};
		HalberdGameState reply{.start_time = record->start_time, .end_time = record->end_time};
		addShotScore(player, reply);
		return reply;
	});
	server.answer<GuessHalberdShot>([](Player &player, const GuessHalberdShot &asked) {
		HalberdShot reply{shootHalberd(player, asked.choose, asked.multi)};
		addShotScore(player, reply);
		return reply;
	});
});
}

void sendHalberdState(Player &player)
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
