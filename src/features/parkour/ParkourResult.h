#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

// The distance and the rewards of a run. Opens when the server has confirmed the result; closing it leads back to town.
class ParkourResult : public Screen<ParkourResult> {
public:
	static constexpr const char *NAME = "ParkourResult";

	ParkourResult(int score, int dist, RewardItems award) : score(score), dist(dist), award(std::move(award)) {}
	std::vector<int> onPullData() override;
	void initUI() override;
	void hideCompletely() override;

private:
	const int score, dist;
	const RewardItems award;
};
