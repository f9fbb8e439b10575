#include "gameserver/MountGear.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Wardrobe.h"

namespace {
constexpr int CELL_PRICE = 20, MAX_CELLS = 200; // CELL_PRICE: gold for each additional cell of the bag
constexpr int MAX_GEAR_LUCK = 100, GEAR_LUCK_PER_FAILURE = 10;
enum PutOn { TRAINING = 1, NOT_IN_BAG = 3 };
enum TakeOff { BAG_FULL = 1, NOT_WORN = 2 };
enum Unlock { NO_GOLD = 1, AT_MOST = 2, WRONG_NUMBER = 4 };
enum Strengthen { NO_MATERIAL = 1, TOP_STEP = 2, NO_COINS = 3, NO_PIECE = 4, FAILED = 5 };

int lastGearId = 700000; // id of the latest piece; no two players have pieces with the same id

template <class Goods> auto findById(Goods &goods, ObjId id)
{
	return std::find_if(goods.begin(), goods.end(), [&](auto &entry) { return entry.second.id == id; });
}

int16_t partOf(int goodsId)
{
	return goodsId / 100000 % 10;
}

void sendItem(Player &player, int location, const DATA_GOODS_BRIEF &item)
{
	player.push(StoredItemsChanged{uint8_t(location), {item}});
}

DATA_GOODS_BRIEF emptyCell(int16_t cell)
{
	return {.cell = cell};
}

std::vector<AttrValue> gearAttributes(const DATA_GOODS_BRIEF &piece)
{
	std::vector<AttrValue> all;
	for(auto &[type, value] : table<GoodsCfg>().get_goods_battle_attribute(piece.goods_id))
		all.push_back({type, value});
	if(const auto *row = table<StrengthenCfg>().get_base_strengthen(piece.goods_id))
		for(auto &[type, gain] : row->attr_list)
			all.push_back({type, int(std::ceil(gain / 100.0 * piece.equip_info->strengthen_step))});
	return all;
}

void updateGearAttributes(DATA_GOODS_BRIEF &piece)
{
	piece.equip_info->battle_attr = makeAttributeRecord(gearAttributes(piece));
}

void updateMountGearAttributes(Player &player)
{
	std::vector<AttrValue> all;
	for(auto &[part, piece] : player.data<Wardrobe>().mountWorn)
		for(auto &gain : gearAttributes(piece))
			all.push_back(gain);
	setAttributesFrom(player, "mountgear", std::move(all));
}

int16_t freeCell(const MountGear &gear)
{
	int16_t cell = 1;
	while(gear.goods.contains(cell))
		cell++;
	return cell <= gear.cells ? cell : 0;
}

bool takeMaterials(Player &player, const std::vector<RewardEntry> &materials)
{
	for(auto &need : materials)
		if(player.data<Bag>().count(need.goods_id) < need.num)
			return false;
	for(auto &need : materials)
		takeFromBag(player, need.goods_id, need.num);
	return true;
}

int tryToStrengthen(Player &player, DATA_EQUIP_INFO &info, int goodsId)
{
	auto &rules = table<StrengthenCfg>();
	const auto *now = rules.getMountEquipStrengthenCfgByStep(info.strengthen_step);
	const auto *cost = rules.getMountEquipStrengthenCostCfg(goodsId);
	if(!now || !cost || !rules.getMountEquipStrengthenCfgByStep(info.strengthen_step + 1))
		return TOP_STEP;
	if(player.role.ga.coin < cost->consume_coin)
		return NO_COINS;
	const int chance = now->rate + info.strengthen_lucky_value / 5;
	const bool succeeds = int(player.data<MountGear>().random() % 100) < chance;
	if(!takeMaterials(player, succeeds ? cost->consume_material : cost->consume_material_if_fail))
		return NO_MATERIAL;
	pay(player, RewardType::eCoin, succeeds ? cost->consume_coin : cost->consume_coin_if_fail);
	info.strengthen_lucky_value =
		succeeds ? 0 : std::min(MAX_GEAR_LUCK, info.strengthen_lucky_value + GEAR_LUCK_PER_FAILURE);
	if(!succeeds && now->down_if_fail && info.strengthen_step > 0)
		info.strengthen_step--;
	info.strengthen_step += succeeds;
	return succeeds ? 0 : FAILED;
}

// Sends the reply before the piece's new attributes: the client compares the new step with the old one to see whether
// the strengthening succeeded.
void strengthenGear(Player &player, int part)
{
	auto &worn = player.data<Wardrobe>().mountWorn;
	const auto it = worn.find(part);
	if(it == worn.end())
		return player.push(MountEquipmentStrengthened{NO_PIECE, uint8_t(part)});
	DATA_EQUIP_INFO &info = *it->second.equip_info;
	const int result = tryToStrengthen(player, info, it->second.goods_id);
	updateGearAttributes(it->second);
	player.push(MountEquipmentStrengthened{uint8_t(result), uint8_t(part), info.strengthen_step,
										   uint8_t(info.strengthen_lucky_value)});
	sendItem(player, StorageLocation::eMountEquip, it->second);
	updateMountGearAttributes(player);
}

int decompose(Player &player, ObjId id, std::vector<DATA_REWARD_ITEM> &rewards)
{
	auto &goods = player.data<MountGear>().goods;
	const auto it = findById(goods, id);
	if(it == goods.end())
		return 1;
	const DATA_GOODS_BRIEF piece = it->second;
	const auto *cost = table<StrengthenCfg>().getMountEquipStrengthenCostCfg(piece.goods_id);
	const auto *step = table<StrengthenCfg>().getMountEquipStrengthenCfgByStep(piece.equip_info->strengthen_step);
	if(!cost || !step)
		return 2;
	std::vector<DATA_REWARD_ITEM> gained;
	for(auto &entry : cost->base_return_material)
		gained.push_back(
			{uint8_t(entry.type), int(std::ceil(entry.num * step->decompose_return_rate / 100)), entry.goods_id});
	goods.erase(it);
	sendItem(player, StorageLocation::eMountBag, emptyCell(piece.cell));
	giveRewards(player, gained);
	mergeRewards(rewards, gained);
	return 0;
}

MountBagCellsUnlocked unlockCells(Player &player, int count)
{
	auto &gear = player.data<MountGear>();
	const auto reply = [&](int ret) { return MountBagCellsUnlocked{uint8_t(ret), uint8_t(gear.cells)}; };
	if(count <= 0)
		return reply(WRONG_NUMBER);
	if(gear.cells + count > MAX_CELLS)
		return reply(AT_MOST);
	if(!pay(player, RewardType::eGold, count * CELL_PRICE))
		return reply(NO_GOLD);
	gear.cells += count;
	return reply(0);
}

MountBagContent makeBagMessage(Player &player)
{
	const auto &gear = player.data<MountGear>();
	MountBagContent all{.mount_cell_num = gear.cells};
	for(auto &[cell, piece] : gear.goods)
		all.goods.push_back(piece);
	return all;
}

void closeGaps(MountGear &gear)
{
	std::map<int, DATA_GOODS_BRIEF> tidied;
	for(auto &[cell, piece] : gear.goods) {
		piece.cell = tidied.size() + 1;
		tidied[piece.cell] = piece;
	}
	gear.goods = std::move(tidied);
}

const Kept gear("mountGear", [](Player &player, Archive &chest) {
	auto &its = player.data<MountGear>();
	chest(its.cells, its.goods, its.random);
});

const Feature mountGear([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.push(makeBagMessage(player)); });
	server.answer<RequestMountBag>([](Player &player, const RequestMountBag &) { return makeBagMessage(player); });
	server.answer<UnlockMountBagCells>(
		[](Player &player, const UnlockMountBagCells &asked) { return unlockCells(player, asked.num); });
	server.answer<SortMountBag>([](Player &player, const SortMountBag &) {
		closeGaps(player.data<MountGear>());
		player.push(MountBagSorted{});
		player.push(makeBagMessage(player));
	});
	server.answer<DecomposeMountEquipment>([](Player &player, const DecomposeMountEquipment &asked) {
		MountEquipmentDecomposed reply{.mount_equip_id = asked.mount_equip_id};
		reply.ret = decompose(player, asked.mount_equip_id, reply.reward_items);
		return reply;
	});
	server.answer<DecomposeMountEquipmentBatch>([](Player &player, const DecomposeMountEquipmentBatch &asked) {
		MountEquipmentBatchDecomposed reply;
		for(ObjId id : asked.mount_equip_id)
			reply.ret_info.push_back({uint8_t(decompose(player, id, reply.reward_items)), id});
		return reply;
	});
	server.answer<StrengthenMountEquipment>(
		[](Player &player, const StrengthenMountEquipment &asked) { strengthenGear(player, asked.part); });
});
}

