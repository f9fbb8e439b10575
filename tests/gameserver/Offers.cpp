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
constexpr int MIN_YUAN = 6, PACKETS_PER_DAY = 3;
constexpr int OFFER_YUAN[] = {6, 30, 68}; // yuan to pay for each offer of the first series
enum SaleRefusal : uint8_t { NO_GOLD = 1, SOLD_OUT, OVER };
enum GiftRefusal : uint8_t { NOT_ON = 1 };
enum NumberRefusal : uint8_t { BAD_NUMBER = 1, HAS_LEFT_IT, NOT_PAID };

struct SmallRecharges {
	int count = 0;
};
struct OfferProgress { // the player's progress in both series of offers, until midnight
	size_t rechargeOffersTaken = 0, goldOffersTaken = 0; // offers bought in each series
	size_t skippedOffers = 0; // how often the player has asked for another offer
};
struct SmallGiftsBought {
	int one = 0, ten = 0; // id of the event suite in which the gift for 1 or 10 yuan was last bought
	bool hasLeftContact = false;
};

std::vector<ActivityStep> stepsOfKind(Player &player, int kind)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	return event ? parseActivitySteps(*event->row, player.role.ga.career) : std::vector<ActivityStep>();
}

LimitedRecharge makeRechargeOffer(Player &player)
{
	const auto &progress = player.dailyData<OfferProgress>();
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	const int remaining = std::ssize(OFFER_YUAN) - progress.rechargeOffersTaken;
	if(steps.empty() || remaining <= 0)
		return {};
	const size_t step = progress.rechargeOffersTaken + progress.skippedOffers % remaining;
	return {OFFER_YUAN[step], steps[std::min(step * 2, steps.size() - 1)].rewards, remaining};
}

LimitedSale makeSaleMessage(Player &player)
{
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	const auto rechargeOffer = makeRechargeOffer(player);
	const size_t done = player.dailyData<OfferProgress>().goldOffersTaken;
	LimitedSale sale{.cur_charge_money = rechargeOffer.new_charge_money,
					 .cur_charge_rewards = rechargeOffer.new_charge_rewards,
					 .remain_charge = rechargeOffer.remain_charge,
					 .remain_consume = int(steps.size() - std::min(done, steps.size())),
					 .remain_sec = steps.empty() ? 0 : int(the<Days>().realSecondsUntil(0))};
	if(done < steps.size()) {
		sale.cur_consume_gold = steps[done].level;
		sale.cur_consume_rewards = steps[done].rewards;
	}
	return sale;
}

LimitedOfferBought buyGoldOffer(Player &player)
{
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	size_t &done = player.dailyData<OfferProgress>().goldOffersTaken;
	if(steps.empty())
		return {.ret = OVER};
	if(done >= steps.size())
		return {.ret = SOLD_OUT};
	if(!pay(player, RewardType::eGold, steps[done].level))
		return {.ret = NO_GOLD};
	giveRewards(player, steps[done++].rewards);
	const auto next = makeSaleMessage(player);
	return {0, next.cur_consume_gold, next.cur_consume_rewards, next.remain_consume};
}

template <class Reply> void setEventTimes(Reply &reply, const DATA_ACT_INFO &record)
{
	reply.start_time = record.start_time;
	reply.end_time = record.end_time;
}

const Kept smallGifts("smallGifts", [](Player &player, Archive &chest) {
	auto &his = player.data<SmallGiftsBought>();
	chest(his.one, his.ten, his.hasLeftContact);
});

const Kept packets("packetsToday", serializeToday<SmallRecharges, &SmallRecharges::count>);

const Kept ladders("laddersToday", serializeToday<OfferProgress, &OfferProgress::rechargeOffersTaken,
												  &OfferProgress::goldOffersTaken, &OfferProgress::skippedOffers>);

