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
enum Shop { MALL = 1, MERCHANT, UNION, ARENA, RICH, HALBERD, RECHARGE };
enum Refusal : uint8_t { GONE = 1, LIMIT, NO_MONEY, BAG_FULL = 5 };
constexpr int FULL_PRICE = 100, ON_SALE = 80, BARGAIN = 85; // percent

struct Purchases {
	// By row id: the period of the latest purchase, and the units bought in it.
	std::map<int, std::pair<int, int>> units;
};

// Units of this row that the player has bought in the current period: a day, a week, or for ever.
int &unitsBought(Player &player, const ShopRow &row)
{
	const int today = the<Days>().dayNumber(), period = row.sell_type == 4 ? today : row.sell_type == 1 ? 0 : today / 7;
	auto &[last, units] = player.data<Purchases>().units[row.id];
	if(std::exchange(last, period) != period)
		units = 0;
	return units;
}

bool isLimited(const ShopRow &row)
{
	return row.sell_type != 0 && row.sell_type != 3;
}

bool isForCareer(const Player &player, const ShopRow &row)
{
	const GoodsRow *goods = table<GoodsCfg>().get(row.goods_id);
	return goods && (!goods->career || goods->career == player.role.ga.career);
}

// The price in percent of the full one. Only the mall has discounts: on a few goods that change every day, and during a
// sale on all goods.
int discountOf(const ShopRow &row)
{
	if(row.shop_type != MALL)
		return FULL_PRICE;
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::sale) ||
	   the<ActivityCalendar>().findOpenEvent(ActivityKind::mergedSale))
		return ON_SALE;
	return (row.id + the<Days>().dayNumber()) % 6 == 0 ? BARGAIN : FULL_PRICE;
}

int64_t priceOf(const ShopRow &row, int discount)
{
	return (int64_t(row.price) * discount + 50) / 100;
}

std::vector<DATA_SHOP_GOODS_ITEM> makeGoodsList(Player &player, int shop)
{
	std::vector<DATA_SHOP_GOODS_ITEM> goods;
	for(auto &[id, row] : table<MallCfg>().getType(shop))
		if(isForCareer(player, *row))
			goods.push_back({id, int16_t(discountOf(*row)), -1, isLimited(*row) ? unitsBought(player, *row) : -1});
	return goods;
}

int sellUnits(Player &player, const ShopRow &row, int units, int64_t price)
{
	const int64_t num = int64_t(units) * row.sell_param.pack;
	if(num > INT_MAX || !hasRoomInBag(player, {{RewardType::eGoods, int(num), row.goods_id}}))
		return BAG_FULL;
	if(price * units > INT_MAX || !pay(player, row.currency_type, price * units))
		return NO_MONEY;
	putIntoBag(player, row.goods_id, num);
	return 0;
}

uint8_t buyFromShop(Player &player, int shop, int id, int units)
{
	const ShopRow *row = table<MallCfg>().get(id);
	if(!row || row->shop_type != shop || !isForCareer(player, *row) || units < 1)
		return GONE;
	int &bought = unitsBought(player, *row);
	if(isLimited(*row) && units > row->sell_param.limit - bought)
		return LIMIT;
	const int refused = sellUnits(player, *row, units, priceOf(*row, discountOf(*row)));
	if(!refused)
		bought += units;
	return refused;
}

// ---------------------------------------------------------------- the merchant

enum MerchantRefusal : uint8_t { TOO_POOR = 1, SOLD, MOVED_ON };
constexpr int CELLS = 6, TOKEN = 91130001, REFRESH_PRICE = 10, GOODS_SECONDS = 2 * 3600;

struct MerchantGoods {
	std::vector<DATA_MYSTIC_SHOP_GOODS_ITEM> cells;
	double changeTime = 0; // when the merchant gets new goods
	bool seen = false; // whether the player has seen these goods
	std::mt19937 random{17}; // fixed seed: the same sequence for every player
};

void drawMerchantGoods(Player &player, MerchantGoods &goods)
{
	std::vector<int> ids;
	for(auto &[id, row] : table<MallCfg>().getType(MERCHANT))
		if(isForCareer(player, *row))
			ids.push_back(id);
	std::shuffle(ids.begin(), ids.end(), goods.random);
	goods.cells.clear();
	for(int cell = 1; cell <= std::min<int>(CELLS, ids.size()); cell++)
		// No discounts: one of the merchant's two screens can't show them.
		goods.cells.push_back({cell, ids[cell - 1], FULL_PRICE});
	goods.changeTime = the<WallClock>().now() + GOODS_SECONDS;
	goods.seen = false;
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
	goods.seen = true;
	return {int(goods.changeTime - the<WallClock>().now()), player.data<Bag>().count(TOKEN), goods.cells};
}

