#pragma once
#include "features/recharge/StoreOffer.h"
#include "features/recharge/VipPages.h"
#include "ui/Screen.h"

// The money chest: what the store sells, and, on its other side, what each VIP level brings.
class RechargeUI : public Screen<RechargeUI> {
public:
	static constexpr const char *NAME = "RechargeUI";
	explicit RechargeUI(const ScreenArg &arg = {}) : animated(arg.number.has_value()) {} // as the town opens it

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void buy(const StoreOffer &offer);
	void turnOver();
	void showGift();

	const bool animated;
	List<StoreOffer> *offers = nullptr;
	std::unique_ptr<VipPages> levels;
};
