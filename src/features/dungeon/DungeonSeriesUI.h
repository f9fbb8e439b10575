#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct BarrierRow;
struct BarrierSeriesRow;

// The series of barriers to show. Optionally also the barrier and the goods that the player is looking for.
struct SerieWish {
	int serie = 0, barrier = 0;
	int needGoods = 0, needNum = 0;
};

// The barriers of a series, with the cost and rewards of the selected one, and the button to enter it.
class DungeonSeriesUI : public Screen<DungeonSeriesUI> {
public:
	static constexpr const char *NAME = "DungeonSeriesUI";

	explicit DungeonSeriesUI(const SerieWish &wish);

	void initUI() override;
	void finishAnimation() override;
	Node *findTutorialTarget(const std::string &what) override;

private:
	void showSerie();
	void showGoldAndPower();
	void renderBarrier(ListItem &cell, int barrier);
	void select(int barrier);
	void selectTargetOrNewestBarrier();
	void showSweepTip(const BarrierRow &row, int stars);
	void openSweep();

	const SerieWish wish;
	const int neededGoodsAtFirst; // how many of `wish.needGoods` the player had when this screen opened
	const BarrierSeriesRow *serie = nullptr;
	List<int> *barriers = nullptr;
	int selected = 0;
	bool serieRewardReady = false, sweepTip = false;
};
