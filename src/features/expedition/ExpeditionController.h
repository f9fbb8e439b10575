#pragma once
#include "core/Event.h"
#include "net/messages/pt_12.h"
#include <map>
#include <optional>

// A box was opened: of this barrier, with this in it.
inline constexpr EventName<int, const std::vector<DATA_REWARD_ITEM> &> ON_EXPEDITION_BOX_REWARD_TAKEN{
	"ON_EXPEDITION_BOX_REWARD_TAKEN"};

// The generals' way from barrier to barrier. The server keeps what every fight has cost both sides, until the player
// begins anew.
class ExpeditionController {
public:
	void start();

	void query_info();
	void reset();
	void sweep();
	void challenge(int barrier, const std::vector<int> &generals); // by their rows, in the order of the team
	void take_barrier_reward(int barrier);

	int get_reset_times() const { return info.reset_times; } // left
	int get_max_sweep_barrier() const { return info.max_sweep_barrier; } // 0 when there is nothing to sweep
	const std::vector<int> &getDefaultAttackers() const { return info.default_attackers; }
	int getCurrentBarrier() const; // the next to be attacked; one past the last when all are passed
	const DATA_EXPEDITION_BARRIER_INFO &get_barrier_info(int barrier) const; // one that isn't listed isn't passed
	// What they have left: full for a defender whom the server doesn't list, nothing for such a general.
	int64_t get_barrier_mon_hp(int barrier, int monster) const;
	int64_t get_general_hp(int general) const;

private:
	SCMD12580 info;
	std::optional<SCMD12582> accepted; // until the fight's scene comes
	Subscription entry;
};

ExpeditionController &expedition(); // of this run