int putIntoMountBag(Player &player, int goodsId, int num)
{
	auto &gear = player.data<MountGear>();
	for(int16_t cell; num > 0 && (cell = freeCell(gear)); num--) {
		while(ownsMountGear(player, ObjId(++lastGearId))) // skip ids from an earlier run of the server
			;
		gear.goods[cell] = {
			.id = ObjId(lastGearId), .goods_id = goodsId, .cell = cell, .num = 1, .equip_info = DATA_EQUIP_INFO{}};
		updateGearAttributes(gear.goods[cell]);
		sendItem(player, StorageLocation::eMountBag, gear.goods[cell]);
	}
	return num;
}

bool ownsMountGear(Player &player, ObjId itemId)
{
	auto &bag = player.data<MountGear>().goods, &worn = player.data<Wardrobe>().mountWorn;
	return findById(bag, itemId) != bag.end() || findById(worn, itemId) != worn.end();
}

// If the mount already wears a piece on this part of the body, the two pieces swap places.
ItemEquipped equipOnMount(Player &player, ObjId itemId)
{
	auto &bag = player.data<MountGear>().goods;
	auto &worn = player.data<Wardrobe>().mountWorn;
	const auto it = findById(bag, itemId);
	const GoodsRow *goods = it == bag.end() ? nullptr : table<GoodsCfg>().get(it->second.goods_id);
	if(!goods)
		return {NOT_IN_BAG};
	if(goods->level > player.data<Stable>().trainLevel)
		return {TRAINING};
	DATA_GOODS_BRIEF piece = it->second;
	const int16_t cell = piece.cell, part = partOf(piece.goods_id);
	bag.erase(it);
	if(const auto replaced = worn.find(part); replaced != worn.end()) {
		bag[cell] = replaced->second;
		bag[cell].cell = cell;
	}
	piece.cell = part;
	worn[part] = piece;
	sendItem(player, StorageLocation::eMountBag, bag.contains(cell) ? bag[cell] : emptyCell(cell));
	sendItem(player, StorageLocation::eMountEquip, piece);
	updateMountGearAttributes(player);
	return {0};
}

ItemUnequipped unequipFromMount(Player &player, ObjId itemId)
{
	auto &gear = player.data<MountGear>();
	auto &worn = player.data<Wardrobe>().mountWorn;
	const auto it = findById(worn, itemId);
	if(it == worn.end())
		return {NOT_WORN};
	const int16_t cell = freeCell(gear);
	if(!cell)
		return {BAG_FULL};
	const int16_t part = it->first;
	gear.goods[cell] = it->second;
	gear.goods[cell].cell = cell;
	worn.erase(it);
	sendItem(player, StorageLocation::eMountBag, gear.goods[cell]);
	sendItem(player, StorageLocation::eMountEquip, emptyCell(part));
	updateMountGearAttributes(player);
	return {0};
}