const Feature offers([](GameServer &server) {
	answerAndUpdateDaily<RequestSmallRechargeState>(server, [](Player &player) {
		const int done = player.dailyData<SmallRecharges>().count;
		SmallRechargeState offer{
			.money_need = MIN_YUAN, .times_per_day = PACKETS_PER_DAY, .remain_times = PACKETS_PER_DAY - done};
		if(const auto record = makeActivityInfo(player, ActivityKind::smallRecharges))
			setEventTimes(offer, *record);
		else
			offer.ret = NOT_ON;
		const auto steps = stepsOfKind(player, ActivityKind::smallRecharges);
		if(!steps.empty())
			offer.rewards = steps[std::min<size_t>(done, steps.size() - 1)].rewards;
		return offer;
	});
	answerAndUpdateDaily<RequestLimitedSale>(server, makeSaleMessage);
	server.answer<ChangeLimitedRecharge>([](Player &player, const ChangeLimitedRecharge &) {
		player.dailyData<OfferProgress>().skippedOffers++;
		return makeRechargeOffer(player);
	});
	server.answer<BuyLimitedOffer>([](Player &player, const BuyLimitedOffer &) { return buyGoldOffer(player); });
	server.answer<RequestOneYuanGift>([](Player &player, const RequestOneYuanGift &) {
		const auto record = makeActivityInfo(player, ActivityKind::oneYuan);
		if(!record)
			return OneYuanGift{NOT_ON};
		OneYuanGift gift{.act_reward_infos = record->act_reward_infos,
						 .charge_show = player.data<SmallGiftsBought>().one != record->act_suite_id,
						 .order_id = createOrder(player)};
		setEventTimes(gift, *record);
		return gift;
	});
	server.answer<RequestTenYuanGift>([](Player &player, const RequestTenYuanGift &) {
		const auto record = makeActivityInfo(player, ActivityKind::tenYuan);
		if(!record)
			return TenYuanGift{NOT_ON};
		TenYuanGift gift{.charge_show = player.data<SmallGiftsBought>().ten != record->act_suite_id,
						 .order_id = createOrder(player)};
		setEventTimes(gift, *record);
		return gift;
	});
	server.answer<LeaveQQNumber>([](Player &player, const LeaveQQNumber &asked) {
		constexpr size_t SHORTEST = 5;
		auto &his = player.data<SmallGiftsBought>();
		if(asked.qq_string.size() < SHORTEST)
			return QQNumberLeft{BAD_NUMBER};
		if(!his.ten)
			return QQNumberLeft{NOT_PAID};
		return QQNumberLeft{std::exchange(his.hasLeftContact, true) ? uint8_t(HAS_LEFT_IT) : uint8_t(0)};
	});
});
}

void sendSmallGiftOffers(Player &player)
{
	SmallGifts gifts;
	for(const int kind : {ActivityKind::oneYuan, ActivityKind::tenYuan})
		if(const auto it = makeActivityInfo(player, kind))
			gifts.act_infos.push_back({it->act_suite_id, it->act_ins_id, it->act_temp_id, it->exist_untakereward});
	player.push(gifts);
}

void countRechargeForEvents(Player &player, int yuan)
{
	// GOLD: gold per yuan. PARTS: number of packages in the gift for 1 yuan, which the player claims one by one.
	constexpr int GOLD = 10, PARTS = 3;
	using enum ActivityKind::Value;
	for(const int kind :
		{firstRecharge, rechargeSteps, rechargeRanks, rebate, roulette, savedRecharges, todaysRecharge,
		 rechargeRanksOfAll, multiplier, mergedFirstRecharge, mergedRechargeSteps, mergedRechargeGifts})
		countActivityProgress(player, kind, yuan * GOLD);
	recordBestActivityResult(player, ActivityKind::largeRecharges, yuan * GOLD);
	auto &gifts = player.data<SmallGiftsBought>();
	const auto isFirst = [](int &bought, int kind) { // true for the first purchase since the event opened
		const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
		return event && std::exchange(bought, event->suite->id) != event->suite->id;
	};
	if(yuan == 1 && isFirst(gifts.one, oneYuan))
		countActivityProgress(player, ActivityKind::oneYuan, PARTS);
	if(yuan == 10 && isFirst(gifts.ten, tenYuan))
		for(auto &step : stepsOfKind(player, ActivityKind::tenYuan))
			giveRewards(player, step.rewards);
	auto &today = player.dailyData<SmallRecharges>();
	const auto packets = stepsOfKind(player, ActivityKind::smallRecharges);
	if(yuan >= MIN_YUAN && today.count < PACKETS_PER_DAY && !packets.empty())
		giveRewards(player, packets[std::min<size_t>(today.count++, packets.size() - 1)].rewards);
	if(const auto offer = makeRechargeOffer(player); offer.remain_charge > 0 && yuan >= offer.new_charge_money) {
		giveRewards(player, offer.new_charge_rewards);
		player.dailyData<OfferProgress>().rechargeOffersTaken++;
		player.push(makeRechargeOffer(player));
	}
	sendSmallGiftOffers(player);
	sendRouletteState(player);
	sendBadgeCounts(player);
}
