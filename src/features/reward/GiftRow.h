#pragma once
#include "features/reward/RewardController.h"
#include <functional>

class Layout;
struct RewardRow;

// A gift that every player can take once, and VIP players a second time.
struct TwofoldGift {
	GiftState regular, vip;
	bool isClaimable() const { return regular == GiftState::claimable || vip == GiftState::claimable; }
	bool operator==(const TwofoldGift &) const = default;
};
// Shows both parts of the gift in "nodeReward" of the row. "btnGet" takes the first available part. "ttfState" is
// visible as long as the gift isn't due. Goods for a single career are only shown if `career` is that career.
void showRegularAndVipGift(Layout &row, const RewardRow *gift, TwofoldGift state, std::function<void()> onTake,
						   int career = 0);
