#include "AlertHand.h"
#include "GameTest.h"
#include "Shown.h"
#include "core/Enums.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredGoods.h"
#include "features/sacredweapon/SacredWeaponActivateSuccessUI.h"
#include "features/sacredweapon/SacredWeaponActivateUI.h"
#include "features/sacredweapon/SacredWeaponAdviceUI.h"
#include "features/sacredweapon/SacredWeaponBagUI.h"
#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "features/sacredweapon/SacredWeaponDetail.h"
#include "features/sacredweapon/SacredWeaponEquipMaterialUI.h"
#include "features/sacredweapon/SacredWeaponSelectSkillUI.h"
#include "features/sacredweapon/SacredWeaponShowUI.h"
#include "features/sacredweapon/SacredWeaponSkillSettingUI.h"
#include "features/sacredweapon/SacredWeaponUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeSuccessUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "gameserver/Progress.h"

namespace {

const Shown screens[] = {
	Shown([] { SacredWeaponUpgradeUI::showDlg(BELL); }),
	Shown([] {
		SacredWeaponUpgradeSuccessUI::showDlg(SacredWeaponUpgradeSuccessUI::star, DATA_SACRED_WEAPON{.base_id = BELL},
											  DATA_SACRED_WEAPON{.base_id = BELL});
	}),
	Shown([] { SacredWeaponActivateUI::showDlg(BELL); }),
	Shown([] { SacredWeaponActivateSuccessUI::showDlg(BELL); }),
	Shown([] {
		SacredWeaponEquipMaterialUI::showDlg(SacredSlot{BELL, 1, WICK});
	}),
	Shown([] { SacredWeaponComposeUI::showDlg(SHADOW_COPPER); }),
	Shown([] { SacredWeaponSkillSettingUI::showDlg(); }),
	Shown([] { SacredWeaponSelectSkillUI::showDlg(1, SacredWeaponController::Slots{}); }),
	Shown([] { SacredWeaponBagUI::showDlg(); }),
	Shown([] { SacredWeaponAdviceUI::showDlg(BELL, true); }),
	Shown([] { SacredWeaponShowUI::showDlg(ScreenArg{.number = 89010001}); }),
	Shown([] { SacredWeaponDetail::showDlg(ScreenArg{.number = WICK}); }),
};

class SacredWeaponPictureTest : public GamePictureTest {
protected:
	SacredWeaponPictureTest()
	{
		enterGame();
		Player &player = *server().findPlayerByName("灯影");
		the<RoleController>().getRoleInfo().lv = player.role.ga.lv = 30;
		giveRewards(player, {{.type = RewardType::eCoin, .num = 1000000},
							 {.type = RewardType::eGoods, .num = 84, .goods_id = BELL_SPIRIT},
							 {.type = RewardType::eGoods, .num = 70, .goods_id = PESTLE_SPIRIT},
							 {.type = RewardType::eGoods, .num = 5, .goods_id = WICK},
							 {.type = RewardType::eGoods, .num = 3, .goods_id = COPPER}});
		tick(0.5);
		auto &controller = the<SacredWeaponController>();
		for(int weapon : {BELL, PESTLE, PESTLE})
			controller.up_star(weapon), tick(0.5);
	}
	void pictureAfter(const std::string &name, double seconds = 1)
	{
		tick(seconds);
		savePicture(name);
	}
};
}

TEST_F(SacredWeaponPictureTest, ListUpgradeAndComposeScreens)
{
	SacredWeaponUI::showDlg();
	pictureAfter("sacred_weapons");
	SacredWeaponUpgradeUI::showDlg(BELL);
	pictureAfter("sacred_altar");
	SacredWeaponEquipMaterialUI::showDlg(SacredSlot{BELL, 1, WICK});
	pictureAfter("sacred_material");
	tap("btnEquip");
	EXPECT_TRUE(wait([] { return !SacredWeaponEquipMaterialUI::getInstance(); }));

	tick(1);
	EXPECT_EQ(the<SacredWeaponController>().get_sacred_weapon_info(BELL)->materials.size(), 1u);

	tap("btnUpStar");
	tick(0.5);
	tapAlertButton("btnOk");
	pictureAfter("sacred_star_effect", 0.6);
	ASSERT_TRUE(wait([] { return SacredWeaponUpgradeSuccessUI::getBuiltInstance(); }));
	pictureAfter("sacred_star_up");
	SacredWeaponUpgradeSuccessUI::closeDlg();
	SacredWeaponComposeUI::showDlg(SHADOW_COPPER);
	pictureAfter("sacred_compose");
	tap("btnOneKey");
	pictureAfter("sacred_composing", 0.8);
	ASSERT_TRUE(wait([] { return !SacredWeaponComposeUI::getInstance(); }))
		<< "the screen closes once the material is composed";
	SacredWeaponComposeUI::showDlg(COPPER);
	pictureAfter("sacred_sources");
}

TEST_F(SacredWeaponPictureTest, SkillAwakeningAndMaterialScreens)
{
	SacredWeaponSkillSettingUI::showDlg();
	tick(1);
	tap("nodeSlot1");
	pictureAfter("sacred_choose");
	tapRow("nodeList", 1);
	pictureAfter("sacred_skills");
	tap("btnSave");
	tick(1);
	EXPECT_EQ(the<SacredWeaponController>().get_sacred_weapon_skills().at(1).base_id, PESTLE);

	SacredWeaponActivateUI::showDlg(MIRROR);
	pictureAfter("sacred_sleeping");
	SacredWeaponActivateUI::closeDlg();
	SacredWeaponActivateSuccessUI::showDlg(MIRROR);
	pictureAfter("sacred_awake", 1.5);
	SacredWeaponActivateSuccessUI::closeDlg();
	tick(1);
	SacredWeaponDetail::showDlg(ScreenArg{.number = WICK});
	pictureAfter("sacred_detail");
	SacredWeaponDetail::closeDlg();
	SacredWeaponBagUI::showDlg();
	pictureAfter("sacred_bag");
	SacredWeaponBagUI::closeDlg();
	SacredWeaponAdviceUI::showDlg(BELL, true);
	pictureAfter("sacred_advice");
}
