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
constexpr int GOLD_PER_YUAN = 10, CARD_DAYS = 30, SECONDS_PER_DAY = 86400;

// ---------------------------------------------------------------- orders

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

// ---------------------------------------------------------------- VIP levels

const VipRow *nextVip(Player &player) // null at the highest level
{
	return table<VipCfg>().get(player.role.ga.vip + 1);
}

int nextVipLevel(Player &player) // the current level if it is the highest
{
	return player.role.ga.vip + (nextVip(player) ? 1 : 0);
}

bool hasEarnedNextVip(Player &player)
{
	const VipRow *next = nextVip(player);
	return next && player.data<Account>().boughtGold >= next->vip_value;
}

// Sets the VIP level to `baseLevel`, or to a higher one if the player has bought enough gold for it.
void updateVipLevel(Player &player, int baseLevel)
{
	constexpr int VIP_ATTRIBUTE = 39, STAMINA_LIMIT_ATTRIBUTE = 44;
	auto &role = player.role.ga;
	const int oldLevel = role.vip;
	role.vip = baseLevel;
	while(hasEarnedNextVip(player))
		role.vip++;
	if(role.vip == oldLevel)
		return;
	role.ps_lim = table<VipCfg>().get(role.vip)->ps_limit;
	player.push(HeroAttributesChanged{{{VIP_ATTRIBUTE, role.vip}, {STAMINA_LIMIT_ATTRIBUTE, role.ps_lim}}});
}

// Raises the VIP level by one for a day.
struct GuestCard {
	double until = 0; // 0 without a card
	int levels = 0; // that the card has added
};

