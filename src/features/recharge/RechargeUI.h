#pragma once
#include "features/recharge/StoreOffer.h"
#include "features/recharge/VipPages.h"
#include "ui/Screen.h"

// The store's offers. A button switches to the benefits of each VIP level.
class RechargeUI : public Screen<RechargeUI> {
public:
	static constexpr const char *NAME = "RechargeUI";
	// Passed as `number` of the argument, opens the screen with an animation.
	static constexpr int FROM_TOWN = 1;
	explicit RechargeUI(const ScreenArg &arg = {}) : fromTown(arg.number == FROM_TOWN) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void buyOffer(const StoreOffer &offer);
	void toggleVipPages();
	void turnToNextVipGift();

	const bool fromTown;
	List<StoreOffer> *offers = nullptr;
	std::unique_ptr<VipPages> vipPages;
};
