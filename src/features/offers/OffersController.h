#pragma once
#include "features/activity/ActivityRecords.h"

// Sales during events: rewards for small recharges, the limited-time sale, and the gifts for one yuan and ten yuan.
// Each has an icon in town while it is open.
class OffersController {
public:
	void start();

	// The server's latest replies. Empty until it has sent them.
	const SmallRechargeState &getSmallRecharge() const { return smallRecharge; }
	const LimitedSale &getLimitedSale() const { return limitedSale; }
	const OneYuanGift &getOneYuanGift() const { return oneYuanGift; }
	const TenYuanGift &getTenYuanGift() const { return tenYuanGift; }

	bool isLimitedSaleOpen() const { return limitedSaleOpen.active == 1; }
	// `kind` is oneYuan or tenYuan. Null while there is no such event.
	const DATA_ACT_INFO_SHORT *findSmallGiftEvent(int kind) const;

	// The gift for one yuan shows other records than the activity centre, so claims are marked here as well.
	void markOneYuanRewardClaimed(const ActivityRewardClaimed &reply);

private:
	void registerTownIcons();
	void subscribeToLimitedSale();
	void subscribeToSmallGifts();

	SmallRechargeOpen smallRechargeOpen;
	SmallRechargeState smallRecharge;
	LimitedSaleOpen limitedSaleOpen;
	LimitedSale limitedSale;
	SmallGifts smallGifts;
	OneYuanGift oneYuanGift;
	TenYuanGift tenYuanGift;
};
