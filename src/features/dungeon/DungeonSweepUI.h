#pragma once
#include "features/dungeon/Campaign.h"
#include "features/dungeon/SweepBoard.h"
#include "ui/Screen.h"

struct BarrierRow;

// Plays a barrier once more, several times in a row, without a fight, and shows what that brings as it comes.
class DungeonSweepUI : public Screen<DungeonSweepUI> {
public:
	static constexpr const char *NAME = "DungeonSweepUI";

	static void showDlg(const ScreenArg &arg); // its number: the barrier; with a SerieWish also what the player lacks
	explicit DungeonSweepUI(const ScreenArg &arg);

	std::vector<int> onPullData() override;
	void initUI() override;
	Node *pointAt(const std::string &what) override; // the way back, once all runs have been swept

private:
	void tellNeed(ListItem &cell, const RewardItem &item) const;
	void choose(int times);
	void showSweeping(bool on);
	void startOrStop();
	void showStock();
	void ran(const std::map<int, RewardItem> &goods, const RewardItems &items);
	void back();

	const BarrierRow &barrier;
	const int needGoods;
	int needNum;
	std::unique_ptr<SweepBoard> board;
	int times = 1;
	bool drawsCards = true, swept = false;
};
