#pragma once
#include "features/mall/Offer.h"

// The general shop, the one of the board game, and two where points of an event are spent. Here the server's last lists
// stay; it decides what a thing costs and who may have it.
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

	// By id. What a later list doesn't name stays on sale.
	const std::map<int, DATA_SHOP_GOODS_ITEM> &getMallInfo() const { return mall; }
	const SCMD13252 &getRichMallInfo() const { return rich; }
	const SCMD13254 &getShootHalberdMallInfo() const { return halberd; }
	const SCMD13256 &getRechargePointMallInfo() const { return recharge; }

private:
	std::map<int, DATA_SHOP_GOODS_ITEM> mall;
	SCMD13252 rich;
	SCMD13254 halberd;
	SCMD13256 recharge;
};
