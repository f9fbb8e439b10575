#include "gameserver/Wardrobe.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/Enums.h"
#include "gameserver/MountGear.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "net/messages/pt_13.h"

namespace {
constexpr int HOLES = 4;
enum Refusal { LEVEL = 1, CAREER = 2, NOT_IN_BAG = 3, PART_CLOSED = 4 };
enum TakeOff { BAG_FULL = 1, NOT_WORN = 2 };
enum Inherit { NO_STEPS = 2, OTHER_PART = 3, HIGHER_ALREADY = 4, FAILED = 5 };

int partOf(const GoodsRow &goods)
{
	return goods.subtype / 10;
}

std::vector<AttrValue> itemAttributes(const DATA_GOODS_BRIEF &item)
{
	std::map<int, int> sum = table<GoodsCfg>().get_goods_battle_attribute(item.goods_id);
	if(const auto *row = table<StrengthenCfg>().get_base_strengthen(item.goods_id))
		for(auto &[type, gain] : row->attr_list)
			sum[type] += std::ceil(gain / 100.0 * item.equip_info->strengthen_step);
	for(auto &hole : item.equip_info->hole_infos)
		for(auto &[type, value] : table<GoodsCfg>().get_goods_battle_attribute(hole.base_goods_id))
			sum[type] += value;
	for(auto &line : item.equip_info->wash_attr_info)
		sum[line.attr_type] += line.value;
	std::vector<AttrValue> all;
	for(auto &[type, value] : sum)
		all.push_back({type, value});
	return all;
}

// All jade suites, each with the number of worn stones that count for it.
std::vector<DATA_JADE_STONE_SUITE_INFO> makeJadeSuites(Wardrobe &wardrobe)
{
	std::vector<DATA_JADE_STONE_SUITE_INFO> suites;
	auto &parts = table<EquipPartCfg>();
	for(int16_t id = 1; id <= parts.getJadeStoneSuitCount(); id++) {
		const JadeStoneSuitRow &row = *parts.getJadeStoneSuit(id);
		int16_t stones = 0;
		for(auto &[part, item] : wardrobe.worn)
			for(auto &hole : item.equip_info->hole_infos)
				stones += hole.base_goods_id && jadeLevel(hole.base_goods_id) >= row.level;
		suites.push_back({id, stones, uint8_t(stones >= row.num)});
	}
	return suites;
}

void setJadeSuite(Player &player, int suite)
{
	constexpr uint8_t SUITE = 49; // an attribute of the role, which sets the hero's look in each new scene
	if(std::exchange(player.role.ga.jade_stone_suite_id, suite) == suite)
		return;
	player.push(HeroAttributesChanged{{{SUITE, suite}}});
	player.push(OwnJadeSuitChanged{int16_t(suite)});
	for(auto &other : player.server.onlinePlayers())
		if(other->scene == player.scene && other.get() != &player)
			other->push(OthersJadeSuitChanged{player.id, suite});
}

void updateItemAttributes(DATA_GOODS_BRIEF &item)
{
	item.equip_info->battle_attr = makeAttributeRecord(itemAttributes(item));
	item.equip_info->decompose_coin = strengtheningPrice(item.equip_info->strengthen_step);
}

int refusalToWear(const Player &player, const GoodsRow *goods)
{
	if(!goods || goods->type != GoodType::eEquip)
		return NOT_IN_BAG;
	const auto *part = table<EquipPartCfg>().get(partOf(*goods));
	if(!part || player.role.ga.lv < part->open_lv)
		return PART_CLOSED;
	if(player.role.ga.lv < goods->level)
		return LEVEL;
	return goods->career && goods->career != player.role.ga.career ? CAREER : 0;
}

// Puts on an item from the bag. The item that was worn before goes into the same bag cell.
void swapWithWorn(Player &player, DATA_GOODS_BRIEF &inBag)
{
	auto &wardrobe = player.data<Wardrobe>();
	const int16_t cell = inBag.cell, part = partOf(*table<GoodsCfg>().get(inBag.goods_id));
	DATA_GOODS_BRIEF fresh = inBag;
	fresh.cell = part;
	DATA_GOODS_BRIEF bagItem{.id = fresh.id, .goods_id = fresh.goods_id, .cell = cell};
	if(DATA_GOODS_BRIEF *replaced = wardrobe.wornItemAt(part)) {
		bagItem = *replaced;
		bagItem.cell = cell;
		inBag = bagItem;
	} else
		player.data<Bag>().goods.erase(cell);
	sendBagCell(player, bagItem);
	updateWornItem(player, wardrobe.worn[part] = fresh);
}

// The item that was worn before loses its strengthening, and the player gets back the coins for it.
ItemEquipped wearFromBag(Player &player, ObjId id)
{
	DATA_GOODS_BRIEF *item = player.data<Bag>().findItem(id);
	const GoodsRow *goods = item ? table<GoodsCfg>().get(item->goods_id) : nullptr;
	if(const int refused = refusalToWear(player, goods))
		return {uint8_t(refused)};
	if(DATA_GOODS_BRIEF *replaced = player.data<Wardrobe>().wornItemAt(partOf(*goods))) {
		if(const int coins = strengtheningPrice(replaced->equip_info->strengthen_step))
			giveRewards(player, {{RewardType::eCoin, coins}});
		replaced->equip_info->strengthen_step = 0;
		updateItemAttributes(*replaced);
	}
	swapWithWorn(player, *item);
	return {0};
}

ItemUnequipped takeOffToBag(Player &player, ObjId id)
{
	auto &wardrobe = player.data<Wardrobe>();
	auto &bag = player.data<Bag>();
	const DATA_GOODS_BRIEF *worn = wardrobe.findWorn(id);
	if(!worn)
		return {NOT_WORN};
	int16_t cell = 1;
	while(bag.goods.contains(cell))
		cell++;
	if(cell > bag.cellCount)
		return {BAG_FULL};
	const int16_t part = worn->cell;
	DATA_GOODS_BRIEF &item = bag.goods[cell] = *worn;
	item.cell = cell;
	wardrobe.worn.erase(part);
	sendBagCell(player, item);
	player.push(
		StoredItemsChanged{StorageLocation::eLocationEquip, {{.id = id, .goods_id = item.goods_id, .cell = part}}});
	updateWornAttributes(player);
	return {0};
}

// Moves the strengthening and the stones of a worn item to one from the bag, and puts that on. Stones that find no free
// hole go into the bag. It costs nothing, because the client shows no price.
EquipmentUpgradesTransferred transferUpgrades(Player &player, const TransferEquipmentUpgrades &asked)
{
	DATA_GOODS_BRIEF *giver = player.data<Wardrobe>().findWorn(asked.equip_id1);
	DATA_GOODS_BRIEF *taker = player.data<Bag>().findItem(asked.equip_id2);
	const GoodsRow *goods = taker ? table<GoodsCfg>().get(taker->goods_id) : nullptr;
	if(!giver || refusalToWear(player, goods))
		return {.ret = FAILED};
	if(giver->cell != partOf(*goods))
		return {.ret = OTHER_PART};
	const int steps = giver->equip_info->strengthen_step;
	if(!steps)
		return {.ret = NO_STEPS};
	if(taker->equip_info->strengthen_step >= steps)
		return {.ret = HIGHER_ALREADY};
	EquipmentUpgradesTransferred reply{.goods_info1 = *giver, .goods_info2 = *taker};
	auto &from = *giver->equip_info, &to = *taker->equip_info;
	to.strengthen_step = std::exchange(from.strengthen_step, 0);
	for(size_t i = 0; i < from.hole_infos.size(); i++) {
		const int stone = std::exchange(from.hole_infos[i].base_goods_id, 0);
		if(stone && to.hole_infos[i].base_goods_id)
			reply.add_items.push_back({RewardType::eGoods, 1, stone});
		else if(stone)
			to.hole_infos[i].base_goods_id = stone;
	}
	updateItemAttributes(*giver);
	updateItemAttributes(*taker);
	reply.goods_info3 = *taker;
	swapWithWorn(player, *taker);
	giveRewards(player, reply.add_items);
	return reply;
}

const Feature wardrobe([](GameServer &server) {
	server.answer<RequestWornEquipment>([](Player &player, const RequestWornEquipment &) {
		WornEquipment all;
		for(auto &[part, item] : player.data<Wardrobe>().worn)
			all.equips.push_back(item);
		for(auto &[part, item] : player.data<Wardrobe>().mountWorn)
			all.mount_equips.push_back(item);
		return all;
	});
	server.answer<EquipItem>([](Player &player, const EquipItem &asked) {
		return ownsMountGear(player, asked.equip_id) ? equipOnMount(player, asked.equip_id)
													 : wearFromBag(player, asked.equip_id);
	});
	server.answer<UnequipItem>([](Player &player, const UnequipItem &asked) {
		return ownsMountGear(player, asked.equip_id) ? unequipFromMount(player, asked.equip_id)
													 : takeOffToBag(player, asked.equip_id);
	});
	server.answer<TransferEquipmentUpgrades>(transferUpgrades);
	server.answer<RequestJadeSuits>(
		[](Player &player, const RequestJadeSuits &) { return JadeSuits{makeJadeSuites(player.data<Wardrobe>())}; });
});
}

