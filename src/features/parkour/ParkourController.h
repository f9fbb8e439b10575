#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"
#include "scene/SceneFeature.h"

struct ParkourScoreRow;
struct TrialDungeonRow;

// The runner: a mount at full gallop, and what lies in its way. A run costs a token, and each revival more than the one
// before.
class ParkourController : public SceneFeature {
public:
	static constexpr int NO_REVIVAL = -1;
	struct Level {
		int level = 0;
		const std::vector<ParkourScoreRow> *awardCfg = nullptr; // its chests, the highest first; null for none
		const TrialDungeonRow *trial = nullptr; // of which the run is a part; null for none
	};

	void start();

	void query_info();
	void enter(int level, const TrialDungeonRow *trial = nullptr); // the server lets him into its scene
	void reborn();
	void finish_barrier(int score, int distance);
	void buy_token();
	void clean_cd();
	void leave(); // for town, wherever the run stands

	const std::optional<SCMD12529> &getParkourInfo() const { return info; }
	const TimeLeft &cooldown() const { return rest; }
	int getHighestScore() const { return highest; } // of the player, on the level that he entered last
	const std::optional<Level> &getRequestedLevelInfo() const { return requested; }
	int getRebornCost() const; // of the next revival, or NO_REVIVAL

	// As the mode of its roads
	void strengthen(MainRole &hero) override;

private:
	void hearOfRuns();
	void hearOfPurchases();

	std::optional<SCMD12529> info;
	TimeLeft rest;
	std::optional<Level> requested;
	int highest = 0, key = 0, revivals = 0;
};
