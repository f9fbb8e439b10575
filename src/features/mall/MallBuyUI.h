#pragma once
#include "features/mall/Shops.h"
#include "ui/Screen.h"

class Abacus;

// Asks how many units of an offer the player buys, and shows the total price.
class MallBuyUI : public Screen<MallBuyUI> {
public:
	static constexpr const char *NAME = "MallBuyUI";
	MallBuyUI(const Offer &offer, Shop::Event event) : offer(offer), event(event) {}

	void initUI() override;
	void refresh() override;

private:
	int64_t calculateCost(int unitCount) const { return int64_t(offer.price) * unitCount; }
	void showGoods();
	void showCost();
	void addUnit();
	void buyAndClose();

	Offer offer;
	const Shop::Event event;
	int units = 1;
	Abacus *abacus = nullptr;
};
