/*
 * Checks how the client's mount data follows the server, and the rules for the badge, the gear bag
 * and worn gear. Some tests send hand-made messages to the client or write into its data, which
 * allows exact limits to be tried. Others change the server's record of the player, act through
 * the controllers and compare both sides after a few ticks. In those, the ticks between request
 * and check are needed, because the messages take time.
 */
#include "config/tables/MountCfg.h"
#include "features/GrownTest.h"
#include "features/equip/EquipController.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipRules.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountRules.h"
#include "features/pack/PackController.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "gameserver/MountGear.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"
#include "hud/NoticeEvents.h"

namespace {
class MountTest : public NewcomerTest {
protected:
	MountController &mounts = the<MountController>();
};
}

TEST_F(MountTest, ServerMessagesUpdateTheMountData)
{
	sendToClient(MountState{.cur_mount = 42000803, .unlocked_mounts = {42000803}, .level = 1});
	sendToClient(MountRidden{0, 42000803});
	EXPECT_TRUE(mounts.isRidingMount(42000803));

	// The list repeats the horse, which is already unlocked. Adding the list to the known mounts
	// without a check would give three entries instead of two.
	sendToClient(MountUpgraded{.new_level = 2, .open_mount_list = {42000803, 42000804}, .cur_mount = 42000804});
	EXPECT_EQ(mounts.unlocked_mounts(), (std::vector{42000803, 42000804})) << "each mount is listed once";
	EXPECT_TRUE(mounts.isRidingMount(42000804)) << "the hero rides the new mount";

	// With latency, tick() would wait for the server's own record. It has none of these mounts and would replace the
	// one under test.
	setLatency(0);
	mounts.unload_mount();
	EXPECT_EQ(mounts.getMountInfo().mount_state, 0) << "the hero dismounts before the server replies";
	// Dismounting changes the state but keeps the chosen mount, so the hero can get on the same
	// one again.
	EXPECT_EQ(mounts.getMountInfo().cur_mount, 42000804);

	// A result other than 0 is a refusal, so the mount named in the message must not be taken
	// over.
	sendToClient(MountRidden{.ret = 1, .mount_id = 42000805});
	EXPECT_EQ(mounts.getMountInfo().cur_mount, 42000804);
}

TEST_F(MountTest, LateReplyDoesNotPutTheHeroBackOnTheMount)
{
	mounts.change_mount(42000803);
	tick(0.5);
	// With 0.3 seconds each way, the reply to the query arrives after about 0.6 seconds. The hero
	// dismounts at 0.4, so the reply still describes him as riding when it comes in before 0.7.
	setLatency(0.3);
	mounts.query_info();
	tick(0.4); // the reply is on its way
	mounts.unload_mount();
	tick(0.3);
	EXPECT_FALSE(mounts.isRidingMount(42000803));

	// Leaves time for the reply to the dismounting as well, which must not change the result
	// either.
	tick(2);
	EXPECT_FALSE(mounts.isRidingMount(42000803));
}

TEST_F(MountTest, BadgeShowsOnlyIfTrainingOrRankUpIsPossible)
{
	// Writes straight into the client's pack and bypasses the server. Clearing it first keeps the
	// goods of the previous case from producing a badge.
	const auto setOnlyGoods = [](int goodsId, int num) {
		auto &goods = the<PackController>().getGoodsList();
		goods.clear();
		goods[1] = {.id = ObjId(1), .goods_id = goodsId, .cell = 1, .num = int16_t(num)};
	};

	// Fodder alone is enough for training. A rank-up needs 10 pills, training level 5 and 5000
	// coins together, and each of the last three cases misses one of these by exactly one.
	const struct {
		int goods, num, trainingLevel, coins;
		bool hasBadge;
	} cases[] = {{MOUNT_FODDER, 1, 1, 0, true},
				 {MOUNT_PILL, 10, 5, 5000, true},
				 {MOUNT_PILL, 9, 5, 5000, false},
				 {MOUNT_PILL, 10, 4, 5000, false},
				 {MOUNT_PILL, 10, 5, 4999, false}};
	for(auto &testCase : cases) {
		sendToClient(MountState{.level = 1, .train_lv = int16_t(testCase.trainingLevel)});
		setOnlyGoods(testCase.goods, testCase.num);
		the<RoleController>().getRoleInfo().coin = testCase.coins;
		EXPECT_EQ(checkAnyCanDo(), testCase.hasBadge)
			<< testCase.goods << " " << testCase.num << " " << testCase.trainingLevel << " " << testCase.coins;
	}
}

TEST_F(MountTest, TrainingAndRankUpUpdateTheBadge)
{
	// Changes only in the handler below, so the checks fail if the event isn't sent, even if the
	// rule itself gives the right answer.
	bool hasBadge = false;
	const auto subscription = the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [&] { hasBadge = checkAnyCanDo(); });
	auto &stableRecord = player->data<Stable>();
	stableRecord.trainLevel = 4;
	// One point below the limit, so a single fodder lifts the training from level 4 to 5, and with
	// it the last obstacle to the rank-up.
	stableRecord.trainExp = the<MountCfg>().getMountTrainListByLevel(4)->exp_limit - 1;
	giveRewards(*player, {{RewardType::eCoin, 50000}});
	// The first rank-up uses 10 pills, which leaves 15.
	putIntoBag(*player, MOUNT_PILL, 25);
	putIntoBag(*player, MOUNT_FODDER, 1);
	sendMountList(*player);
	tick(0.2);
	mounts.train(true);
	tick(0.2);
	EXPECT_EQ(countInBag(MOUNT_FODDER), 0);
	EXPECT_TRUE(hasBadge) << "the badge shows that a rank-up is possible";

	mounts.upgrade();
	tick(0.2);
	EXPECT_EQ(mounts.getMountInfo().level, 2);
	EXPECT_FALSE(hasBadge) << "the next rank-up needs more pills than the player has";
}

