/*
 * Asks the mount controller for things the player may not do yet and checks the text of each
 * refusal. A test gives the player just enough to pass the earlier conditions, so that the next
 * one is the reason for the refusal.
 */
#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "features/Refusals.h"
#include "features/mount/MountController.h"
#include "features/mount/MountRules.h"
#include "gameserver/Mounts.h"

namespace {
using MountRefusalTest = RefusalTest;
}

TEST_F(MountRefusalTest, TrainingNeedsFodderOrGold)
{
	auto &mounts = the<MountController>();
	expectRefusal([&] { mounts.train(true); }, "坐骑培养材料");
	expectRefusal([&] { mounts.train_mount_with_gold(10); }, text("mount.scmd16002_ret_4"));
}

TEST_F(MountRefusalTest, TrainingEndsAtTheLimitOfTheRank)
{
	// The fodder below is there so that the refusal comes from the level and not from missing
	// material.
	constexpr int LIMIT = 5;
	player->data<Stable>().trainLevel = LIMIT;
	putIntoBag(*player, MOUNT_FODDER, 1);
	expectRefusal([] { the<MountController>().train(true); }, text("mount.scmd16002_ret_2"));
}

TEST_F(MountRefusalTest, NextRankNeedsTrainingPillsAndCoins)
{
	constexpr int TRAINING = 5, PILLS = 10;
	// The same request is made three times while the conditions are met one by one: training, then
	// pills, then coins. The texts thereby also fix the order in which they are checked.
	const auto upgrade = [] { the<MountController>().upgrade(); };
	expectRefusal(upgrade, text("mount.scmd16003_ret_2"));

	player->data<Stable>().trainLevel = TRAINING;
	expectRefusal(upgrade, "坐骑进阶材料");

	putIntoBag(*player, MOUNT_PILL, PILLS);
	expectRefusal(upgrade, text("mount.scmd16003_ret_4"));
}

TEST_F(MountRefusalTest, PlayerCanOnlyRideOwnedMounts)
{
	// The list counts from 0, so this is the second mount, which a new player doesn't own.
	const int secondMount = listMounts()[1]->id;
	expectRefusal([=] { the<MountController>().change_mount(secondMount); }, text("mount.drive_mount_fail_1"));
	EXPECT_FALSE(the<MountController>().isRiding());
}

TEST_F(MountRefusalTest, StrengtheningNeedsGear)
{
	expectRefusal([] { the<MountController>().strengthenMountEquip(MountEquipSubtype::eFlies); },
				  text("mount.strengthenMountEquip4"));
}
