#pragma once
#include "config/Notations.h"

struct ParkourScoreRow;

// The rules of a run. Power drains over time; obstacles cost power, and some finds restore it. Points open chests. The
// run is over when the power is used up or all chests are open.
class ParkourRun {
public:
	struct Chest {
		int score = 0; // points that open it
		std::vector<RewardEntry> reward;
		bool achieved = false;
	};
	// The chests as the table has them, the highest first; null for a course without chests.
	ParkourRun(double powerLimit, const std::vector<ParkourScoreRow> *chests);

	void advance(double dt, double groundSpeed);
	// Changes the power by this amount. While losses are blocked, only forced ones count, such as the constant drain.
	void powerChange(double amount, bool isForced = false);
	void blockPowerLoss(double until) { lossBlockedUntil = until; } // `until` is a time of the game clock
	void addScore(int points);
	void restorePower() { power = powerLimit; }

	double getPower() const { return power; }
	double getPowerLimit() const { return powerLimit; }
	bool isPowerLossBlocked() const;
	int getScore() const { return score; }
	int getHighestRewardScore() const { return highestRewardScore; }
	double getDistance() const { return distance; }
	bool isHighestRewardReached() const { return score >= highestRewardScore; }
	bool isOver() const { return power == 0 || isHighestRewardReached(); }
	const std::vector<Chest> &getChests() const { return chests; } // the lowest first
	std::vector<RewardEntry> getRewards() const; // the rewards of all open chests

private:
	std::vector<Chest> chests;
	const double powerLimit;
	double power, lossBlockedUntil = -1, distance = 0;
	int score = 0, highestRewardScore;
};
