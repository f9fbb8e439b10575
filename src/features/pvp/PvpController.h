#pragma once
#include "core/Event.h"
#include "features/duel/Duel.h"
#include "features/duel/Matching.h"
#include "net/messages/pt_23.h"

inline constexpr EventName<> ON_PVP_MATCHING_STATE_CHANGED{"ON_PVP_MATCHING_STATE_CHANGED"};

// The ladder of positions: the server finds somebody as good, perhaps of another server, and both fight. Nobody has to
// be there for it: then it is a copy of him, which this client lets fight.
class PvpController {
public:
	void start();

	void query_ui();
	void start_matching(int reward_factor); // 1 to 3
	void stop_matching();
	void buy_fight_times();

	const SCMD23100 &selfInfo() const { return info; } // during a fight and until town still as before it
	const DATA_PVP_DEFENDER &defenderInfo() const { return match.defender; }
	MatchingStateType::Value matching_state() const { return state; }

private:
	void change(MatchingStateType::Value to);
	void listenToFight();

	SCMD23100 info;
	SCMD23103 match; // kept, since the player may be let in again
	DuelTime time;
	MatchingStateType::Value state = MatchingStateType::init;
	Subscription cut; // without a line nobody is looked for
	bool is_extra_reward_timeslot = false;
};
