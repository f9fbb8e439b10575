/*
 * Checks the equipment rules in two layers. EquipRulesTest writes level, coins, bag and worn items
 * straight into the client's controllers and then asks the rule functions, so their inputs are
 * exact. EquipServiceTest builds on it but sends real requests and compares the client's data with
 * the server's afterwards. A plain test between them formats decompose results without entering a
 * game. Requests need a tick before their effect is read, since replies arrive as simulated time
 * passes.
 */
#include "GameTest.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/equip/DecomposeResult.h"
#include "features/equip/DecomposeRules.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipSources.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

namespace {
constexpr int PLAIN_HAT = 81200202, PLAIN_SHOES = 81500202, PLAIN_CLOTH = 81310202, PLAIN_JADE = 82010101,
			  CLOTH_FRAGMENT = 80310303;

// Sets the client's data directly, without the server.
class EquipRulesTest : public GameTest {
protected:
	EquipRulesTest() { enterGame(); }

	// Derives the slot from the goods ID, so the item fits setWornEquipment() without further
	// data. The goods ID doubles as the object ID, so two items of the same goods would share one.
	// An entry in stones makes one hole, and 0 leaves it empty.
	static DATA_GOODS_BRIEF makeEquipment(int goodsId, int step, std::vector<int> stones = {0, 0, 0, 0})
	{
		DATA_GOODS_BRIEF item{
			.id = ObjId(goodsId), .goods_id = goodsId, .cell = int16_t(get_equip_cell_by_id(goodsId))};
		item.num = 1;
		item.equip_info.emplace();
		item.equip_info->strengthen_step = step;
		for(int stone : stones)
			item.equip_info->hole_infos.push_back({1, stone});
		return item;
	}

	// Another item for the same slot takes the place of the previous one; the loops over test
	// cases rely on that.
	static void setWornEquipment(const DATA_GOODS_BRIEF &item) { the<EquipController>().updateEquipInfo(item); }

	// Numbers the cells from 1 and derives the object ID from the cell, so the first item in an
	// empty bag gets 901. Since the cell follows from the bag's size, removing a single item in
	// between could make a later one overwrite another. Adding the same goods twice fills two
	// cells.
	static void addToBag(int goodsId, int num)
	{
		auto &goods = the<PackController>().getGoodsList();
		const int16_t cell = 1 + goods.size();
		goods[cell] = {.id = ObjId(900 + cell), .goods_id = goodsId, .cell = cell, .num = int16_t(num)};
	}

	// Changes the client's copy alone. The server keeps its own level and coins, so tests with
	// requests have to set both.
	static void setLevelAndCoins(int level, int coins)
	{
		the<RoleController>().getRoleInfo().lv = level;
		the<RoleController>().getRoleInfo().coin = coins;
	}
};
}

TEST_F(EquipRulesTest, StrengtheningCheckNamesTheMissingRequirement)
{
	using enum StrengthenCheck::Reason;
	// Has to come before the loop, which puts on shoes.
	EXPECT_EQ(checkEquipCanbeStrened(EquipSubtype::eShoes).reason, notWorn);

	// The result "fine" stands for three possible steps. At level 10, step 6 leaves enough room,
	// step 7 doesn't, and step 10 has reached the level and allows none. From step 6 the next
	// three steps cost 1350, 1670 and 2020: 1349 coins pay for none, 1350 for one and 5040 for all
	// three. Step 30 is the last one, so step 29 leaves a single step.
	const struct {
		int level, coins, step, reason;
		bool canStrengthenOnce;
	} cases[] = {
		{10, 99999, 6, fine, true},			 {10, 99999, 7, levelForMore, true},
		{10, 99999, 10, lowLevel, false},	 {50, 1349, 6, noCoin, false},
		{50, 1350, 6, coinForMore, true},	 {50, 1350 + 1670 + 2020, 6, fine, true},
		{99, 999999, 29, coinForMore, true}, // No price exists for a third step.
		{99, 999999, 30, topStep, false},
	};
	for(auto &testCase : cases) {
		setLevelAndCoins(testCase.level, testCase.coins);
		setWornEquipment(makeEquipment(PLAIN_SHOES, testCase.step));
		const auto check = checkEquipCanbeStrened(EquipSubtype::eShoes);
		EXPECT_EQ(check.reason, testCase.reason)
			<< "level " << testCase.level << ", step " << testCase.step << ", coins " << testCase.coins;
		EXPECT_EQ(check.canStrengthenOnce(), testCase.canStrengthenOnce);
		EXPECT_EQ(checkEquipCanbeStrenedOnce(EquipSubtype::eShoes), testCase.canStrengthenOnce);
	}
	EXPECT_EQ(getStrengthenedValue(10, 14, 50), 18) << "the increase is rounded up";
}

