/*
 * Loads the offers of all shops into one table and picks offers from it by shop or by goods.
 */
#include "config/tables/MallCfg.h"

static SellParam readSellParam(const std::string &text)
{
	SellParam param;
	const auto numbers = parseIntegers(text);
	if(numbers.empty())
		return param;
	// The opening brace decides the meaning of the first number: "10" sets the limit to 10 and
	// leaves pack at 1, while "{10,1}" sets pack to 10 and leaves the limit at -1. Further numbers
	// are ignored.
	if(text.starts_with('{'))
		param.pack = numbers[0];
	else
		param.limit = numbers[0];
	return param;
}

template <class Fields> void fields(Fields &key, ShopRow &row)
{
	key.rowId(row.id);
	key("shop_type", row.shop_type);
	key("goods_id", row.goods_id);
	key("currency_type", row.currency_type);
	key("price", row.price);
	key("sell_type", row.sell_type);
	key("sell_param", row.sell_param, readSellParam);
}

void MallCfg::load()
{
	readMainFile("ini/base_shop.ini");
}

std::map<int, const ShopRow *> MallCfg::getType(int shopType) const
{
	std::map<int, const ShopRow *> shop;
	for(auto &[id, row] : all())
		if(row.shop_type == shopType)
			shop[id] = &row;
	return shop;
}

// Looks through all shops in order of the row id, whatever their type, so goods sold in several
// shops give the offer with the lowest id.
const ShopRow *MallCfg::getGoodsMallCfg(int goodsId) const
{
	for(auto &[id, row] : all())
		if(row.goods_id == goodsId)
			return &row;
	return nullptr;
}