TEST_F(MountTest, UsingASummonsItemGivesTheMountAtOnce)
{
	constexpr int LENT_MOUNT = 42000805;
	putIntoBag(*player, MOUNT_SUMMONS, 1);
	tick(0.2);
	auto &pack = the<PackController>();
	// The pack expects the id of the single object, not the number of its kind, hence the lookup.
	pack.use_goods(pack.get_good_info_by_base_good_id(MOUNT_SUMMONS)->id, 1);
	tick(0.5);
	EXPECT_TRUE(mounts.ownsMount(LENT_MOUNT));
}

TEST_F(MountTest, GearBagIsFullWhenAllCellsAreUsed)
{
	auto &bag = mounts.getMountEquipGoodsInfo();
	// Neither cells nor goods: a plain comparison of 0 used with 0 available cells would call this
	// bag full.
	bag = {};
	EXPECT_FALSE(checkMountEquipBagIsFull()) << "a bag that the server hasn't sent isn't full";

	// The bag has two cells and one is used. The piece that arrives in cell 2 below fills it.
	sendToClient(MountBagContent{2, {{.id = ObjId(1), .goods_id = 86100102, .cell = 1, .num = 1}}});
	EXPECT_FALSE(checkMountEquipBagIsFull());
	EXPECT_TRUE(checkEquipPartCanbeEquipped(1));
	EXPECT_FALSE(checkEquipPartCanbeEquipped(2));

	sendToClient(
		StoredItemsChanged{StorageLocation::eMountBag, {{.id = ObjId(2), .goods_id = 86200203, .cell = 2, .num = 1}}});
	EXPECT_TRUE(checkMountEquipBagIsFull());
	EXPECT_FALSE(checkEquipPartCanbeEquipped(2)) << "the mount lacks the training for this gear";

	// An entry with a cell but no goods means that the cell has become empty.
	sendToClient(StoredItemsChanged{StorageLocation::eMountBag, {{.cell = 1}}});
	EXPECT_FALSE(checkMountEquipBagIsFull());
}

TEST_F(MountTest, GearIsWornStrengthenedAndTakenOff)
{
	auto &equip = the<EquipController>();
	// Refers to the client's own list, so it shows the current content after each tick without
	// being fetched again.
	auto &bag = mounts.getMountEquipGoodsInfo().goods;
	constexpr int BRIDLE = 86100102, PART = MountEquipSubtype::eFlies;
	for(int goods : {91330001, 91330002})
		putIntoBag(*player, goods, 99);
	putIntoBag(*player, BRIDLE, 1);
	tick(0.5);
	// The stones from above don't take up cells in the gear bag; the bridle is its only content.
	ASSERT_EQ(bag.size(), 1u);

	const int attackBefore = the<RoleController>().get_attack();
	equip.load_equip(bag.at(1).id);
	tick(0.5);
	EXPECT_TRUE(bag.empty());
	ASSERT_TRUE(equip.getMountEquipPartInfoByPart(PART));
	EXPECT_GT(the<RoleController>().get_attack(), attackBefore);

	// A try can fail, so the test doesn't expect ten steps. It asks for more than three and for
	// client and server to agree on the number.
	for(int i = 0; i < 10; i++) {
		mounts.strengthenMountEquip(PART);
		tick(0.2);
	}
	// Refers to the server's entry for the worn piece, so it is not used any more once the piece
	// has been taken off.
	const auto &wornGear = player->data<Wardrobe>().mountWorn.at(PART);
	EXPECT_GT(wornGear.equip_info->strengthen_step, 3);
	EXPECT_EQ(equip.getMountEquipPartInfoByPart(PART)->equip_info->strengthen_step,
			  wornGear.equip_info->strengthen_step);

	equip.unload_equip(wornGear.id);
	tick(0.5);
	EXPECT_FALSE(equip.getMountEquipPartInfoByPart(PART));
	// Exactly the old value: the bonus of the piece and of its strengthening must both be gone.
	EXPECT_EQ(the<RoleController>().get_attack(), attackBefore);
	ASSERT_EQ(bag.size(), 1u);

	mounts.decomposeMountEquipBatch({bag.at(1).id});
	tick(0.5);
	EXPECT_TRUE(bag.empty());
}

TEST_F(MountTest, StrengthenedGearShowsAnEffect)
{
	giveRewards(*player, {{RewardType::eCoin, 3580000}});
	for(int goods : {91330001, 91330002})
		putIntoBag(*player, goods, 99);
	putIntoBag(*player, 86100102, 1);
	equipOnMount(*player, player->data<MountGear>().goods.begin()->second.id);
	tick(0.5);
	MountEquipUI::showDlg();
	tick(1);
	tap("btnStrengthenTab");
	tap("btnStrengthen"); // the first step never fails
	ASSERT_TRUE(wait([&] { return readLabel("ttfStep") == "+1"; }));
	// The effect must be there right after the step and then remove itself, so that effects don't
	// pile up in the node.
	EXPECT_FALSE(findVisibleNode("nodeEffect")->children().empty());
	EXPECT_TRUE(wait([&] { return findVisibleNode("nodeEffect")->children().empty(); }));
}