TEST_F(EquipRulesTest, JadeCanBeInlaidIfItFitsAndThePlayerCanPay)
{
	setLevelAndCoins(20, 100);
	setWornEquipment(makeEquipment(PLAIN_HAT, 0));
	EXPECT_FALSE(checkEquipCanbeInlaid(EquipSubtype::eHat));

	// The hat is the only piece worn, so a stone that doesn't fit it leaves nothing to inlay even
	// though the coins suffice.
	addToBag(82140101, 1); // a stone for clothes
	EXPECT_FALSE(isAnyEquipCanbeInlaid());
	addToBag(PLAIN_JADE, 1);
	EXPECT_TRUE(checkEquipCanbeInlaid(EquipSubtype::eHat));

	setLevelAndCoins(20, 99);
	EXPECT_FALSE(checkEquipCanbeInlaid(EquipSubtype::eHat)) << "inlaying costs 100 coins";

	setLevelAndCoins(20, 200);
	EXPECT_FALSE(isInlaidJadeCanBeUpgrade(PLAIN_JADE)) << "one of three jades is missing";

	addToBag(PLAIN_JADE, 1);
	EXPECT_TRUE(isInlaidJadeCanBeUpgrade(PLAIN_JADE)) << "the inlaid jade counts as one of the three";
	// The bag holds no jade better than the inlaid one, and one of the same kind is no reason to
	// replace it.
	EXPECT_FALSE(isInlaidJadeCanBeReplace(PLAIN_JADE));

	addToBag(82010201, 1);
	EXPECT_FALSE(isInlaidJadeCanBeReplace(PLAIN_JADE)) << "inlaying a better jade costs 500 coins";
	// Exactly the price is enough: the comparison includes equality, as with the 100 coins above.
	setLevelAndCoins(20, 500);
	EXPECT_TRUE(isInlaidJadeCanBeReplace(PLAIN_JADE));
}

TEST_F(EquipRulesTest, DecomposingPreciousEquipmentAndNeededFragmentsRequiresConfirmation)
{
	constexpr int COMMON_HAT = 81200303, PRECIOUS_HAT = 81200304;
	const auto getWarning = [](int kind, std::vector<int> goodsIds) {
		std::vector<DATA_GOODS_BRIEF> items;
		for(int id : goodsIds)
			items.push_back({.goods_id = id});
		return getDecomposeWarning(kind, items);
	};
	EXPECT_EQ(getWarning(GoodType::eEquip, {COMMON_HAT}), "");
	// One precious piece is enough for the warning, wherever it stands in the list.
	EXPECT_EQ(getWarning(GoodType::eEquip, {COMMON_HAT, PRECIOUS_HAT}), text("equip.decompose_alert"));

	EXPECT_EQ(getWarning(GoodType::eEquipFragment, {CLOTH_FRAGMENT}), "");
	// Fragments count as needed once the piece they belong to is worn, so the same kind of
	// fragment that passed above now causes a warning.
	setWornEquipment(makeEquipment(PLAIN_CLOTH, 0));
	const std::string name = the<GoodsCfg>().get_goods_name(CLOTH_FRAGMENT);
	// The message lists a name per item and doesn't merge duplicates, hence the same name twice.
	EXPECT_EQ(getWarning(GoodType::eEquipFragment, {CLOTH_FRAGMENT, CLOTH_FRAGMENT}),
			  text("equip.decompose_needed_fragment", name + "," + name));
}

