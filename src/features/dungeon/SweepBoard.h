#pragma once
#include "engine/Timers.h"
#include "ui/RewardText.h"
#include "ui/widgets/List.h"
#include <map>

// What every screen of sweeps shows while the runs come in: the goods, dark until one of them has come, and what all
// runs have brought together. The layout needs nodeRewardShow, nodeTotalGet with ttfExp, ttfExpier, ttfCoin and the
// guild's shares ttfExpAdd ..., ttfState, nodeSweeping with ttfSweepingTip, and nodeUnsweeping.
class SweepBoard {
public:
	using Sums = std::map<int, RewardItem>; // by goods, or by the type of what is none
	static void add(Sums &all, const RewardItem &item); // that a run has brought

	SweepBoard(Layout &form, int columns);

	std::function<void(ListItem &cell, const RewardItem &item)> note; // what else a cell tells
	void fill(std::vector<RewardItem> goods); // none has come yet
	void showSweeping(bool on);
	bool showsSweeping() const { return sweeps.running(); }
	void gained(const RewardItem &item, const Sums &all); // its number rises from the goods
	void showTotals(const Sums &all);

private:
	void render(ListItem &cell, const RewardItem &item) const;
	static void rise(ListItem &cell, int num);

	Layout &form;
	List<RewardItem> &goods;
	int dots = 0;
	Timer sweeps;
};
