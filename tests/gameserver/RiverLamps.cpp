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
	int afloat = 0; // the kind of the floating lamp, from 1; 0 once its gift is taken
	bool told = false; // the client was told that a gift can be taken
	int lit = 0; // number of lamps floated so far
};

std::vector<ActivityStep> lampsOf(Player &player)
{
	const auto *event = the<ActivityCalendar>().find(ActivityKind::riverLamps);
	return event ? stepsOf(*event->row, player.role.ga.career) : std::vector<ActivityStep>();
}

template <class Reply> void tellEvent(Reply &reply)
{
	if(const auto *event = the<ActivityCalendar>().find(ActivityKind::riverLamps)) {
		reply.act_suite_id = event->suite->id;
		reply.act_ins_id = event->row->id;
		reply.act_temp_id = ActivityKind::riverLamps;
	}
}

uint8_t floatLamp(Player &player, size_t lamp)
{
	const auto lamps = lampsOf(player);
	auto &his = player.its<Lamps>();
	if(lamp < 1 || lamp > lamps.size())
		return OVER;
	if(restOf(player, ActivityKind::riverLamps) > 0)
		return RESTS;
	if(his.afloat)
		return GIFT_WAITS;
	if(!takeFromBag(player, lamps[lamp - 1].level, 1))
		return NO_LAMP;
	his.afloat = lamp;
	if(++his.lit == 100)
		giveTitle(player, HUNDRED_LAMPS);
	letRest(player, ActivityKind::riverLamps, REST);
	return 0;
}

// Updates the badge in town when a gift arrives or is taken.
void tellGift(Player &player)
{
	auto &his = player.its<Lamps>();
	const bool waits = his.afloat && restOf(player, ActivityKind::riverLamps) <= 0;
	if(std::exchange(his.told, waits) != waits)
		tellCounts(player);
}

// If the event has ended before the gift is taken, the gift comes by mail.
void sendGift(Player &player)
{
	auto &his = player.its<Lamps>();
	if(!his.afloat || restOf(player, ActivityKind::riverLamps) > 0 ||
	   the<ActivityCalendar>().find(ActivityKind::riverLamps))
		return;
	for(auto &[id, row] : table<ActivityCfg>().getInstances())
		if(row.act_template_id == ActivityKind::riverLamps)
			return putIntoMailBox(
				player, {.sender_name = "system",
						 .title = table<ActivityCfg>().getTemplatesByID(row.act_template_id)->title,
						 .content = "灯会散了，您的灯还在江上。回礼漂来了，请收下。",
						 .attachment = stepsOf(row, player.role.ga.career)[std::exchange(his.afloat, 0) - 1].rewards});
}

const Kept afloat("riverLamps",
				  [](Player &player, Chest &chest) { chest(player.its<Lamps>().afloat, player.its<Lamps>().lit); });

const Feature riverLamps([](GameServer &server) {
	server.go(sendGift);
	server.go(tellGift);
	server.answer<CCMD13410>([](Player &player, const CCMD13410 &asked) {
		SCMD13410 reply{.ret = floatLamp(player, asked.fete_type), .fete_type = asked.fete_type, .remain_cd = REST};
		tellEvent(reply);
		return reply;
	});
	server.answer<CCMD13411>([](Player &player, const CCMD13411 &) {
		SCMD13411 reply;
		tellEvent(reply);
		const auto lamps = lampsOf(player);
		const int lamp = player.its<Lamps>().afloat;
		if(lamps.empty() || !lamp || restOf(player, ActivityKind::riverLamps) > 0) {
			reply.ret = lamps.empty() ? ALL_OVER : NO_GIFT;
			return reply;
		}
		player.its<Lamps>().afloat = 0;
		reply.fete_type = lamp;
		reply.new_points = POINTS[lamp - 1];
		reply.rewards = lamps[lamp - 1].rewards;
		countForActivities(player, ActivityKind::riverLamps, reply.new_points);
		give(player, reply.rewards);
		tellCounts(player);
		return reply;
	});
});
}

void tellLamps(Player &player, DATA_ACT_INFO &record)
{
	const int afloat = player.its<Lamps>().afloat, rest = std::ceil(restOf(player, ActivityKind::riverLamps));
	record.value = {record.value.front(), afloat, rest, 0};
	for(auto &lamp : lampsOf(player))
		record.value.push_back(lamp.level);
	record.exist_untakereward = afloat && !rest;
}
