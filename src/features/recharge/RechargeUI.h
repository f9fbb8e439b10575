#pragma once
#include "features/recharge/StoreOffer.h"
#include "features/recharge/VipPages.h"
#include "ui/Screen.h"

// The store's offers and, on the other side, the benefits of each VIP level.
class RechargeUI : public Screen<RechargeUI> {
public:
	static constexpr const char *NAME = "RechargeUI";
	static constexpr int FROM_TOWN = 1; // as `number` of the argument: the screen opens with an animation
	explicit RechargeUI(const ScreenArg &arg = {}) : fromTown(arg.number == FROM_TOWN) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void buy(const StoreOffer &offer);
	void turnOver();
	void showGift();

	const bool fromTown;
	List<StoreOffer> *offers = nullptr;
	std::unique_ptr<VipPages> levels;
};
