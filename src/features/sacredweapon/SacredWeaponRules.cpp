/*
 * Answers what the player can do now, from the tables, the bag, the coins, the player's level and
 * the weapons in SacredWeaponController. It keeps no state, so an answer holds only until one of
 * these changes. The checks build on each other: canActivateOrUpgrade takes a missing weapon to
 * canAffordStar with star 0, and an owned one to canUpgrade, which tries the next star, the next
 * level and the empty material slots.
 */
#include "features/sacredweapon/SacredWeaponRules.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "engine/Runtime.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"

namespace {
// `path` has the materials that are being resolved. A recipe that requires its own product can't be composed.
MaterialState findMaterialState(int goodsId, int num, std::vector<int> &path)
{
	if(countInBag(goodsId) >= num)
		return MATERIAL_STATE_EQUIPABLE;
	const SacredMaterialRow *recipe = the<SacredWeaponCfg>().get_base_compose(goodsId);
	if(!recipe)
		return MATERIAL_STATE_NOTAVAILABLE;
	// Meeting a material again below itself ends the recursion, which would otherwise never stop
	// if two recipes require each other.
	const bool requiresItself = std::ranges::find(path, goodsId) != path.end();
	if(requiresItself)
		return MATERIAL_STATE_LACKOFMATERIAL;

	path.push_back(goodsId);
	// If A requires 3 of B and the bag has 3, B is equipable and A composable. With 2 of B and no
	// recipe for it, B isn't available and A lacks material.
	const bool hasIngredients = std::ranges::all_of(recipe->required_goods, [&](auto &ingredient) {
		return isMaterialAvailable(findMaterialState(ingredient.goods_id, ingredient.num, path));
	});
	// Taken off again, so that another branch of the recipe can use the same material without
	// looking like a cycle.
	path.pop_back();
	return hasIngredients ? MATERIAL_STATE_COMPOSABLE : MATERIAL_STATE_LACKOFMATERIAL;
}

// The player is only told about upgrades that leave some coins.
bool hasMoreCoinsThan(int coins)
{
	// At a price of 100, having 100 coins gives false and 101 gives true.
	return the<RoleController>().get_coin() > coins;
}

bool canAffordNextLevel(const DATA_SACRED_WEAPON &weapon)
{
	const auto &table = the<SacredWeaponCfg>();
	const SacredWeaponLevelRow *row = table.get_base_level(weapon.base_id, weapon.level);
	// The row of the current level has the price of the step to the next one, so the highest level
	// must be ruled out separately.
	if(!row || weapon.level >= table.getMaxLevel(weapon.base_id))
		return false;
	return check_weapon_can_upLv(weapon.base_id, weapon.level) && hasMoreCoinsThan(row->coins);
}

bool canUpgrade(const DATA_SACRED_WEAPON &weapon)
{
	return canAffordStar(weapon.base_id, weapon.star + 1) || canAffordNextLevel(weapon) ||
		   check_weapon_can_equip(weapon.base_id);
}
}

MaterialState check_material_state(int goodsId, int num)
{
	std::vector<int> path;
	return findMaterialState(goodsId, num, path);
}

Rgb getMaterialColor(MaterialState state)
{
	return isMaterialAvailable(state) ? Color::GREEN : Color::GOLDEN;
}

StarCheck check_weapon_can_upstar(int weaponId, int star)
{
	const auto &table = the<SacredWeaponCfg>();
	const SacredWeaponStarRow *row = table.get_base_star(weaponId, star);
	if(star > table.getMaxStar(weaponId) || !row || row->required_goods.empty())
		return {};

	const auto &goods = row->required_goods[0];
	const int ownCount = countInBag(goods.goods_id);
	return {.ok = ownCount >= goods.num, .have = ownCount, .need = goods.num};
}

bool canAffordStar(int weaponId, int star)
{
	const SacredWeaponStarRow *row = the<SacredWeaponCfg>().get_base_star(weaponId, star);
	return row && check_weapon_can_upstar(weaponId, star) && hasMoreCoinsThan(row->coins);
}

int getStarSpiritId(int weaponId)
{
	const SacredWeaponStarRow *row = the<SacredWeaponCfg>().get_base_star(weaponId, 0);
	if(!row || row->required_goods.empty())
		return 0;
	return row->required_goods[0].goods_id;
}

bool check_weapon_can_upLv(int weaponId, int level)
{
	const auto &table = the<SacredWeaponCfg>();
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weaponId);
	const SacredWeaponLevelRow *row = table.get_base_level(weaponId, level);
	if(!own || !row || level > table.getMaxLevel(weaponId))
		return false;
	// Compares just the numbers, so `level` must be the weapon's current one, which its materials
	// belong to.
	return own->materials.size() == row->material.size();
}

bool isMaterialSlotFilled(const DATA_SACRED_WEAPON &weapon, int slot)
{
	return std::ranges::any_of(weapon.materials, [&](auto &material) { return material.index == slot; });
}

bool check_weapon_can_equip(int weaponId)
{
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weaponId);
	const SacredWeaponLevelRow *row = own ? the<SacredWeaponCfg>().get_base_level(weaponId, own->level) : nullptr;
	if(!row)
		return false;

	for(int slot = 1; slot <= int(row->material.size()); slot++) {
		const int material = row->material[slot - 1];
		if(!isMaterialSlotFilled(*own, slot) && isMaterialAvailable(check_material_state(material)))
			return true;
	}
	return false;
}

bool check_weapon_can_setting()
{
	const auto &controller = the<SacredWeaponController>();
	const size_t filledSlots = controller.get_sacred_weapon_skills().size();
	const size_t unlockedSlots = std::ranges::count_if(SacredWeaponController::SKILL_SLOT_ENABLE_LEVELS, [](int level) {
		return the<RoleController>().get_lv() >= level;
	});
	const size_t ownWeapons = controller.get_sacred_weapon_infos().size();
	// At level 30, the slots for 8 and 27 are unlocked. With 1 of them filled, the player needs a
	// second weapon, as the first is already in use.
	return filledSlots < unlockedSlots && filledSlots < ownWeapons;
}

bool canActivateOrUpgrade(const SacredWeaponRow &weapon)
{
	if(const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon.id))
		return canUpgrade(*own);
	return canAffordStar(weapon.id, 0);
}

SacredWeaponOrder sortWeapons(bool activatableFirst)
{
	auto rows = the<SacredWeaponCfg>().get_all_sacred_weapons();
	std::ranges::stable_sort(rows, [](auto *a, auto *b) { return a->color > b->color; });

	SacredWeaponOrder order;
	for(auto *row : rows) {
		if(the<SacredWeaponController>().get_sacred_weapon_info(row->id))
			order.owned.push_back(row);
		else
			order.missing.push_back(row);
	}

	// The partition is stable, so both parts stay sorted by quality. It looks at the goods alone:
	// a weapon can come first although the coins don't suffice.
	if(activatableFirst)
		std::ranges::stable_partition(order.missing, [](auto *row) { return check_weapon_can_upstar(row->id).ok; });
	return order;
}
