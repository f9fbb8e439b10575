#pragma once
#include "core/Event.h"
#include "ui/RewardText.h"
#include <map>

struct SCMD12505;

// The current sweep: the player repeats a barrier several times without a fight. The server reports each run.
class CampaignSweep {
public:
	void start();

	void startSweepInfo(); // requests the number of sweep tickets
	int getSweepToolsNum() const { return tickets; }

	void startSweep(int barrier, int times, bool drawCards);
	void cancelSweep();
	bool isSweeping() const { return sweeping; }
	int getSweptBarrier() const { return sweptBarrier; } // 0 if the client has been restarted since the sweep began
	int getSweepRemainTimes() const { return runsLeft; }
	// Rewards of the current sweep, by goods id, or by type for currencies.
	const std::map<int, RewardItem> &getSweepRewardInfo() const { return totalRewards; }
	void clearSweepReward() { totalRewards.clear(); }

private:
	void onRunEnded(const SCMD12505 &run);
	void endSweep();

	bool sweeping = false;
	int sweptBarrier = 0, runsLeft = 0, tickets = 0;
	int previousBarrier = 0; // its sweep may still be running if the server refuses to start another one
	std::map<int, RewardItem> totalRewards;
	Subscription disconnectSubscription;
};

inline constexpr EventName<> ON_DUNGEON_SWEEP_SUC{"ON_DUNGEON_SWEEP_SUC"};
inline constexpr EventName<> ON_CANCEL_DUNGEON_SWEEP_SUC{"ON_CANCEL_DUNGEON_SWEEP_SUC"};
// A run of the sweep has ended: its goods, summed by id, and all its rewards.
inline constexpr EventName<const std::map<int, RewardItem> &, const RewardItems &> ON_SWEEP_REWARD_UPDATE{
	"ON_SWEEP_REWARD_UPDATE"};
