/*
 * Follows goods between the server's bag and the client's copy of it, along with the rules and
 * announcements that depend on them. Most tests change the server's player, let a tick carry the
 * change over and read the result from PackController or from counted events. Others write into
 * the client's data or push a message to reach a state directly. The last test needs no server and
 * uses a bare Runtime.
 */
#include "gameserver/Bag.h"
#include "AlertHand.h"
#include "GameTest.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/pack/BagGoods.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "features/pack/PackRules.h"
#include "features/pack/SellAlert.h"
#include "features/role/RoleController.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "net/GameSocket.h"
#include "ui/Screens.h"

namespace {
// The player's bag, both in the client and on the server.
class BagTest : public GameTest {
protected:
	// The game is entered before a test body runs, because player() dereferences the server's
	// record of the logged-in player.
	BagTest() { enterGame(); }

	Player &player() { return *server().findPlayerByName("灯影"); }
	void addToBag(int goodsId, int num)
	{
		putIntoBag(player(), goodsId, num);
		tick(0.2);
	}

	int countInBag(int goodsId) { return the<PackController>().get_good_num_by_base_good_id(goodsId); }
	// The goods must already be in the client's bag, as the lookup result is dereferenced
	// unchecked.
	ObjId findItemId(int goodsId) { return the<PackController>().get_good_info_by_base_good_id(goodsId)->id; }

	void receive(const StoredItemsChanged &storage)
	{
		player().push(storage);
		tick(0.1);
	}

	// The dialog object is the same for any screen; only the layout argument differs. A listener
	// therefore has to compare the layout to know what was closed.
	static void triggerDialogHide(const char *screen)
	{
		Dialog dialog(getDialogInfo("MailUI"));
		the<Event>().Trigger(DIALOG_HIDE, dialog, getDialogInfo(screen).layout);
	}

	// Changes the client's copy alone; the server keeps its own level.
	static void setLevel(int level) { the<RoleController>().getRoleInfo().lv = level; }
};
}

TEST_F(BagTest, GiftsCanBeOpenedAndStonesComposed)
{
	auto &pack = the<PackController>();
	EXPECT_EQ(pack.get_cell_num(), 80) << "the server sends the bag when the game begins";

	int usedGoods = 0, composedStones = 0;
	const auto useSubscription = the<Event>().Register(ON_USE_GOOD_RESULT, [&](const ItemUsed &) { usedGoods++; });
	const auto composeSubscription = the<Event>().Register(ON_ONEKEY_COMPOSE_SUCCESS, [&] { composedStones++; });
	addToBag(POUCH, 1);
	EXPECT_TRUE(isAnythingCanUse());

	pack.use_goods(findItemId(POUCH), 1);
	tick(0.2);
	EXPECT_EQ(countInBag(POUCH), 0);
	EXPECT_EQ(countInBag(HAT), 1);
	EXPECT_EQ(countInBag(81310101), 1) << "the gift contains equipment for the hero's career";

	pack.use_goods(findItemId(HAT), 1); // refused, as equipment can only be worn
	tick(0.2);
	// The refused hat counts too: the event reports a result, not a success.
	EXPECT_EQ(usedGoods, 2);

	// Three stones make one better stone, so 7 give 2 and leave 1.
	addToBag(JADE, 7);
	pack.onekeyCompose(BETTER_JADE);
	tick(0.2);
	EXPECT_EQ(countInBag(JADE), 1);
	EXPECT_EQ(countInBag(BETTER_JADE), 2);

	pack.onekeyCompose(BETTER_JADE); // too few are left
	tick(0.2);
	// Counts successful requests rather than stones: the first call made two stones but raised one
	// event, and the second raised none.
	EXPECT_EQ(composedStones, 1);
}

TEST_F(BagTest, GiftOpensOnlyWithEnoughFreeCells)
{
	// The contents need three cells, because coins take no cell.
	constexpr int CHEST = 85010002; // two pieces of equipment and a stack of jade, with coins
	auto &bag = player().data<Bag>();
	addToBag(CHEST, 2);
	for(const int freeCells : {2, 3}) {
		// The limit is set relative to the occupied cells, so exactly 2 and then 3 are free. With
		// 2 the chest stays unopened and both remain; with 3 one is used up.
		bag.cellCount = int16_t(bag.goods.size() + freeCells);
		the<PackController>().use_goods(findItemId(CHEST), 1);
		tick(0.2);
		EXPECT_EQ(countInBag(CHEST), freeCells == 3 ? 1 : 2) << freeCells;
	}
}

