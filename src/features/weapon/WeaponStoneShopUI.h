/*
 * Declares the shop screen, whose list and page dots are created in the .cpp file and only pointed
 * to from here.
 */
#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

struct WeaponStoneExchangeRow;

// A shop that sells weapon stones for fighting spirit.
class WeaponStoneShopUI : public Screen<WeaponStoneShopUI> {
public:
	static constexpr const char *NAME = "WeaponStoneShopUI";
	void initUI() override;

private:
	void showOffers(int tab);
	void renderOffer(ListItem &cell, const WeaponStoneExchangeRow &row);
	void createPageDots();
	void selectPageDot(int page);
	void onBalanceChanged();

	List<WeaponStoneExchangeRow> *offerList = nullptr;
	// One for each page, in order. createPageDots replaces them for each tab, so don't keep these
	// pointers elsewhere.
	std::vector<MenuItem *> dots;
};
