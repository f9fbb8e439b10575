/*
 * Checks the weapon and its stones, from the plain calculation of experience up to taps on the
 * screens. The first two tests need no requests: they call the rules and StoneUpgrade directly.
 * The others act through the client's WeaponController or its screens, let time pass until the
 * server has answered, and then compare the client's view with the server's armory, the player's
 * money or the last request received. Where a test changes the armory directly, the client has to
 * query it before a screen can show it.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "TextsIn.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "features/equip/Furnished.h"
#include "features/weapon/StoneGoods.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "features/weapon/WeaponUI.h"
#include "gameserver/Armory.h"
#include "ui/TipsManager.h"

namespace {
class WeaponTest : public GameTest {
protected:
	WeaponTest()
	{
		enterGame();
		prepareForWorkshop(player());
		tick(0.1);
	}
	Player &player() { return *server().onlinePlayers()[0]; }
	Armory &armory() { return player().data<Armory>(); }
	static WeaponController &weapon() { return the<WeaponController>(); }
	template <class Screen> void openScreen()
	{
		Screen::showDlg();
		ASSERT_TRUE(wait([] { return Screen::getBuiltInstance(); }));
		tick(0.5);
	}
	// Inserts a stone by a request of the client, so the server may refuse it. Tests use this for
	// closed slots and unsuitable stones, where the new stone stays out of the slot.
	void insertStone(int goodsId, int slot)
	{
		weapon().query_stone_bag();
		weapon().load_stone(addStoneToBag(player(), goodsId)->id, slot);
		tick(0.2);
	}
};
}

TEST_F(WeaponTest, StonesLevelUpByAbsorbingOthers)
{
	// The stone starts at level 1 with 40 points. Level 2 takes 120 and level 3 another 240, so a
	// gain of 330 makes 370, less 120 is 250, less 240 leaves 10 at level 3. A gain of 79 stops
	// one point short of level 2, and at level 4 the surplus is dropped.
	const DATA_WEAPON_STONE young{.id = ObjId(1), .goods_id = DRAGON, .lv = 1, .exp = 40};
	const struct {
		int gainedExp, expectedLevel, remainingExp;
	} cases[] = {{0, 1, 40}, {79, 1, 119}, {80, 2, 0}, {250, 2, 170}, {320 + 10, 3, 10}, {99999, 4, 0}};
	for(auto &testCase : cases) {
		const auto grownStone = add_stone_exp(young, testCase.gainedExp);
		EXPECT_EQ(grownStone.lv, testCase.expectedLevel) << testCase.gainedExp;
		EXPECT_EQ(grownStone.exp, testCase.remainingExp) << testCase.gainedExp;
	}

	// A swallowed stone gives back what its levels took, 120 and 240, then a further 40 and the 5
	// points towards its next level: 405 in all.
	EXPECT_EQ(get_stone_swallowed_add_exp({.goods_id = DRAGON, .lv = 3, .exp = 5}), 120 + 240 + 40 + 5);
	EXPECT_TRUE(is_stone_reach_limit({.goods_id = DRAGON, .lv = 4}));
}

TEST_F(WeaponTest, NoMoreStonesCanBeMarkedOnceTheUpgradeReachesTheTopLevel)
{
	const DATA_WEAPON_STONE stone{.id = ObjId(1), .goods_id = DRAGON, .lv = 3};
	const DATA_WEAPON_STONE bigStone{.id = ObjId(2), .goods_id = DRAGON, .lv = 4};
	const DATA_WEAPON_STONE smallStone{.id = ObjId(3), .goods_id = DRAGON, .lv = 1};
	StoneUpgrade upgrade(stone);
	EXPECT_FALSE(upgrade.canMark(stone)) << "a stone can't swallow itself";

	// One stone of level 4 lifts the result from 3 to 4, the top level. From then on canMark
	// refuses even a small stone.
	upgrade.mark(bigStone);
	EXPECT_EQ(upgrade.getResult().lv, 4);
	EXPECT_FALSE(upgrade.canMark(smallStone)) << "its experience would be lost";

	// The result is worked out from the marks, so without them it falls back to the level of the
	// stone itself, and marking is possible again.
	upgrade.unmarkAll();
	EXPECT_EQ(upgrade.getResult().lv, 3);
	EXPECT_TRUE(upgrade.canMark(smallStone));
}

TEST_F(WeaponTest, StonesCanBeInsertedReplacedAndFormASet)
{
	openScreen<WeaponUI>();
	insertStone(DRAGON, 1);
	const int powerWithOneStone = weapon().getWeaponInfo().power;
	insertStone(TIGER, 2);
	EXPECT_EQ(sumStoneBonuses(weapon().getLoadedStones()).at(BattleAttribute::hp), 120)
		<< "two stones of a set add a bonus";
	EXPECT_GT(weapon().getWeaponInfo().power, powerWithOneStone);

	// The id is noted now, because slot 2 holds another stone after the next insertion.
	const ObjId tigerId = weapon().get_load_stone_by_cell(2)->id;
	insertStone(SUN, 2);
	// The bag was empty before the SUN stone came, so that stone lay in cell 1, which the TIGER
	// stone now takes over.
	EXPECT_EQ(weapon().getStoneBags().at(tigerId).cell, 1) << "the replaced stone takes the new one's cell in the bag";
	EXPECT_EQ(weapon().get_load_stone_by_cell(2)->goods_id, SUN);

	insertStone(SUN, 3);
	EXPECT_EQ(weapon().getLoadedStones().size(), 2u) << "the third slot isn't forged yet";
	// A feed stone is refused, so slot 1 keeps its DRAGON stone.
	insertStone(FEED, 1);
	EXPECT_EQ(weapon().get_load_stone_by_cell(1)->goods_id, DRAGON);

	weapon().unload_stone(weapon().get_load_stone_by_cell(1)->id);
	tick(0.1);
	EXPECT_FALSE(weapon().get_load_stone_by_cell(1));
	// A stone is either in a slot or in the bag, so no id may occur in both maps.
	for(auto &[id, stone] : weapon().getLoadedStones())
		EXPECT_FALSE(weapon().getStoneBags().contains(id));
}

TEST_F(WeaponTest, WeaponCanBeStrengthenedAndForged)
{
	openScreen<WeaponUI>();
	tap("btnStrengthen");
	tick(0.2);
	EXPECT_EQ(weapon().getWeaponInfo().strengthen_step, 0) << "strengthening without material fails";

	tap(*findVisibleNode("nodeGoods")->children()[0]);
	EXPECT_TRUE(findVisibleNode("ttfDesc")) << "a tip explains the missing material";
	// Hiding the tip must leave the weapon screen open beneath it.
	the<TipsManager>().hideTips();
	EXPECT_TRUE(WeaponUI::getBuiltInstance());

	putIntoBag(player(), SHARD, 500);
	tick(0.1);
	EXPECT_NE(collectTexts(*findVisibleNode("nodeGoods")).find("500/"), std::string::npos)
		<< "the count follows the bag";

	const int powerBefore = weapon().getWeaponInfo().power, coinsBefore = player().role.ga.coin;
	// Five taps are made, but three steps gained are enough for the check, so a tap may fail.
	for(int i = 0; i < 5; i++) {
		tap("btnStrengthen");
		tick(0.2);
	}

	EXPECT_GE(weapon().getWeaponInfo().strengthen_step, 3);
	EXPECT_GT(weapon().getWeaponInfo().power, powerBefore);
	EXPECT_LT(player().role.ga.coin, coinsBefore);

	tap("btnTabForge");
	EXPECT_EQ(findList("nodeSlots").get_total_cell(), 4);

	tap("btnForge");
	tick(0.2);
	EXPECT_EQ(weapon().getWeaponInfo().forge_step, 1);
	EXPECT_EQ(findList("nodeSlots").get_total_cell(), 6) << "the list also shows the slots of the next step";

	// Shards are left, but without coins the second forging must change nothing.
	player().role.ga.coin = 0;
	tap("btnForge");
	tick(0.2);
	EXPECT_EQ(weapon().getWeaponInfo().forge_step, 1);
}

// A batch repeats the draw automatically. Further taps on the button must not start a second batch.
TEST_F(WeaponTest, BatchDrawStopsWhenTheMoneyRunsOut)
{
	setLatency(0); // each draw waits for the previous answer
	openScreen<WeaponUI>();
	tap("btnTabDraw");
	EXPECT_FALSE(findVisibleNode("btnGoldDraw")) << "the draw for gold needs VIP 3";

	tap("btnBatch");
	tap("btnDraw");
	tap("btnDraw");
	tick(0.1);
	const int drawsBefore = server().countReceived<DrawWeaponStone>();
	tick(3);
	// One batch makes 6 to 10 draws in three seconds. A second one running beside it would make at
	// least 12 and break the upper limit.
	EXPECT_LE(server().countReceived<DrawWeaponStone>() - drawsBefore, 10);
	EXPECT_GE(server().countReceived<DrawWeaponStone>() - drawsBefore, 6);

	player().role.ga.coin = 0;
	tick(1);
	EXPECT_EQ(readLabel("ttfBatch"), text("weapon.batch_draw")) << "the batch stops when the coins run out";

	// Counted a second after the coins ran out, when a draw still under way has been answered. The
	// number must then stand still.
	const int drawsAtEnd = server().countReceived<DrawWeaponStone>();
	tick(1);
	EXPECT_EQ(server().countReceived<DrawWeaponStone>(), drawsAtEnd);
	const size_t foundCount = armory().foundStones.size();
	ASSERT_GT(foundCount, 0u);

	tap("btnMove");
	tick(0.2);
	EXPECT_TRUE(weapon().getDrawInfo().tmp_bags.empty());
	// The bag held no stones before the move, so its size must equal the number of stones found.
	EXPECT_EQ(weapon().getStoneBags().size(), foundCount);
}

// Players who pay with gold search at the last place, wherever they have got to with coins.
TEST_F(WeaponTest, SearchForGoldGivesTheFightingSpiritOfTheLastPlace)
{
	setLatency(0);
	auto &hero = player().role.ga;
	hero.vip = 3;
	hero.gold = 1000000;
	hero.fighting_spirit = 0;
	// A search need not bring fighting spirit, so it is repeated up to 500 times. The loop ends at
	// the first gain, which makes the 50 checked below the yield of a single search.
	for(int search = 0; search < 500 && hero.fighting_spirit == 0; search++) {
		// Keeps the found stones from piling up over so many searches.
		armory().foundStones.clear();
		the<GameSocket>().send(DrawWeaponStone{.type = 2});
		tick(0.1);
	}
	EXPECT_EQ(hero.fighting_spirit, 50);
}

TEST_F(WeaponTest, StoneAbsorbsTheSelectedStones)
{
	insertStone(DRAGON, 1);
	for(int i = 0; i < 8; i++)
		addStoneToBag(player(), FEED);
	addStoneToBag(player(), SUN)->is_locked = 1;

	// The map is keyed by the stone's id, so a new id means taking the stone out and entering it
	// again under the other key.
	DATA_WEAPON_STONE stoneWithLongId = *addStoneToBag(player(), FEED);
	armory().stonesInBag.erase(stoneWithLongId.id);
	stoneWithLongId.id = ObjId(int64_t(5) << 32 | 7); // too long for the request
	armory().stonesInBag[stoneWithLongId.id] = stoneWithLongId;

	// The stones were added on the server's side, so the client has to ask for them before its
	// screen can offer them.
	weapon().query_info();
	openScreen<WeaponStoneUI>();
	EXPECT_EQ(readLabel("ttfLevel"), "1" + text("common.level"));

	// The first tap on btnUpgrade opens the choice of stones. The second one, further below, sends
	// the request with the marked ones.
	tap("btnUpgrade");
	tap("btnSwallow");
	const std::string previewedLevel = readLabel("ttfLevel");
	EXPECT_NE(previewedLevel, "1" + text("common.level"));

	tap("btnUnload"); // unmarks the stones
	EXPECT_EQ(readLabel("ttfLevel"), "1" + text("common.level"));

	tap("btnSwallow");
	tap("btnUpgrade");
	tick(0.3);
	EXPECT_EQ(readLabel("ttfLevel"), previewedLevel) << "the stone reaches the level that was previewed";
	EXPECT_TRUE(findVisibleNode("nodeSlots")) << "the slots show again after the upgrade";
	// The bag holds ten stones: eight of FEED, the locked SUN and the one with the long id. The
	// first eight remain.
	EXPECT_EQ(server().lastReceived<FeedWeaponStone>()->swallowed_list.size(), 8u)
		<< "the locked stone and the one with the long id are left out";
	EXPECT_TRUE(armory().stonesInBag.contains(stoneWithLongId.id));

	errors.clear(); // the client logged the stone that it left out
	WeaponStoneUI::closeDlg();
	tick(0.5);
	EXPECT_GE(server().countReceived<SortWeaponStoneBag>(), 1);
}

// The stones marked for swallowing stay marked and count for the next stone. Empty slots are skipped meanwhile.
TEST_F(WeaponTest, SwitchingToTheNextStoneKeepsTheSelection)
{
	// The higher forge level opens slot 4, which the second stone needs.
	armory().forgeLevel = 2;
	insertStone(DRAGON, 1);
	insertStone(DRAGON, 4);
	for(int i = 0; i < 3; i++)
		addStoneToBag(player(), FEED);
	weapon().query_info();
	openScreen<WeaponStoneUI>();
	tap("btnNext");
	EXPECT_FALSE(findVisibleNode("btnUpgrade")) << "an empty slot has no upgrade button";
	EXPECT_EQ(selectedRows("nodeSlots"), std::vector{2});

	tap("btnPrev");
	tap("btnUpgrade");
	tap("btnSwallow");
	const std::string previewedExp = readLabel("ttfExp");
	// With stones marked, the step leads from slot 1 past the empty ones to slot 4. Both slots
	// hold a fresh DRAGON stone, so the same marks must give the same experience.
	tap("btnNext");
	EXPECT_EQ(readLabel("ttfExp"), previewedExp);

	tap("btnNext"); // there is no further stone
	tap("btnUpgrade");
	tick(0.3);
	EXPECT_EQ(server().lastReceived<FeedWeaponStone>()->stone_id, weapon().get_load_stone_by_cell(4)->id);
	EXPECT_EQ(server().lastReceived<FeedWeaponStone>()->swallowed_list.size(), 3u);
}

TEST_F(WeaponTest, EmptySlotHeldWhileAnUpgradeBeginsIsNotSelected)
{
	insertStone(DRAGON, 1);
	weapon().query_info();
	openScreen<WeaponStoneUI>();
	const Vec2 emptySlot = findList("nodeSlots").get_item(2)->localToWorld({});
	constexpr int SECOND_FINGER = 2;
	// The finger goes down while the slot can still be selected and is lifted when the upgrade has
	// begun. Selecting the empty slot at that moment would leave the upgrade without its stone.
	the<Input>().touchBegan(SECOND_FINGER, emptySlot);
	tap("btnUpgrade");
	the<Input>().touchEnded(SECOND_FINGER, emptySlot);
	tick(0.1);

	EXPECT_EQ(readLabel("ttfLevel"), "1" + text("common.level"));
	tap("btnUpgrade");
	tick(0.1);
	EXPECT_EQ(server().lastReceived<FeedWeaponStone>()->stone_id, weapon().get_load_stone_by_cell(1)->id);
}

TEST_F(WeaponTest, ShopTabsListStonesByColour)
{
	openScreen<WeaponStoneShopUI>();
	EXPECT_EQ(findList("nodeRows").get_total_cell(), 7);

	// The four colours add up to the seven rows of the first tab: 2 + 2 + 2 + 1.
	for(auto &[tab, rows] : {std::pair("btnTab2", 2), {"btnTab3", 2}, {"btnTab4", 2}, {"btnTab5", 1}}) {
		tap(tab);
		EXPECT_EQ(findList("nodeRows").get_total_cell(), rows) << tab;
	}

	tap("btnExchange");
	tick(0.2);
	EXPECT_EQ(weapon().getStoneBags().size(), 1u);
	EXPECT_EQ(readLabel("ttfSpirit"), "1200");

	// Without fighting spirit the exchange is refused, so the bag still holds the single stone
	// bought before.
	player().role.ga.fighting_spirit = 0;
	tap("btnExchange");
	tick(0.2);
	EXPECT_EQ(weapon().getStoneBags().size(), 1u);
}
