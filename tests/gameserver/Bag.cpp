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

DATA_GOODS_BRIEF *findOrCreateStack(Bag &bag, const GoodsRow &goods)
{
	for(auto &[cell, item] : bag.goods)
		if(item.goods_id == goods.id && item.num < goods.max_overlap)
			return &item;
	for(int16_t cell = 1; cell <= bag.cellCount; cell++)
		if(!bag.goods.contains(cell))
			return &(bag.goods[cell] = {.id = ObjId(++lastBagItemId),
										.goods_id = goods.id,
										.cell = cell,
										.equip_info = goods.type == GoodType::eEquip
														  ? std::optional(newEquipInfo(goods.id))
														  : std::nullopt});
	return nullptr;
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
	BagContent all{.cell_num = bag.cellCount};
	for(auto &[cell, item] : bag.goods)
		all.goods.push_back(item);
	return all;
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
	int all = 0;
	for(auto &[cell, item] : goods)
		if(item.goods_id == goodsId)
			all += item.num;
	return all;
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
	const auto &gear = player.data<MountGear>();
	int cells = bag.cellCount - int(bag.goods.size());
	int64_t mountCells = gear.cells - int(gear.goods.size());
	for(auto &gain : rewards) {
		const GoodsRow *goods = gain.type == RewardType::eGoods ? table<GoodsCfg>().get(gain.goods_id) : nullptr;
		if(!goods)
			continue;
		if(goods->type == GoodType::eMountEquip) {
			mountCells -= gain.num;
			continue;
		}
		int64_t rest = gain.num;
		for(auto &[cell, item] : bag.goods)
			if(item.goods_id == goods->id)
				rest -= std::max(0, goods->max_overlap - item.num);
		const int stack = std::max(1, goods->max_overlap);
		cells -= std::clamp<int64_t>((rest + stack - 1) / stack, 0, bag.cellCount + 1);
	}
	return cells >= 0 && mountCells >= 0;
}

void putIntoBag(Player &player, int goodsId, int num)
{
	const GoodsRow *goods = table<GoodsCfg>().get(goodsId);
	if(goods && goods->type == GoodType::eMountEquip) {
		if(const int left = putIntoMountBag(player, goodsId, num))
			mailGoods(player, goodsId, left);
		return;
	}
	while(goods && num > 0) {
		DATA_GOODS_BRIEF *stack = findOrCreateStack(player.data<Bag>(), *goods);
		if(!stack)
			return mailGoods(player, goodsId, num);
		const int more = std::min(num, std::max(1, goods->max_overlap - stack->num));
		stack->num += more;
		num -= more;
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
		const int taken = item.goods_id == goodsId ? std::min<int>(num, item.num) : 0;
		item.num -= taken;
		num -= taken;
		if(taken)
			sendBagCell(player, item);
		it = item.num > 0 ? std::next(it) : bag.goods.erase(it);
	}
	return true;
}
