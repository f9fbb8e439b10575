#pragma once
#include "net/messages/pt_13.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

// The best players in the arena, by power, by level, in the ring and in the hunt for demons.
class RankUI : public Screen<RankUI> {
public:
	static constexpr const char *NAME = "RankUI";
	enum TabNumber { ARENA = 1, POWER, LEVEL, RING, DEMON }; // in the order of RankController::getRankInfo

	explicit RankUI(const ScreenArg &arg = {}) : initialTab(arg.number.value_or(ARENA)) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override { showRanks(tabs.get_cur_tab()); }

private:
	void showRanks(int tab);
	void renderPlayer(ListItem &cell, const DATA_RANK_PLAYER &player);

	const int initialTab;
	Tab tabs;
	List<DATA_RANK_PLAYER> *players = nullptr;
};
