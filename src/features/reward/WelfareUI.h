#pragma once
#include "features/recharge/VipPages.h"
#include "features/reward/RewardController.h"
#include "features/reward/SignInPage.h"
#include "features/reward/WelfarePages.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// Passed as the argument when the screen opens by itself, on the player's first arrival in town. After this screen
// has closed, the screen of events opens.
struct FirstArrival {};

// Welfare: a tab for each kind of gift. A tab disappears once the player has taken a gift from each of its rows.
class WelfareUI : public Screen<WelfareUI> {
public:
	static constexpr const char *NAME = "WelfareUI";
	explicit WelfareUI(const ScreenArg &arg = {}); // `number` is a RewardController::Page
	static void showDlg(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	Node *findTutorialTarget(const std::string &target) override;

private:
	void createPages();
	void subscribeToMessages();
	void setUpButtons();
	void selectTabWithGift();
	void createTabs();
	void hideFinishedTabs();
	void onTabSelected();
	void requestRewardStatesIfOutdated();
	int countClaimableGifts(RewardController::Page page) const;
	void showBadges();
	void turnToHighestVipGift();

	bool opensEvents;
	bool keepsTab = false; // stay on the current tab when the requested lists arrive
	bool isSelectingTab = false; // true while the screen itself changes the tab
	Tab tabs;
	std::unique_ptr<OnlinePage> online;
	std::unique_ptr<LoginPage> logins;
	std::unique_ptr<LevelPage> levels;
	std::unique_ptr<VipPages> vips;
	std::unique_ptr<SignInPage> week;
};
