#include "GameTest.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/equip/DecomposeUI.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/equip/JadeStoneSuiteUI.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "features/weapon/WeaponUI.h"
#include "gameserver/Armory.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"

namespace {
struct Opened {
	const char *name;
	std::function<void()> show;
};
const Opened SCREENS[] = {
	{"strengthen", [] { EquipUI::showDlg(ScreenArg{}); }},
	{"compose", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabCompose}); }},
	{"inlay", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabInlay}); }},
	{"decompose", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabDecompose}); }},
	{"quality", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::UpgradeQuality}); }},
	{"wash", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabXilian}); }},
	{"chooser", [] { EquipInlayUI::showDlg(InlayWish{EquipSubtype::eCloth, 1, 8214}); }},
	{"resonance", [] { JadeStoneSuiteUI::showDlg(); }},
	{"weapon", [] { WeaponUI::showDlg(); }},
	{"stones", [] { WeaponStoneUI::showDlg(); }},
	{"shop", [] { WeaponStoneShopUI::showDlg(); }},
};

void collect(Node &in, std::vector<Node *> &buttons)
{
	for(Node *child : in.children())
		if(child->visible()) {
			if(const auto *item = dynamic_cast<MenuItem *>(child); item && item->enabled())
				buttons.push_back(child);
			collect(*child, buttons);
		}
}

class EveryButtonTest : public GameTest {
protected:
	EveryButtonTest() { enterGame(); }
	Player &player() { return *server().players()[0]; }

	void open(const Opened &screen)
	{
		the<UIMgr>().closeAllDlg();
		tick(0.5);
		screen.show();
		ASSERT_TRUE(wait([] { return !the<UIMgr>().getShowingDlgs().empty(); })) << screen.name;
		tick(0.5);
	}
	// Each once, from the screen as it opens; whatever one of them shows is put away.
	void pressAll(const Opened &screen)
	{
		open(screen);
		std::vector<Node *> buttons;
		collect(*the<UIMgr>().getShowingDlgs().back(), buttons);
		const size_t all = buttons.size();
		EXPECT_GT(all, 1u) << screen.name;
		for(size_t i = 0; i < all; i++) {
			if(the<UIMgr>().getShowingDlgs().empty())
				open(screen);
			buttons.clear();
			collect(*the<UIMgr>().getShowingDlgs().back(), buttons);
			if(i < buttons.size())
				tap(*buttons[buttons.size() - 1 - i]); // the main ones come last, and want what is chosen at first
			tick(0.1);
			hideAlert();
			the<TipsManager>().hideTips();
			pressed++;
		}
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().locked(); })) << screen.name;
	}
	void fillBags()
	{
		for(int goods : {82140101, 82140201, 82010101, 80310303, 81400101, 91220001, WASH_STONE})
			putIntoBag(player(), goods, 60);
		for(int stone : {86010101, 86010102, 86010201, 86019001, 86019001})
			putStone(player(), stone);
		tick(0.2);
	}

	int pressed = 0;
};
}

TEST_F(EveryButtonTest, WhoHasNothingIsToldSo)
{
	furnish(player(), 35, 0);
	player().role.ga.gold = player().role.ga.fighting_spirit = 0;
	for(int purse : {RewardType::eGold, RewardType::eFightingSpirit})
		tellPurse(player(), purse);
	tick(0.2);
	for(auto &screen : SCREENS)
		pressAll(screen);
	EXPECT_EQ(player().role.ga.coin, 0);
	EXPECT_GT(pressed, 100);
}

TEST_F(EveryButtonTest, WhoHasEnoughGetsOn)
{
	furnish(player());
	fillBags();
	const int power = the<RoleController>().get_power();
	for(auto &screen : SCREENS)
		pressAll(screen);
	EXPECT_GT(the<RoleController>().get_power(), power);
	EXPECT_LT(player().role.ga.coin, 3580000);
}

TEST_F(EveryButtonTest, ALineThatBreaksWhileRepliesAreDueLocksNothing)
{
	furnish(player());
	fillBags();
	for(auto &screen : SCREENS) {
		open(screen);
		for(int i = 1; i < 6 && !isAlertActive() && !the<UIMgr>().getShowingDlgs().empty(); i++) {
			std::vector<Node *> buttons;
			collect(*the<UIMgr>().getShowingDlgs().back(), buttons);
			if(buttons.size() >= size_t(i))
				tap(*buttons[buttons.size() - i]); // the main ones come last
		}
		player().line->cut();
		tick(0.5);
		hideAlert();
		the<GameSocket>().connect();
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().locked(); })) << screen.name;
		tick(1);
		pressAll(screen);
	}
}
