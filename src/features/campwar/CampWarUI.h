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

	explicit CampWarUI(const ScreenArg &arg = {}) : opensRobPage(arg.number == CampWarPage::rob) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;

private:
	void subscribeToEvents();
	// Turns to the page of one of these kinds. `resource` is the resource id of its vein, or 0 for any vein.
	void turnToPage(std::initializer_list<CampWarPage::Kind> kinds, int resource = 0);
	const CampWarPage *currentPage() const; // the visible page; null if there is none
	bool isNight() const; // while the page of a target is visible
	void onPageTurned();
	void showPageControls();
	void showCommandCards();
	void setCardTipVisible(bool visible);

	void renderPage(ListItem &cell, const CampWarPage &page);
	void renderMainPage(Layout &form);
	void renderVeinPage(Layout &form, int resource);
	void renderTargetPage(Layout &form);
	void renderRewardPage(Layout &form, const CampWarPage &page);
	void initSearchButton(Layout &form);

	void askToSearch();
	void waitForSearchResult(double secondsWaited);
	void addSearchEffect();
	void onSearchFinished(int result);
	void askToRob() const;
	void onRewardsTaken(const RewardItems &rewards, const CampWarPage &rewardPage);
	void moveCurtain(const std::string &movement, std::function<void()> onDone);
	void closeWithCurtain();

	bool opensRobPage;
	bool closing = false;
	std::optional<int> searchResult; // result code of the search, once it has arrived
	List<CampWarPage> *pages = nullptr;
	std::weak_ptr<Node> searchEffect; // the magnifying glass shown during a search
};