const GoodsUse guestCard(91120001, [](Player &player) {
	auto &card = player.data<GuestCard>();
	if(!card.until) {
		if(!nextVip(player))
			return false; // the player has the highest level, so the card would have no effect
		card.levels = 1;
		updateVipLevel(player, player.role.ga.vip + card.levels);
	}
	card.until = std::max(card.until, the<WallClock>().now()) + SECONDS_PER_DAY;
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

// ---------------------------------------------------------------- selling gold

struct Newcomer {
	double since = the<WallClock>().now();
};

// Tells the client whether to show the offer for the first recharge. New players see it for three days.
void sendFirstRechargeOffer(Player &player)
{
	constexpr int OFFER_DAYS = 3;
	const bool isNewcomer = the<WallClock>().now() < player.data<Newcomer>().since + OFFER_DAYS * SECONDS_PER_DAY;
	const bool hasRecharged = player.data<Account>().boughtGold > 0;
	const bool isEventOpen = the<ActivityCalendar>().findOpenEvent(ActivityKind::firstRecharge) != nullptr;
	player.push(FirstRechargeOffer{hasRecharged, isNewcomer, isEventOpen});
}

// Only the bought gold counts for the VIP level and for events, not the extra gold.
void addGold(Player &player, int boughtGold, int extraGold)
{
	player.data<Account>().boughtGold += boughtGold;
	giveRewards(player, {{RewardType::eGold, boughtGold + extraGold}, {RewardType::eRechargePoint, boughtGold}});
	updateVipLevel(player, player.role.ga.vip);
	countRechargeForEvents(player, boughtGold / GOLD_PER_YUAN);
	sendFirstRechargeOffer(player);
}

// Extra gold from two events: a tenth for high VIP levels, and a tenth after servers were merged.
int eventRebate(const Player &player, int boughtGold)
{
	constexpr int MIN_VIP_LEVEL = 8;
	auto &events = the<ActivityCalendar>();
	const int tenth = boughtGold / 10;
	int rebate = 0;
	if(events.findOpenEvent(ActivityKind::rebate) && player.role.ga.vip >= MIN_VIP_LEVEL)
		rebate += tenth;
	if(events.findOpenEvent(ActivityKind::mergedRebate))
		rebate += tenth;
	return rebate;
}

void sellGold(Player &player, const RechargeRow &row)
{
	auto &account = player.data<Account>();
	int &purchaseCount = account.purchaseCounts[row.amount];
	const bool isDoubled = purchaseCount == 0 && row.is_double;
	purchaseCount++;

	const int boughtGold = row.amount * GOLD_PER_YUAN;
	const int extraGold =
		(isDoubled ? boughtGold : row.extra_gold) + bonusGold(player, boughtGold) + eventRebate(player, boughtGold);
	addGold(player, boughtGold, extraGold);

	const VipRow *next = nextVip(player);
	player.push(GoldRecharged{.gold = boughtGold + extraGold,
							  .vip = uint8_t(player.role.ga.vip),
							  .next_vip = uint8_t(nextVipLevel(player)),
							  .need_gold = next ? next->vip_value - account.boughtGold : 0});
}

// ---------------------------------------------------------------- month cards

// The player gets the usual gold for this price at once, and the card's extra gold in daily mails.
void sellCard(Player &player, const RechargeRow &row)
{
	int &cardDays = player.data<Account>().cardDays[row.amount];
	cardDays += CARD_DAYS;
	const int boughtGold = row.amount * GOLD_PER_YUAN;
	addGold(player, boughtGold, 0);
	player.push(MonthCardBought{int16_t(boughtGold), cardDays});
}

// Days on which the player isn't online don't count, so each card pays as often as promised.
void mailDailyCardGold(Player &player)
{
	const int today = the<Days>().dayNumber();
	int &lastMailDay = player.data<Account>().lastCardMailDay;
	if(lastMailDay == today)
		return;
	lastMailDay = today;

	for(auto &[amount, row] : table<RechargeCfg>().getMonthCard()) {
		int &cardDays = player.data<Account>().cardDays[amount];
		if(cardDays == 0)
			continue;
		cardDays--;
		putIntoMailBox(player, {.sender_name = "system",
								.title = row.title,
								.content = "今天的元宝到了。",
								.attachment = {{RewardType::eGold, row.extra_gold / CARD_DAYS}}});
	}
}

// ---------------------------------------------------------------- the store

RechargeState makeStoreState(Player &player, const RequestRechargeState &)
{
	auto &account = player.data<Account>();
	const VipRow *next = nextVip(player);
	RechargeState reply{.vip = uint8_t(player.role.ga.vip),
						.vip_value = account.boughtGold,
						.vip_value_limit = next ? next->vip_value : 0,
						.next_vip = uint8_t(nextVipLevel(player)),
						.order_id = createOrder(player)};
	for(auto &[amount, row] : table<RechargeCfg>().getRecharge())
		reply.recharge_items.push_back({amount, account.purchaseCounts[amount] > 0});
	for(auto &[amount, row] : table<RechargeCfg>().getMonthCard()) {
		const int remainingDays = account.cardDays[amount];
		reply.month_card_items.push_back({amount, remainingDays > 0, remainingDays});
	}
	return reply;
}

void completeOrder(Player &player, const std::string &order, const RechargeRow &row, bool isMonthCard)
{
	player.push(PaymentCompleted{.order_id = order,
								 .iap_id = row.productId,
								 .amount = int16_t(row.amount),
								 .currency_type = "CNY",
								 .virtual_currency_amount = int16_t(row.amount * GOLD_PER_YUAN),
								 .payment_type = "box"});
	if(isMonthCard)
		sellCard(player, row);
	else
		sellGold(player, row);
}

const Kept keptAccount("account", [](Player &player, Archive &archive) {
	auto &account = player.data<Account>();
	archive(account.boughtGold, account.orderCount, account.paidOrders, account.purchaseCounts, account.cardDays,
			account.lastCardMailDay);

	// Older files contain the end time of each card instead.
	constexpr int EARLIEST_END_TIME = 1000000000;
	for(auto &[amount, days] : account.cardDays)
		if(days > EARLIEST_END_TIME)
			days = std::ceil(std::max(0.0, days - now()) / SECONDS_PER_DAY);
});

const Kept keptGuestCard("guestCard", [](Player &player, Archive &archive) {
	auto &card = player.data<GuestCard>();
	archive(card.until, card.levels, player.data<Newcomer>().since);
});

const Feature recharge([](GameServer &server) {
	server.callOnPlayerEntered(sendFirstRechargeOffer);
	server.callOnPlayerTick(mailDailyCardGold);
	server.callOnPlayerTick(endGuestCard);
	server.answer<RequestRechargeState>(makeStoreState);
});
}

std::string createOrder(Player &player)
{
	int &orderCount = player.data<Account>().orderCount;
	orderCount++;
	return makeOrderId(player, orderCount);
}

bool creditOrder(GameServer &server, const std::string &order, int amount, bool isMonthCard)
{
	const auto &products = isMonthCard ? table<RechargeCfg>().getMonthCard() : table<RechargeCfg>().getRecharge();
	const auto product = products.find(amount);
	// Events also sell amounts that aren't in the store's list.
	const RechargeRow row = product == products.end() ? RechargeRow{.amount = amount} : product->second;

	for(auto &[accountName, roles] : server.rolesByAccount())
		for(auto &player : roles) {
			if(!isOrderOf(*player, order))
				continue;
			const bool isNewPayment = player->data<Account>().paidOrders.insert(order).second;
			if(isNewPayment)
				completeOrder(*player, order, row, isMonthCard);
			return true;
		}
	return false;
}
