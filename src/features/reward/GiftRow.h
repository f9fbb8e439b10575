#pragma once
#include "features/reward/RewardController.h"
#include <functional>

class Layout;
struct RewardRow;

// A row whose gift there is once for everybody and once more for VIPs, by the names of its layout: "nodeReward" shows
// both side by side, "btnGet" takes the first that waits, and "ttfState" says that it is too early.
struct TwofoldGift {
	GiftState usual, vip;
	bool waits() const { return usual == GiftState::claimable || vip == GiftState::claimable; }
	bool operator==(const TwofoldGift &) const = default;
};
// Where it names goods for one career, only this one's are shown; 0 for those that are for all.
void showGift(Layout &row, const RewardRow *gift, TwofoldGift state, std::function<void()> take, int career = 0);
