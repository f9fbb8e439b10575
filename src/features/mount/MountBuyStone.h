#pragma once
#include "config/Notations.h"
#include "ui/Screen.h"

class PurchaseCount;

// Sells the material that raises a mount's rank. Nothing in the game opens this screen.
class MountBuyStone : public Screen<MountBuyStone> {
public:
	static constexpr const char *NAME = "MountBuyStone";
	explicit MountBuyStone(GoodsNum neededGoods) : neededGoods(neededGoods) {}

	void initUI() override;

private:
	const GoodsNum neededGoods;
	std::shared_ptr<PurchaseCount> purchaseCount;
};
