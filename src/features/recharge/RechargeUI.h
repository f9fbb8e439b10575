#pragma once
#include "features/recharge/StoreOffer.h"
#include "features/recharge/VipPages.h"
#include "ui/Screen.h"

// The money chest: what the store sells, and, on its other side, what each VIP level brings.
class RechargeUI : public Screen<RechargeUI> {
public:
	static constexpr const char *NAME = "RechargeUI";
	static constexpr int FROM_TOWN = 1; // may be told: then it comes with a movement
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
