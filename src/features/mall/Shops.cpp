/*
 * Maps shop types and currencies to the controllers that hold their data, so that a screen can
 * list, buy and check balances without knowing which controller is behind a shop. A caller gets a
 * Shop from findShop and calls its listOffers and buy. Balances go through the separate CURRENCIES
 * table, which checkBalance uses both to compare the cost and to choose the message. Neither table
 * holds any state: the functions in them ask the controllers anew on each call.
 */
#include "features/mall/Shops.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/arena/ArenaController.h"
#include "features/guild/GuildController.h"
#include "features/mall/MallController.h"
#include "features/mall/MysticMallController.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include <climits>

namespace {
MallController &mall()
{
	return the<MallController>();
}

// Flattens the map for createOffers, so these offers come in ascending order of the map's keys.
std::vector<Offer> createOffersById(int shop, const std::map<int, DATA_SHOP_GOODS_ITEM> &goods)
{
	std::vector<DATA_SHOP_GOODS_ITEM> items;
	for(auto &[id, item] : goods)
		items.push_back(item);
	return ::createOffers(shop, items);
}

using enum MallType::Value;
using Event = Shop::Event;

// The lambdas capture nothing, which lets them convert to the plain function pointers of Shop and
// keeps the table constexpr. A new shop needs an entry here, or findShop returns null for it. The
// mystic merchant's entry ignores the units, because he sells whole cells.
constexpr Shop SHOPS[] = {
	{TypeMall,
	 {CurrencyType::eGold, CurrencyType::eCoin},
	 [] { return createOffersById(TypeMall, mall().getMallInfo()); },
	 [](const Offer &offer, int units, Event) { mall().buy(offer.row->id, units); }},
	{TypeMysticMall,
	 {CurrencyType::eGold, CurrencyType::eCoin},
	 [] { return createOffers(the<MysticMallController>().getMysticMallInfo()); },
	 [](const Offer &offer, int, Event) { the<MysticMallController>().buy(offer); }},
	{TypeUnionMall,
	 {0, CurrencyType::eGuildDonate},
	 [] { return createOffersById(TypeUnionMall, the<GuildController>().getUnionMall()); },
	 [](const Offer &offer, int units, Event) { the<GuildController>().buy_union_mall_good(offer.row->id, units); }},
	{TypeArenaMall,
	 {0, CurrencyType::eArenaPoint},
	 [] { return createOffersById(TypeArenaMall, the<ArenaController>().getArenaMall()); },
	 [](const Offer &offer, int units, Event) { the<ArenaController>().buy_arena_mall_good(offer.row->id, units); }},
	{TypeRichMall,
	 {0, CurrencyType::eRichPoint},
	 [] { return createOffers(TypeRichMall, mall().getRichMallInfo().shop_goods_info); },
	 [](const Offer &offer, int units, Event) { mall().buyRichMallGoods(offer.row->id, units); }},
	{TypeShootHalberdMall,
	 {0, CurrencyType::eShootHalberdPoint},
	 [] { return createOffers(TypeShootHalberdMall, mall().getShootHalberdMallInfo().shop_goods_info); },
	 [](const Offer &offer, int units, Event event) {
		 // This shop and the recharge point shop pass on the event's ids; the other entries ignore
		 // the event. The caller must therefore hand over the right event for these two.
		 mall().buyShootHalberdMallGoods(event.act_suite_id, event.act_ins_id, offer.row->id, units);
	 }},
	{TypeRechargePointMall,
	 {0, CurrencyType::eRechargePoint},
	 [] { return createOffers(TypeRechargePointMall, mall().getRechargePointMallInfo().shop_goods_info); },
	 [](const Offer &offer, int units, Event event) {
		 mall().buyRechargePointMallGoods(event.act_suite_id, event.act_ins_id, offer.row->id, units);
	 }},
};

// The currencies that shops accept.
constexpr struct {
	// Should be unique in the table, since findCurrency takes the first match.
	int currency;
	// Widens the controller's number to 64 bits, to match the cost in checkBalance.
	int64_t (*getBalance)();
	const char *lackTextKey; // message if the balance is too low; null to show the ways to get more
} CURRENCIES[] = {
	{CurrencyType::eGold, [] { return int64_t(the<RoleController>().get_gold()); }},
	{CurrencyType::eCoin, [] { return int64_t(the<RoleController>().get_coin()); }},
	{CurrencyType::eFightingSpirit, [] { return int64_t(the<RoleController>().get_fighting_spirit()); }},
	{CurrencyType::eGuildDonate, [] { return int64_t(the<GuildController>().getPlayerUnionInfo().current_donate); },
	 "mall.buy_union_goods_fail3"},
	{CurrencyType::eArenaPoint, [] { return int64_t(the<ArenaController>().getArenaInfo().arena_point); },
	 "mall.buy_arena_goods_fail3"},
	{CurrencyType::eRichPoint, [] { return int64_t(mall().getRichMallInfo().rich_point); },
	 "mall.buy_rich_goods_ret_3"},
	{CurrencyType::eShootHalberdPoint, [] { return int64_t(mall().getShootHalberdMallInfo().act28_point); },
	 "mall.buy_shoot_halberd_goods_ret_3"},
	{CurrencyType::eRechargePoint, [] { return int64_t(mall().getRechargePointMallInfo().act51_point); },
	 "mall.buy_shoot_halberd_goods_ret_3"},
};

// Points into the static table, so the result stays valid; null for a currency without an entry.
const auto *findCurrency(int currency)
{
	const auto it = std::find_if(std::begin(CURRENCIES), std::end(CURRENCIES),
								 [&](auto &entry) { return entry.currency == currency; });
	return it == std::end(CURRENCIES) ? nullptr : it;
}
}

const Shop *findShop(int type)
{
	// SHOPS is searched by type, so its order doesn't matter. The returned pointer stays valid for
	// the whole run.
	const auto it = std::find_if(std::begin(SHOPS), std::end(SHOPS), [&](auto &shop) { return shop.type == type; });
	if(it != std::end(SHOPS))
		return it;
	cclog("have no this mallType %d", type);
	return nullptr;
}

int64_t getCurrencyBalance(int currency)
{
	const auto *entry = findCurrency(currency);
	// A currency without an entry reads as 0.
	return entry ? entry->getBalance() : 0;
}

bool checkBalance(int currency, int64_t cost)
{
	const auto *entry = findCurrency(currency);
	// A balance equal to the cost is enough: 100 pays for 100. A currency without an entry passes,
	// although getCurrencyBalance gives 0 for it, so a new currency is checked only once it is in
	// CURRENCIES.
	if(!entry || entry->getBalance() >= cost)
		return true;

	// Gold, coins and fighting spirit have no text of their own and lead to the general alert.
	if(entry->lackTextKey)
		showFailMsg(text(entry->lackTextKey));
	else
		showLackOfResAlert(currency);
	return false;
}
