/*
 * Keeps the client's copy of the tournament's state and connects the server's messages to the
 * screen and to the running fight. The request methods only send; the answers arrive in the
 * handlers that start() subscribes, which store them in fields. When a tournament scene is
 * entered, the factories given to registerMode build a SelectionDuel or a KnockoutMatch from those
 * fields, so the opponent must have been stored by then. Later messages go straight to the current
 * bout, if there is one.
 */
#include "features/mars/MarsController.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/login/LoginEvents.h"
#include "features/mars/KnockoutMatch.h"
#include "features/mars/MarsUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"

namespace {
class SelectionDuel : public HostedDuel {
public:
	SelectionDuel(const TournamentOpponentFound &found, DuelTime time)
		: HostedDuel(createRival(found.defender), found.dir == 1, time, "mars.exit_confirm")
	{
		// The same setting that KnockoutMatch applies at the start of a round, so both phases
		// share one limit.
		maxRefloats = the<Registry>().get("battleConf.totalRefloatLimPVP", 0);
	}

private:
	void prepareFight(Call onPrepared) override { waitForOtherPlayers(std::move(onPrepared)); }
};
}

// The handlers registered here capture `this`, so the controller must outlive them and must not
// move.
void MarsController::start()
{
	the<Screens>().registerScreen<MarsUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Mars, {.hasLiveEvent = [this] { return phase.icon_state == 1; },
														   .isInSeason = [this] { return phase.phase > 0; }});
	const auto reopenScreen = [this] {
		// Set directly, without the event, because the screen is opened right after it.
		matchingState = MatchingStateType::init; // still `playing` if the player left before the end of the fight
		MarsUI::showDlg();
	};
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::mars,
											  {SceneType::stMarsSelection, SceneType::stMarsPromotion,
											   SceneType::stCsMarsSelection, SceneType::stCsMarsPromotion},
											  reopenScreen);
	disconnectSubscription =
		the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { setMatchingState(MatchingStateType::init); });
	subscribeToTournamentState();
	subscribeToMatching();
	subscribeToRounds();
}

void MarsController::subscribeToTournamentState()
{
	auto &socket = the<GameSocket>();
	socket.on<TournamentPhase>([this](const TournamentPhase &newPhase) {
		phase = newPhase;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
		// Refreshes the screen only if it is already there; a new phase doesn't open it.
		if(MarsUI::getInstance())
			MarsUI::reShow();
	});
	socket.on<TournamentState>([this](const TournamentState &reply) {
		info = reply;
		// Also set by NextKnockoutMatch; whichever message comes last counts.
		knockoutArena = {reply.phase, reply.cur_promotion_match_id};
	});

	socket.on<TournamentTicketBought>([this](const TournamentTicketBought &reply) {
		if(!reportResult(reply))
			return;
		// Counted here, since the handler doesn't request a new TournamentState. It must come
		// before showTickets, so that the screen finds the new number.
		info.selection_info.remain_ticket++;
		if(MarsUI *screen = MarsUI::getBuiltInstance())
			screen->showTickets();
		showMsg(text("mars.scmd_58007_ret_0"));
	});
	socket.on<TournamentWinners>([this](const TournamentWinners &reply) { hallOfFame = reply; });
}

void MarsController::subscribeToMatching()
{
	the<SceneFeatures>().registerMode(
		{SceneType::stMarsSelection, SceneType::stCsMarsSelection}, [this]() -> std::shared_ptr<SceneFeature> {
			// An id of zero means that no opponent has been found; the scene then gets no duel.
			const bool hasOpponent(foundMatch.defender.id);
			return hasOpponent ? std::make_shared<SelectionDuel>(foundMatch, duelTime) : nullptr;
		});
	auto &socket = the<GameSocket>();
	socket.on<TournamentMatchingStarted>([this](const TournamentMatchingStarted &reply) {
		// Comes before the check of the result, so that a refusal also releases the lock from
		// start_matching.
		the<ScreenLock>().unlockScreen();
		if(!reportResult(reply))
			return;
		// The server is already matching at this point, so it has to be told to stop. The state
		// stays as it was, as `waiting` is set only below.
		if(!MarsUI::getInstance()) // the player has already left this screen
			return stop_matching();
		setMatchingState(MatchingStateType::waiting);
	});
	socket.on<TournamentMatchingStopped>(
		[this](const TournamentMatchingStopped &) { setMatchingState(MatchingStateType::init); });

	socket.on<TournamentOpponentFound>([this](const TournamentOpponentFound &match) {
		foundMatch = match;
		duelTime = {match.remain_time};
		// Must come last: it triggers the event, and a listener may ask for the opponent through
		// getDefenderInfo.
		setMatchingState(MatchingStateType::playing);
	});
	socket.on<TournamentDuelResult>([this](const TournamentDuelResult &result) { onSelectionDuelEnded(result); });
	socket.on<TournamentDuelTimeLeft>([this](const TournamentDuelTimeLeft &message) {
		// Stored as well as passed on. A duel that is created later starts with duelTime, and a
		// KnockoutMatch with timeToRound, while a running SelectionDuel is updated directly.
		duelTime = {message.remain_time, true};
		timeToRound = TimeLeft(message.remain_time);
		if(auto *duel = the<SceneFeatures>().getCurrentBout<SelectionDuel>())
			duel->setTimeLeft(duelTime);
	});
}

