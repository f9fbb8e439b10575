#pragma once
#include "features/weapon/LoadedStonesPanel.h"
#include "features/weapon/StoneDrawPanel.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// The screen of the hero's weapon, with the stones in it beside three tabs. The tabs for strengthening and forging only
// show values, so functions fill them (WeaponSteps). The tab for drawing stones can draw a whole series, and is an
// object. No button opens this screen yet.
class WeaponUI : public Screen<WeaponUI> {
public:
	static constexpr const char *NAME = "WeaponUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

	static void switch_to_draw_page();

private:
	void initButtons();
	void initTabs();
	void subscribeToChanges();
	void showWeaponFigures();
	void onTabChanged(int tab);
	void update_on_scmd15042(const WeaponStoneDrawn &reply); // A stone was drawn, or the server has refused it.
	void update_power();
	void showMoney();

	Tab tabs;
	std::optional<LoadedStonesPanel> loadedStones;
	std::optional<StoneDrawPanel> draws;
};
