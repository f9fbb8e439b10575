/*
 * Lets a player collect, strengthen and equip sacred weapons, and compose the materials for them.
 * The upgrade functions check a request, take its price and change the stored weapon;
 * sendUpgradeReply then answers and, after a success, calls updateAndSendWeapons, which recomputes
 * the attributes, sends the whole list and passes the total on to the player. Composing only
 * concerns the bag and the coins: composeMaterial does a single step, while composeAllSteps
 * follows a CompositionPlan that is complete before anything is taken. Where coins are due, paying
 * is the last check, because it already takes them.
 */
#include "gameserver/SacredWeapons.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"

// A player's sacred weapons, and how materials for them are composed.
namespace {
// ---------------------------------------------------------------- attributes

std::vector<AttrValue> weaponAttributes(const SacredWeapons &weapons, const DATA_SACRED_WEAPON &weapon)
{
	using namespace BattleAttribute;
	// The base values grow linearly with star and level. A weapon with star 1 and level 2 has 100
	// + 260 + 160 = 520 hp, 18 + 28 + 16 = 62 defence and 26 + 46 + 28 = 100 attack.
	std::vector<AttrValue> attributes = {{hp, 100 + 260 * weapon.star + 80 * weapon.level},
										 {total_defence, 18 + 28 * weapon.star + 8 * weapon.level},
										 {total_attack, 26 + 46 * weapon.star + 14 * weapon.level}};
	// These come from all materials ever inserted into this weapon, including those of earlier
	// levels, which are no longer in weapon.materials.
	if(const auto it = weapons.materialAttributes.find(weapon.base_id); it != weapons.materialAttributes.end())
		attributes.insert(attributes.end(), it->second.begin(), it->second.end());
	return attributes;
}

// Lists all suits, and adds the attributes of those that the player has earned.
std::vector<DATA_SACRED_WEAPON_SUIT_ITEM> makeSuits(const SacredWeapons &weapons, std::vector<AttrValue> &attributes)
{
	enum SuitType { NUMBER_OF_WEAPONS = 1, SUM_OF_LEVELS = 2, SUM_OF_STARS = 3 };
	// Two weapons with levels 3 and 4 and stars 1 and 2 give the totals 2, 7 and 3. Without
	// weapons, the lookups below yield 0.
	std::map<int, int> totals; // by SuitType
	for(auto &[id, weapon] : weapons.all) {
		totals[NUMBER_OF_WEAPONS]++;
		totals[SUM_OF_LEVELS] += weapon.level;
		totals[SUM_OF_STARS] += weapon.star;
	}

	std::vector<DATA_SACRED_WEAPON_SUIT_ITEM> suits;
	for(const int type : {NUMBER_OF_WEAPONS, SUM_OF_LEVELS, SUM_OF_STARS})
		for(auto *suit : table<SacredWeaponCfg>().get_suit_by_type(type)) {
			const bool isEarned = totals[type] >= suit->required_num;
			suits.push_back({uint8_t(suit->id), isEarned});
			if(isEarned)
				attributes.insert(attributes.end(), suit->attr_add.begin(), suit->attr_add.end());
		}
	return suits;
}

// Has to run after each change to weapons, since it rebuilds the attributes from scratch. The
// total consists of the attributes of all owned weapons, equipped or not, and of the earned suits.
void updateAndSendWeapons(Player &player)
{
	auto &weapons = player.data<SacredWeapons>();
	std::vector<AttrValue> allAttributes;
	SacredWeaponList message;
	for(auto &[id, weapon] : weapons.all) {
		const auto attributes = weaponAttributes(weapons, weapon);
		// Must be set before the weapon is copied into the message, or the client would get the
		// old values.
		weapon.battle_attr = makeAttributeRecord(attributes);
		allAttributes.insert(allAttributes.end(), attributes.begin(), attributes.end());
		message.sacred_weapons.push_back(weapon);
	}
	message.suit_items = makeSuits(weapons, allAttributes);
	message.battle_attr = makeAttributeRecord(allAttributes);
	player.push(message);

	if(!weapons.all.empty())
		setAttributesFrom(player, "sacredweapon", allAttributes);
}

// ---------------------------------------------------------------- upgrades
// These functions return 0, or the reason why the player can't have the upgrade.

// Also activates a weapon that the player doesn't have yet.
uint8_t raiseStar(Player &player, int weaponId)
{
	enum Refusal : uint8_t { NO_SPIRIT = 1, NO_COINS = 2, HIGHEST_STAR = 4, UNKNOWN_WEAPON = 5 };

	auto &weapons = player.data<SacredWeapons>();
	DATA_SACRED_WEAPON *weapon = weapons.find(weaponId);
	// Star 0 stands for the activation. A player without the weapon pays the price in row 0, and
	// the owner of a weapon with star 2 the price in row 3.
	const int newStar = weapon ? weapon->star + 1 : 0;
	const SacredWeaponStarRow *row = table<SacredWeaponCfg>().get_base_star(weaponId, newStar);
	// Tested before the row, because an unknown weapon has no row either and would be reported as
	// HIGHEST_STAR.
	if(!table<SacredWeaponCfg>().get(weaponId))
		return UNKNOWN_WEAPON;
	if(!row || row->required_goods.empty())
		return HIGHEST_STAR;
	const GoodsNum &spirit = row->required_goods[0];
	// Only counts the goods. They are taken after the payment, so that a lack of coins doesn't
	// cost the player any goods.
	if(player.data<Bag>().count(spirit.goods_id) < spirit.num)
		return NO_SPIRIT;
	if(!pay(player, RewardType::eCoin, row->coins))
		return NO_COINS;

	takeFromBag(player, spirit.goods_id, spirit.num);
	if(weapon)
		weapon->star = newStar;
	else
		weapons.all[weaponId] = {.id = ObjId(weaponId), .base_id = weaponId};
	return 0;
}

uint8_t raiseLevel(Player &player, int weaponId)
{
	enum Refusal : uint8_t { MISSING_MATERIAL = 1, NO_COINS = 2, HIGHEST_LEVEL = 3, NOT_OWNED = 5 };

	DATA_SACRED_WEAPON *weapon = player.data<SacredWeapons>().find(weaponId);
	if(!weapon)
		return NOT_OWNED;
	if(weapon->level >= table<SacredWeaponCfg>().getMaxLevel(weaponId))
		return HIGHEST_LEVEL;
	// The row of the current level, not of the next one, holds the price. insertMaterial reads the
	// same row to decide which materials fit.
	const SacredWeaponLevelRow *row = table<SacredWeaponCfg>().get_base_level(weaponId, weapon->level);
	// Comparing the numbers is enough, because insertMaterial fills each slot once and only with
	// the right material.
	if(!row || weapon->materials.size() < row->material.size())
		return MISSING_MATERIAL;
	if(!pay(player, RewardType::eCoin, row->coins))
		return NO_COINS;

	weapon->level++;
	// Empties the slots for the materials of the new level. The attributes gained from the old
	// ones stay in materialAttributes.
	weapon->materials.clear();
	return 0;
}

uint8_t insertMaterial(Player &player, const InsertSacredMaterial &request)
{
	enum Refusal : uint8_t { NOT_IN_BAG = 1, SLOT_OCCUPIED = 2, WRONG_MATERIAL = 3, NOT_OWNED = 4 };

	auto &weapons = player.data<SacredWeapons>();
	DATA_SACRED_WEAPON *weapon = weapons.find(request.weapon_base_id);
	const SacredWeaponLevelRow *row =
		weapon ? table<SacredWeaponCfg>().get_base_level(weapon->base_id, weapon->level) : nullptr;
	// Besides a weapon that the player doesn't own, this covers a level without a row.
	if(!row)
		return NOT_OWNED;
	// Slots count from 1. With three materials, the indexes 1 to 3 are valid, and index 3 refers
	// to material[2].
	const bool slotExists = request.index >= 1 && request.index <= std::ssize(row->material);
	if(!slotExists || row->material[request.index - 1] != request.base_goods_id)
		return WRONG_MATERIAL;
	for(auto &material : weapon->materials)
		if(material.index == request.index)
			return SLOT_OCCUPIED;
	// The last check, since it already removes the material from the bag.
	if(!takeFromBag(player, request.base_goods_id, 1))
		return NOT_IN_BAG;

	weapon->materials.push_back({uint8_t(request.index), request.base_goods_id});
	// The bonus is kept per weapon and added to those of earlier materials, so it outlasts the
	// clearing of the slots in raiseLevel.
	for(auto &[type, value] : table<GoodsCfg>().get_goods_battle_attribute(request.base_goods_id))
		weapons.materialAttributes[weapon->base_id].push_back({type, value});
	return 0;
}

// Sends the result of an upgrade, and after a success the list of all weapons.
template <class Reply> void sendUpgradeReply(Player &player, uint8_t result, int weaponId)
{
	const bool succeeded = result == 0;
	if(!succeeded)
		return player.push(Reply{result});

	auto &weapons = player.data<SacredWeapons>();
	// find() can't return null here: each upgrade function returns 0 only if the player owns the
	// weapon by then.
	auto &weapon = *weapons.find(weaponId);
	// The reply contains a copy of the weapon and is sent before updateAndSendWeapons, so the new
	// attributes are needed already here.
	weapon.battle_attr = makeAttributeRecord(weaponAttributes(weapons, weapon));
	player.push(Reply{0, weapon});
	updateAndSendWeapons(player);
}

// ---------------------------------------------------------------- weapons for battle

uint8_t equipWeapons(Player &player, const std::vector<int> &weaponIds)
{
	enum Refusal : uint8_t { SLOT_CLOSED = 1, NOT_OWNED = 2, WEAPON_TWICE = 3 };
	constexpr int SLOT_LEVELS[] = {8, 27, 36}; // player levels that open the slots

	auto &weapons = player.data<SacredWeapons>();
	// A player of level 30 has reached 8 and 27 but not 36, and so has two open slots.
	const int openSlots = std::ranges::count_if(SLOT_LEVELS, [&](int level) { return player.role.ga.lv >= level; });
	if(std::ssize(weaponIds) > openSlots)
		return SLOT_CLOSED;
	if(std::set(weaponIds.begin(), weaponIds.end()).size() != weaponIds.size())
		return WEAPON_TWICE;
	for(const int id : weaponIds)
		if(!weapons.find(id))
			return NOT_OWNED;

	// All checks are done by now, so a refused request leaves the former choice in place. Slot 0
	// means that a weapon isn't equipped; an empty list therefore takes off all weapons.
	for(auto &[id, weapon] : weapons.all)
		weapon.slot = 0;
	// The order of the list decides the slot: the first weapon gets slot 1.
	for(size_t i = 0; i < weaponIds.size(); i++)
		weapons.find(weaponIds[i])->slot = i + 1;
	return 0;
}

void chooseWeapons(Player &player, const ChooseSacredWeapons &request)
{
	const uint8_t result = equipWeapons(player, request.weapon_base_id_list);
	player.push(SacredWeaponsChosen{result});
	if(result == 0)
		updateAndSendWeapons(player);
}

// ---------------------------------------------------------------- composing materials

SacredMaterialComposed composeMaterial(Player &player, int goodsId)
{
	enum Refusal : uint8_t { NO_INGREDIENTS = 1, NO_COINS = 2, CANNOT_COMPOSE = 4 };

	const SacredMaterialRow *recipe = table<SacredWeaponCfg>().get_base_compose(goodsId);
	if(!recipe)
		return {CANNOT_COMPOSE};
	if(!hasMaterials(player, recipe->required_goods))
		return {NO_INGREDIENTS};
	if(!pay(player, RewardType::eCoin, recipe->coins))
		return {NO_COINS};

	takeMaterials(player, recipe->required_goods);
	putIntoBag(player, goodsId, 1);
	return {0};
}

// The goods and coins needed to compose an item. If ingredients have to be composed first, this includes their costs.
struct CompositionPlan {
	// Can contain entries with 0, for goods that were looked up but have to be composed;
	// materialList() leaves them out.
	std::map<int, int> goods; // number to take from the bag, by goods id
	int coins = 0;
	bool hasSeveralSteps = false, isPossible = true;

