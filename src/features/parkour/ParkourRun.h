#pragma once
#include "config/Notations.h"

struct ParkourScoreRow;

// A run by its rules. Its power drains, is lost and found; its score opens chests. It is over when there is no power
// left, or no chest.
class ParkourRun {
public:
	struct Chest {
		int score = 0; // that opens it
		std::vector<RewardEntry> reward;
		bool achieved = false;
	};
	// The chests as the table has them, the highest first; null for a course without any.
	ParkourRun(double powerLimit, const std::vector<ParkourScoreRow> *chests);

	void advance(double dt, double groundSpeed);
	// What is lost doesn't count while a charm holds the power, unless it drains by itself.
	void powerChange(double by, bool forced = false);
	void holdPower(double until) { heldUntil = until; } // on the game clock
	void addScore(int points);
	void refresh() { power = powerLimit; } // after a fall

	double getPower() const { return power; }
	double getPowerLimit() const { return powerLimit; }
	bool isHeld() const;
	int getScore() const { return score; }
	int getHighestRewardScore() const { return highest; }
	double getDistance() const { return distance; }
	bool isHighestScoreReached() const { return score >= highest; }
	bool isOver() const { return power == 0 || isHighestScoreReached(); }
	const std::vector<Chest> &getChests() const { return chests; } // the lowest first
	std::vector<RewardEntry> gains() const; // of all that are open

private:
	std::vector<Chest> chests;
	const double powerLimit;
	double power, heldUntil = -1, distance = 0;
	int score = 0, highest;
};
