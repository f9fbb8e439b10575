#pragma once
#include "config/Table.h"

// Additional data of an offer. In the file, "10" is a purchase limit, and "{10,1}" means that the player gets ten items
// at once.
struct SellParam {
	int limit = -1; // -1 for no limit
	int pack = 1;
};

struct ShopRow {
	int id = 0;
	int shop_type = 0; // a MallType
	int goods_id = 0;
	int currency_type = 0, price = 0; // the price and its CurrencyType
	int sell_type = 0; // kind of purchase limit: 0 and 3 for none, 2 and 5 per week, 4 per day, others for all time
	SellParam sell_param;
};

// The goods of every shop.
class MallCfg : public Table<ShopRow> {
public:
	void load() override;
	std::map<int, const ShopRow *> getType(int shopType) const;
	const ShopRow *getGoodsMallCfg(int goodsId) const; // the first offer of these goods
};