	// Whether the player can compose the item in this way. With a single step, composeMaterial() does the same.
	bool isUsable() const { return isPossible && hasSeveralSteps; }

	std::vector<DATA_REWARD_ITEM> materialList() const
	{
		std::vector<DATA_REWARD_ITEM> list;
		for(auto &[goodsId, num] : goods)
			if(num > 0)
				list.push_back({.type = RewardType::eGoods, .num = num, .goods_id = goodsId});
		return list;
	}
};

// Adds some goods to the plan: those in the bag, and the ingredients for the rest. The item at depth 0 is the one that
// the player wants to compose, so it isn't taken from the bag.
void addToPlan(Player &player, int goodsId, int num, int depth, CompositionPlan &plan)
{
	constexpr int MAX_DEPTH = 4;

	// Subtracts what the plan already takes, so that an ingredient needed in two places isn't
	// counted twice.
	const int available = player.data<Bag>().count(goodsId) - plan.goods[goodsId];
	const int taken = depth == 0 ? 0 : std::clamp(available, 0, num);
	plan.goods[goodsId] += taken;
	const int missing = num - taken;
	if(missing == 0)
		return;

	const SacredMaterialRow *recipe = table<SacredWeaponCfg>().get_base_compose(goodsId);
	// The depth limit also ends recipes that lead back to themselves. It doesn't matter for goods
	// that the bag fully covers, as these have returned above.
	if(!recipe || depth > MAX_DEPTH) {
		plan.isPossible = false;
		return;
	}
	// An ingredient has to be composed, so composeMaterial() alone wouldn't be enough.
	if(depth > 0)
		plan.hasSeveralSteps = true;
	// Each composition yields one item. If three are needed and one is in the bag, the plan adds
	// the coins for two and, with a recipe of two ingredients each, asks for four of that
	// ingredient one level deeper.
	plan.coins += recipe->coins * missing;
	for(auto &ingredient : recipe->required_goods)
		addToPlan(player, ingredient.goods_id, ingredient.num * missing, depth + 1, plan);
}

CompositionPlan planComposition(Player &player, int goodsId)
{
	CompositionPlan plan;
	addToPlan(player, goodsId, 1, 0, plan);
	return plan;
}

SacredMaterialFullCost makeFullCost(Player &player, int goodsId)
{
	// Here 1 means success, unlike in the other replies, where 0 does.
	enum Result : uint8_t { IMPOSSIBLE = 0, POSSIBLE = 1 };

	const CompositionPlan plan = planComposition(player, goodsId);
	// An impossible plan still reports coins, namely those for the steps whose recipes were found.
	if(!plan.isUsable())
		return {.ret = IMPOSSIBLE, .coin = plan.coins};
	return {.ret = POSSIBLE, .material_list = plan.materialList(), .coin = plan.coins};
}

SacredMaterialFullyComposed composeAllSteps(Player &player, int goodsId)
{
	enum Refusal : uint8_t { NO_INGREDIENTS = 1, NO_COINS = 2 };

	// Plans anew instead of relying on an earlier makeFullCost, since the bag may have changed in
	// between.
	const CompositionPlan plan = planComposition(player, goodsId);
	if(!plan.isUsable())
		return {.ret = NO_INGREDIENTS, .coin = plan.coins};
	const std::vector<DATA_REWARD_ITEM> materials = plan.materialList();
	if(!pay(player, RewardType::eCoin, plan.coins))
		return {NO_COINS, materials, plan.coins};

	// Takes only goods that were in the bag at the start. The intermediate products never enter
	// it.
	takeMaterials(player, materials);
	putIntoBag(player, goodsId, 1);
	return {0, materials, plan.coins};
}

const Kept keptWeapons("sacredWeapons", [](Player &player, Archive &archive) {
	auto &weapons = player.data<SacredWeapons>();
	// materialAttributes has to be archived as well: it can't be rebuilt from the weapons, whose
	// materials are cleared at each new level.
	archive(weapons.all, weapons.materialAttributes);
});

// The handlers for weapons push their messages themselves, because a success takes more than one.
// Those for composing return their single reply.
const Feature sacredWeapons([](GameServer &server) {
	server.answer<RequestSacredWeapons>(
		[](Player &player, const RequestSacredWeapons &) { updateAndSendWeapons(player); });
	server.answer<UpgradeSacredWeaponStar>([](Player &player, const UpgradeSacredWeaponStar &request) {
		const uint8_t result = raiseStar(player, request.weapon_base_id);
		sendUpgradeReply<SacredWeaponStarUpgraded>(player, result, request.weapon_base_id);
	});
	server.answer<UpgradeSacredWeaponLevel>([](Player &player, const UpgradeSacredWeaponLevel &request) {
		const uint8_t result = raiseLevel(player, request.weapon_base_id);
		sendUpgradeReply<SacredWeaponLevelUpgraded>(player, result, request.weapon_base_id);
	});
	server.answer<InsertSacredMaterial>([](Player &player, const InsertSacredMaterial &request) {
		const uint8_t result = insertMaterial(player, request);
		sendUpgradeReply<SacredMaterialInserted>(player, result, request.weapon_base_id);
	});
	server.answer<ChooseSacredWeapons>(chooseWeapons);
	server.answer<ComposeSacredMaterial>([](Player &player, const ComposeSacredMaterial &request) {
		return composeMaterial(player, request.material_base_id);
	});
	server.answer<RequestSacredMaterialFullCost>([](Player &player, const RequestSacredMaterialFullCost &request) {
		return makeFullCost(player, request.material_base_id);
	});
	server.answer<ComposeSacredMaterialFully>([](Player &player, const ComposeSacredMaterialFully &request) {
		return composeAllSteps(player, request.material_base_id);
	});
});
}

// Returns null for a weapon that the player doesn't own, otherwise the stored weapon itself, so
// changes through the pointer last.
DATA_SACRED_WEAPON *SacredWeapons::find(int weaponId)
{
	const auto it = all.find(weaponId);
	return it == all.end() ? nullptr : &it->second;
}

// Gives a weapon without a price, unlike raiseStar, and returns false if the player already has
// it. The id isn't looked up in SacredWeaponCfg, so callers have to pass an existing one.
bool activateSacredWeapon(Player &player, int weaponId)
{
	auto &weapons = player.data<SacredWeapons>();
	if(weapons.find(weaponId))
		return false;
	weapons.all[weaponId] = {.id = ObjId(weaponId), .base_id = weaponId};
	updateAndSendWeapons(player);
	return true;
}
