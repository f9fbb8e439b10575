#pragma once
#include <functional>

class Layout;

// Shows in a row whether its rewards can be claimed. The row's layout contains "btnGet" and optionally a highlight,
// "rowOn", for rewards that can be claimed, and a stamp, "sprGot", that replaces the button afterwards.
//
//	showClaimState(row, {.isClaimable = state == GiftState::claimable,
//						 .isClaimed = state == GiftState::taken,
//						 .onClaim = [=] { ... }});
struct Claim {
	bool isClaimable = false, isClaimed = false;
	std::function<void()> onClaim;
};
void showClaimState(Layout &row, Claim claim);
