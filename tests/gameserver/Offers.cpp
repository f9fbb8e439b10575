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
constexpr int MIN_PACKET_YUAN = 6, PACKETS_PER_DAY = 3;
constexpr int OFFER_YUAN[] = {6, 30, 68}; // yuan to pay for each offer of the first series
enum StateRefusal : uint8_t { EVENT_CLOSED = 1 };

struct SmallRecharges {
	int count = 0;
};
struct OfferProgress { // the player's progress in both series of offers, until midnight
	std::vector<size_t> rechargeOffersLeft{0, 1, 2}; // indices in OFFER_YUAN; the first one is offered now
	size_t goldOffersTaken = 0; // offers bought in the second series
};
struct SmallGiftsBought {
	int oneYuanSuite = 0, tenYuanSuite = 0; // id of the event suite in which the gift was last bought, 0 for never
	bool hasLeftContact = false;
};

std::vector<ActivityStep> stepsOfKind(Player &player, int kind) // empty if the event isn't open
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	return event ? parseActivitySteps(*event->row, player.role.ga.career) : std::vector<ActivityStep>();
}

template <class Reply> void setEventTimes(Reply &reply, const DATA_ACT_INFO &info)
{
	reply.start_time = info.start_time;
	reply.end_time = info.end_time;
}

// ---------------------------------------------------------------- packets for small recharges

// The packet that the player gets for the next small recharge. May only be called while the event is open.
const ActivityStep &nextPacket(Player &player, const std::vector<ActivityStep> &packets)
{
	const size_t index = player.dailyData<SmallRecharges>().count;
	return packets[std::min(index, packets.size() - 1)];
}

SmallRechargeState makeSmallRechargeState(Player &player)
{
	const int takenPackets = player.dailyData<SmallRecharges>().count;
	SmallRechargeState reply{.money_need = MIN_PACKET_YUAN,
							 .times_per_day = PACKETS_PER_DAY,
							 .remain_times = PACKETS_PER_DAY - takenPackets};

	if(const auto info = makeActivityInfo(player, ActivityKind::smallRecharges))
		setEventTimes(reply, *info);
	else
		reply.ret = EVENT_CLOSED;

	const auto packets = stepsOfKind(player, ActivityKind::smallRecharges);
	if(!packets.empty())
		reply.rewards = nextPacket(player, packets).rewards;
	return reply;
}

void givePacket(Player &player, int yuan)
{
	int &takenPackets = player.dailyData<SmallRecharges>().count;
	const auto packets = stepsOfKind(player, ActivityKind::smallRecharges);
	if(yuan < MIN_PACKET_YUAN || takenPackets >= PACKETS_PER_DAY || packets.empty())
		return;
	const ActivityStep &packet = nextPacket(player, packets);
	takenPackets++;
	giveRewards(player, packet.rewards);
}

// ---------------------------------------------------------------- the two series of offers

// The first series: offers for recharges. The event has about twice as many steps, so the offers use the rewards of
// every second step.
LimitedRecharge makeRechargeOffer(Player &player)
{
	const auto &offersLeft = player.dailyData<OfferProgress>().rechargeOffersLeft;
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	if(steps.empty() || offersLeft.empty())
		return {};
	const size_t offer = offersLeft.front();
	const size_t step = std::min(offer * 2, steps.size() - 1);
	return {OFFER_YUAN[offer], steps[step].rewards, int(offersLeft.size())};
}

LimitedRecharge skipRechargeOffer(Player &player, const ChangeLimitedRecharge &)
{
	auto &offersLeft = player.dailyData<OfferProgress>().rechargeOffersLeft;
	if(!offersLeft.empty())
		std::ranges::rotate(offersLeft, offersLeft.begin() + 1); // the skipped offer comes back after the others
	return makeRechargeOffer(player);
}

void giveRechargeOffer(Player &player, int yuan)
{
	const auto offer = makeRechargeOffer(player);
	if(offer.remain_charge <= 0 || yuan < offer.new_charge_money)
		return;
	giveRewards(player, offer.new_charge_rewards);
	auto &offersLeft = player.dailyData<OfferProgress>().rechargeOffersLeft;
	offersLeft.erase(offersLeft.begin());
	player.push(makeRechargeOffer(player));
}

// Both series. The second consists of offers for gold: one for each step of the event.
LimitedSale makeSaleState(Player &player)
{
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	const auto rechargeOffer = makeRechargeOffer(player);
	const size_t goldOffer = player.dailyData<OfferProgress>().goldOffersTaken;
	const bool hasGoldOffer = goldOffer < steps.size();

	LimitedSale reply{.cur_charge_money = rechargeOffer.new_charge_money,
					  .cur_charge_rewards = rechargeOffer.new_charge_rewards,
					  .remain_charge = rechargeOffer.remain_charge,
					  .remain_consume = hasGoldOffer ? int(steps.size() - goldOffer) : 0,
					  .remain_sec = steps.empty() ? 0 : int(the<Days>().realSecondsUntil(0))};
	if(hasGoldOffer) {
		reply.cur_consume_gold = steps[goldOffer].level;
		reply.cur_consume_rewards = steps[goldOffer].rewards;
	}
	return reply;
}

LimitedOfferBought buyGoldOffer(Player &player, const BuyLimitedOffer &)
{
	enum SaleRefusal : uint8_t { NO_GOLD = 1, SOLD_OUT, SALE_CLOSED };
	const auto steps = stepsOfKind(player, ActivityKind::limitedSale);
	size_t &offersTaken = player.dailyData<OfferProgress>().goldOffersTaken;
	if(steps.empty())
		return {.ret = SALE_CLOSED};
	if(offersTaken >= steps.size())
		return {.ret = SOLD_OUT};

	const ActivityStep &offer = steps[offersTaken];
	if(!pay(player, RewardType::eGold, offer.level))
		return {.ret = NO_GOLD};
	offersTaken++;
	giveRewards(player, offer.rewards);

	const auto newState = makeSaleState(player);
	return {0, newState.cur_consume_gold, newState.cur_consume_rewards, newState.remain_consume};
}

