/*
 * Opens the mount screens for a prepared player, saves a picture of each state and checks a few
 * labels or nodes, so that a picture of the wrong state makes the test fail. The constructor of
 * MountPictureTest writes the starting state into the server's record and sends it to the client;
 * the second fixture adds gear on top of that. A test then opens a screen, taps, waits for the
 * expected state, saves the picture and compares. Waiting comes before saving, because server
 * replies and animations need time.
 */
#include "GameTest.h"
#include "PictureSteps.h"
#include "Shown.h"
#include "TextsIn.h"
#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "engine/Input.h"
#include "features/mount/GoldTrainMountUI.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountBuyStone.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountRules.h"
#include "features/mount/MountUpgradeShow.h"
#include "features/mount/ZuoqiTrainShowUI.h"
#include "features/mount/ZuoqiUI.h"
#include "features/mount/ZuoqiXingxiang.h"
#include "features/mount/buy.h"
#include "gameserver/Bag.h"
#include "gameserver/MountGear.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "ui/ActivityAboutUI.h"

namespace {
constexpr int HORSE = 42000803, LION = 42000804; // mounts of the ranks 1 and 2
constexpr int LENT_MOUNT = 42000805;
// The constructor puts 12 pills into the bag, so a screen that compares stock with this need shows
// "12/10".
constexpr GoodsNum PILLS_FOR_LION{MOUNT_PILL, 10};
constexpr const char *SKILL = "神行", *SKILL_DESCRIPTION = "骑乘时奔跑更快。";

// The mount is looked up inside the lambda, so the table is read when the lambda is called and not
// while this global is being constructed.
const Shown activation([] { MountActiveUI::showDlg(*the<MountCfg>().getMountById(LION)); });
const Shown gained([] { MountUpgradeShow::showDlg(MountState{.cur_mount = LION, .power = 204}); });
const Shown skill([] { ZuoqiTrainShowUI::showDlg(SKILL, SKILL_DESCRIPTION); });
const Shown material([] { MountBuyStone::showDlg(PILLS_FOR_LION); });

// The player owns the horse, has borrowed another mount, and can soon get the lion.
class MountPictureTest : public PictureSteps<GamePictureTest> {
protected:
	MountPictureTest()
	{
		constexpr int HOUR = 3600;
		// Has to come first, because player() takes the first player who is online.
		enterGame();
		giveRewards(player(), {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});
		putIntoBag(player(), MOUNT_FODDER, 36);
		putIntoBag(player(), MOUNT_PILL, 12);
		stable().trainLevel = 4;
		stable().trainExp = 250;
		// 6 * 24 + 3 = 147 hours, which makes 529,200 seconds.
		lendMount(player(), LENT_MOUNT, (6 * 24 + 3) * HOUR);
		// The assignments to the stable above change just the server's record. The client learns
		// of them through this message.
		sendMountList(player());
		// Comes last, so that it also catches dialogs opened by the rewards and messages above.
		closeTownDialogs();
	}

	// Valid only after enterGame(), since the first entry is taken without checking that there is
	// one.
	Player &player() { return *server().onlinePlayers()[0]; }
	Stable &stable() { return player().data<Stable>(); }
};
}

TEST_F(MountPictureTest, HeroRidesTheHorse)
{
	openScreen<ZuoqiUI>();
	EXPECT_EQ(readLabel("ttfRide"), "骑乘");

	// The tap merely asks for the ride, so the test waits until the controller reports the horse
	// as ridden.
	tap("btnRide");
	ASSERT_TRUE(wait([] { return the<MountController>().isRidingMount(HORSE); }));
	tick(0.5); // until the hero sits on the horse
	// Otherwise an announcement could cover part of the picture.
	ASSERT_TRUE(wait(areAnnouncementsOver));
	savePicture("mounts");
	EXPECT_EQ(readLabel("ttfRide"), "下马");
}

TEST_F(MountPictureTest, AttributesAreVisibleWhileTheirButtonIsPressed)
{
	openScreen<ZuoqiUI>();
	const Node &button = *findVisibleNode("btnDetail");
	// Touches are given in world coordinates. For a button of 100 x 40 the local point (50, 20) is
	// converted.
	const Vec2 middle = button.localToWorld({button.size().width / 2, button.size().height / 2});
	// The touch is sent by hand instead of with tap(), because the attributes are visible only
	// until the finger is lifted. The picture has to be taken in between.
	the<Input>().touchBegan(1, middle);
	savePicture("mount_detail");
	EXPECT_TRUE(findVisibleNode("nodeDetail"));

	// The same touch number and position as above, so that this ends the touch that began there.
	the<Input>().touchEnded(1, middle);
	tick();
	EXPECT_FALSE(findVisibleNode("nodeDetail"));
}

TEST_F(MountPictureTest, TrainingForGoldShowsEachStep)
{
	openScreen<ZuoqiUI>();
	openScreen<GoldTrainMountUI>();
	tap("btnChoice2"); // ten times
	tap("btnOk");
	const Node &steps = *findVisibleNode("nodeSteps");
	// Two entries or more prove that the steps are listed one by one and not as a single sum.
	ASSERT_TRUE(wait([&] { return steps.children().size() >= 2; }));
	savePicture("mount_gold_training");
	EXPECT_TRUE(isTextVisible(steps, text("mount.train_add_exp", 20)));
}