DATA_GOODS_BRIEF *Wardrobe::wornItemAt(int part)
{
	const auto it = worn.find(part);
	return it == worn.end() ? nullptr : &it->second;
}

DATA_GOODS_BRIEF *Wardrobe::findWorn(ObjId itemId)
{
	const auto it = std::find_if(worn.begin(), worn.end(), [&](auto &entry) { return entry.second.id == itemId; });
	return it == worn.end() ? nullptr : &it->second;
}

DATA_EQUIP_INFO newEquipInfo(int goodsId)
{
	DATA_EQUIP_INFO info;
	for(uint8_t hole = 1; hole <= HOLES; hole++)
		info.hole_infos.push_back({hole});
	if(const EquipWashRow *row = table<EquipPartCfg>().getEquipWash(goodsId))
		for(auto &line : row->lines)
			info.wash_attr_info.push_back({line.type});
	info.can_wash = !info.wash_attr_info.empty();
	DATA_GOODS_BRIEF item{.goods_id = goodsId, .equip_info = info};
	updateItemAttributes(item);
	return *item.equip_info;
}

void wearNewItem(Player &player, int goodsId, int strengthenStep)
{
	static constexpr int FIRST_ID = 400000;
	const int16_t part = partOf(*table<GoodsCfg>().get(goodsId));
	auto &item = player.data<Wardrobe>().worn[part] = {
		.id = ObjId(FIRST_ID + part), .goods_id = goodsId, .cell = part, .num = 1, .equip_info = newEquipInfo(goodsId)};
	item.equip_info->strengthen_step = strengthenStep;
	updateWornItem(player, item);
}

void updateWornItem(Player &player, DATA_GOODS_BRIEF &item)
{
	updateItemAttributes(item);
	player.push(StoredItemsChanged{StorageLocation::eLocationEquip, {item}});
	updateWornAttributes(player);
}

void updateWornAttributes(Player &player)
{
	auto &wardrobe = player.data<Wardrobe>();
	std::vector<AttrValue> all;
	for(auto &[part, item] : wardrobe.worn)
		for(auto &gain : itemAttributes(item))
			all.push_back(gain);
	int highest = 0;
	for(auto &suite : makeJadeSuites(wardrobe))
		if(suite.match) {
			highest = suite.id;
			const auto &gains = table<EquipPartCfg>().getJadeStoneSuit(suite.id)->attr_list;
			all.insert(all.end(), gains.begin(), gains.end());
		}
	setJadeSuite(player, highest);
	setAttributesFrom(player, "equip", std::move(all));
}

int strengtheningPrice(int steps)
{
	int coins = 0;
	for(int i = 0; i < steps; i++)
		if(const auto *row = table<StrengthenCfg>().get_base_strengthen_cost(i))
			coins += row->need_coin;
	return coins;
}

int jadeLevel(int stoneGoodsId)
{
	return stoneGoodsId / 100 % 100;
}
