/*
 * Turns the player's actions on the board into requests, and the server's replies into changes of
 * the board state, events and dialogs. The request methods return no result: it arrives later in
 * the handlers that start() subscribes, so start() has to run first. Results of throws and
 * purchases reach the screen as events, while messages about cells call static functions of
 * DailyTaskUI. Handlers store new numbers in `board` before they tell the screen, because the
 * screen reads them from there.
 */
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

// Use this only for a request whose reply has a handler that calls unlock().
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
	sendRequest(RequestBoardGameState{});
}
// The handler of BoardDiceThrown takes `two` out of the queue again, to learn how many dice to
// show. A lucky die needs no entry, since it is always thrown alone.
void DailyTaskController::shake_dice(bool two)
{
	sendRequest(ThrowBoardDice{two});
	requestedThrows.addRequest(two);
}
void DailyTaskController::use_lucky_dice(int value)
{
	sendRequest(ThrowLuckyDie{uint8_t(value)});
}
void DailyTaskController::buy_dice()
{
	the<GameSocket>().sendUnlessRepeated(BuyBoardDie{});
}
void DailyTaskController::buy_lucky_dice()
{
	the<GameSocket>().sendUnlessRepeated(BuyLuckyDie{});
}
void DailyTaskController::requestCityInfo()
{
	the<GameSocket>().sendUnlessRepeated(RequestBoardCity{});
}
void DailyTaskController::payToll()
{
	sendRequestAndLock(PayBoardToll{});
}
void DailyTaskController::receiveGuildDonate()
{
	sendRequestAndLock(ClaimBoardDonationPoints{});
}
void DailyTaskController::wagerSmallOrBig(int side)
{
	sendRequest(PlaceBoardBet{uint8_t(side)});
}
void DailyTaskController::divine()
{
	sendRequestAndLock(DrawBoardDivination{});
}
void DailyTaskController::skipChallenge()
{
	sendRequestAndLock(SkipBoardCell{});
}

// The pointer leads into board.cell_info, which the next BoardGameState overwrites, so don't keep
// it.
const DATA_RICH_CELL *DailyTaskController::getRichCellInfo(int cell) const
{
	const auto it = std::ranges::find(board.cell_info, cell, &DATA_RICH_CELL::pos);
	return it == board.cell_info.end() ? nullptr : &*it;
}

bool DailyTaskController::canThrow() const
{
	if(isThrowUnderWay)
		return false;
	// A pending reply blocks a throw even if endThrowAndRunCallbacks() has already cleared the
	// flag.
	for(const FromServer reply :
		{BoardCity::command, MirrorDuelState::command, GovernorDuelStarted::command, SceneEntered::command})
		if(the<GameSocket>().isReplyPending(reply))
			return false;
	return true;
}

void DailyTaskController::endThrowAndRunCallbacks(Node *piece)
{
	// The flag is cleared first, so the callbacks already see the throw as ended. The exchange
	// empties the list before the loop, so a callback may add another one without disturbing the
	// iteration; that one waits for the end of the next throw.
	isThrowUnderWay = false;
	for(auto &show : std::exchange(rollDiceCompletedCallBacks, {}))
		show(piece);
}

