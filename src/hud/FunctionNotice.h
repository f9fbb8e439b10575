#pragma once

// The marks on the button that opens the grid of functions. The icons in the grid have their own rules.
struct FunctionNotice {
	bool needsAttention = false; // the player can do something in one of the functions
	bool hasLiveEvent = false; // an event of one of the functions is running now
};
FunctionNotice getFunctionGridNotice();
