/*
 * Reads the sacred weapons, the costs of their stars and levels, the recipes for materials and the
 * suit bonuses. Costs are stored under a pair of weapon and step, and the highest star and level
 * are found by probing those pairs. The skills of the weapons go into a set, so that a skill can
 * be tested without a search through the weapons.
 */
#include "config/tables/SacredWeaponCfg.h"

template <class Fields> void fields(Fields &key, SacredWeaponRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("icon", row.icon);
	key("res_id", row.res_id);
	key("color", row.color);
	key("skill_id", row.skill_id);
	key("star_lv_after_active", row.star_lv_after_active);
}

template <class Fields> void fields(Fields &key, SacredWeaponStarRow &row)
{
	key.rowId(row.id);
	key("weapon_id", row.weapon_id);
	key("star", row.star);
	key("required_goods", row.required_goods);
	key("coins", row.coins);
}

template <class Fields> void fields(Fields &key, SacredWeaponLevelRow &row)
{
	key.rowId(row.id);
	key("weapon_id", row.weapon_id);
	key("level", row.level);
	key("material", row.material);
	key("coins", row.coins);
}

template <class Fields> void fields(Fields &key, SacredMaterialRow &row)
{
	key.rowId(row.id);
	key("required_goods", row.required_goods);
	key("coins", row.coins);
}

template <class Fields> void fields(Fields &key, SacredWeaponSuitRow &row)
{
	key.rowId(row.id);
	key("type", row.type);
	key("required_num", row.required_num);
	key("attr_add", row.attr_add);
}

void SacredWeaponCfg::load()
{
	readMainFile("ini/base_sacred_weapon.ini");
	// The key is built from the row's contents, not its id, so that get_base_star can look up a
	// weapon's star directly.
	stars = readMapWithKeys<SacredWeaponStarRow>("ini/base_sacred_weapon_star.ini",
												 [](auto &row) { return std::pair(row.weapon_id, row.star); });
	levels = readMapWithKeys<SacredWeaponLevelRow>("ini/base_sacred_weapon_level.ini",
												   [](auto &row) { return std::pair(row.weapon_id, row.level); });
	materials = readMap<SacredMaterialRow>("ini/base_sacred_weapon_material_compose.ini");
	suits = readMap<SacredWeaponSuitRow>("ini/base_sacred_weapon_suit.ini");

	// Emptied first because insert keeps old entries, and filled after the main file is read
	// because it is taken from those rows.
	skill_id_map.clear();
	for(auto &[id, weapon] : all())
		skill_id_map.insert(weapon.skill_id);
}

std::vector<const SacredWeaponRow *> SacredWeaponCfg::get_all_sacred_weapons() const
{
	return listRows(rows);
}

int SacredWeaponCfg::getMaxStar(int weaponId) const
{
	int star = 0;
	// Counts up from star 1 until a row is missing, so the stars must have no gaps: rows 1, 2 and
	// 4 give 2. A weapon without a row for star 1 gives 0.
	while(get_base_star(weaponId, star + 1))
		star++;
	return star;
}

int SacredWeaponCfg::getMaxLevel(int weaponId) const
{
	int level = 0;
	// Works like getMaxStar: a missing level hides the levels above it.
	while(get_base_level(weaponId, level + 1))
		level++;
	return level;
}

std::vector<const SacredWeaponSuitRow *> SacredWeaponCfg::get_suit_by_type(int type) const
{
	return findRowsByField(suits, &SacredWeaponSuitRow::type, type);
}
