#pragma once
#include "engine/Signal.h"
#include <functional>
#include <string>

// Opens a screen again when the player returns from a barrier to the town.
class BarrierReturn {
public:
	void start();
	void onDungeonEntered(int barrier);

	// For a screen that opens the chapter map: it opens again when the player closes the map, or returns from a
	// barrier that was chosen there. No screen uses this yet.
	void setReturnUI(std::function<void()> reopen);

private:
	void check_return_to_UI();
	void dlgClosed(const std::string &layout);
	void reopenReturnUI();

	int lastBarrier = 0; // the last barrier requested; the server may have refused it
	bool hasEnteredBarrier = false; // since the last visit to a town
	std::function<void()> returnUI; // empty if no screen has to open again
	Subscription dialogSubscription;
};
