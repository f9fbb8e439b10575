#pragma once
#include "features/mall/Shops.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The shop: a tab for each seller on the left, and the goods of the selected seller.
//
//	// Opens the arena's shop, with these goods first.
//	the<Screens>().show("MallUI", {.number = MallType::TypeArenaMall, .record = goodsId});
class MallUI : public Screen<MallUI> {
public:
	static constexpr const char *NAME = "MallUI";
	explicit MallUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showShop(int shop);
	const Shop *getSelectedShop() const; // null for a shop without a tab here
	void showMysticMerchant();
	void showMoney();
	void showHowToGetCurrency(int slot);

	int mallType;
	int firstGoodsId = 0; // listed before all other goods; 0 for none
	List<Offer> *goodList = nullptr;
};
