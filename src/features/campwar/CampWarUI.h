#pragma once
#include "features/campwar/CampWarRules.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class Graph;

// The commander's tent: a page for each vein, one for what the scouts have found or a robbery has brought, and the main
// one, from which digging and searching begin. Its curtain opens, and shuts while the scouts are away.
class CampWarUI : public Screen<CampWarUI> {
public:
	static constexpr const char *NAME = "CampWarUI";

	explicit CampWarUI(const ScreenArg &arg = {}) : turnsToRob(arg.number == CampWarPage::rob) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;

private:
	void listen();
	void turnTo(std::initializer_list<CampWarPage::Kind> kinds, int vein = 0); // 0 for any
	const CampWarPage *page() const; // the one that shows
	void pageTurned();
	void showTurning();
	void showCards();
	void showCardTip(bool on);

	void renderPage(ListItem &cell, const CampWarPage &page);
	void renderMain(Layout &form);
	void renderExploit(Layout &form, int resource);
	void renderTarget(Layout &form);
	void renderRewards(Layout &form, const CampWarPage &page);
	void bindSearch(Layout &form);

	void search();
	void lookForTarget(double since);
	void scoutsAreBack(int result);
	void rob() const;
	void carryHome(const RewardItems &taken, const CampWarPage &from);
	void moveCurtain(const std::string &movement, std::function<void()> then);
	void close();

	bool turnsToRob;
	bool closing = false;
	std::optional<int> found; // what came of the search
	List<CampWarPage> *pages = nullptr;
	std::weak_ptr<Node> lens; // while the scouts are away
};