TEST_F(EquipRulesTest, BetterEquipmentInheritsTheStrengtheningOfTheOldOne)
{
	// Inheriting takes a worn item with at least one step and a better new one. The hat that
	// replaces one of the same goods gets nothing in spite of 3 steps.
	const struct {
		int wornGoods, step, newGoods;
		bool isInherited;
	} cases[] = {
		{81200101, 3, PLAIN_HAT, true},	  {81200101, 0, PLAIN_HAT, false}, // no steps to inherit
		{PLAIN_HAT, 3, PLAIN_HAT, false}, {81200303, 3, PLAIN_HAT, false},
		{81310404, 3, 81310505, true},	  {81310101, 3, 81310606, true},
	};
	for(auto &testCase : cases) {
		setWornEquipment(makeEquipment(testCase.wornGoods, testCase.step));
		EXPECT_EQ(findItemToInheritFrom(testCase.newGoods) != nullptr, testCase.isInherited)
			<< testCase.wornGoods << " " << testCase.newGoods;
	}

	// The loop has left a different hat on, from which PLAIN_HAT inherits nothing, so the
	// favourable case is set up again.
	setWornEquipment(makeEquipment(81200101, 3));
	addToBag(PLAIN_HAT, 1);
	// The first item in the bag has the ID 901. As the worn hat has steps to pass on, this call
	// asks for a transfer, whereas the unknown 902 leads to a plain request to equip it.
	auto_inhert_equip(ObjId(901));
	auto_inhert_equip(ObjId(902)); // An unknown item: the server has to refuse it.
	tick(0.1);
	EXPECT_EQ(server().lastReceived<TransferEquipmentUpgrades>()->equip_id2, ObjId(901));
	EXPECT_EQ(server().lastReceived<EquipItem>()->equip_id, ObjId(902));
}

TEST_F(EquipRulesTest, EachTabPreselectsEquipmentThatCanBeImproved)
{
	setLevelAndCoins(20, 99999);
	// Nothing is worn yet, and the choice falls back to the hat.
	EXPECT_EQ(getDefaultSelectedEquip(EquipTab::TabStrengthen), EquipSubtype::eHat);
	setWornEquipment(makeEquipment(PLAIN_CLOTH, 30)); // at the highest step
	EXPECT_EQ(getDefaultSelectedEquip(EquipTab::TabStrengthen), EquipSubtype::eCloth);

	setWornEquipment(makeEquipment(PLAIN_SHOES, 1));
	// The shoes can still be strengthened and therefore win over the cloth at its highest step.
	// The tab for decomposing isn't influenced by that and stays with the cloth.
	EXPECT_EQ(getDefaultSelectedEquip(EquipTab::TabStrengthen), EquipSubtype::eShoes);
	EXPECT_EQ(getDefaultSelectedEquip(EquipTab::TabDecompose), EquipSubtype::eCloth);

	addToBag(80310303, 12);
	EXPECT_EQ(getDefaultSelectedEquip(EquipTab::UpgradeQuality), EquipSubtype::eCloth);
	// Coins and fragments stay the same, so the level is the one thing that can make the upgrade
	// fail.
	setLevelAndCoins(19, 99999);
	EXPECT_FALSE(checkEquipCanUpgrade(EquipSubtype::eCloth)) << "the upgraded piece needs level 20";
}

