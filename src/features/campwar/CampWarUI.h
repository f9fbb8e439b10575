#pragma once
#include "features/campwar/CampWarRules.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class Graph;

// The screen of the camp war. It has a page for each vein, one for the target or the loot of a robbery, and the main
// page, where mining and searching begin. A curtain covers the pages during a search.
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
	void turnTo(std::initializer_list<CampWarPage::Kind> kinds, int vein = 0); // vein: resource id, or 0 for any
	const CampWarPage *page() const; // the visible page; null if there is none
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
	std::optional<int> found; // result code of the search, once it has arrived
	List<CampWarPage> *pages = nullptr;
	std::weak_ptr<Node> lens; // the magnifying glass shown during a search
};
