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
enum Star { NO_SPIRIT = 1, NO_COINS = 2, TOP_STAR = 4, NO_SUCH = 5 };
enum Level { NOT_FILLED = 1, NO_COINS_FOR_IT = 2, TOP_LEVEL = 3, NOT_OWNED = 5 };
enum Equip { NONE_IN_BAG = 1, FILLED = 2, DOES_NOT_FIT = 3, LACKS_WEAPON = 4 };
enum Slots { NOT_OPEN = 1, LACKS_IT = 2, TWICE = 3 };
enum Compose { TOO_FEW = 1, TOO_DEAR = 2, NEVER = 4 };

std::vector<AttrValue> weaponAttributes(const SacredWeapons &weapons, const DATA_SACRED_WEAPON &weapon)
{
	using namespace BattleAttribute;
	std::vector<AttrValue> values = {{hp, 100 + 260 * weapon.star + 80 * weapon.level},
									 {total_defence, 18 + 28 * weapon.star + 8 * weapon.level},
									 {total_attack, 26 + 46 * weapon.star + 14 * weapon.level}};
	if(const auto it = weapons.materialAttributes.find(weapon.base_id); it != weapons.materialAttributes.end())
		values.insert(values.end(), it->second.begin(), it->second.end());
	return values;
}

std::vector<DATA_SACRED_WEAPON_SUIT_ITEM> makeSuits(const SacredWeapons &weapons, std::vector<AttrValue> &gains)
{
	int sums[4] = {};
	for(auto &[id, weapon] : weapons.all) {
		sums[1]++;
		sums[2] += weapon.level;
		sums[3] += weapon.star;
	}
	std::vector<DATA_SACRED_WEAPON_SUIT_ITEM> suits;
	for(int type = 1; type <= 3; type++)
		for(auto *suit : table<SacredWeaponCfg>().get_suit_by_type(type)) {
			const bool reached = sums[type] >= suit->required_num;
			suits.push_back({uint8_t(suit->id), reached});
			if(reached)
				gains.insert(gains.end(), suit->attr_add.begin(), suit->attr_add.end());
		}
	return suits;
}

void updateAndSendWeapons(Player &player)
{
	auto &weapons = player.data<SacredWeapons>();
	std::vector<AttrValue> gains;
	SacredWeaponList list;
	for(auto &[id, weapon] : weapons.all) {
		const auto values = weaponAttributes(weapons, weapon);
		weapon.battle_attr = makeAttributeRecord(values);
		gains.insert(gains.end(), values.begin(), values.end());
		list.sacred_weapons.push_back(weapon);
	}
	list.suit_items = makeSuits(weapons, gains);
	list.battle_attr = makeAttributeRecord(gains);
	player.push(list);
	if(!weapons.all.empty())
		setAttributesFrom(player, "sacredweapon", gains);
}

// Sends the reply, and after a success the list of all weapons.
template <class Reply> void sendUpgradeReply(Player &player, Reply reply, int weaponId)
{
	if(reply.ret)
		return player.push(reply);
	auto &weapons = player.data<SacredWeapons>();
	auto &changed = *weapons.find(weaponId);
	changed.battle_attr = makeAttributeRecord(weaponAttributes(weapons, changed));
	reply.weapon = changed;
	player.push(reply);
	updateAndSendWeapons(player);
}

int raiseStar(Player &player, int weaponId)
{
	auto &weapons = player.data<SacredWeapons>();
	DATA_SACRED_WEAPON *weapon = weapons.find(weaponId);
	const int star = weapon ? weapon->star + 1 : 0;
	const SacredWeaponStarRow *row = table<SacredWeaponCfg>().get_base_star(weaponId, star);
	if(!table<SacredWeaponCfg>().get(weaponId))
		return NO_SUCH;
	if(!row || row->required_goods.empty())
		return TOP_STAR;
	const auto &spirit = row->required_goods[0];
	if(player.data<Bag>().count(spirit.goods_id) < spirit.num)
		return NO_SPIRIT;
	if(!pay(player, RewardType::eCoin, row->coins))
		return NO_COINS;
	takeFromBag(player, spirit.goods_id, spirit.num);
	if(weapon)
		weapon->star = star;
	else
		weapons.all[weaponId] = {.id = ObjId(weaponId), .base_id = weaponId};
	return 0;
}