TEST_F(BagTest, CellsCostGoldAndSortingMergesStacks)
{
	auto &pack = the<PackController>();
	pack.unlockGrid(3);
	tick(0.2);
	EXPECT_EQ(pack.get_cell_num(), 83);
	EXPECT_EQ(the<RoleController>().get_gold(), 440);

	// The request is refused as a whole; the client does not get as many cells as the gold would
	// cover.
	pack.unlockGrid(100);
	tick(0.2);
	EXPECT_EQ(pack.get_cell_num(), 83) << "the player can't pay for so many cells";

	auto &bag = player().data<Bag>();
	// Written straight into the server's map with gaps between the cells. The 60 and 50 jades make
	// 110, which sorting turns into a full stack of 99 and one of 11.
	bag.goods[5] = {.id = ObjId(5), .goods_id = JADE, .cell = 5, .num = 60};
	bag.goods[9] = {.id = ObjId(9), .goods_id = JADE, .cell = 9, .num = 50};
	bag.goods[30] = {.id = ObjId(30), .goods_id = HAT, .cell = 30, .num = 1};
	// Direct writes send no message, so the client has to ask for the bag.
	pack.requestPackData();
	tick(0.1);
	pack.packBag();
	tick(0.2);
	std::vector<std::pair<int, int>> sortedGoods; // id and number
	for(auto &[cell, item] : pack.getGoodsList())
		sortedGoods.push_back({item.goods_id, item.num});
	EXPECT_EQ(sortedGoods, (std::vector<std::pair<int, int>>{{HAT, 1}, {JADE, 99}, {JADE, 11}}));
	// Three stacks end in cell 3: the gaps are closed and cells count from 1.
	EXPECT_EQ(pack.getGoodsList().rbegin()->first, 3);
}

TEST_F(BagTest, UsableGoodsAreRecognized)
{
	auto &pack = the<PackController>();
	const struct {
		int goods;
		bool usable;
	} cases[] = {{BUN, false}, {RED_BOX, false}, {JADE, false}, {POUCH, true}, {DRAW_BREEZE10_GOODS_ID, true},
				 {HAT, true}};
	for(auto &c : cases) {
		// Replaces the client's whole list, so the answer depends on this one item and not on the
		// previous case.
		pack.getGoodsList() = {{7, {.id = ObjId(1), .goods_id = c.goods, .cell = 7, .num = 1}}};
		EXPECT_EQ(isAnythingCanUse(), c.usable) << c.goods;
	}

	// The same box was not usable in the table above; the pushed list is what makes the
	// difference.
	player().push(OpenableRechargeGiftBags{{RED_BOX}});
	tick(0.1);
	EXPECT_TRUE(isGiftBagCanUse(RED_BOX)) << "the server has allowed to open this box";
}

TEST_F(BagTest, BetterEquipmentMustBeWearableAndStronger)
{
	// High enough for the basic hat but below the 20 that the next one needs, so its refusal is
	// due to the level.
	setLevel(10);
	EXPECT_TRUE(isEquipMorePowerful(HAT)) << "any hat is better than none";
	EXPECT_FALSE(isEquipMorePowerful(81200303)) << "this hat needs level 20";
	EXPECT_FALSE(isEquipMorePowerful(81320101)) << "this equipment belongs to another career";
	EXPECT_FALSE(isEquipMorePowerful(JADE));

	// Worn in the client only. An equal hat must not count as better, and further down a weaker
	// one must not either.
	DATA_GOODS_BRIEF worn{.id = ObjId(1), .goods_id = HAT, .cell = EquipSubtype::eHat, .num = 1};
	the<EquipController>().updateEquipInfo(worn);
	EXPECT_FALSE(isEquipMorePowerful(HAT));
	EXPECT_TRUE(isEquipMorePowerful(GOOD_HAT));

	worn.goods_id = GOOD_HAT;
	the<EquipController>().updateEquipInfo(worn);
	EXPECT_FALSE(isEquipMorePowerful(HAT));
}

TEST_F(BagTest, ItemUpdatesReachTheBagOrEquipmentTheyBelongTo)
{
	int equipmentUpdates = 0, bagUpdates = 0;
	const auto equipmentSubscription = the<Event>().Register(ON_EQUIP_INFO_UPDATE, [&] { equipmentUpdates++; });
	const auto bagSubscription = the<Event>().Register(ON_PACK_UPDATE, [&] { bagUpdates++; });
	const DATA_GOODS_BRIEF hat{.id = ObjId(1), .goods_id = HAT, .cell = 2, .num = 1};
	const DATA_GOODS_BRIEF pants{.id = ObjId(2), .goods_id = 81400101, .cell = 4, .num = 1};
	// Two items arrive in one message, yet listeners are called once.
	receive({StorageLocation::eLocationEquip, {hat, pants}});
	EXPECT_EQ(equipmentUpdates, 1) << "one event follows after all items of a message";
	EXPECT_EQ(the<EquipController>().get_load_equip_by_cell(4)->id, ObjId(2));

	receive({StorageLocation::eMountEquip, {hat}});
	EXPECT_EQ(equipmentUpdates, 2);

	// The mount's bag raises the same event as the player's bag, but its items must not show up
	// among the player's goods.
	receive({StorageLocation::eMountBag, {hat}});
	EXPECT_EQ(bagUpdates, 1);
	EXPECT_TRUE(the<PackController>().getGoodsList().empty());

	constexpr uint8_t UNKNOWN_STORAGE = 3;
	receive({UNKNOWN_STORAGE, {hat}});
	EXPECT_EQ(errors.size(), 1u) << "there is no storage with this number";
	// This error was expected, so it is removed from the collected ones.
	errors.clear();
}

