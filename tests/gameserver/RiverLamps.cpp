#include "gameserver/RiverLamps.h"
#include "config/tables/ActivityCfg.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Finery.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"
#include "gameserver/Welfare.h"
#include <cmath>

// The river lamps event: a player floats one lamp at a time, and gets a gift for it after six hours.
namespace {
constexpr int REST = 6 * 3600;
constexpr int POINTS[] = {1, 3, 10}; // for each kind of lamp, the cheapest first
enum Refusal : uint8_t { NO_LAMP = 1, RESTS, GIFT_WAITS, OVER };
enum GiftRefusal : uint8_t { NO_GIFT = 1, ALL_OVER = 4 };

struct Lamps {
	int floatingLamp = 0; // the kind of the floating lamp, from 1; 0 once its gift is taken
	bool giftReported = false; // the client was told that a gift can be taken
	int lampCount = 0; // number of lamps floated so far
};

std::vector<ActivityStep> lampSteps(Player &player)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps);
	return event ? parseActivitySteps(*event->row, player.role.ga.career) : std::vector<ActivityStep>();
}

template <class Reply> void setEventIds(Reply &reply)
{
	if(const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps)) {
		reply.act_suite_id = event->suite->id;
		reply.act_ins_id = event->row->id;
		reply.act_temp_id = ActivityKind::riverLamps;
	}
}

uint8_t floatLamp(Player &player, size_t lamp)
{
	const auto lamps = lampSteps(player);
	auto &state = player.data<Lamps>();
	if(lamp < 1 || lamp > lamps.size())
		return OVER;
	if(remainingActivityCooldown(player, ActivityKind::riverLamps) > 0)
		return RESTS;
	if(state.floatingLamp)
		return GIFT_WAITS;
	if(!takeFromBag(player, lamps[lamp - 1].level, 1))
		return NO_LAMP;
	state.floatingLamp = lamp;
	if(++state.lampCount == 100)
		giveTitle(player, HUNDRED_LAMPS);
	startActivityCooldown(player, ActivityKind::riverLamps, REST);
	return 0;
}

// Updates the badge in town when a gift arrives or is taken.
void updateGiftBadge(Player &player)
{
	auto &state = player.data<Lamps>();
	const bool waits = state.floatingLamp && remainingActivityCooldown(player, ActivityKind::riverLamps) <= 0;
	if(std::exchange(state.giftReported, waits) != waits)
		sendBadgeCounts(player);
}

// If the event has ended before the gift is taken, the gift comes by mail.
void mailMissedGift(Player &player)
{
	auto &state = player.data<Lamps>();
	if(!state.floatingLamp || remainingActivityCooldown(player, ActivityKind::riverLamps) > 0 ||
	   the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps))
		return;
	for(auto &[id, row] : table<ActivityCfg>().getActivityInstances())
		if(row.act_template_id == ActivityKind::riverLamps)
			return putIntoMailBox(
				player,
				{.sender_name = "system",
				 .title = table<ActivityCfg>().getTemplatesByID(row.act_template_id)->title,
				 .content = "灯会散了，您的灯还在江上。回礼漂来了，请收下。",
				 .attachment =
					 parseActivitySteps(row, player.role.ga.career)[std::exchange(state.floatingLamp, 0) - 1].rewards});
}

const Kept afloat("riverLamps", [](Player &player, Archive &chest) {
	chest(player.data<Lamps>().floatingLamp, player.data<Lamps>().lampCount);
});

const Feature riverLamps([](GameServer &server) {
	server.callOnPlayerTick(mailMissedGift);
	server.callOnPlayerTick(updateGiftBadge);
	server.answer<FloatLamp>([](Player &player, const FloatLamp &asked) {
		LampFloated reply{.ret = floatLamp(player, asked.fete_type), .fete_type = asked.fete_type, .remain_cd = REST};
		setEventIds(reply);
		return reply;
	});
	server.answer<ClaimLampGift>([](Player &player, const ClaimLampGift &) {
		LampGiftClaimed reply;
		setEventIds(reply);
		const auto lamps = lampSteps(player);
		const int lamp = player.data<Lamps>().floatingLamp;
		if(lamps.empty() || !lamp || remainingActivityCooldown(player, ActivityKind::riverLamps) > 0) {
			reply.ret = lamps.empty() ? ALL_OVER : NO_GIFT;
			return reply;
		}
		player.data<Lamps>().floatingLamp = 0;
		reply.fete_type = lamp;
		reply.new_points = POINTS[lamp - 1];
		reply.rewards = lamps[lamp - 1].rewards;
		countActivityProgress(player, ActivityKind::riverLamps, reply.new_points);
		giveRewards(player, reply.rewards);
		sendBadgeCounts(player);
		return reply;
	});
});
}

void addRiverLampState(Player &player, DATA_ACT_INFO &record)
{
	const int afloat = player.data<Lamps>().floatingLamp,
			  rest = std::ceil(remainingActivityCooldown(player, ActivityKind::riverLamps));
	record.value = {record.value.front(), afloat, rest, 0};
	for(auto &lamp : lampSteps(player))
		record.value.push_back(lamp.level);
	record.exist_untakereward = afloat && !rest;
}
