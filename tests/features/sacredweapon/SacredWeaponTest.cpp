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
	void answered() { tick(0.5); }
	void get(int goodsId, int num)
	{
		giveRewards(*server().findPlayerByName("灯影"),
					{{.type = RewardType::eGoods, .num = num, .goods_id = goodsId}});
		answered();
	}
	void getCoins(int num)
	{
		giveRewards(*server().findPlayerByName("灯影"), {{.type = RewardType::eCoin, .num = num}}), answered();
	}
	static SacredWeaponController &its() { return the<SacredWeaponController>(); }
	static const DATA_SACRED_WEAPON *bell() { return its().get_sacred_weapon_info(BELL); }
};
}

TEST_F(SacredWeaponTest, WeaponAwakensGainsStarsAndLendsItsSkill)
{
	getCoins(100000);
	EXPECT_FALSE(its().check_if_weapon_any_can_do());
	get(BELL_SPIRIT, 70);
	EXPECT_TRUE(its().check_if_weapon_any_can_do());
	for(int taps = 0; taps < 2; taps++)
		its().up_star(BELL);
	answered();
	ASSERT_TRUE(bell());
	EXPECT_EQ(bell()->star, 0);
	const int power = the<RoleController>().get_power();
	its().up_star(BELL), answered();
	its().up_star(BELL), answered();
	EXPECT_EQ(bell()->star, 2);
	EXPECT_GT(the<RoleController>().get_power(), power);
	its().up_star(BELL), answered(); // refused: no spirits are left
	EXPECT_EQ(bell()->star, 2);
	EXPECT_EQ(its().get_sacred_weapon_suit_nums().stars, 2);

	its().save_skill_slot_setting({BELL}), answered();
	EXPECT_TRUE(its().get_sacred_weapon_skills().empty()) << "the first slot opens at level 8";
	the<RoleController>().getRoleInfo().lv = server().findPlayerByName("灯影")->role.ga.lv = 8;
	EXPECT_TRUE(check_weapon_can_setting());
	its().save_skill_slot_setting({BELL}), answered();
	const auto skills = its().get_sacred_weapon_skills_reverse_order();
	ASSERT_EQ(skills.size(), 1u);
	EXPECT_EQ(skills[0].level, 3);
	EXPECT_FALSE(check_weapon_can_setting());
}

TEST_F(SacredWeaponTest, TownIsNotifiedOfAWeaponAwokenByADraw)
{
	the<RoleController>().getRoleInfo().lv = 8;
	bool marked = false;
	const auto hears = the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [&] { marked = check_weapon_can_setting(); });
	activateSacredWeapon(*server().findPlayerByName("灯影"), BELL);
	answered();
	EXPECT_TRUE(marked) << "the badge shows that the weapon's skill can be equipped";
}

TEST_F(SacredWeaponTest, LevelUpNeedsAndUsesAllMaterials)
{
	getCoins(100000);
	get(BELL_SPIRIT, 10);
	its().up_star(BELL), answered();
	EXPECT_FALSE(check_weapon_can_equip(BELL));
	get(WICK, 2);
	get(COPPER, 1);
	EXPECT_TRUE(check_weapon_can_equip(BELL));
	const int slots[] = {WICK, WICK, COPPER};
	for(int slot = 1; slot <= 3; slot++) {
		its().up_level(BELL), answered();
		EXPECT_EQ(bell()->level, 0) << "the level-up fails while a slot is empty";
		its().equip_material({BELL, slot, slots[slot - 1]}), answered();
	}
	EXPECT_TRUE(check_weapon_can_upLv(BELL, 0));
	its().up_level(BELL), answered();
	EXPECT_EQ(bell()->level, 1);
	EXPECT_TRUE(bell()->materials.empty());
}

TEST_F(SacredWeaponTest, MaterialStateTellsHowToGetIt)
{
	const auto state = [](int goods, int num = 1) { return check_material_state(goods, num); };
	EXPECT_EQ(state(WICK), MATERIAL_STATE_NOTAVAILABLE);
	EXPECT_EQ(state(LASTING_WICK), MATERIAL_STATE_LACKOFMATERIAL);
	get(WICK, 4);
	EXPECT_EQ(state(WICK, 4), MATERIAL_STATE_EQUIPABLE);
	EXPECT_EQ(state(LASTING_WICK), MATERIAL_STATE_COMPOSABLE);
	EXPECT_EQ(state(LASTING_WICK, 2), MATERIAL_STATE_COMPOSABLE)
		<< "composing is offered if the material suffices for one piece";
	EXPECT_EQ(state(SHADOW_COPPER), MATERIAL_STATE_LACKOFMATERIAL) << "copper can't be composed";
}

TEST(SacredMaterials, CircularRecipesCannotBeComposed)
{
	Runtime run;
	TestFiles files;
	files.write("ini/base_sacred_weapon_material_compose.ini",
				"[1]\nrequired_goods={2,1}\n[2]\nrequired_goods={1,1}\n");
	the<SacredWeaponCfg>().load();
	EXPECT_EQ(check_material_state(1), MATERIAL_STATE_LACKOFMATERIAL);
}
