/*
 * Plays the sacred weapon feature through the client's controller against a game server that runs
 * inside the test. Goods and coins are granted on the server, the controller sends its requests,
 * and a short tick lets the replies update the client's copy of the weapon, which the tests then
 * read. The last test needs no server: it loads a small recipe table of its own.
 */
#include "GameTest.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredGoods.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "features/skill/SlotSkill.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "hud/NoticeEvents.h"

namespace {

class SacredWeaponTest : public GameTest {
protected:
	SacredWeaponTest() { enterGame(); }
	void waitForReply() { tick(0.5); }
	void gainGoods(int goodsId, int num)
	{
		// The goods are given to the server's player and reach the client as a message, so without
		// the wait the client would still count the old amounts.
		giveRewards(*server().findPlayerByName("灯影"),
					{{.type = RewardType::eGoods, .num = num, .goods_id = goodsId}});
		waitForReply();
	}
	void gainCoins(int num)
	{
		giveRewards(*server().findPlayerByName("灯影"), {{.type = RewardType::eCoin, .num = num}});
		waitForReply();
	}
	static SacredWeaponController &weapons() { return the<SacredWeaponController>(); }
	static const DATA_SACRED_WEAPON *bell() { return weapons().get_sacred_weapon_info(BELL); }
};
}

TEST_F(SacredWeaponTest, AwakenedWeaponCanGainStarsAndLendItsSkill)
{
	gainCoins(100000);
	EXPECT_FALSE(weapons().check_if_weapon_any_can_do());
	// The 70 spirits cover three steps. Awakening takes at most 10, as the level-up test shows,
	// and stars 1 and 2 use up the rest.
	gainGoods(BELL_SPIRIT, 70);
	EXPECT_TRUE(weapons().check_if_weapon_any_can_do());

	// Both taps are made before a reply can arrive. They must awaken the weapon once and not also
	// buy a star, so the star is still 0.
	for(int taps = 0; taps < 2; taps++)
		weapons().up_star(BELL);
	waitForReply();
	ASSERT_TRUE(bell());
	EXPECT_EQ(bell()->star, 0);

	// Read after the awakening, so that the gain measured below comes from the two stars alone.
	const int powerBefore = the<RoleController>().get_power();
	weapons().up_star(BELL);
	waitForReply();
	weapons().up_star(BELL);
	waitForReply();
	EXPECT_EQ(bell()->star, 2);
	EXPECT_GT(the<RoleController>().get_power(), powerBefore);

	weapons().up_star(BELL); // refused: no spirits are left
	waitForReply();
	EXPECT_EQ(bell()->star, 2);
	EXPECT_EQ(weapons().get_sacred_weapon_suit_nums().stars, 2);

	weapons().save_skill_slot_setting({BELL});
	waitForReply();
	EXPECT_TRUE(weapons().get_sacred_weapon_skills().empty()) << "the first slot opens at level 8";
	// The level is set on both sides: the client's check reads its own copy, and the server judges
	// the request by its role.
	the<RoleController>().getRoleInfo().lv = server().findPlayerByName("灯影")->role.ga.lv = 8;
	EXPECT_TRUE(check_weapon_can_setting());

	weapons().save_skill_slot_setting({BELL});
	waitForReply();
	const auto skills = weapons().get_sacred_weapon_skills_reverse_order();
	ASSERT_EQ(skills.size(), 1u);
	EXPECT_EQ(skills[0].level, 3);
	EXPECT_FALSE(check_weapon_can_setting());
}

TEST_F(SacredWeaponTest, TownShowsABadgeForAWeaponAwokenByADraw)
{
	the<RoleController>().getRoleInfo().lv = 8;
	bool hasBadge = false;
	// The check runs inside the handler, so the event has to come after the client has stored the
	// new weapon. An event sent too early would leave hasBadge false.
	const auto subscription =
		the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [&] { hasBadge = check_weapon_can_setting(); });
	// Awakens the bell directly on the server, so the client learns of it without having asked.
	activateSacredWeapon(*server().findPlayerByName("灯影"), BELL);
	waitForReply();
	EXPECT_TRUE(hasBadge) << "the badge shows that the weapon's skill can be equipped";
}

TEST_F(SacredWeaponTest, LevelUpNeedsAndUsesAllMaterials)
{
	gainCoins(100000);
	gainGoods(BELL_SPIRIT, 10);
	weapons().up_star(BELL);
	waitForReply();
	EXPECT_FALSE(check_weapon_can_equip(BELL));

	gainGoods(WICK, 2);
	gainGoods(COPPER, 1);
	EXPECT_TRUE(check_weapon_can_equip(BELL));

	// Slot n takes materials[n - 1]. The level-up is tried with 0, 1 and 2 filled slots and
	// refused each time; the third piece makes it possible.
	const int materials[] = {WICK, WICK, COPPER};
	for(int slot = 1; slot <= 3; slot++) {
		weapons().up_level(BELL);
		waitForReply();
		EXPECT_EQ(bell()->level, 0) << "the level-up fails while a slot is empty";
		weapons().equip_material({BELL, slot, materials[slot - 1]});
		waitForReply();
	}
	EXPECT_TRUE(check_weapon_can_upLv(BELL, 0));

	weapons().up_level(BELL);
	waitForReply();
	EXPECT_EQ(bell()->level, 1);
	EXPECT_TRUE(bell()->materials.empty());
}

TEST_F(SacredWeaponTest, MaterialStatusShowsWhetherItCanBeComposed)
{
	const auto getState = [](int goods, int num = 1) { return check_material_state(goods, num); };
	EXPECT_EQ(getState(WICK), MATERIAL_STATE_NOTAVAILABLE);
	EXPECT_EQ(getState(LASTING_WICK), MATERIAL_STATE_LACKOFMATERIAL);
	gainGoods(WICK, 4);
	EXPECT_EQ(getState(WICK, 4), MATERIAL_STATE_EQUIPABLE);
	EXPECT_EQ(getState(LASTING_WICK), MATERIAL_STATE_COMPOSABLE);
	EXPECT_EQ(getState(LASTING_WICK, 2), MATERIAL_STATE_COMPOSABLE)
		<< "composing is offered if the material suffices for one piece";
	EXPECT_EQ(getState(SHADOW_COPPER), MATERIAL_STATE_LACKOFMATERIAL) << "copper can't be composed";
}

TEST(SacredMaterials, CircularRecipesCannotBeComposed)
{
	Runtime run;
	TestFiles files;
	// Goods 1 need one piece of goods 2, and goods 2 need one piece of goods 1. Following the
	// recipes must come to an end and report a lack of material. The file has to exist before
	// load() reads it.
	files.write("ini/base_sacred_weapon_material_compose.ini",
				"[1]\nrequired_goods={2,1}\n[2]\nrequired_goods={1,1}\n");
	the<SacredWeaponCfg>().load();
	EXPECT_EQ(check_material_state(1), MATERIAL_STATE_LACKOFMATERIAL);
}
