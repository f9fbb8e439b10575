#pragma once
#include "core/Event.h"
#include "features/duel/Duel.h"
#include "features/duel/Matching.h"
#include "net/messages/pt_23.h"

inline constexpr EventName<> ON_PVP_MATCHING_STATE_CHANGED{"ON_PVP_MATCHING_STATE_CHANGED"};

// Matched duels for positions on a ladder. The server finds an equally good opponent, perhaps from another server. If
// nobody is available, the player meets a copy of another player, which this client controls.
class PvpController {
public:
	void start();

	void query_ui();
	void start_matching(int reward_factor); // 1 to 3
	void stop_matching();
	void buy_fight_times();

	// Not updated during a fight, only when the player is back in town.
	const MatchedDuelState &selfInfo() const { return info; }
	const DATA_PVP_DEFENDER &defenderInfo() const { return match.defender; }
	MatchingStateType::Value matching_state() const { return state; }

private:
	void setMatchingState(MatchingStateType::Value newState); // triggers ON_PVP_MATCHING_STATE_CHANGED
	void subscribeToMatching();
	void onFightsBought(const MatchedDuelBought &reply);
	void subscribeToFight();

	MatchedDuelState info;
	MatchedDuelOpponentFound match; // kept, since the player may enter the fight's scene again
	DuelTime time;
	MatchingStateType::Value state = MatchingStateType::init;
	Subscription disconnectSubscription; // a lost connection ends the matchmaking
	bool is_extra_reward_timeslot = false;
};
