#include "features/dailytask/DailyTaskController.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "features/dailytask/DailyTaskEvents.h"
#include "features/dailytask/DailyTaskUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include <algorithm>

namespace {
template <class Request> void sendRequest(const Request &request)
{
	the<GameSocket>().send(request);
}

template <class Request> void sendRequestAndLock(const Request &request)
{
	the<ScreenLock>().showLoadingEffect();
	sendRequest(request);
}

void unlock()
{
	the<ScreenLock>().unlockScreen();
}
}

void DailyTaskController::start()
{
	the<Screens>().registerScreen<DailyTaskUI>();
	subscribeToDiceMessages();
	subscribeToCellMessages();
	registerFightModes();
}

void DailyTaskController::query_info()
{
	sendRequest(CCMD30111{});
}
void DailyTaskController::shake_dice(bool two)
{
	sendRequest(CCMD30115{two});
}
void DailyTaskController::use_lucky_dice(int value)
{
	sendRequest(CCMD30121{uint8_t(value)});
}
void DailyTaskController::buy_dice()
{
	the<GameSocket>().sendUnlessRepeated(CCMD30116{});
}
void DailyTaskController::buy_lucky_dice()
{
	the<GameSocket>().sendUnlessRepeated(CCMD30119{});
}
void DailyTaskController::requestCityInfo()
{
	the<GameSocket>().sendUnlessRepeated(CCMD30131{});
}
void DailyTaskController::payToll()
{
	sendRequestAndLock(CCMD30132{});
}
void DailyTaskController::receiveGuildDonate()
{
	sendRequestAndLock(CCMD30133{});
}
void DailyTaskController::wagerSmallOrBig(int side)
{
	sendRequest(CCMD30135{uint8_t(side)});
}
void DailyTaskController::divine()
{
	sendRequestAndLock(CCMD30137{});
}
void DailyTaskController::skipChallenge()
{
	sendRequestAndLock(CCMD30148{});
}

const DATA_RICH_CELL *DailyTaskController::getRichCellInfo(int cell) const
{
	const auto it = std::ranges::find(board.cell_info, cell, &DATA_RICH_CELL::pos);
	return it == board.cell_info.end() ? nullptr : &*it;
}

bool DailyTaskController::canThrow() const
{
	if(rolling)
		return false;
	for(const FromServer reply : {SCMD30131::command, SCMD30144::command, SCMD30147::command, SceneEntered::command})
		if(the<GameSocket>().isReplyPending(reply))
			return false;
	return true;
}

void DailyTaskController::endRollingAndRunCallbacks(Node *piece)
{
	rolling = false;
	for(auto &show : std::exchange(rollDiceCompletedCallBacks, {}))
		show(piece);
}

void DailyTaskController::subscribeToDiceMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD30111>([this](const SCMD30111 &reply) {
		static_cast<SCMD30111 &>(board) = reply;
		board.add_rich_point = 0;
		board.known = true;
	});

	const auto onThrown = [this](const auto &reply) {
		if(!reportResult(reply))
			return the<Event>().Trigger(ON_SHADE_DICE_RESULT, nullptr);
		updateAfterThrow(board, reply);
		const DiceThrow diceThrow(reply);
		the<Event>().Trigger(ON_SHADE_DICE_RESULT, &diceThrow);
	};
	socket.on<SCMD30115>(onThrown);
	socket.on<SCMD30121>(onThrown);

	enum DieKind { NORMAL = 1, LUCKY };
	const auto onBought = [this](DieKind kind) {
		showMsg(text("common.buy_success"));
		the<Event>().Trigger(ON_DAILY_TASK_INFO_CHANGE);
		if(std::exchange(isAutoShadeDiceAfterBuy, false))
			the<Event>().Trigger(ON_BUY_DICE_SUCCESS, int(kind));
	};
	socket.on<SCMD30116>([=, this](const SCMD30116 &reply) {
		if(!reportResult(reply))
			return;
		board.dice_num = reply.dice_num;
		board.buy_dice_cost = reply.buy_dice_cost;
		onBought(NORMAL);
	});
	socket.on<SCMD30119>([=, this](const SCMD30119 &reply) {
		if(!reportResult(reply))
			return;
		board.lucky_dice_num = reply.lucky_dice_num;
		onBought(LUCKY);
	});

	socket.on<SCMD30023>([this](const SCMD30023 &update) {
		board.dice_num = update.dice_num;
		the<Event>().Trigger(ON_DAILY_TASK_INFO_CHANGE);
	});
}

void DailyTaskController::subscribeToCellMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD30131>([](const SCMD30131 &city) {
		if(reportResult(city))
			DailyTaskUI::showCityAlert(city);
	});
	socket.on<SCMD30132>([](const SCMD30132 &paid) {
		unlock();
		if(reportResult(paid))
			showMsg(text("daily_task.pay_toll", paid.value));
	});
	socket.on<SCMD30133>([](const SCMD30133 &taken) {
		unlock();
		if(reportResult(taken))
			showRewardMsg({{RewardType::eGuildDonate, taken.value}});
	});

	socket.on<SCMD30134>([] { DailyTaskUI::showGambleUI(); });
	socket.on<SCMD30136>([this] { divine(); });
	socket.on<SCMD30137>([this](const SCMD30137 &lot) {
		unlock();
		board.rich_point = lot.rich_point;
		board.add_rich_point = lot.add_rich_point;
		DailyTaskUI::showDivinationAlert(lot);
	});
	socket.on<SCMD30148>([](const SCMD30148 &reply) {
		unlock();
		if(reply.ret == 0)
			ChallengeMirrorUI::closeDlg();
	});

	// Messages of an older board game, which had a task on each cell. Only refusals can still arrive.
	const auto showRefusal = [](const auto &reply) { reportResult(reply); };
	socket.on<SCMD30012>(showRefusal);
	socket.on<SCMD30013>(showRefusal);
	socket.on<SCMD30014>(showRefusal);
	socket.on<SCMD30022>(showRefusal);
}

DailyTaskController &boardGameController()
{
	return the<DailyTaskController>();
}
