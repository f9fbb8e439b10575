#pragma once
#include <functional>

class Layout;

// The end of a row whose rewards can be claimed, by the names of its layout: "rowOn", the light behind it, shows while
// they wait, "btnGet" until they are taken, "sprGot" from then on. A layout may lack the first and the last.
//
//	showClaim(row, {.waits = state == GiftState::claimable, .taken = state == GiftState::taken, .take = [=] { ... }});
struct Claim {
	bool waits = false, taken = false;
	std::function<void()> take;
};
void showClaim(Layout &row, Claim claim);
