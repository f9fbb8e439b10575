/*
 * Changes a player's bag on request: it adds cells for gold, sorts and restacks items, composes
 * material into other goods and uses goods up. The handlers work on the player's Bag and answer a
 * refusal with a small code. Sorting goes through a sort key, new stacks and a comparison with the
 * old cells, so the client gets just the differences. Both compose requests meet in composeGoods,
 * which does all checks and the payment. Using goods draws on the gift table below and on the
 * actions registered through GoodsUse.
 */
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
BagCellsUnlocked unlockBagCells(Player &player, const UnlockBagCells &request)
{
	// The replies carry the current cell count even on refusal.
	enum Refusal : uint8_t { NO_GOLD = 1, TOO_MANY_CELLS, INVALID_NUMBER = 4 };
	constexpr int MAX_CELLS = 300, CELL_PRICE = 20;

	auto &cellCount = player.data<Bag>().cellCount;
	// Must come first: a negative number would pass the limit below and lead to a negative price.
	if(request.num < 1)
		return {INVALID_NUMBER, cellCount};
	// With 295 cells, 5 more are accepted and 6 are refused. Ten cells cost 200 gold.
	if(cellCount + request.num > MAX_CELLS)
		return {TOO_MANY_CELLS, cellCount};
	if(!pay(player, RewardType::eGold, request.num * CELL_PRICE))
		return {NO_GOLD, cellCount};
	cellCount += request.num;
	return {0, cellCount};
}

// ---------------------------------------------------------------- sorting

using ItemsByCell = std::map<int, DATA_GOODS_BRIEF>;

int maxStackSize(int goodsId)
{
	// Goods without a table row, or with a limit below 1, count as not stackable.
	const GoodsRow *goods = table<GoodsCfg>().get(goodsId);
	return goods ? std::max(1, goods->max_overlap) : 1;
}

// Equipment comes first, then the other goods by type; within a type, those of the highest quality.
auto sortKeyOf(const DATA_GOODS_BRIEF &item)
{
	const GoodsRow *goods = table<GoodsCfg>().get(item.goods_id);
	const int type = goods ? goods->type : 0, quality = goods ? goods->color : 0;
	// false sorts before true, so equipment leads. The negated quality puts high values first. The
	// goods id at the end brings equal goods next to each other, which stackItems relies on, as it
	// looks at the previous stack alone.
	return std::tuple(type != GoodType::eEquip, type, -quality, item.goods_id);
}

// Puts the items into cells from 1 on. Goods of the same kind fill up the previous stack first.
ItemsByCell stackItems(const std::vector<DATA_GOODS_BRIEF> &sortedItems)
{
	ItemsByCell stacks;
	for(DATA_GOODS_BRIEF item : sortedItems) {
		// Cells are numbered upwards, so the last entry of the map is the stack that was filled
		// most recently.
		DATA_GOODS_BRIEF *lastStack = stacks.empty() ? nullptr : &stacks.rbegin()->second;
		if(lastStack && lastStack->goods_id == item.goods_id) {
			// With a limit of 99, a stack of 90 and an item of 20, 9 move over and 11 remain for a
			// new cell.
			const int moved = std::min<int>(item.num, maxStackSize(item.goods_id) - lastStack->num);
			lastStack->num += moved;
			item.num -= moved;
		}
		// An item that was moved completely gets no cell, and its id disappears from the bag.
		if(item.num > 0) {
			// No cell is skipped, so the number of stacks plus one is the next cell.
			item.cell = stacks.size() + 1;
			stacks[item.cell] = item;
		}
	}
	return stacks;
}

