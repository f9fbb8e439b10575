#pragma once
#include "features/reward/RewardController.h"
#include <functional>

class Layout;
struct RewardRow;

// A gift that everybody can take once, and VIPs a second time. In the row's layout, "nodeReward" shows both, "btnGet"
// takes the first one that is available, and "ttfState" tells that it is too early.
struct TwofoldGift {
	GiftState usual, vip;
	bool waits() const { return usual == GiftState::claimable || vip == GiftState::claimable; }
	bool operator==(const TwofoldGift &) const = default;
};
// Of goods for a single career, shows only those for this one. With 0, shows only goods for all careers.
void showGift(Layout &row, const RewardRow *gift, TwofoldGift state, std::function<void()> take, int career = 0);
