/*
 * Writes small tables for growth, shops and rewards, loads them and checks the lookups built from
 * their rows. The rows are often out of order, incomplete or beyond a gap, to show how the tables
 * sort, which defaults they use and where counting ends. Where a test loads several tables, all
 * files are written first, because load reads them. The last test does the same for the registry,
 * whose entries have a type that decides how their value is read.
 */
#include "TestFiles.h"
#include "config/Registry.h"
#include "config/tables/ArenaCfg.h"
#include "config/tables/AttFormCfg.h"
#include "config/tables/DrawCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/HandbookCfg.h"
#include "config/tables/MallCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/RewardCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/VipCfg.h"
#include "config/tables/WingCfg.h"
#include "core/Log.h"

class GrowthTables : public testing::Test {
protected:
	Runtime run;
	TestFiles files;
};

TEST_F(GrowthTables, MaximumStarsOfASacredWeaponEndBeforeAMissingRow)
{
	// The weapons are written in descending order, but the list of all weapons below must start
	// with 30901.
	files.write("ini/base_sacred_weapon.ini", "[30902]\nskill_id=7\n[30901]\nskill_id=8\n");
	const struct {
		int id, weapon, star;
	} rows[] = {{1, 30901, 0}, {2, 30901, 1}, {3, 30901, 3}, {4, 30902, 1}, {5, 30902, 2}};
	// The coins are ten times the row id, so a lookup shows which row it found: 30 coins mean row
	// 3.
	std::string stars;
	for(auto &row : rows)
		stars +=
			fillPlaceholders("[%d]\nweapon_id=%d\nstar=%d\ncoins=%d\n", {row.id, row.weapon, row.star, row.id * 10});
	files.write("ini/base_sacred_weapon_star.ini", stars);

	auto &sacred = the<SacredWeaponCfg>();
	sacred.load();
	sacred.load(); // loading again changes nothing

	// Weapon 30901 has stars 0, 1 and 3, so it ends at 1. Weapon 30902 has 1 and 2 but no row for
	// star 0, which doesn't matter for the maximum. A weapon without rows gets 0.
	EXPECT_EQ(sacred.getMaxStar(30901), 1);
	EXPECT_EQ(sacred.getMaxStar(30902), 2);
	EXPECT_EQ(sacred.getMaxStar(30903), 0);

	EXPECT_EQ(sacred.get_base_star(30901, 3)->coins, 30);
	EXPECT_FALSE(sacred.get_base_star(30902, 0));
	EXPECT_FALSE(sacred.get_base_level(30901, 1));
	EXPECT_EQ(sacred.get_all_sacred_weapons().at(0)->id, 30901);
	EXPECT_TRUE(sacred.is_sacred_skill(8) && !sacred.is_sacred_skill(9));
}

TEST_F(GrowthTables, ReadsWingsAndMounts)
{
	// Wing 9 has gender 0 and fits everyone, wing 4 is for the other gender and wing 5 for another
	// career. That leaves 3 and 9 for career 2 and gender 1, sorted by id although 9 is written
	// first.
	files.write("ini/base_wing.ini", "[9]\ncareer=2\ngender=0\nspec_attr_list=1,5,2\n[3]\ncareer=2\ngender=1\n"
									 "[4]\ncareer=2\ngender=2\n[5]\ncareer=1\ngender=1\n");
	files.write("ini/base_mount.ini", "[42000803]\nskill_list={1,7},{2,8}\nba_values={1,150}{14,12}\n");
	auto &wings = the<WingCfg>();
	wings.load();

	const auto availableWings = wings.getAllWings(2, 1);
	ASSERT_EQ(availableWings.size(), 2u);
	EXPECT_EQ(availableWings[0]->id, 3);
	EXPECT_EQ(availableWings[1]->id, 9);

	// The list is read in pairs of attribute and value, so 1,5 is kept and the 2 without a partner
	// is dropped.
	EXPECT_EQ(wings.get(9)->spec_attr_list, (std::map<int, int>{{1, 5}}));
	EXPECT_EQ(wings.getWingSpecAttribute(9, 1), 5);
	// Both a wing without special attributes and an unknown wing give 0.
	EXPECT_EQ(wings.getWingSpecAttribute(3, 1), 0);
	EXPECT_EQ(wings.getWingSpecAttribute(77, 1), 0);

	the<MountCfg>().load();
	// The skill is the second number of each pair; the first is left out.
	EXPECT_EQ(the<MountCfg>().getMountById(42000803)->skill_list, (std::vector{7, 8}));
	EXPECT_EQ(the<MountCfg>().getMountById(42000803)->ba_values.at(1).type, 14);
}

TEST_F(GrowthTables, FindsGeneralsAndFormationsByTheirProperties)
{
	// Levels 1, 2 and 4 exist, so the maximum is 2. The row ids play no part in this: even the row
	// named x counts with its level 2.
	files.write("ini/base_general_upgrade.ini", "[5]\ntarget_lv=1\n[x]\ntarget_lv=2\n[1]\ntarget_lv=4\n");
	files.write("ini/base_general.ini", "[2]\nspirit_id=87010002\nactive_skill=3101,3102\n[1]\nspirit_id=87010001\n");
	files.write("ini/base_attform_attack.ini", "[1]\nform=3\nlv=2\npos=5\ncoin=9\n");
	// The file contains a backslash and an n, which the table turns into a real line break.
	files.write("ini/base_handbook_power.ini", "[1]\ndesc=one\\ntwo\n");

	auto &generals = the<GeneralCfg>();
	generals.load();
	EXPECT_EQ(generals.get_max_upgrade_lv(), 2);
	EXPECT_EQ(generals.get_base_general_by_spirit_id(87010002)->active_skill, (std::vector{3101, 3102}));
	EXPECT_FALSE(generals.get_base_general_by_spirit_id(87010003));
	// A general whose row doesn't give this value starts with one star.
	EXPECT_EQ(generals.get(1)->star_lv_after_active, 1);

	the<AttFormCfg>().load();
	// A formation step needs all three of form, level and position to match; the row id isn't
	// used.
	EXPECT_EQ(the<AttFormCfg>().getFormStep(3, 2, 5)->coin, 9);
	EXPECT_FALSE(the<AttFormCfg>().getFormStep(3, 2, 4));

	the<HandbookCfg>().load();
	EXPECT_EQ(the<HandbookCfg>().get(1)->desc, "one\ntwo");
}

