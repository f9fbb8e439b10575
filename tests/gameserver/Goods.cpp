#include "gameserver/Goods.h"
#include "config/Notations.h"
#include "config/tables/ComposeCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

// Actions in the bag: adding cells, sorting, composing and using goods.
namespace {
constexpr int MOST_CELLS = 300, CELL_PRICE = 20;
enum Unlock { NO_GOLD = 1, AT_MOST = 2, ODD_NUMBER = 4 };
enum Compose { NO_MATERIAL = 1, NO_COINS = 2, NO_GOLD_TO_COMPOSE = 3, NO_ROOM = 4, NEVER = 5 };
enum Use { NOT_IN_BAG = 2, BAG_FULL = 4, NOT_NOW = 5 };

BagCellsUnlocked unlockBagCells(Player &player, int count)
{
	auto &cells = player.data<Bag>().cellCount;
	if(count < 1)
		return {ODD_NUMBER, cells};
	if(cells + count > MOST_CELLS)
		return {AT_MOST, cells};
	if(!pay(player, RewardType::eGold, count * CELL_PRICE))
		return {NO_GOLD, cells};
	return {0, cells = cells + count};
}

// ---------------------------------------------------------------- sorting

int maxStackSize(int goodsId)
{
	const GoodsRow *goods = table<GoodsCfg>().get(goodsId);
	return goods ? std::max(1, goods->max_overlap) : 1;
}

// Sorts the bag by type and then by quality, and fills up stacks. Only changed cells are sent.
void sortGoods(Player &player)
{
	auto &bag = player.data<Bag>();
	std::vector<DATA_GOODS_BRIEF> items;
	for(auto &[cell, item] : bag.goods)
		items.push_back(item);
	const auto rank = [](const DATA_GOODS_BRIEF &item) {
		const GoodsRow *goods = table<GoodsCfg>().get(item.goods_id);
		const int type = goods ? goods->type : 0;
		return std::tuple(type != GoodType::eEquip, type, goods ? -goods->color : 0, item.goods_id);
	};
	std::stable_sort(items.begin(), items.end(), [&](auto &a, auto &b) { return rank(a) < rank(b); });
	std::map<int, DATA_GOODS_BRIEF> now;
	for(auto &item : items) {
		DATA_GOODS_BRIEF *last = now.empty() ? nullptr : &now.rbegin()->second;
		if(last && last->goods_id == item.goods_id) {
			const int moved = std::min<int>(item.num, maxStackSize(item.goods_id) - last->num);
			last->num += moved;
			item.num -= moved;
		}
		if(item.num > 0) {
			item.cell = now.size() + 1;
			now[item.cell] = item;
		}
	}
	StoredItemsChanged message{StorageLocation::eLocationPack, {}};
	for(int16_t cell = 1; cell <= bag.cellCount; cell++) {
		const auto before = bag.goods.find(cell), after = now.find(cell);
		if(after != now.end()) {
			if(before == bag.goods.end() || before->second.id != after->second.id ||
			   before->second.num != after->second.num)
				message.goods.push_back(after->second);
		} else if(before != bag.goods.end())
			message.goods.push_back({.id = before->second.id, .goods_id = before->second.goods_id, .cell = cell});
	}
	bag.goods = now;
	if(!message.goods.empty())
		player.push(message);
}

// ---------------------------------------------------------------- composing

const ComposeRow *findComposeRule(int target)
{
	for(auto &[material, rule] : table<ComposeCfg>().all())
		if(rule.target_id == target)
			return &rule;
	return nullptr;
}

int composeGoods(Player &player, int target, int times)
{
	const ComposeRow *rule = findComposeRule(target);
	if(!rule)
		return NEVER;
	auto &bag = player.data<Bag>();
	const int rest = bag.count(rule->material_id) - times * rule->required_num;
	if(times < 1 || rest < 0)
		return NO_MATERIAL;
	// If no material is left, the result can use its cell.
	if(rest > 0 && !bag.count(target) && std::ssize(bag.goods) >= bag.cellCount)
		return NO_ROOM;
	const bool gold = rule->currency_type == CurrencyType::eGold;
	if(!pay(player, gold ? RewardType::eGold : RewardType::eCoin, times * rule->currency_num))
		return gold ? NO_GOLD_TO_COMPOSE : NO_COINS;
	takeFromBag(player, rule->material_id, times * rule->required_num);
	putIntoBag(player, target, times);
	if(target / 1000000 == GoodType::eStone)
		countActivityProgress(player, ActivityKind::jade, times, jadeLevel(target));
	return 0;
}

ItemComposed composeOne(Player &player, int target)
{
	ItemComposed reply{.ret = uint8_t(composeGoods(player, target, 1))};
	if(!reply.ret)
		reply.compose_goods = DATA_GOODS_BRIEF{.goods_id = target, .num = 1};
	return reply;
}

ItemBatchComposed composeAll(Player &player, int target)
{
	const ComposeRow *rule = findComposeRule(target);
	const int times = rule ? player.data<Bag>().count(rule->material_id) / std::max(1, rule->required_num) : 0;
	ItemBatchComposed reply{.ret = uint8_t(composeGoods(player, target, times))};
	if(!reply.ret) {
		reply.goods_id = target;
		reply.num = int16_t(times);
	}
	return reply;
}

// ---------------------------------------------------------------- using

constexpr int COIN = RewardType::eCoin, GOODS = RewardType::eGoods, STAMINA = RewardType::ePs;
const std::map<int, std::vector<RewardEntry>> GIFTS = {
	{85010001, {{COIN, 2000}, {GOODS, 1, 81200101}, {GOODS, 1, 81300101}, {GOODS, 1, 81400101}, {GOODS, 1, 81500101}}},
	{85010002, {{COIN, 8000}, {GOODS, 1, 81200303}, {GOODS, 1, 81300303}, {GOODS, 3, 82140101}}},
	{85100401, {{STAMINA, 20}}},
	{85100402, {{STAMINA, 60}}},
};

ItemUsed useGoods(Player &player, const UseItem &asked)
{
	auto &bag = player.data<Bag>();
	const DATA_GOODS_BRIEF *item = bag.findItem(asked.goods_id);
	if(!item || asked.num < 1 || item->num < asked.num)
		return {.ret = NOT_IN_BAG};
	const int goodsId = item->goods_id;
	ItemUsed reply{.base_goods_id = goodsId, .num = asked.num};
	const auto gift = GIFTS.find(goodsId);
	const auto act = GoodsUse::actionFor(goodsId);
	if(gift == GIFTS.end() && !act)
		return reply.ret = NOT_NOW, reply;
	std::vector<DATA_REWARD_ITEM> gains;
	if(gift != GIFTS.end())
		gains = rewardsForCareer(gift->second, player.role.ga.career);
	for(auto &gain : gains)
		gain.num *= asked.num;
	if(!hasRoomInBag(player, gains))
		return reply.ret = BAG_FULL, reply;
	if(act)
		for(reply.num = 0; reply.num < asked.num && act(player);)
			reply.num++;
	if(!reply.num)
		return reply.ret = NOT_NOW, reply;
	takeFromBag(player, goodsId, reply.num);
	giveRewards(player, gains);
	reply.reward_items = std::move(gains);
	return reply;
}

const Feature goods([](GameServer &server) {
	server.answer<UnlockBagCells>(
		[](Player &player, const UnlockBagCells &asked) { return unlockBagCells(player, asked.num); });
	server.answer<ComposeItem>(
		[](Player &player, const ComposeItem &asked) { return composeOne(player, asked.goods_id); });
	server.answer<ComposeItemBatch>(
		[](Player &player, const ComposeItemBatch &asked) { return composeAll(player, asked.goods_id); });
	server.answer<SortBag>([](Player &player, const SortBag &) {
		sortGoods(player);
		return BagSorted{};
	});
	server.answer<UseItem>(useGoods);
});
}
