#include "config/tables/SacredWeaponCfg.h"

template <class Fields> void fields(Fields &key, SacredWeaponRow &row)
{
	key.section(row.id);
	key("name", row.name);
	key("icon", row.icon);
	key("res_id", row.res_id);
	key("color", row.color);
	key("skill_id", row.skill_id);
	key("star_lv_after_active", row.star_lv_after_active);
}

template <class Fields> void fields(Fields &key, SacredWeaponStarRow &row)
{
	key.section(row.id);
	key("weapon_id", row.weapon_id);
	key("star", row.star);
	key("required_goods", row.required_goods);
	key("coins", row.coins);
}

template <class Fields> void fields(Fields &key, SacredWeaponLevelRow &row)
{
	key.section(row.id);
	key("weapon_id", row.weapon_id);
	key("level", row.level);
	key("material", row.material);
	key("coins", row.coins);
}

template <class Fields> void fields(Fields &key, SacredMaterialRow &row)
{
	key.section(row.id);
	key("required_goods", row.required_goods);
	key("coins", row.coins);
}

template <class Fields> void fields(Fields &key, SacredWeaponSuitRow &row)
{
	key.section(row.id);
	key("type", row.type);
	key("required_num", row.required_num);
	key("attr_add", row.attr_add);
}

template <class Row>
static std::map<int, std::map<int, const Row *>> byWeapon(const std::map<int, Row> &rows, int Row::*step)
{
	std::map<int, std::map<int, const Row *>> index;
	for(auto &[id, row] : rows)
		index[row.weapon_id][row.*step] = &row;
	return index;
}

template <class Row>
static const Row *stepOf(const std::map<int, std::map<int, const Row *>> &index, int weaponId, int step)
{
	const auto weapon = index.find(weaponId);
	if(weapon == index.end())
		return nullptr;
	const auto row = weapon->second.find(step);
	return row == weapon->second.end() ? nullptr : row->second;
}

template <class Index> static int lastStep(const Index &index, int weaponId)
{
	const auto weapon = index.find(weaponId);
	return weapon == index.end() ? 0 : runLength(weapon->second);
}

void SacredWeaponCfg::load()
{
	read("ini/base_sacred_weapon.ini");
	stars = readMap<SacredWeaponStarRow>("ini/base_sacred_weapon_star.ini");
	levels = readMap<SacredWeaponLevelRow>("ini/base_sacred_weapon_level.ini");
	materials = readMap<SacredMaterialRow>("ini/base_sacred_weapon_material_compose.ini");
	suits = readMap<SacredWeaponSuitRow>("ini/base_sacred_weapon_suit.ini");

	starsByWeapon = byWeapon(stars, &SacredWeaponStarRow::star);
	levelsByWeapon = byWeapon(levels, &SacredWeaponLevelRow::level);
	skill_id_map.clear();
	for(auto &[id, weapon] : all())
		skill_id_map.insert(weapon.skill_id);
}

std::vector<const SacredWeaponRow *> SacredWeaponCfg::get_all_sacred_weapons() const
{
	std::vector<const SacredWeaponRow *> list;
	for(auto &[id, weapon] : all())
		list.push_back(&weapon);
	return list;
}

const SacredWeaponStarRow *SacredWeaponCfg::get_base_star(int weaponId, int star) const
{
	return stepOf(starsByWeapon, weaponId, star);
}

const SacredWeaponLevelRow *SacredWeaponCfg::get_base_level(int weaponId, int level) const
{
	return stepOf(levelsByWeapon, weaponId, level);
}

int SacredWeaponCfg::getMaxStar(int weaponId) const
{
	return lastStep(starsByWeapon, weaponId);
}

int SacredWeaponCfg::getMaxLevel(int weaponId) const
{
	return lastStep(levelsByWeapon, weaponId);
}

std::vector<const SacredWeaponSuitRow *> SacredWeaponCfg::get_suit_by_type(int type) const
{
	std::vector<const SacredWeaponSuitRow *> list;
	for(auto &[id, suit] : suits)
		if(suit.type == type)
			list.push_back(&suit);
	return list;
}