TEST_F(MountPictureTest, TrainedHorseIsFollowedByTheLion)
{
	// The constructor stops at level 4, one short of what the rank-up needs. Pills and coins are
	// already sufficient, so this is the last missing condition. The new level must be sent again
	// to reach the client.
	stable().trainLevel = 5;
	sendMountList(player());
	tick(0.2);
	openScreen<ZuoqiUI>();
	// Rows count from 1, so this is the mount of rank 2, the lion.
	tapRow("nodeList", 2);
	tap("btnRide"); // "activate" for a mount that the player doesn't own yet
	ASSERT_TRUE(wait(hasOpened<MountActiveUI>));
	savePicture("mount_activate");
	EXPECT_EQ(readLabel("ttfGoods"), "12/10");

	tap("btnActivate");
	ASSERT_TRUE(wait(hasOpened<MountUpgradeShow>));
	ASSERT_TRUE(wait(areAnnouncementsOver));
	savePicture("mount_gained");
	EXPECT_EQ(readLabel("ttfMount"), text("mount.get_new_mount", "雪狮", 2));
}

// ---------------------------------------------------------------- screens that no button of the game opens

TEST_F(MountPictureTest, CharmsRaiseTheChanceOfSuccess)
{
	openScreen<buy>();
	savePicture("mount_charms");
	EXPECT_EQ(readLabel("ttfTip"), text("mount.mount_buy_tip1", 5));
}

TEST_F(MountPictureTest, MaterialCanBeBought)
{
	// The argument is passed on to the dialog. Its 10 pills are the second number of the label
	// below, and the 12 from the bag are the first.
	openScreen<MountBuyStone>(PILLS_FOR_LION);
	savePicture("mount_material");
	EXPECT_EQ(readLabel("ttfHave"), "12/10");
}

TEST_F(MountPictureTest, LooksShowAllRanks)
{
	openScreen<ZuoqiXingxiang>();
	savePicture("mount_looks");
	for(const char *mount : {"青骢马", "雪狮", "赤焰驹"})
		EXPECT_TRUE(isTextVisible(findList("nodeList"), mount)) << mount;
}

TEST_F(MountPictureTest, NewSkillIsDescribed)
{
	openScreen<ZuoqiTrainShowUI>(SKILL, SKILL_DESCRIPTION);
	savePicture("mount_skill");
	EXPECT_EQ(readLabel("ttfSkill"), text("mount.active_skill") + SKILL);
}

// ---------------------------------------------------------------- the mount's equipment

namespace {
// The base constructor has already run when this one starts, so the player is in the game and the
// bag can be filled at once.
class MountGearPictureTest : public MountPictureTest {
protected:
	MountGearPictureTest()
	{
		constexpr int ICE_STONE = 91330001, IRON_STONE = 91330002;
		constexpr int BRIDLE = 86100203, SADDLE = 86200203, STIRRUP = 86300102, ARMOUR = 86400102;
		constexpr int PLAIN_BRIDLE = 86100102, PLAIN_SADDLE = 86200102;
		stable().trainLevel = 5;
		// The order matters: wearStrengthened() finds the pieces by their cell, and cells 1 to 4
		// hold bridle, saddle, stirrup and armour. The two plain pieces follow, so they stay in
		// the bag.
		for(int piece : {BRIDLE, SADDLE, STIRRUP, ARMOUR, PLAIN_BRIDLE, PLAIN_SADDLE})
			putIntoBag(player(), piece, 1);
		putIntoBag(player(), ICE_STONE, 46);
		putIntoBag(player(), IRON_STONE, 18);
		tick(0.5);
	}

	// Changes the piece in the server's gear bag first and then puts it on the mount, so that it
	// is worn with its step and luck. The cell must be in use, because at() throws for a missing
	// key.
	void wearStrengthened(int cell, int step)
	{
		DATA_GOODS_BRIEF &piece = player().data<MountGear>().goods.at(cell);
		piece.equip_info->strengthen_step = step;
		piece.equip_info->strengthen_lucky_value = 40;
		equipOnMount(player(), piece.id);
	}
};
}

TEST_F(MountGearPictureTest, BagShowsThePieces)
{
	openScreen<MountEquipUI>();
	savePicture("mount_gear_bag");
	EXPECT_EQ(readLabel("ttfIce"), "46");
	EXPECT_EQ(readLabel("ttfIron"), "18");
}

TEST_F(MountGearPictureTest, SelectedPieceShowsItsStep)
{
	// The steps of the four parts all differ, so the "+3" below can come only from part 2. The
	// luck of 40 is the same for each of them.
	wearStrengthened(1, 5);
	wearStrengthened(2, 3);
	wearStrengthened(3, 6);
	wearStrengthened(4, 0);
	tick(0.5);
	ASSERT_TRUE(wait(areAnnouncementsOver));
	openScreen<MountEquipUI>();
	tap("btnStrengthenTab");
	tap("nodePart2");
	tick(0.3);
	savePicture("mount_gear_strengthen");
	EXPECT_EQ(readLabel("ttfStep"), "+3");
	EXPECT_EQ(readLabel("ttfLuck"), "40/100");

	tap("btnAbout");
	ASSERT_TRUE(wait(hasOpened<ActivityAboutUI>));
	savePicture("mount_gear_about");
	// The text is searched for in this dialog alone, so the same words on the screen behind it
	// wouldn't count.
	EXPECT_TRUE(isTextVisible(*ActivityAboutUI::getBuiltInstance()->dialog(), "运气越多，下回越容易。"));
}
