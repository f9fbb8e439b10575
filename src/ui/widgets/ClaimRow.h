#pragma once
#include <functional>

class Layout;

// Shows in a row whether its rewards can be claimed. The row's layout contains "btnGet" and optionally a highlight,
// "rowOn", for rewards that can be claimed, and a stamp, "sprGot", that replaces the button afterwards.
//
//	showClaim(row, {.waits = state == GiftState::claimable, .taken = state == GiftState::taken, .take = [=] { ... }});
struct Claim {
	bool waits = false, taken = false;
	std::function<void()> take;
};
void showClaim(Layout &row, Claim claim);
