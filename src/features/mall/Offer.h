#pragma once
#include "config/tables/MallCfg.h"
#include "net/messages/pt_13.h"
#include <map>
#include <optional>

// The shops. Their numbers are used in the table of goods, and as the argument that opens a shop's screen.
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

// One item of a shop: its row in the table of goods, and its current state from the server.
struct Offer {
	const ShopRow *row;
	int pricePercent = 100; // percent of the full price that is paid
	int price = 0; // price per unit; a unit may be a pack of several pieces
	int cell = 0; // the cell of the mystic merchant, who sells only whole cells; 0 in other shops
	std::optional<int> unitsLeft; // empty if the number is not limited
	bool soldOut = false;

	bool isFromMysticMerchant() const { return cell != 0; }
};

// The offers of a shop, in the order of the server's records. Goods that are missing in the table of goods are left
// out.
std::vector<Offer> createOffers(int shop, const std::vector<DATA_SHOP_GOODS_ITEM> &goods);
std::vector<Offer> createOffers(const std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> &cells);

const char *getPurchaseLimitTextKey(const Offer &offer); // null if the offer has no limit
int getMaxUnits(const Offer &offer); // per purchase; INT_MAX if only the server checks the limit
