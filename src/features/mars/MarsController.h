#pragma once
#include "core/Event.h"
#include "core/TimeLeft.h"
#include "features/duel/Duel.h"
#include "features/duel/Matching.h"
#include "net/messages/pt_58.h"

inline constexpr EventName<> ON_MARS_MATCHING_STATE_CHANGED{"ON_MARS_MATCHING_STATE_CHANGED"};

// The tournament. First comes the selection, in which players earn points in matched duels. Then the best players meet
// in knockout rounds. The server pairs the players, runs their fights and decides who advances.
class MarsController {
public:
	void start();

	void requestMarsInfo();
	void start_matching();
	void stop_matching();
	void buy_ticket();
	void requestMarsHallOfFameInfo();
	void enterKnockoutArena();

	const TournamentPhase &getMarsPhaseInfo() const { return phase; }
	const TournamentState &getMarsInfo() const { return info; }
	// The player's match, if any.
	const NextKnockoutMatch &getMarsEnterKnockoutArenaInfo() const { return knockoutArena; }
	const TournamentWinners &getHallOfFameInfo() const { return hallOfFame; }
	const DATA_MARS_DEFENDER &getDefenderInfo() const { return foundMatch.defender; } // the opponent in the selection
	MatchingStateType::Value matching_state() const { return matchingState; }

private:
	void subscribeToTournamentState();
	void subscribeToMatching();
	void onSelectionDuelEnded(const TournamentDuelResult &result);
	void subscribeToRounds();
	void setMatchingState(MatchingStateType::Value newState); // triggers ON_MARS_MATCHING_STATE_CHANGED

	TournamentPhase phase;
	TournamentState info;
	NextKnockoutMatch knockoutArena;
	TournamentWinners hallOfFame;
	MatchingStateType::Value matchingState = MatchingStateType::init;
	Subscription disconnectSubscription; // a lost connection ends the matchmaking
	// The opponent found in the selection. It is kept after the fight begins, since a player who reconnects enters the
	// scene again.
	TournamentOpponentFound foundMatch;
	DuelTime duelTime;
	DATA_MARS_DEFENDER knockoutOpponent;
	TimeLeft timeToRound;
};
