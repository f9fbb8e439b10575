#pragma once
#include "features/demon/DemonController.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

struct DemonContributionRow;

// The screen of the demon hunt. It has tabs for the demons, the rewards for today's merit, the ranking, and the rewards
// for its places.
class DemonUI : public Screen<DemonUI> {
public:
	static constexpr const char *NAME = "DemonUI";
	enum TabNumber { DEMONS = 1, MERIT, RANKS, REWARDS };

	static void showDlg(const ScreenArg &arg = {}); // arg.number: a tab; arg.record: a DemonFightResult
	explicit DemonUI(const ScreenArg &arg) : arg(arg) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;

private:
	void initDemons();
	void initMerit();
	void initRanks();
	void onTabChanged(int tab);
	void turnToFirstReadyReward();

	void showDemons();
	void selectDemon(const Demon &demon);
	void showDemonFigure(const Demon &demon);
	void showFinderReward(const Demon &demon);
	void showCurrentFighter();
	void showHeroCards();
	void askToBuyCard();
	void requestFight(int cardsToSpend);

	void showMerit();
	void showRanks();

	const ScreenArg arg;
	Tab tabs;
	List<Demon> *demons = nullptr;
	List<DemonContributionRow> *merits = nullptr;
	List<DATA_RANK_PLAYER> *ranks = nullptr;
	List<DATA_DEMON_RANK_REWARD> *rewards = nullptr;
	ObjId selectedDemon; // 0 if the entry for calling a demon is selected
	bool showsYesterday = false;
};