uint8_t buyFromMerchant(Player &player, int cell)
{
	if(!currentMerchantGoods(player).seen) {
		player.push(showMerchantGoods(player));
		return MOVED_ON;
	}
	auto &cells = currentMerchantGoods(player).cells;
	const auto it = std::find_if(cells.begin(), cells.end(), [&](auto &item) { return item.cell_id == cell; });
	const ShopRow *row = it == cells.end() ? nullptr : table<MallCfg>().get(it->id);
	if(!row)
		return MOVED_ON;
	if(it->buy_state)
		return SOLD;
	const int refused = sellUnits(player, *row, 1, priceOf(*row, it->discount));
	it->buy_state = !refused;
	countActivityProgress(player, ActivityKind::todaysMerchant, !refused);
	return refused == NO_MONEY ? TOO_POOR : refused;
}

uint8_t refreshMerchantGoods(Player &player)
{
	if(!takeFromBag(player, TOKEN, 1) && !pay(player, RewardType::eGold, REFRESH_PRICE))
		return TOO_POOR;
	drawMerchantGoods(player, player.data<MerchantGoods>());
	return 0;
}

const Kept purchases("purchases", [](Player &player, Archive &chest) { chest(player.data<Purchases>().units); });
const Kept rug("merchant", [](Player &player, Archive &chest) {
	auto &its = player.data<MerchantGoods>();
	chest(its.cells, its.changeTime, its.seen, its.random);
});

const Feature shops([](GameServer &server) {
	answerAndUpdateDaily<RequestMainShopGoods>(
		server, [](Player &player) { return MainShopGoods{makeGoodsList(player, MALL)}; });
	answerAndUpdateDaily<RequestGuildShopGoods>(
		server, [](Player &player) { return GuildShopGoods{makeGoodsList(player, UNION)}; });
	answerAndUpdateDaily<RequestArenaShopGoods>(
		server, [](Player &player) { return ArenaShopGoods{makeGoodsList(player, ARENA)}; });
	answerAndUpdateDaily<RequestBoardGameShopGoods>(server, [](Player &player) {
		return BoardGameShopGoods{makeGoodsList(player, RICH), *currencyAmount(player, RewardType::eRichPoint)};
	});
	answerAndUpdateDaily<RequestHalberdShopGoods>(server, [](Player &player) {
		return HalberdShopGoods{makeGoodsList(player, HALBERD),
								*currencyAmount(player, RewardType::eShootHalberdPoint)};
	});
	answerAndUpdateDaily<RequestRechargeShopGoods>(server, [](Player &player) {
		return RechargeShopGoods{makeGoodsList(player, RECHARGE), *currencyAmount(player, RewardType::eRechargePoint)};
	});
	server.answer<BuyMainShopGoods>([](Player &player, const BuyMainShopGoods &asked) {
		return MainShopGoodsBought{buyFromShop(player, MALL, asked.shop_id, asked.buy_num)};
	});
	server.answer<BuyGuildGoods>([](Player &player, const BuyGuildGoods &asked) {
		const uint8_t ret = buyFromShop(player, UNION, asked.shop_id, asked.buy_num);
		return GuildGoodsBought{ret, *currencyAmount(player, RewardType::eGuildDonate)};
	});
	server.answer<BuyArenaGoods>([](Player &player, const BuyArenaGoods &asked) {
		const uint8_t ret = buyFromShop(player, ARENA, asked.shop_id, asked.buy_num);
		return ArenaGoodsBought{ret, *currencyAmount(player, RewardType::eArenaPoint)};
	});
	server.answer<BuyBoardGameGoods>([](Player &player, const BuyBoardGameGoods &asked) {
		const uint8_t ret = buyFromShop(player, RICH, asked.shop_id, asked.buy_num);
		return BoardGameGoodsBought{ret, *currencyAmount(player, RewardType::eRichPoint)};
	});
	server.answer<BuyHalberdGoods>([](Player &player, const BuyHalberdGoods &asked) {
		const bool open = the<ActivityCalendar>().findOpenEvent(ActivityKind::halberd);
		const uint8_t ret = open ? buyFromShop(player, HALBERD, asked.shop_id, asked.buy_num) : uint8_t(GONE);
		return HalberdGoodsBought{ret, *currencyAmount(player, RewardType::eShootHalberdPoint)};
	});
	server.answer<BuyRechargeShopGoods>([](Player &player, const BuyRechargeShopGoods &asked) {
		const bool open = the<ActivityCalendar>().findOpenEvent(ActivityKind::rechargePoints);
		const uint8_t ret = open ? buyFromShop(player, RECHARGE, asked.shop_id, asked.buy_num) : uint8_t(GONE);
		return RechargeShopGoodsBought{ret, *currencyAmount(player, RewardType::eRechargePoint)};
	});
	server.answer<RequestMysticShopGoods>(
		[](Player &player, const RequestMysticShopGoods &) { return showMerchantGoods(player); });
	server.answer<BuyMysticGoods>([](Player &player, const BuyMysticGoods &asked) {
		return MysticGoodsBought{buyFromMerchant(player, asked.cell_id)};
	});
	server.answer<RefreshMysticGoods>(
		[](Player &player, const RefreshMysticGoods &) { return MysticGoodsRefreshed{refreshMerchantGoods(player)}; });
});
}
