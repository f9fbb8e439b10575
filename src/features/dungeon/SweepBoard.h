#pragma once
#include "engine/Timers.h"
#include "ui/RewardText.h"
#include "ui/widgets/List.h"
#include <map>

// The rewards on every sweep screen: the possible goods, dark until the first one arrives, and the totals of all runs.
// The layout needs nodeRewardShow, nodeTotalGet with ttfExp, ttfExpier, ttfCoin and the guild's shares ttfExpAdd ...,
// ttfState, nodeSweeping with ttfSweepingTip, and nodeUnsweeping.
class SweepBoard {
public:
	using Sums = std::map<int, RewardItem>; // by goods id, or by type if it isn't goods
	static void add(Sums &all, const RewardItem &item);

	SweepBoard(Layout &form, int columns);

	std::function<void(ListItem &cell, const RewardItem &item)> note; // adds further details to a cell
	void fill(std::vector<RewardItem> goods); // shows the possible goods, of which none has arrived yet
	void showSweeping(bool on);
	bool showsSweeping() const { return sweeps.running(); }
	void gained(const RewardItem &item, const Sums &all); // the new number floats up from its cell
	void showTotals(const Sums &all);

private:
	void render(ListItem &cell, const RewardItem &item) const;
	static void rise(ListItem &cell, int num);

	Layout &form;
	List<RewardItem> &goods;
	int dots = 0;
	Timer sweeps;
};
