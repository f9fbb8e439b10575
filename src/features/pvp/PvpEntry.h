#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

class Matching;
struct DATA_PVP_REPORT;

// Matchmaking for the ladder: the player is on the left of the lamp, his opponent on the right.
class PvpEntry : public Screen<PvpEntry> {
public:
	static constexpr const char *NAME = "PvpEntry";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override; // leaving the screen would end the matchmaking

private:
	void setUpButtons();
	void createReportList();
	void setLabel(const char *name, const std::string &labelText) const;
	static void showPower(Node &parent, int64_t power);
	void showMatchingState();
	void toggleMatching();
	static void startMatching(int newRewardFactor);
	void selectRewardFactor(int newRewardFactor);
	void setStatsVisible(bool visible);
	void showNextPositionReward();
	void askToBuyFights();

	// For the next fight: 1, 2 or 3 times the rewards. Handlers and fields for the factors 2 and 3 are named "five" and
	// "ten".
	int rewardFactor = 1;
	Matching *opponent = nullptr;
};

// The rewards for reaching the next position on the ladder.
class PvpPositionRewardUI : public Screen<PvpPositionRewardUI> {
public:
	static constexpr const char *NAME = "PvpPositionRewardUI";
	explicit PvpPositionRewardUI(RewardItems rewards) : rewards(std::move(rewards)) {}
	void initUI() override;

private:
	const RewardItems rewards;
};

// The rules of the ladder.
class PvpIntroductionUI : public Screen<PvpIntroductionUI> {
public:
	static constexpr const char *NAME = "PvpIntroductionUI";
	void initUI() override;
};

int getWinRate(int wonFights, int allFights); // in percent, rounded up
std::string formatReportAge(const DATA_PVP_REPORT &report, int now); // such as "12分钟" (12 minutes)
