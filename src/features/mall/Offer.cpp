#include "features/mall/Offer.h"
#include "core/Log.h"
#include <climits>

namespace {
struct Limit {
	int sellType;
	const char *text; // text key; null for no limit
	bool isEnforced; // whether the purchase dialog enforces the limit
};
constexpr Limit LIMITS[] = {{0, nullptr, false},
							{3, nullptr, false},
							{2, "mall.zhouxianliang", true},
							{5, "mall.zhouxianliang", true},
							{4, "mall.rixianliang", true}};
constexpr Limit FOR_EVER = {1, "mall.xianliang", false};

const Limit &findLimit(const Offer &offer)
{
	const auto it = std::find_if(std::begin(LIMITS), std::end(LIMITS),
								 [&](auto &it) { return it.sellType == offer.row->sell_type; });
	return it == std::end(LIMITS) ? FOR_EVER : *it;
}

template <class Record> std::optional<Offer> createOffer(int shop, const Record &record)
{
	const ShopRow *row = the<MallCfg>().get(record.id);
	if(!row || row->shop_type != shop) {
		cclog("can't not get the mallCfg by goodsInfo.id %d", record.id);
		return {};
	}
	return Offer{
		.row = row, .pricePercent = record.discount, .price = int((int64_t(row->price) * record.discount + 50) / 100)};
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
		if(getPurchaseLimitTextKey(*offer) && limit >= 0 && record.number >= 0) {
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
	for(auto &[cell, record] : cells)
		if(auto offer = createOffer(MallType::TypeMysticMall, record)) {
			offer->cell = cell;
			offer->soldOut = record.buy_state != 0;
			offers.push_back(*offer);
		}
	return offers;
}

const char *getPurchaseLimitTextKey(const Offer &offer)
{
	return findLimit(offer).text;
}

int getMaxUnits(const Offer &offer)
{
	return offer.unitsLeft && findLimit(offer).isEnforced ? *offer.unitsLeft : INT_MAX;
}
