#include "gameserver/Recharge.h"
#include "config/tables/RechargeCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "gameserver/Activities.h"
#include "gameserver/Goods.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Offers.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"

// Gold and month cards that players buy with real money.
namespace {
constexpr int GOLD_PER_YUAN = 10, CARD_DAYS = 30, DAY = 86400, VIP_ATTRIBUTE = 39, STAMINA_ATTRIBUTE = 44;

std::string makeOrderId(const Player &player, int number)
{
	return fillPlaceholders("%d-%d", {player.id.value(), number});
}

bool isOrderOf(Player &player, const std::string &order)
{
	for(int i = 1; i <= player.data<Account>().orderCount; i++)
		if(makeOrderId(player, i) == order)
			return true;
	return false;
}

int remainingCardDays(Player &player, int card)
{
	return std::ceil(std::max(0.0, player.data<Account>().cardEnds[card] - the<WallClock>().now()) / DAY);
}

const VipRow *nextVip(Player &player)
{
	return table<VipCfg>().get(player.role.ga.vip + 1);
}

RechargeState makeStoreInfo(Player &player)
{
	auto &account = player.data<Account>();
	const VipRow *next = nextVip(player);
	RechargeState info{.vip = uint8_t(player.role.ga.vip),
					   .vip_value = account.boughtGold,
					   .vip_value_limit = next ? next->vip_value : 0,
					   .next_vip = uint8_t(player.role.ga.vip + (next ? 1 : 0)),
					   .order_id = createOrder(player)};
	for(auto &[amount, row] : table<RechargeCfg>().getRecharge())
		info.recharge_items.push_back({amount, account.purchaseCounts[amount] > 0});
	for(auto &[amount, row] : table<RechargeCfg>().getMonthCard()) {
		const int days = remainingCardDays(player, amount);
		info.month_card_items.push_back({amount, days > 0, days});
	}
	return info;
}

void updateVipLevel(Player &player, int baseLevel)
{
	const int oldLevel = std::exchange(player.role.ga.vip, baseLevel);
	for(const VipRow *next; (next = nextVip(player)) && player.data<Account>().boughtGold >= next->vip_value;)
		player.role.ga.vip++;
	if(player.role.ga.vip == oldLevel)
		return;
	player.role.ga.ps_lim = table<VipCfg>().get(player.role.ga.vip)->ps_limit;
	player.push(
		HeroAttributesChanged{{{VIP_ATTRIBUTE, player.role.ga.vip}, {STAMINA_ATTRIBUTE, player.role.ga.ps_lim}}});
}

struct Newcomer {
	double since = the<WallClock>().now();
};

// Tells the client whether to show the offer for the first recharge. New players see it for three days.
void sendFirstRechargeOffer(Player &player)
{
	constexpr int DAYS = 3;
	const bool isNew = the<WallClock>().now() < player.data<Newcomer>().since + DAYS * DAY;
	player.push(FirstRechargeOffer{player.data<Account>().boughtGold > 0, isNew,
								   the<ActivityCalendar>().findOpenEvent(ActivityKind::firstRecharge) != nullptr});
}

// Only the bought gold counts for the VIP level and for events, not the extra gold.
void addGold(Player &player, int gold, int extra)
{
	player.data<Account>().boughtGold += gold;
	giveRewards(player, {{RewardType::eGold, gold + extra}, {RewardType::eRechargePoint, gold}});
	updateVipLevel(player, player.role.ga.vip);
	countRechargeForEvents(player, gold / GOLD_PER_YUAN);
	sendFirstRechargeOffer(player);
}

// Raises the VIP level by one for a day.
struct GuestCard {
	double until = 0;
	int levels = 0;
};

const GoodsUse guestCard(91120001, [](Player &player) {
	auto &card = player.data<GuestCard>();
	if(!card.until) {
		card.levels = nextVip(player) != nullptr;
		updateVipLevel(player, player.role.ga.vip + card.levels);
	}
	card.until = std::max(card.until, the<WallClock>().now()) + DAY;
	return true;
});

void endGuestCard(Player &player)
{
	auto &card = player.data<GuestCard>();
	if(!card.until || the<WallClock>().now() < card.until)
		return;
	updateVipLevel(player, player.role.ga.vip - card.levels);
	card = {};
}

// Extra gold from two events: a tenth for high VIP levels, and a tenth after servers were merged.
int eventRebate(const Player &player, int gold)
{
	constexpr int VIP = 8; // lowest VIP level that gets the rebate
	auto &events = the<ActivityCalendar>();
	const bool hasVipRebate = events.findOpenEvent(ActivityKind::rebate) && player.role.ga.vip >= VIP;
	return gold / 10 * (hasVipRebate + (events.findOpenEvent(ActivityKind::mergedRebate) != nullptr));
}

void sellGold(Player &player, const RechargeRow &row)
{
	const int gold = row.amount * GOLD_PER_YUAN;
	const bool first = !player.data<Account>().purchaseCounts[row.amount]++;
	const int extra =
		(first && row.is_double ? gold : row.extra_gold) + bonusGold(player, gold) + eventRebate(player, gold);
	addGold(player, gold, extra);
	const VipRow *next = nextVip(player);
	player.push(GoldRecharged{.gold = gold + extra,
							  .vip = uint8_t(player.role.ga.vip),
							  .next_vip = uint8_t(player.role.ga.vip + (next ? 1 : 0)),
							  .need_gold = next ? next->vip_value - player.data<Account>().boughtGold : 0});
}

// The player gets the usual gold for this price at once, and the card's extra gold in daily mails.
void sellCard(Player &player, const RechargeRow &row)
{
	double &until = player.data<Account>().cardEnds[row.amount];
	until = std::max(until, the<WallClock>().now()) + CARD_DAYS * DAY;
	const int gold = row.amount * GOLD_PER_YUAN;
	addGold(player, gold, 0);
	player.push(MonthCardBought{int16_t(gold), remainingCardDays(player, row.amount)});
}

void sell(Player &player, const std::string &order, const RechargeRow &row, bool monthCard)
{
	player.push(PaymentCompleted{.order_id = order,
								 .iap_id = row.productId,
								 .amount = int16_t(row.amount),
								 .currency_type = "CNY",
								 .virtual_currency_amount = int16_t(row.amount * GOLD_PER_YUAN),
								 .payment_type = "box"});
	monthCard ? sellCard(player, row) : sellGold(player, row);
}

// A card also pays on its last day, no matter at which hour it ends. The last day is counted from the day of the
// purchase, because daylight saving time can move the end past midnight.
bool isCardActiveToday(Player &player, int card)
{
	const auto dayOf = [](double time) {
		std::tm date = WallClock::localTime(time);
		return timegm(&date) / DAY;
	};
	return dayOf(player.data<Account>().cardEnds[card] - CARD_DAYS * DAY) + CARD_DAYS >= dayOf(the<WallClock>().now());
}

void mailDailyCardGold(Player &player)
{
	const int today = the<Days>().dayNumber();
	if(std::exchange(player.data<Account>().lastCardMailDay, today) == today)
		return;
	for(auto &[amount, row] : table<RechargeCfg>().getMonthCard())
		if(isCardActiveToday(player, amount))
			putIntoMailBox(player, {.sender_name = "system",
									.title = row.title,
									.content = "今天的元宝到了。",
									.attachment = {{RewardType::eGold, row.extra_gold / CARD_DAYS}}});
}

const Kept purchases("account", [](Player &player, Archive &chest) {
	auto &its = player.data<Account>();
	chest(its.boughtGold, its.orderCount, its.paidOrders, its.purchaseCounts, its.cardEnds, its.lastCardMailDay);
});

const Kept guests("guestCard", [](Player &player, Archive &chest) {
	auto &card = player.data<GuestCard>();
	chest(card.until, card.levels, player.data<Newcomer>().since);
});

const Feature recharge([](GameServer &server) {
	server.callOnPlayerTick(mailDailyCardGold);
	server.callOnPlayerEntered(sendFirstRechargeOffer);
	server.callOnPlayerTick(endGuestCard);
	server.answer<RequestRechargeState>(
		[](Player &player, const RequestRechargeState &) { return makeStoreInfo(player); });
});
}

std::string createOrder(Player &player)
{
	return makeOrderId(player, ++player.data<Account>().orderCount);
}

// Events also sell amounts that aren't in the store's list.
bool creditOrder(GameServer &server, const std::string &order, int amount, bool monthCard)
{
	const auto &offers = monthCard ? table<RechargeCfg>().getMonthCard() : table<RechargeCfg>().getRecharge();
	const auto offer = offers.find(amount);
	const RechargeRow row = offer == offers.end() ? RechargeRow{.amount = amount} : offer->second;
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(isOrderOf(*player, order)) {
				if(player->data<Account>().paidOrders.insert(order).second)
					sell(*player, order, row, monthCard);
				return true;
			}
	return false;
}
