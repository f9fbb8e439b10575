/*
 * Writes small tables as ini files, loads the table classes by hand and checks what their lookups
 * return. A test has to write its files before it calls load, because load reads them. The rows
 * are chosen for their edge cases: absent keys, gaps in the numbering, unknown ids and values that
 * must be dropped.
 */
#include "TestFiles.h"
#include "config/GameCfg.h"
#include "config/tables/ComposeCfg.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/Enums.h"

class GoodsTables : public testing::Test {
protected:
	// Members are constructed in this order, so the runtime exists before the files and outlives
	// them.
	Runtime run;
	TestFiles files;
};

TEST_F(GoodsTables, ReadsAttributesAndSourcesOfGoods)
{
	// The spear shows which attributes count: attack and ext_defence become totals of 120 and 40,
	// while hp=0 and block=-5 are left out because they aren't positive.
	files.write(
		"ini/base_goods.ini",
		"[81310101]\ngoods_name=spear\nattack=120\next_defence=40\nhp=0\nblock=-5\nicon=7\n"
		"from_barriers=1001#1002\noutput=draw,2multicopy\n[87020001]\nother_data=100,50\n[91250001]\nother_data=20\n");
	files.write("ini/base_equip_upgrade_quality.ini",
				"[81310101]\ntarget_equip_id=81310202\nneed_goods={80310202,5},{91220001,2}\n");
	auto &goods = the<GoodsCfg>();
	goods.load();

	EXPECT_EQ(goods.get_goods_battle_attribute(81310101),
			  (std::map<int, int>{{BattleAttribute::total_attack, 120}, {BattleAttribute::total_defence, 40}}));
	EXPECT_EQ(goods.get(81310101)->from_barriers, (std::vector<std::string>{"1001", "1002"}));
	// The digit in front of "2multicopy" is cut off when the list is read.
	EXPECT_EQ(goods.get(81310101)->output, (std::vector<std::string>{"draw", "multicopy"}));
	// A missing list is read as one empty string.
	EXPECT_EQ(goods.get(87020001)->from_barriers, std::vector<std::string>{""});
	EXPECT_EQ(goods.get(87020001)->other_data, (std::vector{100, 50}));
	EXPECT_EQ(goods.get(91250001)->other_data, std::vector{20});
	EXPECT_EQ(goods.get_icon(81310101), 7);
	// Goods without an icon use their own id as the icon.
	EXPECT_EQ(goods.get_icon(87020001), 87020001);
	EXPECT_EQ(goods.get_equip_upgrade_quality_cfg(81310101)->need_goods.at(1).num, 2);

	// An unknown id gives empty results instead of an error, and goods without an upgrade row give
	// null.
	EXPECT_TRUE(goods.get_goods_battle_attribute(5).empty());
	EXPECT_EQ(goods.get_goods_name(5), "");
	EXPECT_FALSE(goods.get_equip_upgrade_quality_cfg(87020001));
}

TEST_F(GoodsTables, BattleServerLoadsNoGoods)
{
	// The mode must be set before the tables load. The files do contain rows, so the failed
	// lookups below come from the mode and not from missing data.
	the<GameCfg>().serverMode = true;
	files.write("ini/base_goods.ini", "[1]\nicon=1\n");
	files.write("ini/base_strengthen_cost.ini", "[0]\nneed_coin=1\n");
	the<GoodsCfg>().load();
	the<StrengthenCfg>().load();
	EXPECT_FALSE(the<GoodsCfg>().get(1));
	EXPECT_FALSE(the<StrengthenCfg>().get_base_strengthen_cost(0));
}

