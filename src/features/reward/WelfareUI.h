#pragma once
#include "features/recharge/VipPages.h"
#include "features/reward/RewardController.h"
#include "features/reward/SignInPage.h"
#include "features/reward/WelfarePages.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// What leads here by itself when the player comes to town for the first time: afterwards it leads on to the events.
struct FirstArrival {};

// Welfare: a tab for each kind of gift. One whose gifts are all taken has none any more.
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
	bool looksOn = false; // the lists come for the tab that he looks at, so he stays there
	bool choosing = false; // the screen, not the player
	Tab tabs;
	std::unique_ptr<OnlinePage> online;
	std::unique_ptr<LoginPage> logins;
	std::unique_ptr<LevelPage> levels;
	std::unique_ptr<VipPages> vips;
	std::unique_ptr<SignInPage> week;
};
