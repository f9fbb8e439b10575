#pragma once
#include "features/demon/DemonController.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

struct DemonContributionRow;

// The hunt: demons that can be struck now, what today's merit has earned, the best hunters, and what their places
// bring.
class DemonUI : public Screen<DemonUI> {
public:
	static constexpr const char *NAME = "DemonUI";
	enum TabNumber { DEMONS = 1, MERIT, RANKS, REWARDS };

	static void showDlg(const ScreenArg &arg = {}); // its number: a tab; its record: a DemonFightResult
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
	void turnTo(int tab);

	void showDemons();
	void select(const Demon &demon);
	void showFigure(const Demon &demon);
	void showPrize(const Demon &demon);
	void showFighter();
	void showCards();
	void buyCard();
	void strike(int type);

	void showMerit();
	void showRanks();

	const ScreenArg arg;
	Tab tabs;
	List<Demon> *demons = nullptr;
	List<DemonContributionRow> *merits = nullptr;
	List<DATA_RANK_PLAYER> *ranks = nullptr;
	List<DATA_DEMON_RANK_REWARD> *rewards = nullptr;
	ObjId selected; // 0 while it is the censer
	bool ofYesterday = false;
};
