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
constexpr int FREE = 3, TARGETS = 3;
constexpr size_t REMEMBERED = 30;
enum Refusal : uint8_t { NONE, NO_GOLD, OVER, WRONG_STAKE };

struct Shots {
	std::vector<DATA_SHOOT_RECORD_ITEM> all; // the newest first
};
struct ShotsToday {
	int done = 0;
};

uint8_t freeShots(Player &player)
{
	return std::max(0, FREE - player.today<ShotsToday>().done);
}

template <class Told> void tellScore(Player &player, Told &told)
{
	const auto record = activityRecord(player, ActivityKind::halberd);
	told.remain_free_times = freeShots(player);
	told.total_points = record ? record->value.front() : 0;
	// Can be negative, since the player may still have points from an earlier event.
	told.used_points = told.total_points - *purse(player, RewardType::eShootHalberdPoint);
	told.shoot_record = player.its<Shots>().all;
}

// Price in gold and average points of a shot with a stake of one.
ActivityStep usualShot()
{
	return stepsOf(*the<ActivityCalendar>().find(ActivityKind::halberd)->row).front();
}

uint8_t shoot(Player &player, int choice, int stake)
{
	if(!the<ActivityCalendar>().find(ActivityKind::halberd))
		return OVER;
	if(stake < 1 || stake > 16 || (stake & (stake - 1)) || choice < 1 || choice > TARGETS)
		return WRONG_STAKE;
	const ActivityStep usual = usualShot();
	if(!pay(player, RewardType::eGold, usual.level * (stake - (freeShots(player) > 0))))
		return NO_GOLD;
	player.today<ShotsToday>().done++;
	auto &all = player.its<Shots>().all;
	DATA_SHOOT_RECORD_ITEM shot{.index = all.empty() ? 1 : all.front().index + 1,
								.sys = uint8_t(the<GameRandom>().fromOneTo(TARGETS)),
								.choose = uint8_t(choice)};
	const int points = usual.rewards.front().num;
	shot.points = stake * (shot.sys == choice ? points * 2 : points / 2);
	all.insert(all.begin(), shot);
	all.resize(std::min(all.size(), REMEMBERED));
	give(player, {{RewardType::eShootHalberdPoint, shot.points}});
	countForActivities(player, ActivityKind::halberd, shot.points);
	tellHalberd(player);
	return NONE;
}

const Kept shots("shots", [](Player &player, Chest &archive) { archive(player.its<Shots>().all); });

const Kept today("shotsToday", keepToday<ShotsToday, &ShotsToday::done>);

const Feature halberd([](GameServer &server) {
	answerByDay<CCMD13427>(server, [](Player &player) {
		const auto record = activityRecord(player, ActivityKind::halberd);
		if(!record)
			return SCMD13427{1};
		SCMD13427 reply{.start_time = record->start_time, .end_time = record->end_time};
		tellScore(player, reply);
		return reply;
	});
	server.answer<CCMD13428>([](Player &player, const CCMD13428 &asked) {
		SCMD13428 reply{shoot(player, asked.choose, asked.multi)};
		tellScore(player, reply);
		return reply;
	});
});
}

void tellHalberd(Player &player)
{
	SCMD13429 told;
	if(const auto *event = the<ActivityCalendar>().find(ActivityKind::halberd))
		told = {.active = 1,
				.act_suite_id = event->suite->id,
				.act_ins_id = int16_t(event->row->id),
				.act_temp_id = ActivityKind::halberd,
				.remain_free_times = freeShots(player)};
	player.push(told);
}
