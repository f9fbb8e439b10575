#include "gameserver/Offers.h"
#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Recharge.h"
#include "gameserver/Revels.h"
#include "gameserver/Welfare.h"

// Events for small payments: a packet for each small recharge, two series of offers, and gifts for 1 and for 10 yuan.
namespace {
constexpr int SMALL_SUM = 6, TIMES = 3;
constexpr int SUMS[] = {6, 30, 68}; // yuan to pay for each offer of the first series
enum SaleRefusal : uint8_t { NO_GOLD = 1, SOLD_OUT, OVER };
enum GiftRefusal : uint8_t { NOT_ON = 1 };
enum NumberRefusal : uint8_t { BAD_NUMBER = 1, HAS_LEFT_IT, NOT_PAID };

struct SmallRecharges {
	int done = 0;
};
struct Ladders { // the player's progress in both series of offers, until midnight
	size_t charge = 0, consume = 0; // offers bought in each series
	size_t shown = 0; // how often the player has asked for another offer
};
struct SmallGiftsBought {
	int one = 0, ten = 0; // for the gifts for 1 and 10 yuan: id of the event suite in which each was last bought
	bool number = false;
};

std::vector<ActivityStep> stepsOfKind(Player &player, int kind)
{
	const auto *event = the<ActivityCalendar>().find(kind);
	return event ? stepsOf(*event->row, player.role.ga.career) : std::vector<ActivityStep>();
}

SCMD13414 chargeOffer(Player &player)
{
	const auto &his = player.today<Ladders>();
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	const int left = std::ssize(SUMS) - his.charge;
	if(steps.empty() || left <= 0)
		return {};
	const size_t step = his.charge + his.shown % left;
	return {SUMS[step], steps[std::min(step * 2, steps.size() - 1)].rewards, left};
}

SCMD13413 saleOf(Player &player)
{
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	const auto charge = chargeOffer(player);
	const size_t done = player.today<Ladders>().consume;
	SCMD13413 sale{.cur_charge_money = charge.new_charge_money,
				   .cur_charge_rewards = charge.new_charge_rewards,
				   .remain_charge = charge.remain_charge,
				   .remain_consume = int(steps.size() - std::min(done, steps.size())),
				   .remain_sec = steps.empty() ? 0 : int(the<Days>().until(0))};
	if(done < steps.size()) {
		sale.cur_consume_gold = steps[done].level;
		sale.cur_consume_rewards = steps[done].rewards;
	}
	return sale;
}

SCMD13415 buyOffer(Player &player)
{
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	size_t &done = player.today<Ladders>().consume;
	if(steps.empty())
		return {.ret = OVER};
	if(done >= steps.size())
		return {.ret = SOLD_OUT};
	if(!pay(player, RewardType::eGold, steps[done].level))
		return {.ret = NO_GOLD};
	give(player, steps[done++].rewards);
	const auto next = saleOf(player);
	return {0, next.cur_consume_gold, next.cur_consume_rewards, next.remain_consume};
}

template <class Reply> void tellSpan(Reply &reply, const DATA_ACT_INFO &record)
{
	reply.start_time = record.start_time;
	reply.end_time = record.end_time;
}

const Kept smallGifts("smallGifts", [](Player &player, Chest &chest) {
	auto &his = player.its<SmallGiftsBought>();
	chest(his.one, his.ten, his.number);
});

const Kept packets("packetsToday", keepToday<SmallRecharges, &SmallRecharges::done>);

const Kept ladders("laddersToday", keepToday<Ladders, &Ladders::charge, &Ladders::consume, &Ladders::shown>);

const Feature offers([](GameServer &server) {
	answerByDay<CCMD13407>(server, [](Player &player) {
		const int done = player.today<SmallRecharges>().done;
		SCMD13407 offer{.money_need = SMALL_SUM, .times_per_day = TIMES, .remain_times = TIMES - done};
		if(const auto record = activityRecord(player, ActivityKind::smallRecharges))
			tellSpan(offer, *record);
		else
			offer.ret = NOT_ON;
		const auto steps = stepsOfKind(player, ActivityKind::smallRecharges);
		if(!steps.empty())
			offer.rewards = steps[std::min<size_t>(done, steps.size() - 1)].rewards;
		return offer;
	});
	answerByDay<CCMD13413>(server, saleOf);
	server.answer<CCMD13414>([](Player &player, const CCMD13414 &) {
		player.today<Ladders>().shown++;
		return chargeOffer(player);
	});
	server.answer<CCMD13415>([](Player &player, const CCMD13415 &) { return buyOffer(player); });
	server.answer<CCMD13424>([](Player &player, const CCMD13424 &) {
		const auto record = activityRecord(player, ActivityKind::oneYuan);
		if(!record)
			return SCMD13424{NOT_ON};
		SCMD13424 gift{.act_reward_infos = record->act_reward_infos,
					   .charge_show = player.its<SmallGiftsBought>().one != record->act_suite_id,
					   .order_id = newOrder(player)};
		tellSpan(gift, *record);
		return gift;
	});
	server.answer<CCMD13425>([](Player &player, const CCMD13425 &) {
		const auto record = activityRecord(player, ActivityKind::tenYuan);
		if(!record)
			return SCMD13425{NOT_ON};
		SCMD13425 gift{.charge_show = player.its<SmallGiftsBought>().ten != record->act_suite_id,
					   .order_id = newOrder(player)};
		tellSpan(gift, *record);
		return gift;
	});
	server.answer<CCMD13426>([](Player &player, const CCMD13426 &asked) {
		constexpr size_t SHORTEST = 5;
		auto &his = player.its<SmallGiftsBought>();
		if(asked.qq_string.size() < SHORTEST)
			return SCMD13426{BAD_NUMBER};
		if(!his.ten)
			return SCMD13426{NOT_PAID};
		return SCMD13426{std::exchange(his.number, true) ? uint8_t(HAS_LEFT_IT) : uint8_t(0)};
	});
});
}

