#pragma once
#include "engine/Timers.h"
#include "ui/RewardText.h"
#include "ui/widgets/List.h"
#include <map>

// The part of a sweep screen that shows the rewards: all possible goods, which are dark until the player gains some of
// them, and the totals of all runs. The layout needs nodeRewardShow, nodeTotalGet with ttfExp, ttfExpier, ttfCoin and
// the guild's bonuses ttfExpAdd ..., ttfState, nodeSweeping with ttfSweepingTip, and nodeUnsweeping.
class SweepBoard {
public:
	using Sums = std::map<int, RewardItem>; // by goods id; currencies by reward type
	static void addToSums(Sums &sums, const RewardItem &item);

	SweepBoard(Layout &form, int columns);

	// Called for each cell, so that a screen can add details of its own.
	std::function<void(ListItem &cell, const RewardItem &item)> addDetails;
	void showPossibleGoods(std::vector<RewardItem> possibleGoods); // all of them start dark
	void showSweeping(bool isSweeping);
	bool isShowingSweep() const { return dotTimer.isRunning(); }
	void onItemGained(const RewardItem &item, const Sums &sums); // updates the item's cell; the gained number floats up
	void showTotals(const Sums &sums);

private:
	void renderGoods(ListItem &cell, const RewardItem &item) const;
	static void showGainedNumber(ListItem &cell, int count);

	Layout &form;
	List<RewardItem> &goods;
	int dots = 0; // after the text "sweeping"
	Timer dotTimer; // runs as long as the board shows a sweep
};
