/*
 * Stores a player's goods in numbered cells, adds goods to stacks, takes them out again and sends
 * the client the cells that change. putIntoBag fills open stacks first, then the lowest free
 * cells, and mails what is left; gear for mounts goes to its own bag. takeFromBag counts before it
 * takes, so a request is met in full or not at all. The whole bag is sent when the player enters
 * or asks for it; after that, single cells keep the client up to date.
 */
#include "gameserver/Bag.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/MountGear.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

namespace {
int lastBagItemId = 500000; // shared by all bags

// Returns null if the bag is full.
DATA_GOODS_BRIEF *findOrCreateStack(Bag &bag, const GoodsRow &goods)
{
	for(auto &[cell, item] : bag.goods)
		if(item.goods_id == goods.id && item.num < goods.max_overlap)
			return &item;

	// Cells count from 1 and the lowest gap is used, so with cells 1, 2 and 4 taken the new stack
	// goes into cell 3. It starts with num 0, and the caller has to add the goods.
	int16_t freeCell = 1;
	while(bag.goods.contains(freeCell))
		freeCell++;
	if(freeCell > bag.cellCount)
		return nullptr;

	DATA_GOODS_BRIEF &stack = bag.goods[freeCell];
	stack = {.id = ObjId(++lastBagItemId), .goods_id = goods.id, .cell = freeCell};
	if(goods.type == GoodType::eEquip)
		stack.equip_info = newEquipInfo(goods.id);
	return &stack;
}

void mailGoods(Player &player, int goodsId, int num)
{
	putIntoMailBox(player, {.sender_name = "system",
							.title = "包裹放不下",
							.content = "侠士的包裹满了，这些先替你收着。腾出地方再来取。",
							.attachment = {{RewardType::eGoods, num, goodsId}}});
}

BagContent makeBagContent(Player &player)
{
	const auto &bag = player.data<Bag>();
	BagContent content{.cell_num = bag.cellCount};
	for(auto &[cell, item] : bag.goods)
		content.goods.push_back(item);
	return content;
}

// The number of additional cells that these goods need in the bag, after the stacks that aren't full yet. It is at most
// `maxCells`.
int countNewCells(const Bag &bag, const GoodsRow &goods, int num, int maxCells)
{
	// With stacks of 99, one stack of 90 and 250 new goods, 241 remain after that stack is filled,
	// and (241 + 98) / 99 gives 3 new cells.
	int64_t remaining = num;
	for(auto &[cell, item] : bag.goods)
		if(item.goods_id == goods.id)
			remaining -= std::max(0, goods.max_overlap - item.num);

	const int stackSize = std::max(1, goods.max_overlap);
	const int64_t stacks = (remaining + stackSize - 1) / stackSize; // rounded up
	return std::clamp<int64_t>(stacks, 0, maxCells);
}

const Kept goods("goods", [](Player &player, Archive &archive) {
	auto &bag = player.data<Bag>();
	auto &wardrobe = player.data<Wardrobe>();
	archive(lastBagItemId, bag.cellCount, bag.goods, wardrobe.worn, wardrobe.mountWorn, wardrobe.random);
});

const Feature bag([](GameServer &server) {
	server.answer<RequestBag>([](Player &player, const RequestBag &) { return makeBagContent(player); });
	server.callOnPlayerEntered([](Player &player) { player.push(makeBagContent(player)); });
});
}

int Bag::count(int goodsId) const
{
	int total = 0;
	for(auto &[cell, item] : goods)
		if(item.goods_id == goodsId)
			total += item.num;
	return total;
}

DATA_GOODS_BRIEF *Bag::findItem(ObjId itemId)
{
	const auto it = std::find_if(goods.begin(), goods.end(), [&](auto &entry) { return entry.second.id == itemId; });
	return it == goods.end() ? nullptr : &it->second;
}

void sendBagCell(Player &player, const DATA_GOODS_BRIEF &item)
{
	player.push(StoredItemsChanged{StorageLocation::eLocationPack, {item}});
}

bool hasRoomInBag(Player &player, const std::vector<DATA_REWARD_ITEM> &rewards)
{
	const auto &bag = player.data<Bag>();
	const auto &mountGear = player.data<MountGear>();
	int freeCells = bag.cellCount - int(bag.goods.size());
	int64_t freeMountCells = mountGear.cells - int(mountGear.goods.size());

	for(auto &reward : rewards) {
		if(reward.type != RewardType::eGoods)
			continue;
		const GoodsRow *goods = table<GoodsCfg>().get(reward.goods_id);
		if(!goods)
			continue;

		// The count of new cells is capped at cellCount + 1. That is enough for a refusal, since
		// even an empty bag of 80 cells ends at -1, and it keeps huge numbers out of the int.
		if(goods->type == GoodType::eMountEquip)
			freeMountCells -= reward.num;
		else
			freeCells -= countNewCells(bag, *goods, reward.num, bag.cellCount + 1);
	}
	return freeCells >= 0 && freeMountCells >= 0;
}

void putIntoBag(Player &player, int goodsId, int num)
{
	const GoodsRow *goods = table<GoodsCfg>().get(goodsId);
	if(!goods)
		return;

	if(goods->type == GoodType::eMountEquip) {
		const int remaining = putIntoMountBag(player, goodsId, num);
		if(remaining > 0)
			mailGoods(player, goodsId, remaining);
		return;
	}

	while(num > 0) {
		DATA_GOODS_BRIEF *stack = findOrCreateStack(player.data<Bag>(), *goods);
		if(!stack)
			return mailGoods(player, goodsId, num);

		// A new stack takes at least one piece even if max_overlap is 0, otherwise the loop
		// wouldn't end.
		const int added = std::min(num, std::max(1, goods->max_overlap - stack->num));
		stack->num += added;
		num -= added;
		sendBagCell(player, *stack);
		if(goods->type == GoodType::eEquip)
			player.push(EquipmentReceived{{stack->id}});
	}
}

bool takeFromBag(Player &player, int goodsId, int num)
{
	auto &bag = player.data<Bag>();
	if(bag.count(goodsId) < num)
		return false;

	for(auto it = bag.goods.begin(); it != bag.goods.end() && num > 0;) {
		DATA_GOODS_BRIEF &item = it->second;
		if(item.goods_id != goodsId) {
			++it;
			continue;
		}

		const int taken = std::min<int>(num, item.num);
		item.num -= taken;
		num -= taken;
		// Send the cell before erasing it, since `item` refers to the entry in the map. A num of 0
		// then empties the cell for the client.
		sendBagCell(player, item);
		if(item.num > 0)
			++it;
		else
			it = bag.goods.erase(it);
	}
	return true;
}
