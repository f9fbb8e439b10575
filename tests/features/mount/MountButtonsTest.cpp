#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "features/EveryButton.h"
#include "features/Refusals.h"
#include "features/mount/GoldTrainMountUI.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountRules.h"
#include "features/mount/ZuoqiUI.h"
#include "gameserver/MountGear.h"
#include "gameserver/Mounts.h"

namespace {
constexpr int ICE_STONE = 91330001, IRON_STONE = 91330002; // strengthen the gear
constexpr int BRIDLE = 86100102, SADDLE = 86200102, STIRRUP = 86300102, ARMOUR = 86400102;

class MountButtonsTest : public EveryButton {
protected:
	static constexpr int MATERIALS = 90; // of each kind

	MountButtonsTest() { enterGame(); }

	void giveMoneyAndMaterials()
	{
		giveRewards(player(), {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});
		closeTownDialogs();
		for(int goods : {MOUNT_FODDER, MOUNT_PILL, ICE_STONE, IRON_STONE, MOUNT_SUMMONS})
			putIntoBag(player(), goods, MATERIALS);
		for(int gear : {BRIDLE, SADDLE, STIRRUP, ARMOUR}) {
			putIntoBag(player(), gear, 1);
			equipOnMount(player(), player().data<MountGear>().goods.begin()->second.id);
		}
		tick(0.5);
	}

	static inline const TestedScreen SCREENS[] = {
		{"mounts", [] { ZuoqiUI::showDlg(); }},
		{"activation of the second mount", [] { MountActiveUI::showDlg(*listMounts()[1]); }},
		{"training for gold", [] { GoldTrainMountUI::showDlg(); }},
		{"gear", [] { MountEquipUI::showDlg(); }},
	};
};

// The activation of a mount that is lent for some days. The player has the item for it.
class MountActivationTest : public NewcomerTest {
protected:
	MountActivationTest()
	{
		putIntoBag(*player, MOUNT_SUMMONS, 1);
		tick(0.5);
		ZuoqiUI::showDlg();
		tick(1);
	}
	void activate()
	{
		MountActiveUI::showDlg(lentMount);
		tick(1);
		tap("btnActivate");
	}

	const MountRow &lentMount = *listMounts().back();
};

using MountRefusalTest = RefusalTest;
}

// ---------------------------------------------------------------- every button

TEST_F(MountButtonsTest, ButtonsDoNotLockTheScreenWithoutMaterials)
{
	pressAll(SCREENS);
}

TEST_F(MountButtonsTest, ButtonsDoNotLockTheScreenWithMaterials)
{
	setLatency(0); // the buttons need the mounts' data
	giveMoneyAndMaterials();
	pressAll(SCREENS);
	EXPECT_LT(player().data<Bag>().count(MOUNT_FODDER), MATERIALS) << "no button has trained the mount";
}

TEST_F(MountButtonsTest, LostConnectionDoesNotLockTheScreen)
{
	giveMoneyAndMaterials();
	disconnectDuringRequests(SCREENS);
}

// ---------------------------------------------------------------- the number of materials on open screens

TEST_F(MountButtonsTest, OpenMountScreenShowsNewFodder)
{
	ZuoqiUI::showDlg();
	tick(1);
	const int fodderBefore = std::stoi(readLabel("ttfFodder"));
	putIntoBag(player(), MOUNT_FODDER, 7);
	EXPECT_TRUE(wait([&] { return readLabel("ttfFodder") == std::to_string(fodderBefore + 7); }, 1));
}

TEST_F(MountButtonsTest, OpenGearScreenShowsNewStones)
{
	MountEquipUI::showDlg();
	tick(1);
	const int stonesBefore = std::stoi(readLabel("ttfIce"));
	putIntoBag(player(), ICE_STONE, 7);
	EXPECT_TRUE(wait([&] { return readLabel("ttfIce") == std::to_string(stonesBefore + 7); }, 1));
}

// ---------------------------------------------------------------- failed activation

TEST_F(MountActivationTest, RefusedActivationLeavesTheScreenUsable)
{
	const std::string selectedMount = readLabel("ttfName");
	ASSERT_NE(selectedMount, lentMount.name);
	server().answer<UseItem>([](Player &, const UseItem &) { return ItemUsed{.ret = 5}; });
	activate();
	ASSERT_TRUE(wait([] { return !MountActiveUI::getInstance(); }));
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	EXPECT_FALSE(the<MountController>().ownsMount(lentMount.id));
	EXPECT_EQ(readLabel("ttfName"), selectedMount);
}

TEST_F(MountActivationTest, LostConnectionDuringTheActivationUnlocksTheScreen)
{
	setLatency(0.5);
	server().answer<UseItem>([](Player &sender, const UseItem &) { sender.line->disconnect(); });
	activate();
	ASSERT_TRUE(the<ScreenLock>().isLocked()) << "the client waits for the reply";
	ASSERT_TRUE(wait([this] { return server().countReceived<UseItem>(); }));
	EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }, 12));
}

// ---------------------------------------------------------------- refusals

TEST_F(MountRefusalTest, TrainingNeedsFodderOrGold)
{
	auto &mounts = the<MountController>();
	expectRefusal([&] { mounts.train(true); }, "坐骑培养材料");
	expectRefusal([&] { mounts.train_mount_with_gold(10); }, text("mount.scmd16002_ret_4"));
}

TEST_F(MountRefusalTest, TrainingEndsAtTheLimitOfTheRank)
{
	constexpr int LIMIT = 5;
	player->data<Stable>().trainLevel = LIMIT;
	putIntoBag(*player, MOUNT_FODDER, 1);
	expectRefusal([] { the<MountController>().train(true); }, text("mount.scmd16002_ret_2"));
}

TEST_F(MountRefusalTest, NextRankNeedsTrainingPillsAndCoins)
{
	constexpr int TRAINING = 5, PILLS = 10;
	const auto upgrade = [] { the<MountController>().upgrade(); };
	expectRefusal(upgrade, text("mount.scmd16003_ret_2"));

	player->data<Stable>().trainLevel = TRAINING;
	expectRefusal(upgrade, "坐骑进阶材料");

	putIntoBag(*player, MOUNT_PILL, PILLS);
	expectRefusal(upgrade, text("mount.scmd16003_ret_4"));
}

TEST_F(MountRefusalTest, PlayerCanOnlyRideOwnedMounts)
{
	const int secondMount = listMounts()[1]->id;
	expectRefusal([=] { the<MountController>().change_mount(secondMount); }, text("mount.drive_mount_fail_1"));
	EXPECT_FALSE(the<MountController>().isRiding());
}

TEST_F(MountRefusalTest, StrengtheningNeedsGear)
{
	expectRefusal([] { the<MountController>().strengthenMountEquip(MountEquipSubtype::eFlies); },
				  text("mount.strengthenMountEquip4"));
}
