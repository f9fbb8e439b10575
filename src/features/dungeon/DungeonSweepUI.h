#pragma once
#include "engine/Timers.h"
#include "features/dungeon/Campaign.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct BarrierRow;

// Plays a barrier once more, several times in a row, without a fight, and shows what that brings as it comes.
class DungeonSweepUI : public Screen<DungeonSweepUI> {
public:
	static constexpr const char *NAME = "DungeonSweepUI";

	static void showDlg(const ScreenArg &arg); // its number: the barrier; with a SerieWish also what the player lacks
	explicit DungeonSweepUI(const ScreenArg &arg);

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	void fillGoods();
	void renderGoods(ListItem &cell, const RewardItem &item);
	void choose(int times);
	void startOrStop();
	void showSweeping(bool on);
	void showStock();
	void ran(const std::map<int, RewardItem> &goods, const RewardItems &items);
	void gained(int goods, int num);
	void showTotals();
	void back();

	const BarrierRow &barrier;
	const int needGoods;
	int needNum;
	List<RewardItem> *goods = nullptr;
	int times = 1, dots = 0;
	bool drawsCards = true;
	Timer sweeps;
};
