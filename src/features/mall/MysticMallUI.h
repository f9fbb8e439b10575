#pragma once
#include "features/mall/Offer.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The mystic merchant's own screen. It ignores the server's discounts: it shows the full price, and the player can only
// buy with enough money for the full price.
class MysticMallUI : public Screen<MysticMallUI> {
public:
	static constexpr const char *NAME = "MysticMallUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void renderList(ListItem &cell, const Offer &offer);
	void onClickCell(const Offer &offer);

	List<Offer> *goodList = nullptr;
};