// The new items of all cells whose content differs. A cell that is empty now has an item with num 0.
std::vector<DATA_GOODS_BRIEF> findChangedCells(const ItemsByCell &oldItems, const ItemsByCell &newItems, int cellCount)
{
	std::vector<DATA_GOODS_BRIEF> changes;
	for(int cell = 1; cell <= cellCount; cell++) {
		const auto oldItem = oldItems.find(cell), newItem = newItems.find(cell);
		const bool wasEmpty = oldItem == oldItems.end(), isEmpty = newItem == newItems.end();
		// An emptied cell is reported with the old item's ids, so that the receiver can tell what
		// is gone.
		if(isEmpty) {
			if(!wasEmpty)
				changes.push_back(
					{.id = oldItem->second.id, .goods_id = oldItem->second.goods_id, .cell = int16_t(cell)});
			continue;
		}
		// The id alone isn't enough: an item can stay in its cell and still have gained from, or
		// lost to, another stack.
		const bool isUnchanged =
			!wasEmpty && oldItem->second.id == newItem->second.id && oldItem->second.num == newItem->second.num;
		if(!isUnchanged)
			changes.push_back(newItem->second);
	}
	return changes;
}

// Sorts the bag and fills up stacks. Only changed cells are sent.
BagSorted sortBag(Player &player, const SortBag &)
{
	auto &bag = player.data<Bag>();
	std::vector<DATA_GOODS_BRIEF> items;
	for(auto &[cell, item] : bag.goods)
		items.push_back(item);
	// The sort is stable and the items were collected in cell order, so goods with equal keys keep
	// their order and sorting again doesn't shuffle them.
	std::ranges::stable_sort(items, {}, sortKeyOf);

	const ItemsByCell sortedGoods = stackItems(items);
	// Compare before the bag is overwritten, since the old content is needed here.
	const auto changes = findChangedCells(bag.goods, sortedGoods, bag.cellCount);
	bag.goods = sortedGoods;
	if(!changes.empty())
		player.push(StoredItemsChanged{StorageLocation::eLocationPack, changes});
	return {};
}

// ---------------------------------------------------------------- composing

enum ComposeRefusal : uint8_t { NONE, NO_MATERIAL, NO_COINS, NO_GOLD, NO_ROOM_FOR_RESULT, NO_RECIPE };

const ComposeRow *findRecipe(int target)
{
	// The table is keyed by material, so a search by result has to go through its rows. The first
	// match is used.
	for(auto &[material, recipe] : table<ComposeCfg>().all())
		if(recipe.target_id == target)
			return &recipe;
	return nullptr;
}

ComposeRefusal composeGoods(Player &player, int target, int times)
{
	// Checks run first and the payment comes last among them, so a lack of material or room costs
	// nothing. Material is taken before the result is added, which frees the cell that the result
	// may need.
	const ComposeRow *recipe = findRecipe(target);
	if(!recipe)
		return NO_RECIPE;

	auto &bag = player.data<Bag>();
	const int usedMaterial = times * recipe->required_num;
	const int remainingMaterial = bag.count(recipe->material_id) - usedMaterial;
	// Also catches composeAll with too little material for a single piece, where times is 0.
	if(times < 1 || remainingMaterial < 0)
		return NO_MATERIAL;

	// If no material is left, the result can use its cell.
	const bool needsNewCell = remainingMaterial > 0 && !bag.count(target);
	// With 7 pieces of material and 3 needed for each result, two results leave 1 piece. The
	// material keeps its cell, so the result needs a free one unless the bag already has some of
	// it.
	if(needsNewCell && std::ssize(bag.goods) >= bag.cellCount)
		return NO_ROOM_FOR_RESULT;

	const bool costsGold = recipe->currency_type == CurrencyType::eGold;
	if(!pay(player, costsGold ? RewardType::eGold : RewardType::eCoin, times * recipe->currency_num))
		return costsGold ? NO_GOLD : NO_COINS;
	takeFromBag(player, recipe->material_id, usedMaterial);
	putIntoBag(player, target, times);

	// For example, 82110101 / 1000000 is 82.
	const bool isJade = target / 1000000 == GoodType::eStone; // goods ids begin with the type
	if(isJade)
		countActivityProgress(player, ActivityKind::jade, times, jadeLevel(target));
	return NONE;
}

ItemComposed composeOne(Player &player, const ComposeItem &request)
{
	const ComposeRefusal refusal = composeGoods(player, request.goods_id, 1);
	if(refusal != NONE)
		return {refusal};
	return {.compose_goods = DATA_GOODS_BRIEF{.goods_id = request.goods_id, .num = 1}};
}

