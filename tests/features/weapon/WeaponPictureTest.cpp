/*
 * Takes pictures of the weapon's screens and checks the main texts on them. The constructor logs
 * in and writes a fixed state straight into the server's armory: forge level, strengthening step,
 * stones in four slots and stones in the bag. The tests open a screen on that state, so the
 * expected names, levels and numbers follow from the constructor and must change with it.
 */
#include "GameTest.h"
#include "PictureSteps.h"
#include "TextsIn.h"
#include "core/MultiLang.h"
#include "features/equip/Furnished.h"
#include "features/weapon/StoneGoods.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "features/weapon/WeaponUI.h"
#include "gameserver/Armory.h"

namespace {
// A partly forged weapon with inserted stones, and more stones in the bag.
class WeaponPictureTest : public PictureSteps<GamePictureTest> {
protected:
	static constexpr int SHARDS = 64;

	WeaponPictureTest()
	{
		constexpr int VIP_FOR_GOLD_DRAWS = 4;
		enterGame();
		prepareForWorkshop(player());
		player().role.ga.vip = the<RoleController>().getRoleInfo().vip = VIP_FOR_GOLD_DRAWS;
		putIntoBag(player(), SHARD, SHARDS);
		armory().forgeLevel = 2;
		armory().strengthenStep = 4;

		insertStone(1, DRAGON, 4);
		insertStone(2, TIGER, 3);
		insertStone(3, BIRD, 2);
		insertStone(4, TORTOISE, 1);
		for(int stone : {BIRD, DRAGON, TIGER, TORTOISE, DRAGON, FEED, FEED, SUN, TIGER})
			addStoneToBag(player(), stone);
		// One locked stone is needed by the test that marks stones for swallowing, as it has to be
		// left out.
		armory().stonesInBag.begin()->second.is_locked = 1;

		// The armory was changed directly, so the attributes that depend on it are brought up to
		// date afterwards.
		updateWeaponAttributes(player());
		tick(0.2); // until the hero's new power has arrived
		EXPECT_TRUE(wait(areAnnouncementsOver));
	}

	Player &player() { return *server().onlinePlayers()[0]; }
	Armory &armory() { return player().data<Armory>(); }

	void insertStone(int slot, int goodsId, int level)
	{
		// Copied by value, so that the stone outlives its entry in the bag, which is erased next.
		// A stone must not be in the bag and in a slot at once.
		DATA_WEAPON_STONE stone = *addStoneToBag(player(), goodsId, level);
		armory().stonesInBag.erase(stone.id);
		stone.cell = slot;
		armory().insertedStones[stone.id] = stone;
	}
};
}

TEST_F(WeaponPictureTest, StrengthenTabShowsTheNextStep)
{
	openScreen<WeaponUI>();
	savePicture("weapon_strengthen");
	EXPECT_EQ(readLabel("ttfNow"), "攻击:72");
	EXPECT_EQ(readLabel("ttfNext"), "攻击:90");
}

TEST_F(WeaponPictureTest, ForgeTabShowsTheWeaponAndItsMaterial)
{
	openScreen<WeaponUI>();
	tap("btnTabForge");
	tick(0.3);
	savePicture("weapon_forge");
	EXPECT_EQ(readLabel("ttfName"), "破晓枪");
	// The text is 64/40, where the first number is what the constructor put into the bag.
	EXPECT_TRUE(isTextVisible(*findVisibleNode("nodeForgeGoods"), std::to_string(SHARDS) + "/40"));
}

TEST_F(WeaponPictureTest, DrawTabShowsTheFoundStones)
{
	armory().searchPlace = 3;
	// Cells count from 1, as the number is raised before its use: the eleven stones fill the cells
	// 1 to 11.
	int cell = 0;
	for(int stone : {TIGER, BIRD, FEED, DRAGON, TIGER, FEED, TORTOISE, DRAGON, FEED, BIRD, TORTOISE})
		armory().foundStones[++cell] = stone;
	openScreen<WeaponUI>();
	tap("btnTabDraw");
	tick(0.3);
	savePicture("weapon_draw");
	for(const char *stone : {"青龙石", "白虎石", "朱雀石", "玄武石", "碎星砂"})
		EXPECT_TRUE(isTextVisible(*findVisibleNode("nodeFound"), stone)) << stone;
}

TEST_F(WeaponPictureTest, InsertedStoneIsShownWithItsLevel)
{
	openScreen<WeaponUI>();
	// Slot 3 holds the BIRD stone of level 2, which gives the name and level expected below.
	openScreen<WeaponStoneUI>(3);
	savePicture("weapon_stones");
	EXPECT_EQ(readLabel("ttfTitle"), text("weapon.hole_name") + "3");
	EXPECT_EQ(readLabel("ttfName"), "朱雀石");
	EXPECT_EQ(readLabel("ttfLevel"), "2级");
}

TEST_F(WeaponPictureTest, MarkedStonesRaiseTheLevel)
{
	openScreen<WeaponUI>();
	openScreen<WeaponStoneUI>(3);
	tap("btnUpgrade");
	tap("btnSwallow"); // marks all stones except for the locked one
	tick(0.5);
	savePicture("weapon_stones_swallowing");
	EXPECT_EQ(readLabel("ttfTitle"), text("weapon.title_upgrade_stone"));
	// This is a preview of the result: the stone in slot 3 has level 2 until btnUpgrade is tapped
	// once more.
	EXPECT_EQ(readLabel("ttfLevel"), "3级");
}

TEST_F(WeaponPictureTest, ShopSellsAllStones)
{
	openScreen<WeaponUI>();
	openScreen<WeaponStoneShopUI>();
	savePicture("weapon_stone_shop");
	EXPECT_EQ(findList("nodeRows").get_total_cell(), 7);
	EXPECT_EQ(readLabel("ttfSpirit"), std::to_string(player().role.ga.fighting_spirit));
}

TEST_F(WeaponPictureTest, EachCareerHasItsWeapon)
{
	const struct {
		int career;
		const char *picture, *weapon;
	} cases[] = {{Career::eSword, "weapon_sword", "破晓剑"}, {Career::eFefan, "weapon_fan", "破晓扇"}};
	for(auto &testCase : cases) {
		// Changing the client's copy of the role is enough here, as the screen takes the weapon's
		// name from the career found there.
		the<RoleController>().getRoleInfo().career = testCase.career;
		openScreen<WeaponUI>();
		savePicture(testCase.picture);
		EXPECT_EQ(readLabel("ttfName"), testCase.weapon);
		// The screen is closed so that the next career gets a newly opened one.
		WeaponUI::closeDlg();
		tick(0.5);
	}
}
