/*
 * Keeps the contest's status and ranking as the server reports them, and carries the messages of a
 * round. The reply to a start brings a key, which finishGame() returns with the result. The reply
 * to the result clears that key and brings the new ranking.
 */
#include "features/eatinggame/EatingGameController.h"
#include "core/Event.h"
#include "core/MultiLang.h"
#include "features/eatinggame/EatingGameUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

void EatingGameController::start()
{
	the<Screens>().registerScreen<EatingGameUI>();
	the<Functions>().registerCallbacks(
		FunctionIDS::EatingGame, {.hasLiveEvent = [this] { return status == ContestStatus::GAME_STATUS_NORMAL; }});
	auto &socket = the<GameSocket>();

	socket.on<BunContestState>([this](const BunContestState &reply) {
		status = reply.status;
		ranks = reply.rank_list;
	});

	socket.on<BunContestStarted>([this](const BunContestStarted &reply) {
		if(!reportResult(reply))
			return;
		key = reply.cipher_key;
		if(EatingGameUI *screen = EatingGameUI::getBuiltInstance())
			screen->start_game();
	});

	socket.on<BunContestResult>([this](const BunContestResult &reply) {
		// Stop waiting even if the reply reports a failure, or the timeout would show the same
		// message again.
		replyTimeout.stop();
		if(reply.ret)
			return showFailMsg(text("eatingGame.finish_game_fail"));
		ranks = reply.rank_list;
		key = 0;
		the<Event>().Trigger(ON_EATING_GAME_RANK_LIST_CHANGE);
	});

	socket.on<BunContestStatusChanged>([this](const BunContestStatusChanged &message) {
		// Store the status before triggering the event, because hasLiveEvent reads it.
		status = message.status;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
}

void EatingGameController::queryGameInfo()
{
	the<GameSocket>().send(RequestBunContestState{});
}

void EatingGameController::startGame()
{
	the<GameSocket>().sendUnlessRepeated(StartBunContest{});
}

void EatingGameController::finishGame(int usedHundredths, int bonusStamina)
{
	constexpr double REPLY_SECONDS = 6; // seconds to wait for the reply; the result may get lost on its way
	the<GameSocket>().send(ReportBunContest{usedHundredths, bonusStamina, key});
	replyTimeout = the<Timers>().every(REPLY_SECONDS, [this](double) {
		// The timer repeats, so it has to be stopped here to report the failure only once.
		replyTimeout.stop();
		showFailMsg(text("eatingGame.finish_game_fail"));
	});
}

void EatingGameController::quitGame()
{
	the<GameSocket>().send(LeaveBunContest{});
}

const DATA_EATING_RANK_ITEM *EatingGameController::getRankInfo(int rank) const
{
	// The result points into `ranks`, so don't keep it beyond the next reply that replaces the
	// ranking.
	const auto it = std::ranges::find(ranks, rank, &DATA_EATING_RANK_ITEM::rank);
	return it == ranks.end() ? nullptr : &*it;
}
