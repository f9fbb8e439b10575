/*
 * Joins the server's shop records with the table of goods to make offers, and answers how many
 * units of an offer may be bought. Both createOffers overloads build on createOffer, which rejects
 * a record whose row is missing or belongs to another shop. They differ in what makes an offer
 * sold out: used-up units, or the mystic merchant's buy_state.
 */
#include "features/mall/Offer.h"
#include "core/Log.h"
#include <climits>

namespace {
struct Limit {
	int sellType; // of the ShopRow
	const char *textKey; // null for no limit
	bool isEnforced; // whether the purchase dialog enforces the limit
};
constexpr Limit LIMITS[] = {{0, nullptr, false},
							{3, nullptr, false},
							{2, "mall.zhouxianliang", true},
							{5, "mall.zhouxianliang", true},
							{4, "mall.rixianliang", true}};
constexpr Limit PERMANENT_LIMIT = {1, "mall.xianliang", false}; // not per day or week

const Limit &findLimit(const Offer &offer)
{
	const auto limit = std::find_if(std::begin(LIMITS), std::end(LIMITS),
									[&](auto &limit) { return limit.sellType == offer.row->sell_type; });
	// Sell types outside the table, not just 1, count as a permanent limit.
	return limit == std::end(LIMITS) ? PERMANENT_LIMIT : *limit;
}

int calculateReducedPrice(int price, int percent)
{
	// Widened so that a large price can't overflow. 15 at 85 percent gives (1275 + 50) / 100 = 13.
	return (int64_t(price) * percent + 50) / 100; // rounded
}

template <class Record> std::optional<Offer> createOffer(int shop, const Record &record)
{
	const ShopRow *row = the<MallCfg>().get(record.id);
	if(!row || row->shop_type != shop) {
		cclog("can't not get the mallCfg by goodsInfo.id %d", record.id);
		return {};
	}
	return Offer{
		.row = row, .pricePercent = record.discount, .price = calculateReducedPrice(row->price, record.discount)};
}
}

std::vector<Offer> createOffers(int shop, const std::vector<DATA_SHOP_GOODS_ITEM> &goods)
{
	std::vector<Offer> offers;
	for(auto &record : goods) {
		auto offer = createOffer(shop, record);
		if(!offer)
			continue;

		const int limit = offer->row->sell_param.limit;
		// A negative limit or number leaves unitsLeft empty, which callers treat as unlimited.
		const bool isLimited = getPurchaseLimitTextKey(*offer) && limit >= 0 && record.number >= 0;
		if(isLimited) {
			offer->unitsLeft = std::max(0, limit - record.number);
			offer->soldOut = offer->unitsLeft == 0;
		}
		offers.push_back(*offer);
	}
	return offers;
}

std::vector<Offer> createOffers(const std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> &cells)
{
	std::vector<Offer> offers;
	for(auto &[cell, record] : cells) {
		auto offer = createOffer(MallType::TypeMysticMall, record);
		if(!offer)
			continue;
		offer->cell = cell;
		offer->soldOut = record.buy_state != 0;
		offers.push_back(*offer);
	}
	return offers;
}

const char *getPurchaseLimitTextKey(const Offer &offer)
{
	return findLimit(offer).textKey;
}

int getMaxUnits(const Offer &offer)
{
	// Under PERMANENT_LIMIT, unitsLeft is known but doesn't cap the purchase.
	const bool isLimitedHere = offer.unitsLeft && findLimit(offer).isEnforced;
	return isLimitedHere ? *offer.unitsLeft : INT_MAX;
}
