#pragma once
#include "features/weapon/StoneDrawPanel.h"
#include "features/weapon/WeaponSlots.h"
#include "ui/CombatPower.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// The screen of the hero's weapon, with tabs for strengthening, forging, and drawing stones. Beside them, it lists the
// stones in the weapon. No button opens this screen yet.
class WeaponUI : public Screen<WeaponUI> {
public:
	static constexpr const char *NAME = "WeaponUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

	void update_on_scmd15042(const WeaponStoneDrawn &reply); // A stone was drawn, or the server has refused it.
	static void switch_to_draw_page();

private:
	void initButtons();
	void initTabs();
	void createStoneLists();
	void showWeaponFigures();
	void onTabChanged(int tab);
	void refreshLoadStone();
	void update_power();
	void showMoney();

	Tab tabs;
	List<WeaponSlot> *slots = nullptr;
	List<AttrValue> *bonusList = nullptr; // of all stones in the weapon
	std::optional<StoneDrawPanel> draws;
};
