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
	void showRows(int tab);
	void renderRow(ListItem &cell, const WeaponStoneExchangeRow &row);
	void makeDots();
	void markDot(int page);
	void showSpirit();

	List<WeaponStoneExchangeRow> *rows = nullptr;
	std::vector<MenuItem *> dots;
};
