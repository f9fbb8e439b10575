#pragma once
#include "core/Event.h"
#include "net/messages/pt_12.h"
#include <map>
#include <optional>

// A reward box was opened. The arguments are the barrier and the rewards.
inline constexpr EventName<int, const std::vector<DATA_REWARD_ITEM> &> ON_EXPEDITION_BOX_REWARD_TAKEN{
	"ON_EXPEDITION_BOX_REWARD_TAKEN"};

// The expedition: the player's generals fight their way from barrier to barrier. The server keeps the losses of both
// sides until the player resets the expedition.
class ExpeditionController {
public:
	void start();

	void query_info();
	void reset();
	void sweep();
	void challenge(int barrier, const std::vector<int> &generals); // ids of their rows, in the order of the team
	void take_barrier_reward(int barrier);

	int get_reset_times() const { return info.reset_times; } // remaining resets
	int get_max_sweep_barrier() const { return info.max_sweep_barrier; } // 0 when there is nothing to sweep
	const std::vector<int> &getDefaultAttackers() const { return info.default_attackers; }
	int getCurrentBarrier() const; // the next to be attacked; one past the last when all are passed
	// Returns an empty record if the server doesn't list the barrier. The barrier isn't passed then.
	const DATA_EXPEDITION_BARRIER_INFO &get_barrier_info(int barrier) const;
	// The remaining life. If the server doesn't list a fighter, a defender has full life, and a general none.
	int64_t get_barrier_mon_hp(int barrier, int monster) const;
	int64_t get_general_hp(int general) const;

private:
	SCMD12580 info;
	std::optional<SCMD12582> accepted; // the fight to enter; empty again once its scene comes
	Subscription entry;
};

ExpeditionController &expedition(); // short for the<ExpeditionController>()