void DailyTaskController::subscribeToDiceMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BoardGameState>([this](const BoardGameState &reply) {
		// The cast assigns only the part that comes from the server. The other fields of RichInfo
		// keep their values unless they are set here.
		static_cast<BoardGameState &>(board) = reply;
		board.add_rich_point = 0;
		board.known = true;
	});

	// Serves both kinds of throw. A refusal triggers the event with null, so that the screen can
	// end the throw it has begun. The DiceThrow is a local object, so a listener that needs it
	// later must copy it.
	const auto onThrown = [this](const auto &reply, bool hasTwoDice) {
		if(!reportResult(reply))
			return the<Event>().Trigger(ON_SHADE_DICE_RESULT, nullptr);
		updateAfterThrow(board, reply);
		const DiceThrow diceThrow(reply, hasTwoDice);
		the<Event>().Trigger(ON_SHADE_DICE_RESULT, &diceThrow);
	};
	socket.on<BoardDiceThrown>([=, this](const BoardDiceThrown &reply) {
		// Runs before the result is checked, so that a refused throw also uses up its entry and
		// the queue stays in step with the replies. If the queue is empty, the throw counts as one
		// with a single die.
		const bool hasTwoDice = requestedThrows.takeAnsweredRequest().value_or(false);
		onThrown(reply, hasTwoDice);
	});
	socket.on<LuckyDieThrown>([=](const LuckyDieThrown &reply) { onThrown(reply, false); });

	const auto onBought = [this](DieKind kind) {
		showMsg(text("common.buy_success"));
		the<Event>().Trigger(ON_DAILY_TASK_INFO_CHANGE);
		// The flag is cleared before the event, because the throw that follows may set it again if
		// no die is left.
		const bool isForThrow = isAutoShadeDiceAfterBuy;
		isAutoShadeDiceAfterBuy = false;
		if(isForThrow)
			the<Event>().Trigger(ON_BUY_DICE_SUCCESS, kind);
	};
	socket.on<BoardDieBought>([=, this](const BoardDieBought &reply) {
		if(!reportResult(reply))
			return;
		board.dice_num = reply.dice_num;
		board.buy_dice_cost = reply.buy_dice_cost;
		onBought(DieKind::normal);
	});
	socket.on<LuckyDieBought>([=, this](const LuckyDieBought &reply) {
		if(!reportResult(reply))
			return;
		board.lucky_dice_num = reply.lucky_dice_num;
		onBought(DieKind::lucky);
	});

	socket.on<BoardDiceCount>([this](const BoardDiceCount &update) {
		board.dice_num = update.dice_num;
		the<Event>().Trigger(ON_DAILY_TASK_INFO_CHANGE);
	});
}

void DailyTaskController::subscribeToCellMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<BoardCity>([](const BoardCity &city) {
		if(reportResult(city))
			DailyTaskUI::showCityAlert(city);
	});
	// Unlocks before checking the result, so that a refusal frees the screen too.
	socket.on<BoardTollPaid>([](const BoardTollPaid &paid) {
		unlock();
		if(reportResult(paid))
			showMsg(text("daily_task.pay_toll", paid.value));
	});
	socket.on<BoardDonationPointsClaimed>([](const BoardDonationPointsClaimed &taken) {
		unlock();
		if(reportResult(taken))
			showRewardMsg({{RewardType::eGuildDonate, taken.value}});
	});

	socket.on<BoardBetOffered>([] { DailyTaskUI::showGambleUI(); });
	// The lot is drawn at once, without asking the player. divine() locks the screen until the
	// next handler receives the lot.
	socket.on<BoardDivinationOffered>([this] { divine(); });
	socket.on<BoardDivinationDrawn>([this](const BoardDivinationDrawn &lot) {
		unlock();
		board.rich_point = lot.rich_point;
		board.add_rich_point = lot.add_rich_point;
		DailyTaskUI::showDivinationAlert(lot);
	});
	// The reply doesn't tell which cell was skipped, so an accepted skip closes the mirror's
	// screen in any case. The dialog of a city has already closed itself by then.
	socket.on<BoardCellSkipped>([](const BoardCellSkipped &reply) {
		unlock();
		if(reply.ret == 0)
			ChallengeMirrorUI::closeDlg();
	});

	// Messages of an older board game, which had a task on each cell. Only refusals can still arrive.
	const auto showRefusal = [](const auto &reply) { reportResult(reply); };
	socket.on<BoardTaskAbandoned>(showRefusal);
	socket.on<BoardTaskDelivered>(showRefusal);
	socket.on<BoardTaskFinished>(showRefusal);
	socket.on<BoardRoundRewardClaimed>(showRefusal);
}

DailyTaskController &boardGameController()
{
	return the<DailyTaskController>();
}
