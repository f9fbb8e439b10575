/*
 * Sells the goods of the MallCfg table. A purchase in an ordinary shop passes the checks of
 * buyFromShop for shop, career, number and limit; then sellUnits checks the bag, takes the price
 * and hands over the goods, and only after that are the units counted. The merchant instead offers
 * each player a random selection, which is replaced when its time is over or the player pays for a
 * refresh, and sells each cell once, also through sellUnits. Counters and selections aren't
 * updated by a timer, but when they are next used.
 */
#include "config/tables/GoodsCfg.h"
#include "config/tables/MallCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_23.h"
#include <climits>
#include <random>

// All shops, and the mystic merchant. Their goods are listed in MallCfg. Each kind of shop points is a currency.
namespace {
// The values count on from 1 and are compared with the table, so the order matters: MERCHANT is 2
// and RECHARGE is 7.
enum Shop { MALL = 1, MERCHANT, GUILD, ARENA, BOARD_GAME, HALBERD, RECHARGE }; // shop_type in MallCfg
constexpr int FULL_PRICE = 100; // percent

bool isForCareer(const Player &player, const ShopRow &row)
{
	// Goods without a career suit everybody. A row whose goods don't exist is neither listed nor
	// sold.
	const GoodsRow *goods = table<GoodsCfg>().get(row.goods_id);
	return goods && (!goods->career || goods->career == player.role.ga.career);
}

// The price in percent of the full one. Only the mall has discounts: on a few goods that change every day, and during a
// sale on all goods.
int discountOf(const ShopRow &row)
{
	constexpr int SALE_PRICE = 80, BARGAIN_PRICE = 85; // percent
	if(row.shop_type != MALL)
		return FULL_PRICE;
	auto &calendar = the<ActivityCalendar>();
	// The sale replaces the daily bargain; the two discounts don't add up.
	if(calendar.findOpenEvent(ActivityKind::sale) || calendar.findOpenEvent(ActivityKind::mergedSale))
		return SALE_PRICE;
	// Example: row 4 is a bargain on day 20, because 24 is divisible by 6, and again on day 26.
	const bool isTodaysBargain = (row.id + the<Days>().dayNumber()) % 6 == 0; // one in six goods
	return isTodaysBargain ? BARGAIN_PRICE : FULL_PRICE;
}

int64_t discountedPrice(const ShopRow &row, int percent)
{
	// A price of 30 at 85 percent is 25.5 and becomes 26; 33 gives 28.05 and becomes 28. The
	// product has 64 bits, so a high price can't overflow before the division.
	return (int64_t(row.price) * percent + 50) / 100; // rounded
}

// ---------------------------------------------------------------- purchase limits

struct Purchases {
	// By row id: the period of the latest purchase, and the units bought in it.
	std::map<int, std::pair<int, int>> units;
};

bool isLimited(const ShopRow &row)
{
	return row.sell_type != 0 && row.sell_type != 3;
}

// The period in which the units are counted: a day, a week, or all time.
int currentPeriod(const ShopRow &row)
{
	constexpr int FOR_EVER = 1, DAILY = 4; // values of sell_type
	const int today = the<Days>().dayNumber();
	// The period for all time is constantly 0, so its counter is never reset. Weeks are blocks of
	// seven day numbers: days 14 to 20 are week 2.
	switch(row.sell_type) {
	case FOR_EVER: return 0;
	case DAILY: return today;
	default: return today / 7;
	}
}

// Units of this row that the player has bought in the current period.
int &unitsBought(Player &player, const ShopRow &row)
{
	// References into the map, so the caller can add to the returned counter. A new entry begins
	// with period 0 and 0 units.
	auto &[lastPeriod, units] = player.data<Purchases>().units[row.id];
	const int period = currentPeriod(row);
	// A new period is noticed on the first access, which sets the counter back.
	if(lastPeriod != period) {
		lastPeriod = period;
		units = 0;
	}
	return units;
}

// ---------------------------------------------------------------- buying

enum Refusal : uint8_t { NONE, NOT_SOLD, LIMIT_REACHED, NO_MONEY, BAG_FULL = 5 };

// Room is checked before the payment, so a player with a full bag loses no money. Nothing after
// pay() can refuse the purchase.
Refusal sellUnits(Player &player, const ShopRow &row, int units, int64_t unitPrice)
{
	// The number of units comes from the client, so the product may exceed an int: 50,000,000
	// units in packs of 99 are 4.95 billion. The range has to be checked before the conversion to
	// int.
	const int64_t goodsCount = int64_t(units) * row.sell_param.pack;
	if(goodsCount > INT_MAX || !hasRoomInBag(player, {{RewardType::eGoods, int(goodsCount), row.goods_id}}))
		return BAG_FULL;
	const int64_t price = unitPrice * units;
	// A price beyond the range of int is refused as NO_MONEY before pay() is called.
	if(price > INT_MAX || !pay(player, row.currency_type, price))
		return NO_MONEY;
	putIntoBag(player, row.goods_id, goodsCount);
	return NONE;
}

bool isShopOpen(Shop shop) // two shops belong to events
{
	auto &calendar = the<ActivityCalendar>();
	if(shop == HALBERD)
		return calendar.findOpenEvent(ActivityKind::halberd) != nullptr;
	if(shop == RECHARGE)
		return calendar.findOpenEvent(ActivityKind::rechargePoints) != nullptr;
	return true;
}

template <class Request> Refusal buyFromShop(Player &player, Shop shop, const Request &request)
{
	const int units = request.buy_num;
	const ShopRow *row = table<MallCfg>().get(request.shop_id);
	// Comparing shop_type keeps a request for one shop from buying a row of another, for instance
	// one of the merchant's. Units below 1 are refused because they would make the price zero or
	// negative.
	if(!isShopOpen(shop) || !row || row->shop_type != shop || !isForCareer(player, *row) || units < 1)
		return NOT_SOLD;
	int &bought = unitsBought(player, *row);
	// With a limit of 5 and 3 bought, 2 more are allowed. Subtracting avoids the overflow that
	// `bought + units` could have with a huge request.
	if(isLimited(*row) && units > row->sell_param.limit - bought)
		return LIMIT_REACHED;
	const Refusal refusal = sellUnits(player, *row, units, discountedPrice(*row, discountOf(*row)));
	// Counted only after success, so a refused purchase doesn't use up the limit.
	if(refusal == NONE)
		bought += units;
	return refusal;
}

// Uses the same career and discount rules as buyFromShop. It doesn't ask isShopOpen(), so the rows
// of event shops are listed even while nothing can be bought there.
std::vector<DATA_SHOP_GOODS_ITEM> listGoods(Player &player, Shop shop)
{
	std::vector<DATA_SHOP_GOODS_ITEM> goods;
	// The last value is the number of units bought, or -1 for a row without a limit.
	for(auto &[id, row] : table<MallCfg>().getType(shop))
		if(isForCareer(player, *row))
			goods.push_back({id, int16_t(discountOf(*row)), -1, isLimited(*row) ? unitsBought(player, *row) : -1});
	return goods;
}

// ---------------------------------------------------------------- the merchant

constexpr int MERCHANT_TOKEN = 91130001; // goods id of the items that refresh the merchant's goods

struct MerchantGoods {
	std::vector<DATA_MYSTIC_SHOP_GOODS_ITEM> cells;
	// 0 lies in the past, so the first access draws goods.
	double changeTime = 0; // when the merchant gets new goods
	bool isSeen = false; // whether the player has seen these goods
	std::mt19937 random{17}; // fixed seed: the same sequence for every player
};

void drawMerchantGoods(Player &player, MerchantGoods &goods)
{
	constexpr size_t CELLS = 6;
	constexpr int GOODS_SECONDS = 2 * 3600;

	std::vector<int> ids;
	for(auto &[id, row] : table<MallCfg>().getType(MERCHANT))
		if(isForCareer(player, *row))
			ids.push_back(id);
	std::shuffle(ids.begin(), ids.end(), goods.random);
	// With fewer than six suitable rows, a plain resize to CELLS would append ids of 0.
	ids.resize(std::min(CELLS, ids.size()));

	goods.cells.clear();
	for(const int id : ids) {
		// Taken before the cell is added, so the ids of the cells run from 1 to at most 6.
		const int cell = goods.cells.size() + 1;
		goods.cells.push_back({cell, id, FULL_PRICE}); // One of the merchant's two screens can't show discounts.
	}
	goods.changeTime = the<WallClock>().now() + GOODS_SECONDS;
	goods.isSeen = false;
}

MerchantGoods &currentMerchantGoods(Player &player)
{
	auto &goods = player.data<MerchantGoods>();
	if(the<WallClock>().now() >= goods.changeTime)
		drawMerchantGoods(player, goods);
	return goods;
}

MysticShopGoods showMerchantGoods(Player &player)
{
	MerchantGoods &goods = currentMerchantGoods(player);
	goods.isSeen = true;
	// currentMerchantGoods() has just made sure that changeTime is in the future. Fractions are
	// cut off: 59.9 becomes 59.
	const int remainingSeconds = goods.changeTime - the<WallClock>().now();
	return {remainingSeconds, player.data<Bag>().count(MERCHANT_TOKEN), goods.cells};
}

MysticGoodsBought buyFromMerchant(Player &player, const BuyMysticGoods &request)
{
	enum MerchantRefusal : uint8_t { TOO_EXPENSIVE = 1, ALREADY_BOUGHT, GOODS_CHANGED };

	MerchantGoods &goods = currentMerchantGoods(player);
	// The line above may just have drawn new goods. The requested cell would then hold something
	// else than what the player saw, so the new goods are sent and nothing is sold.
	if(!goods.isSeen) {
		player.push(showMerchantGoods(player));
		return {GOODS_CHANGED};
	}

	const auto cell = std::ranges::find(goods.cells, request.cell_id, &DATA_MYSTIC_SHOP_GOODS_ITEM::cell_id);
	const ShopRow *row = cell == goods.cells.end() ? nullptr : table<MallCfg>().get(cell->id);
	if(!row)
		return {GOODS_CHANGED};
	if(cell->buy_state)
		return {ALREADY_BOUGHT};

	const Refusal refusal = sellUnits(player, *row, 1, discountedPrice(*row, cell->discount));
	// The shared refusals have other numbers: NO_MONEY is 3, which means GOODS_CHANGED here.
	// BAG_FULL is 5, which is free in this enum, and is passed on below.
	if(refusal == NO_MONEY)
		return {TOO_EXPENSIVE};
	if(refusal != NONE)
		return {refusal};
	cell->buy_state = 1;
	countActivityProgress(player, ActivityKind::todaysMerchant);
	return {};
}

MysticGoodsRefreshed refreshMerchantGoods(Player &player, const RefreshMysticGoods &)
{
	constexpr uint8_t TOO_EXPENSIVE = 1;
	constexpr int PRICE = 10; // gold
	// An item is used up first. The gold is only taken if the player has none, because && stops
	// after a successful takeFromBag().
	if(!takeFromBag(player, MERCHANT_TOKEN, 1) && !pay(player, RewardType::eGold, PRICE))
		return {TOO_EXPENSIVE};
	// Draws even if the time isn't over, and the two hours begin again. Bought cells are replaced,
	// too.
	drawMerchantGoods(player, player.data<MerchantGoods>());
	return {};
}

// ---------------------------------------------------------------- the feature

const Kept keptPurchases("purchases",
						 [](Player &player, Archive &archive) { archive(player.data<Purchases>().units); });

const Kept keptMerchantGoods("merchant", [](Player &player, Archive &archive) {
	auto &goods = player.data<MerchantGoods>();
	// The generator is stored as well. A new one would begin at the seed again and repeat the
	// earlier draws.
	archive(goods.cells, goods.changeTime, goods.isSeen, goods.random);
});

void addGoodsLists(GameServer &server)
{
	// Discounts and daily or weekly counters depend on the day, so a list is out of date when the
	// day changes.
	answerAndUpdateDaily<RequestMainShopGoods>(server,
											   [](Player &player) { return MainShopGoods{listGoods(player, MALL)}; });
	answerAndUpdateDaily<RequestGuildShopGoods>(
		server, [](Player &player) { return GuildShopGoods{listGoods(player, GUILD)}; });
	answerAndUpdateDaily<RequestArenaShopGoods>(
		server, [](Player &player) { return ArenaShopGoods{listGoods(player, ARENA)}; });
	answerAndUpdateDaily<RequestBoardGameShopGoods>(server, [](Player &player) {
		return BoardGameShopGoods{listGoods(player, BOARD_GAME), *currencyAmount(player, RewardType::eRichPoint)};
	});
	answerAndUpdateDaily<RequestHalberdShopGoods>(server, [](Player &player) {
		return HalberdShopGoods{listGoods(player, HALBERD), *currencyAmount(player, RewardType::eShootHalberdPoint)};
	});
	answerAndUpdateDaily<RequestRechargeShopGoods>(server, [](Player &player) {
		return RechargeShopGoods{listGoods(player, RECHARGE), *currencyAmount(player, RewardType::eRechargePoint)};
	});
}

void addPurchases(GameServer &server)
{
	server.answer<BuyMainShopGoods>([](Player &player, const BuyMainShopGoods &request) {
		return MainShopGoodsBought{buyFromShop(player, MALL, request)};
	});
	server.answer<BuyGuildGoods>([](Player &player, const BuyGuildGoods &request) {
		// Buys before the balance is read, so the answer contains what is left after the payment.
		// The handlers below keep the same order.
		const Refusal refusal = buyFromShop(player, GUILD, request);
		return GuildGoodsBought{refusal, *currencyAmount(player, RewardType::eGuildDonate)};
	});
	server.answer<BuyArenaGoods>([](Player &player, const BuyArenaGoods &request) {
		const Refusal refusal = buyFromShop(player, ARENA, request);
		return ArenaGoodsBought{refusal, *currencyAmount(player, RewardType::eArenaPoint)};
	});
	server.answer<BuyBoardGameGoods>([](Player &player, const BuyBoardGameGoods &request) {
		const Refusal refusal = buyFromShop(player, BOARD_GAME, request);
		return BoardGameGoodsBought{refusal, *currencyAmount(player, RewardType::eRichPoint)};
	});
	server.answer<BuyHalberdGoods>([](Player &player, const BuyHalberdGoods &request) {
		const Refusal refusal = buyFromShop(player, HALBERD, request);
		return HalberdGoodsBought{refusal, *currencyAmount(player, RewardType::eShootHalberdPoint)};
	});
	server.answer<BuyRechargeShopGoods>([](Player &player, const BuyRechargeShopGoods &request) {
		const Refusal refusal = buyFromShop(player, RECHARGE, request);
		return RechargeShopGoodsBought{refusal, *currencyAmount(player, RewardType::eRechargePoint)};
	});
}

const Feature shops([](GameServer &server) {
	addGoodsLists(server);
	addPurchases(server);
	server.answer<RequestMysticShopGoods>(
		[](Player &player, const RequestMysticShopGoods &) { return showMerchantGoods(player); });
	server.answer<BuyMysticGoods>(buyFromMerchant);
	server.answer<RefreshMysticGoods>(refreshMerchantGoods);
});
}
