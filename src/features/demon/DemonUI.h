#pragma once
#include "features/demon/DemonMeritPage.h"
#include "features/demon/DemonPage.h"
#include "features/demon/DemonRankPages.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// The screen of the demon hunt. It has tabs for the demons, the rewards for today's merit, the ranking, and the rewards
// for its places. Here the player also buys hero cards and spends them on a fight.
class DemonUI : public Screen<DemonUI> {
public:
	static constexpr const char *NAME = "DemonUI";
	enum TabNumber { DEMONS = 1, MERIT, RANKS, REWARDS };

	// arg.number: a tab, ignored if the screen is already open; arg.record: a DemonFightResult to show
	static void showDlg(const ScreenArg &arg = {});
	explicit DemonUI(const ScreenArg &arg) : arg(arg) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void finishAnimation() override;
	void resizeStage() override;
	void destroy(bool keepTextures) override;

private:
	void initTabs();
	void initHeroCards();
	void initFight();
	void initRewardButtons();
	void onTabChanged(int tab);

	void showHeroCards();
	void askToBuyCard();
	void requestFight(int cardsToSpend);
	void takeFinderReward();

	const ScreenArg arg;
	Tab tabs;
	std::unique_ptr<DemonPage> demons;
	std::unique_ptr<DemonMeritPage> merit;
	std::unique_ptr<DemonRankPages> ranks;
};
