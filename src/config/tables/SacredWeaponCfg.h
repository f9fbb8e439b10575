#pragma once
#include "config/Table.h"
#include <set>

struct SacredWeaponRow {
	int id = 0;
	std::string name;
	// The icon's number, which is also the weapon's goods id. The goods id of the weapon's spirit is higher by 10000.
	int icon = 0;
	int res_id = 0;
	int color = 0; // a GoodQuality
	int skill_id = 0;
	int star_lv_after_active = 0;
};

// The cost of reaching a star level. Star 0 activates the weapon.
struct SacredWeaponStarRow {
	int id = 0;
	int weapon_id = 0, star = 0;
	std::vector<GoodsNum> required_goods;
	int coins = 0;
};

// The cost of getting from this level to the next one.
struct SacredWeaponLevelRow {
	int id = 0;
	int weapon_id = 0, level = 0;
	std::vector<int> material; // goods ids, one for each slot
	int coins = 0;
};

struct SacredMaterialRow {
	int id = 0; // id of the goods that are produced
	std::vector<GoodsNum> required_goods;
	int coins = 0;
};

struct SacredWeaponSuitRow {
	int id = 0;
	// Value that must reach `required_num`: 1 number of weapons, 2 sum of their levels, 3 sum of their stars.
	int type = 0;
	int required_num = 0;
	std::vector<AttrValue> attr_add;
};

class SacredWeaponCfg : public Table<SacredWeaponRow> {
public:
	void load() override;
	std::vector<const SacredWeaponRow *> get_all_sacred_weapons() const; // sorted by id
	bool is_sacred_skill(int skillId) const { return skill_id_map.contains(skillId); }

	const SacredWeaponStarRow *get_base_star(int weaponId, int star) const { return findRow(stars, {weaponId, star}); }
	const SacredWeaponLevelRow *get_base_level(int weaponId, int level) const
	{
		return findRow(levels, {weaponId, level});
	}
	int getMaxStar(int weaponId) const;
	int getMaxLevel(int weaponId) const;
	const std::map<std::pair<int, int>, SacredWeaponLevelRow> &get_all_base_level() const { return levels; }

	const SacredMaterialRow *get_base_compose(int goodsId) const { return findRow(materials, goodsId); }
	std::vector<const SacredWeaponSuitRow *> get_suit_by_type(int type) const;

private:
	std::map<std::pair<int, int>, SacredWeaponStarRow> stars; // by weapon and star
	std::map<std::pair<int, int>, SacredWeaponLevelRow> levels; // by weapon and level
	std::map<int, SacredMaterialRow> materials;
	std::map<int, SacredWeaponSuitRow> suits;
	std::set<int> skill_id_map;
};
