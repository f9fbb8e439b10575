#pragma once
#include "config/Table.h"

// In the file, "10" is a purchase limit and "{10,1}" a pack of ten.
struct SellParam {
	int limit = -1; // -1 if the file gives none
	int pack = 1;
};

struct ShopRow {
	int id = 0;
	int shop_type = 0; // MallType
	int goods_id = 0;
	int currency_type = 0, price = 0; // CurrencyType
	int sell_type = 0; // type of the limit: 0 and 3 none, 2 and 5 per week, 4 per day, others for ever
	SellParam sell_param;
};

// The goods of every shop.
class MallCfg : public Table<ShopRow> {
public:
	void load() override;
	std::map<int, const ShopRow *> getType(int shopType) const;
	const ShopRow *getGoodsMallCfg(int goodsId) const; // the first offer of these goods
};