void MarsController::onSelectionDuelEnded(const TournamentDuelResult &result)
{
	// Without a running duel the result is dropped, and matchingState is left to reopenScreen,
	// which resets it on the return to town.
	auto *duel = the<SceneFeatures>().getCurrentBout<SelectionDuel>();
	if(!duel)
		return;
	matchingState = MatchingStateType::init;
	const bool hasWon = result.fight_result == 1;
	// Captures copies, because the message may be gone when finish calls this to show the result.
	duel->finish(hasWon, [hasWon, points = std::to_string(result.add_point)] {
		ChallengeResultUI::showDlg(ChallengeResult{.won = hasWon, .desc = {text("mars.get_points"), points}});
	});
}

void MarsController::subscribeToRounds()
{
	the<SceneFeatures>().registerMode(
		{SceneType::stMarsPromotion, SceneType::stCsMarsPromotion}, [this]() -> std::shared_ptr<SceneFeature> {
			const bool hasOpponent(knockoutOpponent.id);
			return hasOpponent ? std::make_shared<KnockoutMatch>(knockoutOpponent, timeToRound) : nullptr;
		});
	auto &socket = the<GameSocket>();
	socket.on<NextKnockoutMatch>([this](const NextKnockoutMatch &newArena) { knockoutArena = newArena; });
	socket.on<KnockoutMatchEntered>([this](const KnockoutMatchEntered &reply) {
		// Only a refusal unlocks the screen here. After a success the lock from enterKnockoutArena
		// stays until the arena has been entered.
		if(!reportResult(reply))
			return the<ScreenLock>().unlockScreen();
		// The factory above reads both fields when the scene is entered, so they are stored as
		// soon as the reply arrives.
		knockoutOpponent = reply.defender;
		timeToRound = TimeLeft(reply.remain_time);
	});

	// Rounds are not stored in the controller, so one that arrives without a current match is
	// lost. If the match exists but its scene is still loading, beginRound keeps the round itself.
	socket.on<KnockoutRoundStarted>([](const KnockoutRoundStarted &round) {
		if(auto *match = the<SceneFeatures>().getCurrentBout<KnockoutMatch>())
			match->beginRound(round);
	});
	socket.on<KnockoutFightResult>([](const KnockoutFightResult &result) {
		if(auto *match = the<SceneFeatures>().getCurrentBout<KnockoutMatch>())
			match->endRound(result);
	});
}

void MarsController::setMatchingState(MatchingStateType::Value newState)
{
	// Assigned before the event, so that listeners who call matching_state() see the new value.
	matchingState = newState;
	the<Event>().Trigger(ON_MARS_MATCHING_STATE_CHANGED);
}

void MarsController::requestMarsInfo()
{
	the<GameSocket>().send(RequestTournamentState{});
}

void MarsController::start_matching()
{
	// Released by the handler of TournamentMatchingStarted, whether the server accepts or refuses.
	the<ScreenLock>().showLoadingEffect();
	the<GameSocket>().send(StartTournamentMatching{});
}

void MarsController::stop_matching()
{
	the<GameSocket>().send(StopTournamentMatching{});
}

void MarsController::buy_ticket()
{
	the<GameSocket>().sendUnlessRepeated(BuyTournamentTicket{});
}

void MarsController::requestMarsHallOfFameInfo()
{
	the<GameSocket>().send(RequestTournamentWinners{});
}

void MarsController::enterKnockoutArena()
{
	the<ScreenLock>().showLoadingEffect(); // disappears when the player has entered the arena
	the<GameSocket>().send(EnterKnockoutMatch{});
}
