/*
 * Loads the tables that ship with the game and checks that they fit together. A test typically
 * walks through the rows of one table and looks up in the others what those rows refer to, such as
 * the target of an upgrade, the stones of a slot or the skills of a mount. Most failures print the
 * id of the row, so a mistake in the data can be found from the output.
 */
#include "config/Registry.h"
#include "config/ShippedTables.h"
#include "config/tables/ActivityCfg.h"
#include "config/tables/DungeonFailCfg.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MallCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/ShiningWeaponCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/UserPromptsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/Enums.h"
#include <set>

// Checks that everything players can upgrade has its tables, and that no kind of goods is missing.
class GrowthData : public ShippedTables {};

TEST_F(GrowthData, GoodsExistInEveryCategoryAndQuality)
{
	// Sets keep one entry for each distinct value, however many goods share it.
	std::set<int> kinds, qualities;
	for(auto &[id, goods] : loadTable<GoodsCfg>().all()) {
		kinds.insert(goods.type);
		qualities.insert(goods.color);
	}
	for(int kind : {GoodType::eEquipFragment, GoodType::eEquip, GoodType::eStone, GoodType::eGiftBag,
					GoodType::eMountEquip, GoodType::eGeneralGoods, GoodType::eMountGoods, GoodType::eSacredWeaponGoods,
					GoodType::eCardGoods, GoodType::eVipTrailGoods})
		EXPECT_TRUE(kinds.contains(kind)) << kind;
	// The kinds above must merely be present, but the qualities must match exactly, so a row with
	// a quality outside 0 to 6 fails too.
	EXPECT_EQ(qualities, (std::set{0, 1, 2, 3, 4, 5, 6}));
}

TEST_F(GrowthData, EquipmentCanBeWornStrengthenedAndUpgraded)
{
	const auto &goods = loadTable<GoodsCfg>();
	const auto &parts = loadTable<EquipPartCfg>();
	const auto &strengthen = loadTable<StrengthenCfg>();
	for(auto &[id, piece] : goods.all()) {
		if(piece.type != GoodType::eEquip && piece.type != GoodType::eMountEquip)
			continue;
		EXPECT_FALSE(goods.get_goods_battle_attribute(id).empty()) << id;
		EXPECT_TRUE(strengthen.get_base_strengthen(id)) << id;
		// For 81310101 with subtype 31, 81310101 / 100000 is 813, whose last digit is 3, and 31 /
		// 10 is 3 as well.
		EXPECT_EQ(id / 100000 % 10, piece.subtype / 10) << id; // id and subtype name the same part
		// Equipment of mounts has its own cost table, and it skips the checks for slots and
		// quality upgrades below.
		if(piece.type == GoodType::eMountEquip) {
			EXPECT_TRUE(strengthen.getMountEquipStrengthenCostCfg(id)) << id;
			continue;
		}
		EXPECT_TRUE(parts.get(piece.subtype / 10)) << id;
		// Not every piece has an upgrade. If it has one, the target must exist, have a higher
		// quality and keep the subtype.
		if(const EquipUpgradeRow *upgrade = goods.get_equip_upgrade_quality_cfg(id)) {
			const GoodsRow *better = goods.get(upgrade->target_equip_id);
			// An assertion rather than an expectation, because the lines below dereference the
			// pointer. It ends the whole test.
			ASSERT_TRUE(better) << id;
			EXPECT_GT(better->color, piece.color) << id;
			EXPECT_EQ(better->subtype, piece.subtype) << id;
		}
	}
	// A kind of 0 means that there is no slot. Otherwise the id of the stone is built from the
	// kind: 8201 * 10000 + 101 = 82010101.
	for(auto &[part, row] : parts.all())
		for(int kind : row.holeTypes)
			EXPECT_TRUE(kind == 0 || goods.get(kind * 10000 + 101)) << part; // the first level of this kind of stone
	// Step 0 is the starting point of strengthening, so its rows must exist.
	EXPECT_TRUE(strengthen.get_base_strengthen_cost(0));
	EXPECT_TRUE(strengthen.getMountEquipStrengthenCfgByStep(0));
}