// Uses as much of the material as possible.
ItemBatchComposed composeAll(Player &player, const ComposeItemBatch &request)
{
	const ComposeRow *recipe = findRecipe(request.goods_id);
	// The lower limit of 1 avoids a division by zero. Without a recipe, times is 0 and
	// composeGoods gives the reason for the refusal.
	const int times = recipe ? player.data<Bag>().count(recipe->material_id) / std::max(1, recipe->required_num) : 0;
	const ComposeRefusal refusal = composeGoods(player, request.goods_id, times);
	if(refusal != NONE)
		return {refusal};
	return {.goods_id = request.goods_id, .num = int16_t(times)};
}

// ---------------------------------------------------------------- using

constexpr int COIN = RewardType::eCoin, GOODS = RewardType::eGoods, STAMINA = RewardType::ePs;
// By goods id, the contents of a single gift: type, number and, for goods, their id. giftContents
// multiplies the numbers, so three of 85100401 give 60 stamina.
const std::map<int, std::vector<RewardEntry>> GIFTS = {
	{85010001, {{COIN, 2000}, {GOODS, 1, 81200101}, {GOODS, 1, 81300101}, {GOODS, 1, 81400101}, {GOODS, 1, 81500101}}},
	{85010002, {{COIN, 8000}, {GOODS, 1, 81200303}, {GOODS, 1, 81300303}, {GOODS, 3, 82140101}}},
	{85100401, {{STAMINA, 20}}},
	{85100402, {{STAMINA, 60}}},
};

// The rewards for using these gifts. Empty if the goods aren't a gift.
std::vector<DATA_REWARD_ITEM> giftContents(const Player &player, int goodsId, int count)
{
	const auto gift = GIFTS.find(goodsId);
	if(gift == GIFTS.end())
		return {};
	auto rewards = rewardsForCareer(gift->second, player.role.ga.career);
	for(auto &reward : rewards)
		reward.num *= count;
	return rewards;
}

// Calls the action once for each item until it returns false. Returns the number of used items.
int runUseAction(Player &player, GoodsUse::Action action, int count)
{
	int used = 0;
	// The count is tested first, so the action isn't called once too often.
	while(used < count && action(player))
		used++;
	return used;
}

ItemUsed useGoods(Player &player, const UseItem &request)
{
	enum UseRefusal : uint8_t { NOT_IN_BAG = 2, BAG_FULL = 4, NOT_USABLE };

	// The request's id finds the item in the bag. Gifts and actions are looked up by the goods_id
	// of the item found.
	const DATA_GOODS_BRIEF *item = player.data<Bag>().findItem(request.goods_id);
	if(!item || request.num < 1 || item->num < request.num)
		return {.ret = NOT_IN_BAG};

	// Copied because the item belongs to the bag, which changes below.
	const int goodsId = item->goods_id;
	ItemUsed reply{.base_goods_id = goodsId, .num = request.num};
	const auto action = GoodsUse::actionFor(goodsId);
	if(!GIFTS.contains(goodsId) && !action) {
		reply.ret = NOT_USABLE;
		return reply;
	}
	const auto rewards = giftContents(player, goodsId, request.num);
	// Room is checked before an action runs or goods are taken, so a full bag doesn't use up the
	// gift.
	if(!hasRoomInBag(player, rewards)) {
		reply.ret = BAG_FULL;
		return reply;
	}
	// An action may stop early. With 5 requested and 3 successful calls, 3 are taken from the bag
	// and reported.
	if(action)
		reply.num = runUseAction(player, action, request.num);
	// The action refused at the first call, so the goods stay in the bag.
	if(reply.num == 0) {
		reply.ret = NOT_USABLE;
		return reply;
	}

	takeFromBag(player, goodsId, reply.num);
	giveRewards(player, rewards);
	reply.reward_items = rewards;
	return reply;
}

const Feature goods([](GameServer &server) {
	server.answer<UnlockBagCells>(unlockBagCells);
	server.answer<SortBag>(sortBag);
	server.answer<ComposeItem>(composeOne);
	server.answer<ComposeItemBatch>(composeAll);
	server.answer<UseItem>(useGoods);
});
}
