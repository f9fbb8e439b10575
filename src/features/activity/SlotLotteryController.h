#pragma once
#include "net/messages/pt_13.h"

// The slot machine in the activity centre, on which a new player wins gold once a day.
class SlotLotteryController {
public:
	void start();

	// The server's latest replies. Empty until it has sent them.
	const SlotLottery &getLottery() const { return lottery; }
	const SlotDrawn &getLastDraw() const { return lastDraw; } // empty after each new SlotLottery

private:
	SlotLottery lottery;
	SlotDrawn lastDraw;
};
