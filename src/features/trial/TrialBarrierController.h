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
	bool isOpen(int trial) const; // whether the trial is open today
	TimeLeft cooldown(int trial) const;
	const SCMD12574 &get_onekey_data() const { return sweep; }
	// The last fight or runner game that the player has asked to enter; null for none.
	const TrialDungeonRow *getCurBaseTrialDungeon() const { return current; }

private:
	void letIn(const SCMD12571 &reply);

	struct Trial {
		DATA_TRIAL_BARRIER_INFO info;
		TimeLeft cooldown;
	};
	std::map<int, Trial> trials;
	SCMD12571 admission; // kept for a reconnect, when the fight's result may have been lost
	SCMD12574 sweep;
	const TrialDungeonRow *current = nullptr;
};

// The price in gold for skipping a cooldown, of trials and of runner games.
int priceOfRest(const TimeLeft &rest);
// The VIP bonus of a trial; null if the player's VIP level is too low.
const TrialVipWelfareRow *trialPrivilege(int trial);