TEST_F(GrowthTables, ReadsShopsLotteriesAndRewards)
{
	// Goods 5 are sold in two shops, so that the lookup by goods has to choose between them.
	files.write("ini/base_shop.ini",
				"[101]\nshop_type=1\ngoods_id=5\nsell_param={10,3}\n[102]\nshop_type=1\nsell_param=100\n"
				"[201]\nshop_type=2\ngoods_id=5\n");
	files.write("ini/base_draw_golden.ini", "[1]\ngoods_id=7\nspec=1\n[2]\ngoods_id=8\n");
	files.write("ini/base_draw_golden10.ini", "[1]\ngoods_id=9\nspec=1\n");
	files.write("ini/base_vip.ini", "[0]\nvip_value=0\n[1]\nrewards={2,500,0}\n[2]\nvip_value=9\n");
	std::string prizes;
	// The amount equals the position, so the prize shows which row it came from.
	for(int position = 1; position <= 12; position++)
		prizes += fillPlaceholders("[%d]\nrewards={2,%d,0}\n", {position, position});
	files.write("ini/base_login_draw.ini", prizes);
	files.write("ini/base_arena_reward.ini", "[1]\nstart_rank=1\nend_rank=3\nrewards={14,5,0}\n");

	auto &mall = the<MallCfg>();
	mall.load();
	EXPECT_EQ(mall.getType(1).size(), 2u);
	// The first row with these goods wins, here the one in shop 1.
	EXPECT_EQ(mall.getGoodsMallCfg(5)->shop_type, 1);
	EXPECT_EQ(mall.get(101)->sell_param.pack, 10);
	// A group gives the pack size and leaves the limit at -1, while the plain number of row 102 is
	// a limit for packs of one.
	EXPECT_EQ(mall.get(101)->sell_param.limit, -1);
	EXPECT_EQ(mall.get(102)->sell_param.pack, 1);
	EXPECT_EQ(mall.get(102)->sell_param.limit, 100);

	auto &draws = the<DrawCfg>();
	draws.load();
	EXPECT_TRUE(draws.checkGoldenSpecByID(7));
	EXPECT_FALSE(draws.checkGoldenSpecByID(8));
	// Goods 9 are special in the table for ten draws, which this check doesn't consider.
	EXPECT_FALSE(draws.checkGoldenSpecByID(9));

	the<VipCfg>().load();
	the<ArenaCfg>().load();
	auto &rewards = the<RewardCfg>();
	rewards.load();
	EXPECT_EQ(rewards.getValidRewards().size(), 2u);
	// Of the twelve prizes written, eleven are listed.
	EXPECT_EQ(rewards.getIphoneReward().size(), 11u);
	EXPECT_EQ(rewards.getIphoneRewardByIndex(3)->rewards.at(0).num, 3);
	// Type 14 was written in the arena table, so these rewards are the ones for arena ranks.
	EXPECT_EQ(rewards.getRewardItems().at(1).rewards.at(0).type, 14);
}

TEST_F(GrowthTables, RegistryReadsNumbersTextsAndLists)
{
	// Type 0 is a number and type 3 a list. An entry without a type and one with type 2 are read
	// as text.
	files.write("ini/registry.ini",
				"[a.number]\ntype=0\nvalue=2.5\n[a.text]\nvalue=7\n[bad.number]\ntype=0\nvalue=x\n"
				"[odd]\ntype=2\nvalue=words\ndesc=told\n[list]\ntype=3\nvalue={160,60}\n[empty]\ntype=3\n"
				"[faulty]\ntype=3\nvalue={1,\n[remote_walk_threshold_x]\ntype=0\nvalue=250\n");
	auto &registry = the<Registry>();
	registry.load();

	EXPECT_EQ(registry.get("a.number", 1), 2.5);
	EXPECT_EQ(registry.get("a.text", ""), "7");
	// The default is for absent keys. An entry that exists but isn't a number gives 0, not 9.
	EXPECT_EQ(registry.get("bad.number", 9), 0);
	EXPECT_EQ(registry.get("absent", 9), 9);
	EXPECT_EQ(registry.get("absent", "x"), "x");
	EXPECT_EQ(registry.get("odd", ""), "words");
	EXPECT_EQ(registry.getItem("odd")->desc, "told");
	// Lists count from 1, so this is the second value.
	EXPECT_EQ(registry.getList("list")[2].num(), 60);
	// A list without a value is still a list and differs from an absent entry.
	EXPECT_TRUE(registry.getList("empty"));
	EXPECT_FALSE(registry.getList("absent"));
	// The unclosed list costs only its own entry, since the threshold written after it is still
	// read below.
	EXPECT_FALSE(registry.getItem("faulty"));

	EXPECT_EQ(registry.remoteWalkThresholdX, 250);
	// This threshold isn't in the file and keeps its default.
	EXPECT_EQ(registry.remoteWalkThresholdY, 120);
}
