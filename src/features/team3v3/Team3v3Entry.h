#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct Team3v3PositionRow;

// The hall of the battle for two flags: the player's badge on the flag of the place, the ranks ahead of him, and three
// ways into a fight.
class Team3v3Entry : public Screen<Team3v3Entry> {
public:
	static constexpr const char *NAME = "Team3v3Entry";
	static void showDlg(); // as soon as its field is here

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showPosition(const Team3v3PositionRow &own);
	void startGoldenMatch();
};

// The best of the battles for flags.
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

// What a rank brings each week. Its badge lies on a cushion.
class Team3v3PositionRewardUI : public Screen<Team3v3PositionRewardUI> {
public:
	static constexpr const char *NAME = "Team3v3PositionRewardUI";
	explicit Team3v3PositionRewardUI(int level) : level(level) {}
	void initUI() override;

private:
	const int level;
};

// The rules, with the field on a scroll.
class Team3v3IntroductionUI : public Screen<Team3v3IntroductionUI> {
public:
	static constexpr const char *NAME = "Team3v3IntroductionUI";
};

std::string timeToReward(double seconds); // "2天5小时", or the clock of the last day
