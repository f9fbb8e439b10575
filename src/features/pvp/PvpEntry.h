#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

class Matching;
struct DATA_PVP_REPORT;

// Where the player looks for an opponent of the ladder: himself at the left of the lamp, whoever comes at the right.
class PvpEntry : public Screen<PvpEntry> {
public:
	static constexpr const char *NAME = "PvpEntry";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override; // else he would no longer be looked for

private:
	static void showPower(Node &place, int64_t power);
	void showMatching();
	void toggleMatching();
	static void startMatching(int reward_factor);
	void choose(int reward_factor);
	void showPanel(bool on);
	void showPositionReward();
	void buyFightTimes();

	int factor = 1; // of what the next fight brings
	Matching *opponent = nullptr;
};

// What the next position brings.
class PvpPositionRewardUI : public Screen<PvpPositionRewardUI> {
public:
	static constexpr const char *NAME = "PvpPositionRewardUI";
	explicit PvpPositionRewardUI(RewardItems rewards) : rewards(std::move(rewards)) {}
	void initUI() override;

private:
	const RewardItems rewards;
};

// The rules, on a board by the road.
class PvpIntroductionUI : public Screen<PvpIntroductionUI> {
public:
	static constexpr const char *NAME = "PvpIntroductionUI";
	void initUI() override;
};

int winRate(int won, int fought); // in percent, rounded up
std::string ageOf(const DATA_PVP_REPORT &report, int now); // "12分钟"