int raiseLevel(Player &player, int weaponId)
{
	DATA_SACRED_WEAPON *weapon = player.data<SacredWeapons>().find(weaponId);
	if(!weapon)
		return NOT_OWNED;
	if(weapon->level >= table<SacredWeaponCfg>().getMaxLevel(weaponId))
		return TOP_LEVEL;
	const SacredWeaponLevelRow *row = table<SacredWeaponCfg>().get_base_level(weaponId, weapon->level);
	if(!row || weapon->materials.size() < row->material.size())
		return NOT_FILLED;
	if(!pay(player, RewardType::eCoin, row->coins))
		return NO_COINS_FOR_IT;
	weapon->level++;
	weapon->materials.clear();
	return 0;
}

int insertMaterial(Player &player, const InsertSacredMaterial &asked)
{
	auto &weapons = player.data<SacredWeapons>();
	DATA_SACRED_WEAPON *weapon = weapons.find(asked.weapon_base_id);
	const SacredWeaponLevelRow *row =
		weapon ? table<SacredWeaponCfg>().get_base_level(weapon->base_id, weapon->level) : nullptr;
	if(!row)
		return LACKS_WEAPON;
	if(asked.index < 1 || asked.index > std::ssize(row->material) ||
	   row->material[asked.index - 1] != asked.base_goods_id)
		return DOES_NOT_FIT;
	if(std::ranges::any_of(weapon->materials, [&](auto &it) { return it.index == asked.index; }))
		return FILLED;
	if(!takeFromBag(player, asked.base_goods_id, 1))
		return NONE_IN_BAG;
	weapon->materials.push_back({uint8_t(asked.index), asked.base_goods_id});
	for(auto &[attribute, value] : table<GoodsCfg>().get_goods_battle_attribute(asked.base_goods_id))
		weapons.materialAttributes[weapon->base_id].push_back({attribute, value});
	return 0;
}

int equipWeapons(Player &player, const std::vector<int> &chosen)
{
	constexpr int LEVELS[] = {8, 27, 36};
	auto &weapons = player.data<SacredWeapons>();
	const int open = std::ranges::count_if(LEVELS, [&](int level) { return player.role.ga.lv >= level; });
	if(std::ssize(chosen) > open)
		return NOT_OPEN;
	if(std::set(chosen.begin(), chosen.end()).size() != chosen.size())
		return TWICE;
	if(!std::ranges::all_of(chosen, [&](int id) { return weapons.find(id); }))
		return LACKS_IT;
	for(auto &[id, weapon] : weapons.all)
		weapon.slot = std::ranges::find(chosen, id) - chosen.begin() + 1;
	for(auto &[id, weapon] : weapons.all)
		if(weapon.slot > chosen.size())
			weapon.slot = 0;
	return 0;
}

int composeMaterial(Player &player, int goodsId)
{
	const SacredMaterialRow *recipe = table<SacredWeaponCfg>().get_base_compose(goodsId);
	if(!recipe)
		return NEVER;
	for(auto &part : recipe->required_goods)
		if(player.data<Bag>().count(part.goods_id) < part.num)
			return TOO_FEW;
	if(!pay(player, RewardType::eCoin, recipe->coins))
		return TOO_DEAR;
	for(auto &part : recipe->required_goods)
		takeFromBag(player, part.goods_id, part.num);
	putIntoBag(player, goodsId, 1);
	return 0;
}

// The goods and coins needed to compose an item. If materials have to be composed first, this includes their costs.
struct CompositionPlan {
	std::map<int, int> goods; // number to take from the bag, by goods id
	int coins = 0;
	bool hasSeveralSteps = false, isPossible = true;
};
void addToPlan(Player &player, int goodsId, int num, int depth, CompositionPlan &total)
{
	const int available = player.data<Bag>().count(goodsId) - total.goods[goodsId];
	const int taken = depth ? std::clamp(available, 0, num) : 0;
	total.goods[goodsId] += taken;
	const SacredMaterialRow *recipe = table<SacredWeaponCfg>().get_base_compose(goodsId);
	if(taken == num)
		return;
	if(!recipe || depth > 4) {
		total.isPossible = false;
		return;
	}
	total.hasSeveralSteps |= depth > 0;
	total.coins += recipe->coins * (num - taken);
	for(auto &part : recipe->required_goods)
		addToPlan(player, part.goods_id, part.num * (num - taken), depth + 1, total);
}

