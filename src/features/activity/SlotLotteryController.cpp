/*
 * Stores the server's replies about the slot lottery, and triggers MAINUI_MISC_NUM_CHANGE only
 * after the stored state is up to date.
 */
#include "features/activity/SlotLotteryController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/Replies.h"

void SlotLotteryController::start()
{
	auto &socket = the<GameSocket>();
	socket.on<SlotLottery>([this](const SlotLottery &reply) {
		lottery = reply;
		lastDraw = {};
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, 0, 0);
	});

	socket.on<SlotDrawn>([this](const SlotDrawn &drawn) {
		// A refusal also contains the current state.
		lastDraw = drawn;
		// Only the gold and the state are taken over, so day_num stays as the last SlotLottery set
		// it.
		lottery.total_gold = drawn.total_gold;
		lottery.state = drawn.state;
		reportResult(drawn);
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, 0, 0);
	});
}
