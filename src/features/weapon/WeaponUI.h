#pragma once
#include "features/weapon/WeaponSlots.h"
#include "net/PendingRequests.h"
#include "ui/CombatPower.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

struct GoodsNum;

// The screen of the hero's weapon, with tabs for strengthening, forging, and drawing stones.
class WeaponUI : public Screen<WeaponUI> {
public:
	static constexpr const char *NAME = "WeaponUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

	void update_on_scmd15042(const WeaponStoneDrawn &reply);
	static void switch_to_draw_page();

private:
	void createLists();
	void initTabs();
	void showWeaponFigures();
	void onTabChanged(int tab);
	void refreshLoadStone();
	void update_power();
	void updateStrengthenInfo();
	void updateForgeInfo();
	void showForgeMaterials(const std::vector<GoodsNum> &materials);
	void updateDrawStoneInfo();
	void showMoney();
	void renderFoundStone(ListItem &cell, int goodsId);
	void drawStone(bool forGold);
	void toggleBatchDraw();
	void stopBatchDraw();

	Tab tabs;
	List<WeaponSlot> *slots = nullptr;
	List<AttrValue> *bonusList = nullptr;
	List<int> *foundStones = nullptr; // goods ids, 0 for an empty cell
	bool isBatchDraw = false;
	PendingRequests<bool> pendingDraws; // true for a draw paid in gold
};