template <class Reply> Reply makePlanReply(Player &player, int goodsId)
{
	CompositionPlan plan;
	addToPlan(player, goodsId, 1, 0, plan);
	Reply reply{.ret = uint8_t(plan.isPossible && plan.hasSeveralSteps), .coin = plan.coins};
	for(auto &[goods, num] : plan.goods)
		if(reply.ret && num > 0)
			reply.material_list.push_back({.type = RewardType::eGoods, .num = num, .goods_id = goods});
	return reply;
}

SacredMaterialFullyComposed composeAllSteps(Player &player, int goodsId)
{
	auto reply = makePlanReply<SacredMaterialFullyComposed>(player, goodsId);
	reply.ret = !reply.ret ? TOO_FEW : !pay(player, RewardType::eCoin, reply.coin) ? TOO_DEAR : 0;
	if(reply.ret)
		return reply;
	for(auto &material : reply.material_list)
		takeFromBag(player, material.goods_id, material.num);
	putIntoBag(player, goodsId, 1);
	return reply;
}

}

DATA_SACRED_WEAPON *SacredWeapons::find(int weaponId)
{
	const auto it = all.find(weaponId);
	return it == all.end() ? nullptr : &it->second;
}

bool activateSacredWeapon(Player &player, int weaponId)
{
	if(!player.data<SacredWeapons>()
			.all.try_emplace(weaponId, DATA_SACRED_WEAPON{.id = ObjId(weaponId), .base_id = weaponId})
			.second)
		return false;
	updateAndSendWeapons(player);
	return true;
}

namespace {
const Kept woken("sacredWeapons", [](Player &player, Archive &chest) {
	auto &its = player.data<SacredWeapons>();
	chest(its.all, its.materialAttributes);
});

const Feature sacredWeapons([](GameServer &server) {
	server.answer<RequestSacredWeapons>(
		[](Player &player, const RequestSacredWeapons &) { updateAndSendWeapons(player); });
	server.answer<UpgradeSacredWeaponStar>([](Player &player, const UpgradeSacredWeaponStar &asked) {
		sendUpgradeReply(player, SacredWeaponStarUpgraded{.ret = uint8_t(raiseStar(player, asked.weapon_base_id))},
						 asked.weapon_base_id);
	});
	server.answer<UpgradeSacredWeaponLevel>([](Player &player, const UpgradeSacredWeaponLevel &asked) {
		sendUpgradeReply(player, SacredWeaponLevelUpgraded{.ret = uint8_t(raiseLevel(player, asked.weapon_base_id))},
						 asked.weapon_base_id);
	});
	server.answer<InsertSacredMaterial>([](Player &player, const InsertSacredMaterial &asked) {
		sendUpgradeReply(player, SacredMaterialInserted{.ret = uint8_t(insertMaterial(player, asked))},
						 asked.weapon_base_id);
	});
	server.answer<ChooseSacredWeapons>([](Player &player, const ChooseSacredWeapons &asked) {
		const int ret = equipWeapons(player, asked.weapon_base_id_list);
		player.push(SacredWeaponsChosen{uint8_t(ret)});
		if(!ret)
			updateAndSendWeapons(player);
	});
	server.answer<ComposeSacredMaterial>([](Player &player, const ComposeSacredMaterial &asked) {
		return SacredMaterialComposed{uint8_t(composeMaterial(player, asked.material_base_id))};
	});
	server.answer<RequestSacredMaterialFullCost>([](Player &player, const RequestSacredMaterialFullCost &asked) {
		return makePlanReply<SacredMaterialFullCost>(player, asked.material_base_id);
	});
	server.answer<ComposeSacredMaterialFully>([](Player &player, const ComposeSacredMaterialFully &asked) {
		return composeAllSteps(player, asked.material_base_id);
	});
});
}
