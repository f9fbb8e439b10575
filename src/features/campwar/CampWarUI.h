#pragma once
#include "features/campwar/CampWarRules.h"
#include "features/campwar/CommandCards.h"
#include "features/campwar/TargetSearch.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The screen of the camp war. It has a page for each vein, one for the target or the loot of a robbery, and the main
// page, where mining and searching begin. CampWarPages fills the pages.
class CampWarUI : public Screen<CampWarUI> {
public:
	static constexpr const char *NAME = "CampWarUI";

	explicit CampWarUI(const ScreenArg &arg = {}) : startsAtRobbery(arg.number == CampWarPage::rob) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;

private:
	void initPages();
	void initCurtain();
	void initButtons();
	void subscribeToEvents();

	const CampWarPage *currentPage() const; // the visible page; null if there is none
	bool isNight() const; // while the page of a target is visible
	void turnToVein(int resource);
	void turnToRobbery(); // to the page of the target or of the loot
	void turnToPage(const std::function<bool(const CampWarPage &)> &isWanted);

	void onPageTurned();
	void showPageControls();
	void showBackground();
	void showLogButton();

	void askToSearch();
	void onSearchReply(int result);
	void onSearchFinished(int result);
	void onRewardsTaken(const RewardItems &rewards, const CampWarPage &rewardPage);
	void closeWithCurtain();

	bool startsAtRobbery; // whether the first refresh turns to the robbery
	bool isClosing = false;
	List<CampWarPage> *pages = nullptr;
	std::unique_ptr<CampWarCurtain> curtain;
	std::unique_ptr<TargetSearch> search;
	std::optional<CommandCards> cards;
};
