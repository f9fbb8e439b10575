#include "gameserver/Armory.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/BattleAttr.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include <set>

// The weapon of the hero's career: forging it, strengthening it, and adding up its attributes and those of its stones.
namespace {
enum Strengthen { NO_MATERIAL = 1, TOP_STEP = 2, NO_COINS = 3, LEVEL = 4 };
enum Forge { NO_MATERIAL_FOR_IT = 1, NO_COINS_FOR_IT = 2, LEVEL_FOR_IT = 3, LAST = 4 };
constexpr int LUCK_PER_FAILED_TRY = 10;

const WeaponRow &weaponRow(Player &player, int step)
{
	static const WeaponRow NONE;
	const WeaponRow *row = table<WeaponCfg>().get_weapon(player.role.ga.career, step);
	return row ? *row : NONE;
}

const WeaponStrengthenRow *strengthenRow(Player &player, int step)
{
	return table<StrengthenCfg>().get(weaponRow(player, player.data<Armory>().forgeLevel).id, step);
}

bool hasGoods(Player &player, const std::vector<GoodsNum> &goods)
{
	return std::all_of(goods.begin(), goods.end(),
					   [&](auto &need) { return player.data<Bag>().count(need.goods_id) >= need.num; });
}

void takeGoods(Player &player, const std::vector<GoodsNum> &goods)
{
	for(auto &need : goods)
		takeFromBag(player, need.goods_id, need.num);
}

CareerWeaponForged forgeWeapon(Player &player)
{
	auto &armory = player.data<Armory>();
	const WeaponRow &now = weaponRow(player, armory.forgeLevel);
	if(!weaponRow(player, armory.forgeLevel + 1).id)
		return {LAST};
	if(player.role.ga.lv < now.required_lv)
		return {LEVEL_FOR_IT};
	if(!hasGoods(player, now.forge_need_goods))
		return {NO_MATERIAL_FOR_IT};
	if(!pay(player, RewardType::eCoin, now.forge_need_coin))
		return {NO_COINS_FOR_IT};
	takeGoods(player, now.forge_need_goods);
	armory.forgeLevel++;
	const int power = updateWeaponAttributes(player);
	return {0, int16_t(armory.forgeLevel), int16_t(armory.strengthenStep), power};
}

void addSuitAttributes(const Armory &armory, std::vector<AttrValue> &all)
{
	std::set<int> suits;
	for(auto &[id, stone] : armory.insertedStones)
		suits.insert(table<GoodsCfg>().get(stone.goods_id)->suit_id);
	for(int id : suits)
		if(const WeaponStoneSuitRow *suit = table<WeaponCfg>().get_stone_suite(id)) {
			size_t have = 0;
			for(auto &[stoneId, stone] : armory.insertedStones)
				have += std::count(suit->goods_list.begin(), suit->goods_list.end(), stone.goods_id);
			for(size_t num = 0; num <= have && num < suit->attr_list.size(); num++)
				all.insert(all.end(), suit->attr_list[num].begin(), suit->attr_list[num].end());
		}
}

const Kept stones("armory", [](Player &player, Archive &archive) {
	auto &armory = player.data<Armory>();
	archive(armory.forgeLevel, armory.strengthenStep, armory.luck, armory.searchPlace, armory.foundStones,
			armory.stonesInBag, armory.insertedStones, armory.lastId, armory.random);
});

const Feature armory([](GameServer &server) {
	server.answer<RequestCareerWeapon>([](Player &player, const RequestCareerWeapon &) {
		auto &armory = player.data<Armory>();
		CareerWeapon reply{0, int16_t(armory.forgeLevel), uint8_t(armory.strengthenStep), uint8_t(armory.luck)};
		for(auto &[id, stone] : armory.insertedStones)
			reply.loaded_stones.push_back(stone);
		reply.power = updateWeaponAttributes(player);
		return reply;
	});
	server.answer<ForgeCareerWeapon>([](Player &player, const ForgeCareerWeapon &) { return forgeWeapon(player); });
});
}

int Armory::findFreeCell() const
{
	std::set<int> taken;
	for(auto &[id, stone] : stonesInBag)
		taken.insert(stone.cell);
	for(int cell = 1; cell <= BAG_CELLS; cell++)
		if(!taken.contains(cell))
			return cell;
	return 0;
}

DATA_WEAPON_STONE *Armory::findStone(ObjId stoneId)
{
	for(auto *stones : {&stonesInBag, &insertedStones})
		if(const auto it = stones->find(stoneId); it != stones->end())
			return &it->second;
	return nullptr;
}

DATA_WEAPON_STONE *addStoneToBag(Player &player, int goodsId, int level)
{
	auto &armory = player.data<Armory>();
	const int cell = armory.findFreeCell();
	if(!cell)
		return nullptr;
	const ObjId id(++armory.lastId);
	return &(armory.stonesInBag[id] = {.id = id, .goods_id = goodsId, .cell = int16_t(cell), .lv = uint8_t(level)});
}

EquipmentStrengthened strengthenWeapon(Player &player)
{
	auto &armory = player.data<Armory>();
	const auto refuse = [](int why) { return EquipmentStrengthened{uint8_t(why), EquipSubtype::eWeapon}; };
	const WeaponStrengthenRow *now = strengthenRow(player, armory.strengthenStep);
	if(!now || !strengthenRow(player, armory.strengthenStep + 1))
		return refuse(TOP_STEP);
	if(player.role.ga.lv <= armory.strengthenStep)
		return refuse(LEVEL);
	if(!hasGoods(player, now->need_goods))
		return refuse(NO_MATERIAL);
	if(!pay(player, RewardType::eCoin, now->need_coin))
		return refuse(NO_COINS);
	takeGoods(player, now->need_goods);
	const int before = updateWeaponAttributes(player);
	const bool succeeded = armory.rollPercent(90 - armory.strengthenStep + armory.luck);
	armory.luck = succeeded ? 0 : armory.luck + LUCK_PER_FAILED_TRY;
	armory.strengthenStep += succeeded;
	return {.part = EquipSubtype::eWeapon,
			.new_step = int16_t(armory.strengthenStep),
			.lucky_value = uint8_t(armory.luck),
			.add_power = int16_t(updateWeaponAttributes(player) - before)};
}

int updateWeaponAttributes(Player &player)
{
	auto &armory = player.data<Armory>();
	std::vector<AttrValue> all = weaponRow(player, armory.forgeLevel).attr_list;
	if(const auto *row = strengthenRow(player, armory.strengthenStep))
		all.insert(all.end(), row->attr_list.begin(), row->attr_list.end());
	for(auto &[id, stone] : armory.insertedStones)
		if(const auto *row = table<WeaponCfg>().get_weapon_stone(stone.goods_id, stone.lv))
			all.push_back({row->ba_type, row->ba_value});
	addSuitAttributes(armory, all);
	double power = 0;
	for(auto &[type, value] : all)
		power += count_ba_attr_power(type, value);
	setAttributesFrom(player, "weapon", std::move(all));
	return power;
}
