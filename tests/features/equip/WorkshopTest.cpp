#include "GameTest.h"
#include "AlertHand.h"
#include "core/MultiLang.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/pack/PackController.h"
#include "net/GameSocket.h"

namespace {
constexpr int SWORD = EquipSubtype::eCloth; // its place shows the career's weapon

class WorkshopTest : public GameTest {
protected:
	WorkshopTest()
	{
		enterGame();
		furnish(player());
		tick(0.2);
	}
	void open(int tab)
	{
		EquipUI::showDlg(ScreenArg{.number = tab});
		tick(0.5);
	}
	Player &player() { return *server().players()[0]; }
	static const DATA_EQUIP_INFO &worn(int part)
	{
		return *the<EquipController>().get_load_equip_by_cell(part)->equip_info;
	}
	void cutLine()
	{
		player().line->cut();
		tick(0.2);
	}
};
}

// Ten times in a row, as the player sees it: step, coins, power and marks.
TEST_F(WorkshopTest, ASwordIsStrengthenedTenTimes)
{
	open(EquipTab::TabStrengthen);
	EquipUI::select_strengthen_equip(SWORD);
	const int power = the<RoleController>().get_power();
	int coins = the<RoleController>().get_coin(), step = worn(SWORD).strengthen_step, rose = 0;
	for(int i = 0; i < 10; i++) {
		tap("btnStrengthen");
		tick(0.3);
		EXPECT_LT(the<RoleController>().get_coin(), coins);
		coins = the<RoleController>().get_coin();
		rose += worn(SWORD).strengthen_step > step;
		step = worn(SWORD).strengthen_step;
	}
	EXPECT_GE(rose, 6);
	EXPECT_GT(the<RoleController>().get_power(), power);
	EXPECT_TRUE(seen("sprNoteStrengthen"));
	the<RoleController>().getRoleInfo().lv = player().role.ga.lv = step + 1; // no room for three more
	tap("btnStrengthen");
	tick(0.3);
	EXPECT_GE(worn(SWORD).strengthen_step, step) << "once it still goes on";
}

TEST_F(WorkshopTest, WhatIsLackingIsToldBeforeAnythingIsPaid)
{
	open(EquipTab::TabStrengthen);
	EquipUI::select_strengthen_equip(SWORD);
	the<RoleController>().getRoleInfo().coin = 0;
	tap("btnStrengthen");
	tick(0.2);
	EXPECT_TRUE(isAlertActive()) << "ways to coins";
	hideAlert();
	the<RoleController>().getRoleInfo().coin = 999999;
	the<RoleController>().getRoleInfo().lv = 5;
	tap("btnStrengthenTen");
	EquipUI::select_strengthen_equip(EquipSubtype::eBelt); // nothing there
	tap("btnStrengthen");
	tick(0.2);
	EXPECT_EQ(server().count<CCMD15014>(), 0);
}

TEST_F(WorkshopTest, AWashIsAskedAboutAndOutlivesAFailure)
{
	putIntoBag(player(), WASH_STONE, 6);
	open(EquipTab::TabXilian);
	const std::string idle = label("ttfXilian3");
	tap("btnXilian2");
	tick(0.2);
	EXPECT_EQ(label("ttfXilian3"), text("equip.save_wash_tip"));
	tap("btnXilian2"); // one stone is left for five washes
	tick(0.2);
	EXPECT_EQ(label("ttfXilian3"), text("equip.save_wash_tip")) << "the first result can still be kept";
	const int before = the<EquipController>().get_load_equip_by_cell(2) ? 2 : 3;
	tap(*seen("nodeCell" + std::to_string(before + 1)));
	EXPECT_EQ(askedByAlert(), text("equip.unsave_check_tip"));
	answerAlert("btnCancel");
	tap("btnXilian3");
	tick(0.2);
	EXPECT_EQ(server().count<CCMD15026>(), 1);
	EXPECT_EQ(label("ttfXilian3"), idle);
	tap("btnXilian1");
	tick(0.2);
	tap("btnXilian1");
	answerAlert("btnOk");
	tick(0.2);
	EXPECT_EQ(server().count<CCMD15027>(), 1);
	EXPECT_EQ(label("ttfXilian3"), idle);
}

// Whatever was asked when the line broke, the player can go on.
TEST_F(WorkshopTest, ACutLineLocksNothing)
{
	putIntoBag(player(), WASH_STONE, 60);
	open(EquipTab::TabXilian);
	server().ignore<CCMD15025>();
	tap("btnXilian1");
	tap("btnXilian1");
	tick(0.1);
	EXPECT_EQ(server().count<CCMD15025>(), 1) << "one at a time";
	cutLine();
	the<GameSocket>().connect();
	tick(1); // into the town again, which shuts all screens
	open(EquipTab::TabXilian);
	tap("btnXilian1");
	tick(0.2);
	EXPECT_EQ(server().count<CCMD15025>(), 2);
}

TEST_F(WorkshopTest, TheTripodTakesStacksApart)
{
	putIntoBag(player(), 81400101, 1);
	putIntoBag(player(), 80310303, 3);
	open(EquipTab::TabDecompose);
	tap("btnDecompose");
	EXPECT_EQ(server().count<CCMD15013>() + server().count<CCMD15023>(), 0) << "nothing chosen";
	tap("btnDecompose2");
	tap("btnDecompose");
	if(isAlertActive())
		answerAlert("btnOk"); // the worn sword needs them
	tick(0.2);
	EXPECT_EQ(server().last<CCMD15023>()->fragment_id.size(), 3u);
	EXPECT_TRUE(wait([] { return isAlertActive(); })) << "what came of it";
	hideAlert();
	tap("btnDecompose1");
	tap("btnDecompose");
	tick(0.2);
	EXPECT_EQ(server().last<CCMD15013>()->equip_id.size(), 1u);
}
