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

	const SCMD58000 &getMarsPhaseInfo() const { return phase; }
	const SCMD58001 &getMarsInfo() const { return info; }
	const SCMD58009 &getMarsEnterKnockoutArenaInfo() const { return arena; } // the player's match, if any
	const SCMD58008 &getHallOfFameInfo() const { return fame; }
	const DATA_MARS_DEFENDER &getDefenderInfo() const { return found.defender; } // the opponent in the selection
	MatchingStateType::Value matching_state() const { return state; }

private:
	void listenToMatching();
	void listenToRounds();
	void change(MatchingStateType::Value to);

	SCMD58000 phase;
	SCMD58001 info;
	SCMD58009 arena;
	SCMD58008 fame;
	MatchingStateType::Value state = MatchingStateType::init;
	Subscription cut; // a lost connection ends the matchmaking
	// The opponent found in the selection. It is kept after the fight begins, since a player who reconnects enters the
	// scene again.
	SCMD58004 found;
	DuelTime time;
	DATA_MARS_DEFENDER rival; // the opponent in the knockout rounds
	TimeLeft untilRound;
};
