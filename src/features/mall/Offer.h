#pragma once
#include "config/tables/MallCfg.h"
#include "net/messages/pt_13.h"
#include <map>
#include <optional>

// The shops, by the number that their goods, their tabs and the ways to them use.
namespace MallType {
enum Value : int {
	TypeMall = 1,
	TypeMysticMall,
	TypeUnionMall,
	TypeArenaMall,
	TypeRichMall,
	TypeShootHalberdMall,
	TypeRechargePointMall
};
}

// One thing as a shop sells it: its row in the table of goods, and what the server tells of it today.
struct Offer {
	const ShopRow *row;
	int discount = 100; // percent of the full price that is paid
	int price = 0; // of one unit, which may be a pack
	int cell = 0; // of the mystic merchant, who sells what lies there whole; 0 in other shops
	std::optional<int> left; // units, where their number is limited
	bool soldOut = false;
};

// Those of a shop, in the order of the records. What the table doesn't know is left out.
std::vector<Offer> offersOf(int shop, const std::vector<DATA_SHOP_GOODS_ITEM> &goods);
std::vector<Offer> offersOf(const std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> &cells);

const char *limitText(const Offer &offer); // the key of what its limit is called; null when it has none
int mostUnits(const Offer &offer); // at once; of the rest the server says when it is too much
