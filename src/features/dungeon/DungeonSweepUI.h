#pragma once
#include "features/dungeon/SweepBoard.h"
#include "ui/Screen.h"

struct BarrierRow;

// Sweeps a barrier: repeats it several times without a fight, and shows the rewards as they arrive.
class DungeonSweepUI : public Screen<DungeonSweepUI> {
public:
	static constexpr const char *NAME = "DungeonSweepUI";

	// `arg.number` is the barrier, `arg.record` a SerieWish with the goods that the player needs.
	static void showDlg(const ScreenArg &arg);
	explicit DungeonSweepUI(const ScreenArg &arg); // the barrier must exist, which showDlg() has checked

	std::vector<int> onPullData() override;
	void initUI() override;
	Node *findTutorialTarget(const std::string &what) override; // returns the back button once all runs are over

private:
	void connectButtons();
	void createBoard();
	void subscribeToSweep();
	void showCardOption();
	void showStaminaAndTickets();
	void showNeededCount(ListItem &cell, const RewardItem &item) const;

	void selectSweepCount(int newTimes, int minVip = 0);
	void startOrStopSweep();
	void startSweep();
	void stopSweep();
	void showSweepState();
	void onRunEnded(const std::map<int, RewardItem> &goods, const RewardItems &rewards);
	void goBack();

	const BarrierRow &barrier;
	const int needGoods; // the goods that the player is looking for; 0 for none
	int needNum; // how many of them are still missing
	std::unique_ptr<SweepBoard> board;
	int times = 1; // number of runs of the next sweep
	bool drawsCards = true;
	bool hasSweepFinished = false; // all runs of a sweep have ended since this screen was opened
};
