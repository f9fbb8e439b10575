#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"

struct TrialDungeonRow;
struct TrialVipWelfareRow;

// The trials: four doors that open on their days, each with harder and harder fights behind it. One leads to a run.
class TrialBarrierController {
public:
	void start();

	void query_info();
	void enter_trial_dungeon(const TrialDungeonRow &dungeon);
	void clear_cd(int trial); // asks first
	void query_onekey_info(int trial);
	void onekey_trial(int trial); // sweeps what is left of today

	const DATA_TRIAL_BARRIER_INFO &get_trial_barrier_info(int trial) const; // a closed one when it isn't known
	bool isOpen(int trial) const; // today
	TimeLeft cooldown(int trial) const;
	const SCMD12574 &get_onekey_data() const { return sweep; }
	// The last one that the player has asked for; null for none.
	const TrialDungeonRow *getCurBaseTrialDungeon() const { return current; }

private:
	void letIn(const SCMD12571 &reply);

	struct Trial {
		DATA_TRIAL_BARRIER_INFO info;
		TimeLeft cooldown;
	};
	std::map<int, Trial> trials;
	SCMD12571 admission; // kept, since the player may be let in again: his report may have gone with the line
	SCMD12574 sweep;
	const TrialDungeonRow *current = nullptr;
};

// In gold, for going on at once: trials and runs count alike.
int priceOfRest(const TimeLeft &rest);
// What a privilege of the player's adds to a trial; null while he hasn't got it.
const TrialVipWelfareRow *trialPrivilege(int trial);
