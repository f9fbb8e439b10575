#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"

struct TrialDungeonRow;
struct TrialVipWelfareRow;

// The trials: four gates that open on certain days, each with fights of rising difficulty. One leads to runner games.
class TrialBarrierController {
public:
	void start();

	void query_info();
	void enter_trial_dungeon(const TrialDungeonRow &dungeon);
	void clear_cd(int trial); // asks whether the player pays gold to end the cooldown
	void query_onekey_info(int trial);
	void onekey_trial(int trial); // sweeps with all attempts that are left today

	// a closed trial if the server hasn't sent it
	const DATA_TRIAL_BARRIER_INFO &get_trial_barrier_info(int trial) const;
	bool isOpen(int trial) const; // Trials are only open on certain days.
	TimeLeft getCooldown(int trial) const;
	const TrialSweepPrice &get_onekey_data() const { return sweepInfo; }
	// The last fight or runner game that the player has asked to enter; null for none.
	const TrialDungeonRow *getCurBaseTrialDungeon() const { return currentDungeon; }

private:
	void onEnterReply(const TrialDungeonEntered &reply);

	struct Trial {
		DATA_TRIAL_BARRIER_INFO info;
		TimeLeft cooldown;
	};
	std::map<int, Trial> trials;
	TrialDungeonEntered enterReply; // kept for a reconnect, when the fight's result may have been lost
	TrialSweepPrice sweepInfo;
	const TrialDungeonRow *currentDungeon = nullptr;
};

// The price in gold for skipping a cooldown, of trials and of runner games.
int getCooldownPrice(const TimeLeft &cooldown);
// Kinds of VIP bonuses, in TrialVipWelfareRow::type.
namespace TrialBonusType {
enum : int { higherAmount = 1, extraRewards = 2 };
}
// The VIP bonus of a trial; null if the player's VIP level is too low.
const TrialVipWelfareRow *getTrialVipBonus(int trial);