TEST_F(GrowthData, WeaponsGeneralsAndMountsCanBeUpgraded)
{
	const auto &weapons = loadTable<WeaponCfg>();
	const auto &strengthen = loadTable<StrengthenCfg>();
	for(int career : {Career::eSpear, Career::eSword, Career::eFefan})
		for(int step = 0; step < 2; step++) {
			const WeaponRow *weapon = weapons.get_weapon(career, step);
			ASSERT_TRUE(weapon) << career << " " << step;
			// Both steps of the weapon's own strengthening are needed, besides the two forge steps
			// of the outer loop.
			EXPECT_TRUE(strengthen.get(weapon->id, 0) && strengthen.get(weapon->id, 1)) << weapon->id;
		}

	const auto &sacred = loadTable<SacredWeaponCfg>();
	for(const SacredWeaponRow *weapon : sacred.get_all_sacred_weapons()) {
		// Stars and levels start at 0, and the maxima below must be above 1 so that there is
		// something to upgrade.
		EXPECT_TRUE(sacred.get_base_star(weapon->id, 0) && sacred.get_base_level(weapon->id, 0)) << weapon->id;
		EXPECT_GT(sacred.getMaxStar(weapon->id), 1) << weapon->id;
		EXPECT_GT(sacred.getMaxLevel(weapon->id), 1) << weapon->id;
		// The last two digits of the icon number the weapon: an icon ending in 01 belongs to
		// weapon 30901.
		EXPECT_EQ(weapon->id, 30900 + weapon->icon % 100);
	}

	const auto &generals = loadTable<GeneralCfg>();
	EXPECT_GT(generals.get_max_upgrade_lv(), 1);
	// A newly activated general must have a row for its next star, or it couldn't be upgraded even
	// once.
	for(const GeneralRow *general : generals.get_all_base_generals())
		EXPECT_TRUE(generals.get_base_upstar(general->star_lv_after_active + 1)) << general->id;

	const auto &mounts = loadTable<MountCfg>();
	for(auto &[id, mount] : mounts.getMounts()) {
		// Several mounts can share a level; the upgrade row is looked up by the level and not by
		// the mount's id.
		EXPECT_TRUE(mounts.getUpgradeInfoByLevel(mount.level)) << id;
		for(int skill : mount.skill_list)
			EXPECT_TRUE(mounts.getMountSkill(skill)) << id;
	}
	EXPECT_TRUE(loadTable<ShiningWeaponCfg>().get(1));
}

TEST_F(GrowthData, ShopsEventsAndSettingsAreComplete)
{
	const auto &mall = loadTable<MallCfg>();
	// A shop needs at least two goods to pass.
	for(int shop = 1; shop <= 7; shop++)
		EXPECT_GT(mall.getType(shop).size(), 1u) << shop;
	// Goods with sell_type 0 need no limit; with other types the limit must be positive.
	for(auto &[id, row] : mall.all())
		EXPECT_TRUE(row.price > 0 && (row.sell_type == 0 || row.sell_param.limit > 0)) << id;
	for(auto &[id, suite] : loadTable<ActivityCfg>().getActivitySuites())
		EXPECT_EQ(suite.open_time.size(), 12u) << id;

	const auto &registry = loadTable<Registry>();
	EXPECT_EQ(registry.getList("battleConf.MonsterAIHoverRange").list().size(), 2u);
	// The default of 0 makes a missing key fail in the same way as a value that isn't positive.
	for(const char *key : {"heartbeat_interval", "team_3v3_born_point_x_red", "team_3v3_born_point_x_blue",
						   "team_3v3_drop_item_hp_up_point_x_red", "team_3v3_drop_item_hp_up_point_x_blue",
						   "team_3v3_drop_item_force_up_point_x_red", "team_3v3_drop_item_force_up_point_x_blue"})
		EXPECT_GT(registry.get(key, 0), 0) << key;
	// A missing key gives an empty text, which parses to no rewards and so fails here.
	for(const char *key : {"sign_in.day1", "sign_in.day7", "sign_in.days_3", "sign_in.days_5", "sign_in.days_7"})
		EXPECT_FALSE(parseRewards(registry.get(key, "")).empty()) << key;
}

TEST_F(GrowthData, EachPlayerLevelHasAdviceAndHints)
{
	const auto &advice = loadTable<DungeonFailCfg>();
	const auto &hints = loadTable<UserPromptsCfg>();
	// The levels come from the experience table, so a level added there also needs advice, a hint
	// and an image.
	for(auto &[level, row] : loadTable<ExpCfg>().all())
		EXPECT_TRUE(advice.getDungeonFailRecommend(level) && hints.get(level) && hints.getImageName(level)) << level;
}
