#include "GameTest.h"
#include "Shown.h"
#include "config/tables/MountCfg.h"
#include "engine/Input.h"
#include "features/mount/GoldTrainMountUI.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountBuyStone.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountUpgradeShow.h"
#include "features/mount/ZuoqiTrainShowUI.h"
#include "features/mount/ZuoqiUI.h"
#include "features/mount/ZuoqiXingxiang.h"
#include "features/mount/buy.h"
#include "gameserver/Bag.h"
#include "gameserver/MountGear.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "ui/UIMgr.h"

namespace {
const Shown activation([] { MountActiveUI::showDlg(*the<MountCfg>().getMountById(42000804)); });
const Shown gained([] { MountUpgradeShow::showDlg(MountState{.cur_mount = 42000804, .power = 204}); });
const Shown skill([] { ZuoqiTrainShowUI::showDlg("神行", "骑乘时奔跑更快。"); });
const Shown material([] { MountBuyStone::showDlg(GoodsNum{88061001, 10}); });

class MountPictureTest : public GamePictureTest {
protected:
	MountPictureTest()
	{
		enterGame();
		player = server().findPlayerByName("灯影").get();
		giveRewards(*player, {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});
		auto &stable = player->data<Stable>();
		stable.trainLevel = 4;
		stable.trainExp = 250;
		lendMount(*player, 42000805, 6 * 86400 + 3 * 3600 + 100);
		putIntoBag(*player, 88050001, 36);
		putIntoBag(*player, 88061001, 12);
		sendMountList(*player);
		closeTownDialogs();
	}

	Player *player;
};
}

TEST_F(MountPictureTest, MountsAreRiddenTrainedAndGained)
{
	ZuoqiUI::showDlg();
	tick(1);
	EXPECT_EQ(readLabel("ttfRide"), "骑乘");

	tap("btnRide");
	ASSERT_TRUE(wait([] { return the<MountController>().isRidingMount(42000803); }));
	tick(3);
	savePicture("mounts");
	EXPECT_EQ(readLabel("ttfRide"), "下马");

	const Node &detail = *findVisibleNode("btnDetail");
	the<Input>().touchBegan(1, detail.localToWorld({40, 20}));
	tick(0.1);
	savePicture("mount_detail");
	EXPECT_TRUE(findVisibleNode("nodeDetail"));

	the<Input>().touchEnded(1, detail.localToWorld({40, 20}));
	tick(0.1);
	EXPECT_FALSE(findVisibleNode("nodeDetail"));

	GoldTrainMountUI::showDlg();
	tick(1);
	tap("btnChoice2");
	tap("btnOk");
	tick(0.6);
	savePicture("mount_gold_training");

	tick(2);
	GoldTrainMountUI::closeDlg();
	tick(1);
	tapRow("nodeList", 2);
	tap("btnRide");
	tick(1);
	savePicture("mount_activate");

	tap("btnActivate");
	ASSERT_TRUE(wait([] { return MountUpgradeShow::getBuiltInstance(); }));
	tick(2);
	savePicture("mount_gained");
}

TEST_F(MountPictureTest, UnusedScreens)
{
	const auto shot = [this](const char *name, auto show) {
		show();
		tick(1);
		savePicture(name);
		the<UIMgr>().closeAllDlg();
		tick(1);
	};

	shot("mount_charms", [] { buy::showDlg(); });
	shot("mount_material", [] { MountBuyStone::showDlg(GoodsNum{88061001, 10}); });
	shot("mount_looks", [] { ZuoqiXingxiang::showDlg(); });
	shot("mount_skill", [] { ZuoqiTrainShowUI::showDlg("神行", "骑乘时奔跑更快。"); });
}

TEST_F(MountPictureTest, GearIsWornAndStrengthened)
{
	player->data<Stable>().trainLevel = 5;
	for(int gear : {86100203, 86200203, 86300102, 86400102, 86100102, 86200102})
		putIntoBag(*player, gear, 1);
	putIntoBag(*player, 91330001, 46);
	putIntoBag(*player, 91330002, 18);
	tick(0.5);
	MountEquipUI::showDlg();
	tick(1);
	savePicture("mount_gear_bag");

	auto &bag = player->data<MountGear>().goods;
	for(auto [cell, step] : {std::pair(1, 5), {2, 3}, {3, 6}, {4, 0}}) {
		bag.at(cell).equip_info->strengthen_step = step;
		bag.at(cell).equip_info->strengthen_lucky_value = 40;
		equipOnMount(*player, bag.at(cell).id);
	}

	tick(0.5);
	tap("btnStrengthenTab");
	tap("nodePart2");
	tick(1);
	savePicture("mount_gear_strengthen");
	EXPECT_EQ(readLabel("ttfStep"), "+3");
	tap("btnAbout");
	tick(1);
	savePicture("mount_gear_about");
}
