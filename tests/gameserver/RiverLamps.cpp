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
constexpr int FLOATING_SECONDS = 6 * 3600;

struct Lamps {
	// The event has several kinds of lamps. They are numbered from 1, the cheapest first.
	int floatingLamp = 0; // the kind of the floating lamp; 0 once its gift is taken
	bool giftReported = false; // the client was told that a gift can be taken
	int lampCount = 0; // number of lamps floated so far
};

bool hasLampArrived(Player &player)
{
	return remainingActivityCooldown(player, ActivityKind::riverLamps) <= 0;
}

// A step for each kind of lamp. Its level is the lamp's goods id. Empty if the event isn't open.
std::vector<ActivityStep> lampSteps(Player &player)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps);
	return event ? parseActivitySteps(*event->row, player.role.ga.career) : std::vector<ActivityStep>();
}

template <class Reply> void setEventIds(Reply &reply)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps);
	if(!event)
		return;
	reply.act_suite_id = event->suite->id;
	reply.act_ins_id = event->row->id;
	reply.act_temp_id = ActivityKind::riverLamps;
}

enum Refusal : uint8_t { NONE, NOT_IN_BAG, STILL_FLOATING, GIFT_NOT_CLAIMED, EVENT_CLOSED };

Refusal floatLamp(Player &player, size_t lamp)
{
	const auto steps = lampSteps(player);
	auto &lamps = player.data<Lamps>();
	if(lamp < 1 || lamp > steps.size())
		return EVENT_CLOSED;
	if(!hasLampArrived(player))
		return STILL_FLOATING;
	if(lamps.floatingLamp)
		return GIFT_NOT_CLAIMED;
	if(!takeFromBag(player, steps[lamp - 1].level, 1))
		return NOT_IN_BAG;

	lamps.floatingLamp = lamp;
	lamps.lampCount++;
	if(lamps.lampCount == 100)
		giveTitle(player, HUNDRED_LAMPS);
	startActivityCooldown(player, ActivityKind::riverLamps, FLOATING_SECONDS);
	return NONE;
}

LampFloated answerFloatLamp(Player &player, const FloatLamp &request)
{
	LampFloated reply{
		.ret = floatLamp(player, request.fete_type), .fete_type = request.fete_type, .remain_cd = FLOATING_SECONDS};
	setEventIds(reply);
	return reply;
}

LampGiftClaimed claimGift(Player &player, const ClaimLampGift &)
{
	enum GiftRefusal : uint8_t { NO_GIFT = 1, GIFTS_OVER = 4 };
	constexpr int POINTS[] = {1, 3, 10}; // for each kind of lamp

	LampGiftClaimed reply;
	setEventIds(reply);
	const auto steps = lampSteps(player);
	int &floatingLamp = player.data<Lamps>().floatingLamp;
	if(steps.empty()) {
		reply.ret = GIFTS_OVER;
		return reply;
	}
	if(!floatingLamp || !hasLampArrived(player)) {
		reply.ret = NO_GIFT;
		return reply;
	}

	reply.fete_type = floatingLamp;
	reply.new_points = POINTS[floatingLamp - 1];
	reply.rewards = steps[floatingLamp - 1].rewards;
	floatingLamp = 0;
	countActivityProgress(player, ActivityKind::riverLamps, reply.new_points);
	giveRewards(player, reply.rewards);
	sendBadgeCounts(player);
	return reply;
}

// Updates the badge in town when a gift arrives or is taken.
void updateGiftBadge(Player &player)
{
	auto &lamps = player.data<Lamps>();
	const bool isGiftWaiting = lamps.floatingLamp && hasLampArrived(player);
	if(lamps.giftReported == isGiftWaiting)
		return;
	lamps.giftReported = isGiftWaiting;
	sendBadgeCounts(player);
}

// If the event has ended before the gift is taken, the gift comes by mail.
void mailMissedGift(Player &player)
{
	int &floatingLamp = player.data<Lamps>().floatingLamp;
	if(!floatingLamp || !hasLampArrived(player) || the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps))
		return;

	for(auto &[eventId, row] : table<ActivityCfg>().getActivityInstances()) {
		if(row.act_template_id != ActivityKind::riverLamps)
			continue;
		const ActivityStep step = parseActivitySteps(row, player.role.ga.career)[floatingLamp - 1];
		floatingLamp = 0;
		putIntoMailBox(player, {.sender_name = "system",
								.title = table<ActivityCfg>().getTemplatesByID(row.act_template_id)->title,
								.content = "灯会散了，您的灯还在江上。回礼漂来了，请收下。",
								.attachment = step.rewards});
		return;
	}
}

const Kept keptLamps("riverLamps", [](Player &player, Archive &archive) {
	archive(player.data<Lamps>().floatingLamp, player.data<Lamps>().lampCount);
});

const Feature riverLamps([](GameServer &server) {
	server.callOnPlayerTick(mailMissedGift);
	server.callOnPlayerTick(updateGiftBadge);
	server.answer<FloatLamp>(answerFloatLamp);
	server.answer<ClaimLampGift>(claimGift);
});
}

void addRiverLampState(Player &player, DATA_ACT_INFO &info)
{
	const int floatingLamp = player.data<Lamps>().floatingLamp;
	const int remainingSeconds = std::ceil(remainingActivityCooldown(player, ActivityKind::riverLamps));
	info.value = {info.value.front(), floatingLamp, remainingSeconds, 0};
	for(auto &step : lampSteps(player))
		info.value.push_back(step.level);
	info.exist_untakereward = floatingLamp && !remainingSeconds;
}
