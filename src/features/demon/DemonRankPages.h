#pragma once
#include "net/messages/pt_13.h"
#include "ui/widgets/List.h"

class DialogUI;

// The third and the fourth tab of DemonUI: the ranking by merit of today or yesterday, and the rewards for its places.
class DemonRankPages {
public:
	enum class Day { today, yesterday };

	explicit DemonRankPages(const DialogUI &screen);

	void refresh();
	void selectDay(Day day);
	void turnRankingToStart() { ranking.set_page(1); }
	void turnRewardsToStart() { rewards.set_page(1); }

private:
	const DialogUI &screen;
	List<DATA_RANK_PLAYER> &ranking;
	List<DATA_DEMON_RANK_REWARD> &rewards;
	Day shownDay = Day::today;
};