TEST_F(EquipRulesTest, BadgeShowsOnlyForUnlockedAndWorthwhileActions)
{
	setLevelAndCoins(20, 0);
	// Inlaying is left out here on purpose of the check further down, where a possible inlay must
	// not light the badge.
	the<RoleController>().setOpenFunctions({FunctionIDS::Strengthen, FunctionIDS::StrengthenWash});
	setWornEquipment(makeEquipment(PLAIN_HAT, 0));
	addToBag(WASH_STONE, 4);
	EXPECT_TRUE(isAnyEquipCanbeWashed());
	EXPECT_FALSE(check_if_weapon_any_can_do()) << "four stones are too few for a badge";

	// The fifth stone goes into a cell of its own, so the badge has to add up the stones of
	// several cells.
	addToBag(WASH_STONE, 1);
	EXPECT_TRUE(check_if_weapon_any_can_do());

	// Removes the five stones, which would otherwise keep the badge lit and hide the effect of the
	// jade.
	the<PackController>().getGoodsList().clear();
	addToBag(PLAIN_JADE, 1);
	setLevelAndCoins(20, 100);
	EXPECT_TRUE(isAnyEquipCanbeInlaid());
	EXPECT_FALSE(check_if_weapon_any_can_do()) << "inlaying isn't unlocked";

	setLevelAndCoins(3, 99999);
	EXPECT_TRUE(isAnyEquipCanbeStrened());
	EXPECT_FALSE(check_if_weapon_any_can_do()) << "the badge needs three possible steps";

	// The hat is at step 0. Level 3 allows strengthening but not three steps, while level 4 does,
	// in line with step 6 at level 10.
	setLevelAndCoins(4, 99999);
	EXPECT_TRUE(check_if_weapon_any_can_do());
}

TEST_F(EquipRulesTest, EquipmentIsFoundInShopsAndDungeons)
{
	const auto countSources = [](int type, int id) { return getEquipSources(type, id).size(); };
	EXPECT_EQ(countSources(GoodType::eEquip, EquipSubtype::eCloth), 1u) << "weapons come only from the arena's shop";
	EXPECT_GE(countSources(GoodType::eEquip, EquipSubtype::eHat), 1u);
	EXPECT_EQ(getEquipSources(GoodType::eEquipFragment, 91220001)[0].mark, EquipSource::recommended);
	EXPECT_EQ(countSources(GoodType::eMountEquip, 1), 1u);

	// Keeps the order in which the sources are returned, so the comparison with 1 and 2 also rules
	// out duplicates. A source without a number would appear as 0 and fail it.
	std::vector<int> teamLevels;
	for(auto &source : getEquipSources(GoodType::eEquip, EquipSubtype::eHat)) {
		EXPECT_FALSE(source.name.empty());
		if(source.function == FunctionIDS::TeamDungeon)
			teamLevels.push_back(source.arg.number.value_or(0));
	}
	EXPECT_EQ(teamLevels, (std::vector{1, 2}));

	showLackOfEquipAlert(GoodType::eEquip, EquipSubtype::eHat);
	tick(0.2);
	EXPECT_TRUE(findVisibleNode("btnGo"));
}

TEST(DecomposeResultTest, ShortListsStartWithEmptyLines)
{
	Runtime run;
	the<MultiLang>().load("res/text/zh.txt");
	EquipmentBatchDecomposed reply{.ret_info = {{0}, {0}, {0}}};
	EXPECT_EQ(describeDecomposeResult(DecomposeResult(reply)).size(), 3u);

	// The same reply grows from check to check: three results alone give 3 lines, seven rewards
	// make it 6, and a further result with a jade stone makes it 10.
	for(int i = 0; i < 7; i++)
		reply.reward_items.push_back({.type = 2, .num = i});
	EXPECT_EQ(describeDecomposeResult(DecomposeResult(reply)).size(), 2u + 1 + 3);

	reply.ret_info.push_back({1});
	reply.reward_jadestone.push_back({.type = 2, .num = 1});
	EXPECT_EQ(describeDecomposeResult(DecomposeResult(reply)).size(), 4u + 4 + 2);
}

// ---------------------------------------------------------------- with the server

