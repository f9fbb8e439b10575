#pragma once
#include "features/mall/Offer.h"

// The general shop, the shop of the board game, and two shops for event points. The controller stores the lists of
// goods that the server sent last. The server decides on the prices and on who may buy.
class MallController {
public:
	void start();

	void requestMallInfo();
	void buy(int shopId, int units);
	void requestRichMallInfo();
	void buyRichMallGoods(int shopId, int units);
	void requestShootHalberdMallInfo(int actSuiteId, int actInsId);
	void buyShootHalberdMallGoods(int actSuiteId, int actInsId, int shopId, int units);
	void requestRechargePointMallInfo(int actSuiteId, int actInsId);
	void buyRechargePointMallGoods(int actSuiteId, int actInsId, int shopId, int units);

	// The goods by their ids. Goods that are missing in a later list are kept.
	const std::map<int, DATA_SHOP_GOODS_ITEM> &getMallInfo() const { return mall; }
	const BoardGameShopGoods &getRichMallInfo() const { return rich; }
	const HalberdShopGoods &getShootHalberdMallInfo() const { return halberd; }
	const RechargeShopGoods &getRechargePointMallInfo() const { return recharge; }

private:
	std::map<int, DATA_SHOP_GOODS_ITEM> mall;
	BoardGameShopGoods rich;
	HalberdShopGoods halberd;
	RechargeShopGoods recharge;
};
