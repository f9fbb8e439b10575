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
	void challenge(int barrier, const std::vector<int> &generals); // generals: ids of their table rows, by slot
	void take_barrier_reward(int barrier);

	int get_reset_times() const { return info.reset_times; } // remaining resets
	int get_max_sweep_barrier() const { return info.max_sweep_barrier; } // 0 when there is nothing to sweep
	const std::vector<int> &getDefaultAttackers() const { return info.default_attackers; }
	int getCurrentBarrier() const; // the next to be attacked; one past the last when all are passed
	// Returns an empty record if the server doesn't list the barrier, which means that the barrier isn't passed.
	const DATA_EXPEDITION_BARRIER_INFO &get_barrier_info(int barrier) const;
	// Return the remaining life. If the server doesn't list the fighter, a defender has full life, and a general none.
	int64_t get_barrier_mon_hp(int barrier, int monster) const;
	int64_t get_general_hp(int general) const;

private:
	void subscribeToReplies();

	ExpeditionProgress info;
	std::optional<ExpeditionBarrierChallenged> accepted; // the next fight, until its scene is entered
	Subscription sceneEntries;
};

ExpeditionController &expedition(); // short for the<ExpeditionController>()