TEST_F(GoodsTables, ReadsGemSlotsAttributeLimitsAndJadeSets)
{
	files.write("ini/base_equip_part.ini", "[4]\nopen_lv=3\nhole_1_type=8201\nhole_4_type=8212\n");
	files.write("ini/base_equip_wash.ini", "[81400202]\ncoeff=20\nattr1=5,30\nattr3={1,7}\n");
	files.write("ini/base_jade_stone_suit.ini", "[1]\nlevel=1\n[2]\nlevel=2\n[4]\nlevel=4\n");
	auto &parts = the<EquipPartCfg>();
	parts.load();
	// Holes 2 and 3 aren't in the row and are read as 0.
	EXPECT_EQ(parts.get(4)->holeTypes, (std::array{8201, 0, 0, 8212}));
	EXPECT_EQ(parts.getEquipMaxWash(81400202, 1, 40), 240);
	EXPECT_EQ(parts.getEquipMaxWash(81400202, 3, 1), 2); // 1.4 rounded up
	for(auto [goods, line] : {std::pair(81400202, 2), {81400202, 0}, {81400202, 5}, {81400101, 1}})
		EXPECT_EQ(parts.getEquipMaxWash(goods, line, 40), 0) << goods << " " << line;
	// Counting ends at the first gap: levels 1 and 2 count, level 4 doesn't because 3 is missing.
	EXPECT_EQ(parts.getJadeStoneSuitCount(), 2);
}

TEST_F(GoodsTables, ReadsCostsOfStrengtheningAndCombiningItems)
{
	files.write("ini/base_mount_equip_strengthen.ini", "[0]\nrate=100\n[1]\nrate=90\n[2]\nrate=80\n[4]\nrate=60\n");
	files.write("ini/base_mount_equip_strengthen_cost.ini",
				"[86100102]\nbase_return_material={3,2,91330001}{3,9,91330002,2}{2,50,0}\n");
	files.write("ini/base_weapon_strengthen.ini", "[10001]\nweapon_id=100\nstep=1\nneed_coin=5\n");
	files.write("ini/base_compose.ini", "[82010201]\nmaterial_id=82010101\nrequired_num=3\n");
	auto &strengthen = the<StrengthenCfg>();
	strengthen.load();
	// Step 4 can't be reached without step 3, so the maximum is 2.
	EXPECT_EQ(strengthen.getMountEquipStrengthenCfgMaxStep(), 2);
	EXPECT_EQ(strengthen.getMountEquipStrengthenCfgByStep(0)->rate, 100);
	const auto &returned = strengthen.getMountEquipStrengthenCostCfg(86100102)->base_return_material;
	ASSERT_EQ(returned.size(), 2u); // the material for a single career is left out
	// The middle group, with its fourth number 2 for a career, is gone, so index 1 is {2,50,0}.
	EXPECT_EQ(returned[1].type, 2);
	// The row is found by its weapon and step, not by its id 10001.
	EXPECT_EQ(strengthen.get(100, 1)->need_coin, 5);
	EXPECT_FALSE(strengthen.get(100, 2));

	the<ComposeCfg>().load();
	// Rows are looked up by the material, so the id of the product finds nothing.
	EXPECT_EQ(the<ComposeCfg>().get(82010101)->target_id, 82010201);
	EXPECT_FALSE(the<ComposeCfg>().get(82010201));
}

TEST_F(GoodsTables, FindsWeaponsByCareerAndStonesByLevel)
{
	files.write("ini/base_weapon.ini", "[1]\ncareer=1\nforge_step=0\nname=a\n[2]\ncareer=1\nforge_step=1\n"
									   "[3]\ncareer=2\nforge_step=1\nattr_list={14,30}\n");
	files.write("ini/base_weapon_stone.ini", "[1]\nstone_id=86010101\nlv=2\nba_value=9\n");
	files.write("ini/base_weapon_stone_suit.ini", "[1]\ngoods_list=86010101,86010102\nattr_list_3={5,30}{1,2}\n");
	auto &weapons = the<WeaponCfg>();
	weapons.load();
	EXPECT_EQ(weapons.get_weapon(2, 1)->id, 3);
	EXPECT_FALSE(weapons.get_weapon(2, 0));
	EXPECT_EQ(weapons.get_weapon(1, 1)->desc, "0"); // texts in these files default to "0"
	EXPECT_EQ(weapons.get_weapon_stone(86010101, 2)->ba_value, 9);
	EXPECT_FALSE(weapons.get_weapon_stone(86010101, 1));
	// The number in attr_list_3 is the index in the array, and lists that the row doesn't have
	// stay empty.
	EXPECT_EQ(weapons.get_stone_suite(1)->attr_list[3].at(0).value, 30);
	EXPECT_TRUE(weapons.get_stone_suite(1)->attr_list[2].empty());
}
