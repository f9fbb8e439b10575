#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct Team3v3PositionRow;

// The entry screen of the battle for two flags: the player's rank, the higher ranks, and three ways to start a fight.
class Team3v3Entry : public Screen<Team3v3Entry> {
public:
	static constexpr const char *NAME = "Team3v3Entry";
	static void showDlg(); // downloads the battlefield first if it is missing

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showRanks(const Team3v3PositionRow &ownRank);
	void startGoldenMatch();
};

class Team3v3RankUI : public Screen<Team3v3RankUI> {
public:
	static constexpr const char *NAME = "Team3v3RankUI";
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	struct Row;
	List<Row> *rows = nullptr;
};

// The weekly rewards of a rank.
class Team3v3PositionRewardUI : public Screen<Team3v3PositionRewardUI> {
public:
	static constexpr const char *NAME = "Team3v3PositionRewardUI";
	explicit Team3v3PositionRewardUI(int level) : level(level) {}
	void initUI() override;

private:
	const int level;
};

// The rules, with a picture of the battlefield.
class Team3v3IntroductionUI : public Screen<Team3v3IntroductionUI> {
public:
	static constexpr const char *NAME = "Team3v3IntroductionUI";
};

std::string formatTimeToReward(double seconds); // "2天5小时"; on the last day "05:02:01"