TEST_F(BagTest, SacredWeaponIsAnnouncedEvenIfItsDataArrivesFirst)
{
	// Activating the weapon inside the handler sends its data before the returned reply, which
	// creates the order under test. The item needs no place in the bag, since this handler
	// replaces the normal one.
	server().answer<UseItem>([](Player &user, const UseItem &) {
		activateSacredWeapon(user, 30901);
		return ItemUsed{.base_goods_id = 89010001, .num = 1};
	});
	the<PackController>().use_goods(ObjId(1), 1);
	tick(0.5);
	EXPECT_TRUE(the<Screens>().findScreen("SacredWeaponShowUI"));
}

TEST_F(BagTest, PreviousScreenReopensWhenTheCharacterScreenCloses)
{
	int reopened = 0;
	the<PackController>().setReturnUI([&] { reopened++; });
	triggerDialogHide("MailUI");
	EXPECT_EQ(reopened, 0);
	// Closing the character screen twice calls the function once: it is dropped after use, so an
	// old screen can't reopen later.
	triggerDialogHide("CharacterUI");
	triggerDialogHide("CharacterUI");
	EXPECT_EQ(reopened, 1);
}

TEST_F(BagTest, SellingNeedsConfirmation)
{
	int sales = 0;
	showSellAlert(1, 1, [&] { sales++; });
	EXPECT_FALSE(isAlertActive()) << "unknown goods can't be sold";
	showSellAlert(JADE, 5, [&] { sales++; });
	EXPECT_TRUE(isAlertActive());
	tapAlertButton("btnOk");
	EXPECT_EQ(sales, 1);
}

TEST_F(BagTest, AnnouncementOfSpiritsWaitsUntilTheLotteryCloses)
{
	// The function must be open and the level high enough, otherwise the missing dialog below
	// would prove nothing about waiting.
	the<RoleController>().setOpenFunctions({FunctionIDS::SacredWeapon});
	setLevel(20);
	the<Screens>().show("DrawUI");
	// The lottery has to be on display before the spirits arrive, or the announcement could open
	// at once.
	ASSERT_TRUE(wait([] { return !the<UIMgr>().getShowingDlgs().empty(); }));
	addToBag(WEAPON_SPIRIT, 10);
	tick(1);
	EXPECT_FALSE(the<Screens>().findScreen("GetSpecialShowUI"));

	the<UIMgr>().closeAllDlg();
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("GetSpecialShowUI"); }));

	// Removes the first announcement, so the one found below must be new.
	the<UIMgr>().closeAllDlg();
	tick(1);
	// Uses putIntoBag directly because addToBag would let time pass between the two spirits.
	for(int spirit : {WEAPON_SPIRIT, WEAPON_SPIRIT + 1}) // as if both came out of one box
		putIntoBag(player(), spirit, 10);
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("GetSpecialShowUI"); }))
		<< "the dialog for the first spirit opens";
}

// Only a change in the number of spirits is news, not a move to another cell.
TEST(SpiritArrivals, RecordsOnlyChangesInTheNumberOfSpirits)
{
	// Comes first, as the shared objects reached through the<> need it and no fixture sets them up
	// here.
	Runtime run;
	the<RoleController>().getRoleInfo().lv = 19; // the news is shown from level 20 on
	SpiritArrivals spirits;
	spirits.addArrival(WEAPON_SPIRIT, 2);
	spirits.addArrival(WEAPON_SPIRIT, 0); // as when the bag is sorted
	// The zero must not overwrite the 2 recorded before it.
	EXPECT_EQ(spirits.getArrivals().at(WEAPON_SPIRIT).num, 2);
	// A loss is recorded with its sign, and the type follows from the goods id.
	spirits.addArrival(GENERAL_SPIRIT, -3);
	EXPECT_EQ(spirits.getArrivals().at(GENERAL_SPIRIT).num, -3);
	EXPECT_EQ(spirits.getArrivals().at(GENERAL_SPIRIT).type, SpiritArrival::GENERAL);
}
