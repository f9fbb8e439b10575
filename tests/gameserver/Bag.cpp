#include "gameserver/Bag.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/MountGear.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

namespace {
int lastItem = 500000; // last item id in all bags

DATA_GOODS_BRIEF *stackFor(Bag &bag, const GoodsRow &goods)
{
	for(auto &[cell, item] : bag.goods)
		if(item.goods_id == goods.id && item.num < goods.max_overlap)
			return &item;
	for(int16_t cell = 1; cell <= bag.cells; cell++)
		if(!bag.goods.contains(cell))
			return &(bag.goods[cell] = {.id = ObjId(++lastItem),
										.goods_id = goods.id,
										.cell = cell,
										.equip_info = goods.type == GoodType::eEquip
														  ? std::optional(newEquipInfo(goods.id))
														  : std::nullopt});
	return nullptr;
}

void sendLater(Player &player, int goodsId, int num)
{
	putIntoMailBox(player, {.sender_name = "system",
							.title = "包裹放不下",
							.content = "侠士的包裹满了，这些先替你收着。腾出地方再来取。",
							.attachment = {{RewardType::eGoods, num, goodsId}}});
}

SCMD15000 wholeBag(Player &player)
{
	const auto &bag = player.its<Bag>();
	SCMD15000 all{.cell_num = bag.cells};
	for(auto &[cell, item] : bag.goods)
		all.goods.push_back(item);
	return all;
}

const Kept goods("goods", [](Player &player, Chest &archive) {
	auto &bag = player.its<Bag>();
	auto &wardrobe = player.its<Wardrobe>();
	archive(lastItem, bag.cells, bag.goods, wardrobe.worn, wardrobe.mountWorn, wardrobe.chance);
});

const Feature bag([](GameServer &server) {
	server.answer<CCMD15000>([](Player &player, const CCMD15000 &) { return wholeBag(player); });
	server.greet([](Player &player) { player.push(wholeBag(player)); });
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

DATA_GOODS_BRIEF *Bag::find(ObjId id)
{
	const auto it = std::find_if(goods.begin(), goods.end(), [&](auto &entry) { return entry.second.id == id; });
	return it == goods.end() ? nullptr : &it->second;
}

void tellCell(Player &player, const DATA_GOODS_BRIEF &item)
{
	player.push(SCMD15003{StorageLocation::eLocationPack, {item}});
}

bool hasRoom(Player &player, const std::vector<DATA_REWARD_ITEM> &gains)
{
	const auto &bag = player.its<Bag>();
	const auto &gear = player.its<MountGear>();
	int cells = bag.cells - int(bag.goods.size());
	int64_t mountCells = gear.cells - int(gear.goods.size());
	for(auto &gain : gains) {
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
		cells -= std::clamp<int64_t>((rest + stack - 1) / stack, 0, bag.cells + 1);
	}
	return cells >= 0 && mountCells >= 0;
}

void putIntoBag(Player &player, int goodsId, int num)
{
	const GoodsRow *goods = table<GoodsCfg>().get(goodsId);
	if(goods && goods->type == GoodType::eMountEquip) {
		if(const int left = putIntoMountBag(player, goodsId, num))
			sendLater(player, goodsId, left);
		return;
	}
	while(goods && num > 0) {
		DATA_GOODS_BRIEF *stack = stackFor(player.its<Bag>(), *goods);
		if(!stack)
			return sendLater(player, goodsId, num);
		const int more = std::min(num, std::max(1, goods->max_overlap - stack->num));
		stack->num += more;
		num -= more;
		tellCell(player, *stack);
		if(goods->type == GoodType::eEquip)
			player.push(SCMD15008{{stack->id}});
	}
}

bool takeFromBag(Player &player, int goodsId, int num)
{
	auto &bag = player.its<Bag>();
	if(bag.count(goodsId) < num)
		return false;
	for(auto it = bag.goods.begin(); it != bag.goods.end() && num > 0;) {
		DATA_GOODS_BRIEF &item = it->second;
		const int taken = item.goods_id == goodsId ? std::min<int>(num, item.num) : 0;
		item.num -= taken;
		num -= taken;
		if(taken)
			tellCell(player, item);
		it = item.num > 0 ? std::next(it) : bag.goods.erase(it);
	}
	return true;
}
