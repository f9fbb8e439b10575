#pragma once
#include "config/Table.h"

// "10" is a limit, "{10,1}" a pack of ten.
struct SellParam {
	int limit = -1; // -1: not told
	int pack = 1;
};

struct ShopRow {
	int id = 0;
	int shop_type = 0; // MallType
	int goods_id = 0;
	int currency_type = 0, price = 0; // CurrencyType
	int sell_type = 0; // limit: 0 and 3 none, 2 and 5 a week, 4 a day, else for ever
	SellParam sell_param;
};

// The goods of every shop.
class MallCfg : public Table<ShopRow> {
public:
	void load() override;
	std::map<int, const ShopRow *> getType(int shopType) const;
	const ShopRow *getGoodsMallCfg(int goodsId) const; // where the goods are sold
};
