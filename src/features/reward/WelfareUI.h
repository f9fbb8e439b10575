#pragma once
#include "features/recharge/VipPages.h"
#include "features/reward/RewardController.h"
#include "features/reward/SignInPage.h"
#include "features/reward/WelfarePages.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// Passed when the screen opens by itself, the first time that the player comes to town. The events open after it.
struct FirstArrival {};

// Welfare: a tab for each kind of gift. A tab disappears once the player has taken a gift from each of its rows.
class WelfareUI : public Screen<WelfareUI> {
public:
	static constexpr const char *NAME = "WelfareUI";
	explicit WelfareUI(const ScreenArg &arg = {}); // with a RewardController::Page
	static void showDlg(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	Node *pointAt(const std::string &what) override;

private:
	void chooseTab();
	void showTabs();
	void showDueGift();
	void showBadges();
	void turnToVipGift();

	bool leadsOn;
	bool looksOn = false; // the requested lists are for the current tab, so they must not change it
	bool choosing = false; // the screen changes the tab, not the player
	Tab tabs;
	std::unique_ptr<OnlinePage> online;
	std::unique_ptr<LoginPage> logins;
	std::unique_ptr<LevelPage> levels;
	std::unique_ptr<VipPages> vips;
	std::unique_ptr<SignInPage> week;
};
