#pragma once
#include "features/mall/Shops.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The shop: a sign for each seller at the left, his goods on the shelves.
//
//	the<Screens>().show("MallUI", {.number = 4, .record = goodsId}); // the arena's, these goods first
class MallUI : public Screen<MallUI> {
public:
	static constexpr const char *NAME = "MallUI";
	explicit MallUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	const Shop *seller() const; // null for a shop without a sign here
	void showMerchant();
	void showMoney();
	void showSource(int slot);

	int mallType;
	int pinned = 0; // goods that stand first
	List<Offer> *goodList = nullptr;
};
