#pragma once
#include "config/Notations.h"
#include "ui/Screen.h"

class PurchaseCount;

// Sells what a mount needs to rise. Nothing in the game opens it.
class MountBuyStone : public Screen<MountBuyStone> {
public:
	static constexpr const char *NAME = "MountBuyStone";
	explicit MountBuyStone(GoodsNum need) : need(need) {}

	void initUI() override;

private:
	const GoodsNum need;
	std::shared_ptr<PurchaseCount> count;
};