// ---------------------------------------------------------------- gifts for 1 and for 10 yuan

OneYuanGift makeOneYuanGift(Player &player, const RequestOneYuanGift &)
{
	const auto info = makeActivityInfo(player, ActivityKind::oneYuan);
	if(!info)
		return {EVENT_CLOSED};
	const bool canBuy = player.data<SmallGiftsBought>().oneYuanSuite != info->act_suite_id;
	OneYuanGift reply{
		.act_reward_infos = info->act_reward_infos, .charge_show = canBuy, .order_id = createOrder(player)};
	setEventTimes(reply, *info);
	return reply;
}

TenYuanGift makeTenYuanGift(Player &player, const RequestTenYuanGift &)
{
	const auto info = makeActivityInfo(player, ActivityKind::tenYuan);
	if(!info)
		return {EVENT_CLOSED};
	const bool canBuy = player.data<SmallGiftsBought>().tenYuanSuite != info->act_suite_id;
	TenYuanGift reply{.charge_show = canBuy, .order_id = createOrder(player)};
	setEventTimes(reply, *info);
	return reply;
}

// Remembers in which event suite a gift was bought. Returns false if there is no event, or if the player has already
// bought the gift since the event opened.
bool recordGiftPurchase(int &purchaseSuite, int kind)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	if(!event || purchaseSuite == event->suite->id)
		return false;
	purchaseSuite = event->suite->id;
	return true;
}

void giveSmallGifts(Player &player, int yuan)
{
	constexpr int ONE_YUAN_PACKAGES = 3; // the player claims the packages of the gift for 1 yuan one by one
	auto &purchases = player.data<SmallGiftsBought>();
	if(yuan == 1 && recordGiftPurchase(purchases.oneYuanSuite, ActivityKind::oneYuan))
		countActivityProgress(player, ActivityKind::oneYuan, ONE_YUAN_PACKAGES);
	if(yuan == 10 && recordGiftPurchase(purchases.tenYuanSuite, ActivityKind::tenYuan))
		for(auto &step : stepsOfKind(player, ActivityKind::tenYuan))
			giveRewards(player, step.rewards);
}

// Buyers of the gift for 10 yuan can leave a number of a chat program, so that the operator can contact them.
QQNumberLeft leaveContact(Player &player, const LeaveQQNumber &request)
{
	enum ContactRefusal : uint8_t { NUMBER_TOO_SHORT = 1, ALREADY_LEFT, GIFT_NOT_BOUGHT };
	constexpr size_t MIN_DIGITS = 5;
	auto &purchases = player.data<SmallGiftsBought>();
	if(request.qq_string.size() < MIN_DIGITS)
		return {NUMBER_TOO_SHORT};
	if(!purchases.tenYuanSuite)
		return {GIFT_NOT_BOUGHT};
	if(purchases.hasLeftContact)
		return {ALREADY_LEFT};
	purchases.hasLeftContact = true;
	return {};
}

const Kept keptGifts("smallGifts", [](Player &player, Archive &archive) {
	auto &purchases = player.data<SmallGiftsBought>();
	archive(purchases.oneYuanSuite, purchases.tenYuanSuite, purchases.hasLeftContact);
});

const Kept keptPackets("packetsToday", serializeToday<SmallRecharges, &SmallRecharges::count>);

const Kept
	keptOffers("offersToday",
			   serializeToday<OfferProgress, &OfferProgress::rechargeOffersLeft, &OfferProgress::goldOffersTaken>);

const Feature offers([](GameServer &server) {
	answerAndUpdateDaily<RequestSmallRechargeState>(server, makeSmallRechargeState);

	answerAndUpdateDaily<RequestLimitedSale>(server, makeSaleState);
	server.answer<ChangeLimitedRecharge>(skipRechargeOffer);
	server.answer<BuyLimitedOffer>(buyGoldOffer);

	server.answer<RequestOneYuanGift>(makeOneYuanGift);
	server.answer<RequestTenYuanGift>(makeTenYuanGift);
	server.answer<LeaveQQNumber>(leaveContact);
});
}

void sendSmallGiftOffers(Player &player)
{
	SmallGifts message;
	for(const int kind : {ActivityKind::oneYuan, ActivityKind::tenYuan})
		if(const auto info = makeActivityInfo(player, kind))
			message.act_infos.push_back(
				{info->act_suite_id, info->act_ins_id, info->act_temp_id, info->exist_untakereward});
	player.push(message);
}

void countRechargeForEvents(Player &player, int yuan)
{
	constexpr int GOLD_PER_YUAN = 10;
	using enum ActivityKind::Value;
	for(const int kind :
		{firstRecharge, rechargeSteps, rechargeRanks, rebate, roulette, savedRecharges, todaysRecharge,
		 rechargeRanksOfAll, multiplier, mergedFirstRecharge, mergedRechargeSteps, mergedRechargeGifts})
		countActivityProgress(player, kind, yuan * GOLD_PER_YUAN);
	recordBestActivityResult(player, largeRecharges, yuan * GOLD_PER_YUAN);

	giveSmallGifts(player, yuan);
	givePacket(player, yuan);
	giveRechargeOffer(player, yuan);

	sendSmallGiftOffers(player);
	sendRouletteAvailability(player);
	sendBadgeCounts(player);
}