void tellSmallGifts(Player &player)
{
	SCMD13423 gifts;
	for(const int kind : {ActivityKind::oneYuan, ActivityKind::tenYuan})
		if(const auto it = activityRecord(player, kind))
			gifts.act_infos.push_back({it->act_suite_id, it->act_ins_id, it->act_temp_id, it->exist_untakereward});
	player.push(gifts);
}

void countRecharge(Player &player, int yuan)
{
	constexpr int GOLD = 10, PARTS = 3; // gold per yuan; parts of the gift for 1 yuan
	using enum ActivityKind::Value;
	for(const int kind :
		{firstRecharge, rechargeSteps, rechargeRanks, rebate, roulette, savedRecharges, todaysRecharge,
		 rechargeRanksOfAll, multiplier, mergedFirstRecharge, mergedRechargeSteps, mergedRechargeGifts})
		countForActivities(player, kind, yuan * GOLD);
	reachForActivities(player, ActivityKind::largeRecharges, yuan * GOLD);
	auto &gifts = player.its<SmallGiftsBought>();
	const auto isFirst = [](int &bought, int kind) { // the first purchase each time the event is open
		const auto *event = the<ActivityCalendar>().find(kind);
		return event && std::exchange(bought, event->suite->id) != event->suite->id;
	};
	if(yuan == 1 && isFirst(gifts.one, oneYuan))
		countForActivities(player, ActivityKind::oneYuan, PARTS);
	if(yuan == 10 && isFirst(gifts.ten, tenYuan))
		for(auto &step : stepsOfKind(player, ActivityKind::tenYuan))
			give(player, step.rewards);
	auto &today = player.today<SmallRecharges>();
	const auto packets = stepsOfKind(player, ActivityKind::smallRecharges);
	if(yuan >= SMALL_SUM && today.done < TIMES && !packets.empty())
		give(player, packets[std::min<size_t>(today.done++, packets.size() - 1)].rewards);
	if(const auto offer = chargeOffer(player); offer.remain_charge > 0 && yuan >= offer.new_charge_money) {
		give(player, offer.new_charge_rewards);
		player.today<Ladders>().charge++;
		player.push(chargeOffer(player));
	}
	tellSmallGifts(player);
	tellRoulettes(player);
	tellCounts(player);
}
