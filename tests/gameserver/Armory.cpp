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

// The weapon of the hero's career: forging and strengthening it, and its attributes with all stones.
namespace {
enum Strengthen { NO_MATERIAL = 1, TOP_STEP = 2, NO_COINS = 3, LEVEL = 4 };
enum Forge { NO_MATERIAL_FOR_IT = 1, NO_COINS_FOR_IT = 2, LEVEL_FOR_IT = 3, LAST = 4 };
constexpr int LUCK_FOR_FAILING = 10;

const WeaponRow &weaponOf(Player &player, int step)
{
	static const WeaponRow NONE;
	const WeaponRow *row = table<WeaponCfg>().get_weapon(player.role.ga.career, step);
	return row ? *row : NONE;
}

const WeaponStrengthenRow *stepOf(Player &player, int step)
{
	return table<StrengthenCfg>().get(weaponOf(player, player.its<Armory>().forge).id, step);
}

bool has(Player &player, const std::vector<GoodsNum> &goods)
{
	return std::all_of(goods.begin(), goods.end(),
					   [&](auto &need) { return player.its<Bag>().count(need.goods_id) >= need.num; });
}

void spend(Player &player, const std::vector<GoodsNum> &goods)
{
	for(auto &need : goods)
		takeFromBag(player, need.goods_id, need.num);
}

SCMD15031 forge(Player &player)
{
	auto &armory = player.its<Armory>();
	const WeaponRow &now = weaponOf(player, armory.forge);
	if(!weaponOf(player, armory.forge + 1).id)
		return {LAST};
	if(player.role.ga.lv < now.required_lv)
		return {LEVEL_FOR_IT};
	if(!has(player, now.forge_need_goods))
		return {NO_MATERIAL_FOR_IT};
	if(!pay(player, RewardType::eCoin, now.forge_need_coin))
		return {NO_COINS_FOR_IT};
	spend(player, now.forge_need_goods);
	armory.forge++;
	const int power = tellArmoryStrength(player);
	return {0, int16_t(armory.forge), int16_t(armory.step), power};
}

void gainOfSuits(const Armory &armory, std::vector<AttrValue> &all)
{
	std::set<int> suits;
	for(auto &[id, stone] : armory.loaded)
		suits.insert(table<GoodsCfg>().get(stone.goods_id)->suit_id);
	for(int id : suits)
		if(const WeaponStoneSuitRow *suit = table<WeaponCfg>().get_stone_suite(id)) {
			size_t have = 0;
			for(auto &[its, stone] : armory.loaded)
				have += std::count(suit->goods_list.begin(), suit->goods_list.end(), stone.goods_id);
			for(size_t num = 0; num <= have && num < suit->attr_list.size(); num++)
				all.insert(all.end(), suit->attr_list[num].begin(), suit->attr_list[num].end());
		}
}

const Kept stones("armory", [](Player &player, Chest &archive) {
	auto &armory = player.its<Armory>();
	archive(armory.forge, armory.step, armory.luck, armory.place, armory.found, armory.bag, armory.loaded,
			armory.lastId, armory.chance);
});

const Feature armory([](GameServer &server) {
	server.answer<CCMD15030>([](Player &player, const CCMD15030 &) {
		auto &armory = player.its<Armory>();
		SCMD15030 reply{0, int16_t(armory.forge), uint8_t(armory.step), uint8_t(armory.luck)};
		for(auto &[id, stone] : armory.loaded)
			reply.loaded_stones.push_back(stone);
		reply.power = tellArmoryStrength(player);
		return reply;
	});
	server.answer<CCMD15031>([](Player &player, const CCMD15031 &) { return forge(player); });
});
}

int Armory::freeCell() const
{
	std::set<int> taken;
	for(auto &[id, stone] : bag)
		taken.insert(stone.cell);
	for(int cell = 1; cell <= STONES; cell++)
		if(!taken.contains(cell))
			return cell;
	return 0;
}

DATA_WEAPON_STONE *Armory::find(ObjId id)
{
	for(auto *stones : {&bag, &loaded})
		if(const auto it = stones->find(id); it != stones->end())
			return &it->second;
	return nullptr;
}

DATA_WEAPON_STONE *putStone(Player &player, int goodsId, int level)
{
	auto &armory = player.its<Armory>();
	const int cell = armory.freeCell();
	if(!cell)
		return nullptr;
	const ObjId id(++armory.lastId);
	return &(armory.bag[id] = {.id = id, .goods_id = goodsId, .cell = int16_t(cell), .lv = uint8_t(level)});
}

SCMD15014 strengthenWeapon(Player &player)
{
	auto &armory = player.its<Armory>();
	const auto refuse = [](int why) { return SCMD15014{uint8_t(why), EquipSubtype::eWeapon}; };
	const WeaponStrengthenRow *now = stepOf(player, armory.step);
	if(!now || !stepOf(player, armory.step + 1))
		return refuse(TOP_STEP);
	if(player.role.ga.lv <= armory.step)
		return refuse(LEVEL);
	if(!has(player, now->need_goods))
		return refuse(NO_MATERIAL);
	if(!pay(player, RewardType::eCoin, now->need_coin))
		return refuse(NO_COINS);
	spend(player, now->need_goods);
	const int before = tellArmoryStrength(player);
	const bool took = armory.happens(90 - armory.step + armory.luck);
	armory.luck = took ? 0 : armory.luck + LUCK_FOR_FAILING;
	armory.step += took;
	return {.part = EquipSubtype::eWeapon,
			.new_step = int16_t(armory.step),
			.lucky_value = uint8_t(armory.luck),
			.add_power = int16_t(tellArmoryStrength(player) - before)};
}

int tellArmoryStrength(Player &player)
{
	auto &armory = player.its<Armory>();
	std::vector<AttrValue> all = weaponOf(player, armory.forge).attr_list;
	if(const auto *row = stepOf(player, armory.step))
		all.insert(all.end(), row->attr_list.begin(), row->attr_list.end());
	for(auto &[id, stone] : armory.loaded)
		if(const auto *row = table<WeaponCfg>().get_weapon_stone(stone.goods_id, stone.lv))
			all.push_back({row->ba_type, row->ba_value});
	gainOfSuits(armory, all);
	double power = 0;
	for(auto &[type, value] : all)
		power += count_ba_attr_power(type, value);
	strengthen(player, "weapon", std::move(all));
	return power;
}