namespace {
class EquipServiceTest : public EquipRulesTest {
protected:
	EquipServiceTest()
	{
		// The server decides by its own level and coins while the client's rule checks read
		// theirs, so both start with the same values.
		player().role.ga.lv = 20;
		player().role.ga.coin = 100000;
		setLevelAndCoins(20, 100000);
		strengthenSubscription = the<Event>().Register(ON_EQUIP_STRENGTHEN_INFO_UPDATE, [this] { successes++; });
		failureSubscription = the<Event>().Register(ON_EQUIP_STRENGTHEN_FAILED, [this] { failures++; });
	}
	Player &player() { return *server().onlinePlayers()[0]; }
	// Reads the client's data and not the server's. Both the item and its equip_info are
	// dereferenced unchecked, so something has to be worn at this part.
	static const DATA_EQUIP_INFO &wornEquipInfo(int part)
	{
		return *the<EquipController>().get_load_equip_by_cell(part)->equip_info;
	}

	Subscription strengthenSubscription, failureSubscription;
	int successes = 0, failures = 0;
};
}

TEST_F(EquipServiceTest, StrengtheningCostsCoinsAndRaisesPower)
{
	wearNewItem(player(), PLAIN_HAT, 0);
	// The hat was put on at the server, and the client has to ask before it knows about it.
	the<EquipController>().queryInfo();
	tick(0.1);
	const int powerBefore = the<RoleController>().get_power();
	the<EquipController>().strengthen(EquipSubtype::eHat, 1);
	tick(0.1);
	EXPECT_EQ(wornEquipInfo(EquipSubtype::eHat).strengthen_step, 1);
	EXPECT_EQ(the<RoleController>().get_coin(), 100000 - 60);
	EXPECT_GT(the<RoleController>().get_power(), powerBefore);
	EXPECT_EQ(successes, 1);

	// Eight orders of ten steps could lead from step 1 to 81, but the steps have to stop at 20.
	for(int i = 0; i < 8; i++) {
		the<EquipController>().strengthen(EquipSubtype::eHat, 10);
		tick(0.1);
	}
	EXPECT_EQ(wornEquipInfo(EquipSubtype::eHat).strengthen_step, 20) << "the player's level limits the steps";
	EXPECT_EQ(the<RoleController>().get_coin(), player().role.ga.coin);

	// Neither message raises a step that the client can see, as the hat is at 20 already. They
	// must not be announced as successes.
	player().push(EquipmentStrengthened{0, 1, 9}); // Slot 1 holds the career's weapon.
	player().push(EquipmentStrengthened{0, EquipSubtype::eHat, 20});
	// Read before the tick in which the client handles the two messages, so it is still the old
	// count.
	const int successesBefore = successes;
	tick(0.1);
	EXPECT_EQ(successes, successesBefore);
	EXPECT_GE(failures, 1);
}

TEST_F(EquipServiceTest, RerolledAttributesCanBeSavedOrDiscarded)
{
	wearNewItem(player(), PLAIN_HAT, 0);
	putIntoBag(player(), WASH_STONE, 9);
	auto &equip = the<EquipController>();
	equip.queryInfo();
	tick(0.1);
	const ObjId id = equip.get_load_equip_by_cell(EquipSubtype::eHat)->id;
	std::vector<DATA_WASH_ATTR> offeredAttributes;
	// Hides the fixture's counter of the same name, which counts failed strengthening instead of
	// failed rerolls.
	int failures = 0;
	const auto subscription = the<Event>().Register(ON_EQUIP_WASH, [&](const Washed *wash) {
		// A failed reroll triggers the same event with a null pointer, so the handler has to check
		// it before reading the attributes.
		if(!wash) {
			failures++;
			return;
		}
		EXPECT_EQ(wash->before.equip_info->wash_attr_info[0].value, 0);
		offeredAttributes = wash->after.equip_info->wash_attr_info;
	});
	const auto sumAttributes = [&] {
		int sum = 0;
		for(auto &attribute : wornEquipInfo(EquipSubtype::eHat).wash_attr_info)
			sum += attribute.value;
		return sum;
	};

	// Takes five of the nine stones. The offer is discarded afterwards, so the worn hat has to
	// keep its zeros.
	equip.wash_equip(id, 1, 5);
	tick(0.1);
	equip.unsave_wash(id);
	tick(0.1);
	EXPECT_EQ(sumAttributes(), 0);

	equip.wash_equip(id, 1, 5); // fails: only four stones are left
	tick(0.1);
	EXPECT_EQ(failures, 1);

	// This kind of reroll works although four stones weren't enough for the first kind.
	equip.wash_equip(id, 2, 10);
	tick(0.1);
	equip.save_wash(id);
	tick(0.1);
	ASSERT_EQ(offeredAttributes.size(), 4u);
	for(size_t i = 0; i < offeredAttributes.size(); i++)
		EXPECT_EQ(wornEquipInfo(EquipSubtype::eHat).wash_attr_info[i].value, offeredAttributes[i].value);
	// The loop would also pass if offer and hat both held zeros; a positive sum shows that
	// something was really gained.
	EXPECT_GT(sumAttributes(), 0);
}

