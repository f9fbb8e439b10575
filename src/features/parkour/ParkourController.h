#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"
#include "scene/SceneFeature.h"

struct ParkourScoreRow;
struct TrialDungeonRow;

// The runner: the mount gallops along a road with obstacles and coins. A run costs a token. Each revival costs more
// than the one before.
class ParkourController : public SceneFeature {
public:
	struct Level {
		int level = 0;
		// The level's chests, the highest score first; null for none.
		const std::vector<ParkourScoreRow> *awardCfg = nullptr;
		const TrialDungeonRow *trial = nullptr; // the trial that the run belongs to; null for none
	};

	void start();

	void query_info();
	void enter(int level, const TrialDungeonRow *trial = nullptr);
	void reborn();
	void finish_barrier(int score, int distance);
	void buy_token();
	void clean_cd();
	void leave(); // returns to town, whatever the state of the run

	const std::optional<RunnerState> &getParkourInfo() const { return info; }
	const TimeLeft &getCooldown() const { return cooldown; }
	int getHighestScore() const { return highestScore; } // the player's best score on the level that he entered last
	const std::optional<Level> &getRequestedLevelInfo() const { return requestedLevel; }
	std::optional<int> getRebornCost() const; // the price of the next revival; empty if there is none

	void adjustHeroAttributes(MainRole &hero) override;

private:
	void subscribeToRuns();
	void subscribeToPurchases();

	std::optional<RunnerState> info;
	TimeLeft cooldown;
	std::optional<Level> requestedLevel;
	int highestScore = 0, key = 0, revivalCount = 0;
};