TEST_F(EquipServiceTest, ServerRecordsInlaidAndDecomposedItems)
{
	putIntoBag(player(), PLAIN_HAT, 1);
	putIntoBag(player(), PLAIN_JADE, 3);
	auto &bag = player().data<Bag>();
	auto &equip = the<EquipController>();
	// The IDs are read now because the hat leaves its cell in the bag when it is put on. The cells
	// follow the order in which the items were added.
	const ObjId hat = bag.goods.at(1).id, jade = bag.goods.at(2).id;
	equip.load_equip(hat);
	tick(0.1);
	equip.inlay_jade_stone(EquipSubtype::eHat, 2, jade); // refused: this hole takes another kind
	tick(0.1);
	equip.inlay_jade_stone(EquipSubtype::eHat, 1, jade);
	// The inlaid jade and the two left in the bag make the three that the upgrade consumes, so no
	// plain jade remains.
	equip.upgradeInlaidJade(EquipSubtype::eHat, 1);
	tick(0.1);
	equip.queryInfo();
	tick(0.1);
	// Requests count holes from 1, whereas hole_infos counts from 0.
	EXPECT_EQ(wornEquipInfo(EquipSubtype::eHat).hole_infos[0].base_goods_id, 82010201);
	EXPECT_EQ(bag.count(PLAIN_JADE), 0);

	// Taking the jade out first brings it back to the bag, and taking the hat off makes it
	// available for decomposing.
	equip.detach_jade_stone(EquipSubtype::eHat, 1);
	equip.unload_equip(hat);
	equip.decomposeEquipBatch({hat, hat});
	tick(0.1);
	equip.queryInfo();
	tick(0.1);
	EXPECT_FALSE(equip.get_load_equip_by_cell(EquipSubtype::eHat));
	EXPECT_EQ(bag.count(PLAIN_HAT), 0);
	EXPECT_EQ(bag.count(82010201), 1);
	EXPECT_EQ(bag.count(WASH_STONE), 1) << "an item listed twice is decomposed once";
}

TEST_F(EquipServiceTest, JadeIsReplacedByTheBestThePlayerCanAfford)
{
	constexpr int BETTER_JADE = 82010201, BEST_JADE = 82010301; // Inlaying them costs 500 and 2,000 coins.
	wearNewItem(player(), PLAIN_HAT, 0);
	// Written straight into the server's worn item, so no coins or jades are spent on the starting
	// state.
	player().data<Wardrobe>().wornItemAt(EquipSubtype::eHat)->equip_info->hole_infos[0].base_goods_id = PLAIN_JADE;
	putIntoBag(player(), BETTER_JADE, 1);
	putIntoBag(player(), BEST_JADE, 1);
	// Pays for the better jade but not for the best one, so choosing by quality alone would end in
	// a refusal. The purchase uses up the coins exactly.
	player().role.ga.coin = 500;
	sendCurrencyAmount(player(), RewardType::eCoin);
	tick(0.1);
	ASSERT_TRUE(isInlaidJadeCanBeReplace(PLAIN_JADE));

	the<EquipController>().replaceInlaidJade(EquipSubtype::eHat, 1);
	tick(0.1);
	EXPECT_EQ(wornEquipInfo(EquipSubtype::eHat).hole_infos[0].base_goods_id, BETTER_JADE);
	EXPECT_EQ(player().role.ga.coin, 0);
}
