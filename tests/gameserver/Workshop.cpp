#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/Enums.h"
#include "gameserver/Armory.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Wardrobe.h"

// The workshop, where players strengthen equipment, raise its quality, wash it and take it apart.
namespace {
// ---------------------------------------------------------------- strengthening

constexpr int SAFE_STEPS = 5; // strengthening up to this step always succeeds
constexpr int MAX_LUCK = 100, LUCK_PER_FAILURE = 10; // luck is added to the chance of success, in percent

int strengthenChance(int step, int luck)
{
	return step < SAFE_STEPS ? 100 : std::max(50, 95 - 2 * step) + luck;
}

// Pays for an attempt, which may fail. Returns 0, or the reason why there was no attempt.
uint8_t tryToStrengthen(Player &player, DATA_GOODS_BRIEF *item)
{
	enum Refusal : uint8_t { HIGHEST_STEP = 2, NO_COINS = 3, LEVEL_TOO_LOW = 4, NOT_WORN = 6 };

	if(!item)
		return NOT_WORN;
	auto &info = *item->equip_info;
	const auto &prices = table<StrengthenCfg>();
	if(!prices.get_base_strengthen_cost(info.strengthen_step + 1))
		return HIGHEST_STEP;
	if(player.role.ga.lv < info.strengthen_step + 1)
		return LEVEL_TOO_LOW;
	if(!pay(player, RewardType::eCoin, prices.get_base_strengthen_cost(info.strengthen_step)->need_coin))
		return NO_COINS;

	const int chance = strengthenChance(info.strengthen_step, info.strengthen_lucky_value);
	if(player.data<Wardrobe>().rollPercent(chance)) {
		info.strengthen_lucky_value = 0;
		info.strengthen_step++;
	} else
		info.strengthen_lucky_value = std::min(MAX_LUCK, info.strengthen_lucky_value + LUCK_PER_FAILURE);
	return 0;
}

// Strengthens an item as often as requested, or until coins, level or steps run out. Sends the reply before the item's
// new attributes: the client compares the new step with the old one to see whether the strengthening succeeded.
void strengthenItem(Player &player, const StrengthenEquipment &request)
{
	if(request.part == EquipSubtype::eWeapon) {
		const EquipmentStrengthened reply = strengthenWeapon(player);
		countDailyTaskProgress(player, FunctionIDS::Strengthen, reply.ret == 0);
		return player.push(reply);
	}

	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(request.part);
	int attempts = 0;
	uint8_t refusal = 0;
	while(attempts < request.num && !refusal) {
		refusal = tryToStrengthen(player, item);
		if(!refusal)
			attempts++;
	}
	if(!attempts)
		return player.push(EquipmentStrengthened{.ret = refusal, .part = request.part});

	countDailyTaskProgress(player, FunctionIDS::Strengthen, attempts);
	const auto &info = *item->equip_info;
	player.push(EquipmentStrengthened{0, request.part, info.strengthen_step, info.strengthen_lucky_value});
	updateWornItem(player, *item);
}

// ---------------------------------------------------------------- raising the quality

// Changes the item into another one, which keeps its strengthening and stones, and the washed attributes that both
// have.
void changeIntoItem(DATA_GOODS_BRIEF &item, int goodsId)
{
	DATA_EQUIP_INFO info = newEquipInfo(goodsId);
	info.strengthen_step = item.equip_info->strengthen_step;
	info.hole_infos = item.equip_info->hole_infos;
	for(auto &attribute : info.wash_attr_info)
		for(auto &oldAttribute : item.equip_info->wash_attr_info)
			if(oldAttribute.attr_type == attribute.attr_type)
				attribute.value = oldAttribute.value;

	item.goods_id = goodsId;
	item.equip_info = info;
}

EquipmentQualityUpgraded raiseQuality(Player &player, ObjId itemId)
{
	enum Refusal : uint8_t { NO_MATERIAL = 1, NO_COINS = 2, LEVEL_TOO_LOW = 3, HIGHEST_QUALITY = 4, NOT_WORN = 5 };

	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().findWorn(itemId);
	if(!item)
		return {NOT_WORN};
	const EquipUpgradeRow *upgrade = table<GoodsCfg>().get_equip_upgrade_quality_cfg(item->goods_id);
	if(!upgrade)
		return {HIGHEST_QUALITY};
	const GoodsRow *betterGoods = table<GoodsCfg>().get(upgrade->target_equip_id);
	if(!betterGoods || player.role.ga.lv < betterGoods->level)
		return {LEVEL_TOO_LOW};
	if(!hasMaterials(player, upgrade->need_goods))
		return {NO_MATERIAL};
	if(!pay(player, RewardType::eCoin, upgrade->need_coin))
		return {NO_COINS};

	takeMaterials(player, upgrade->need_goods);
	changeIntoItem(*item, betterGoods->id);
	updateWornItem(player, *item);
	countTaskProgress(player, "equip_level");
	return {0};
}

// ---------------------------------------------------------------- washing

constexpr int WASH_STONE = 91170001;
enum WashRefusal : uint8_t { NO_COINS = 1, NO_GOLD = 2, CANNOT_WASH = 3, NO_WASH_STONES = 4, INVALID_REQUEST = 5 };

struct WashPrice {
	int stones, coins, gold;
	int riseChance; // chance that an attribute rises, in percent
} constexpr WASH_PRICES[] = {{1, 0, 0, 50}, {0, 2000, 0, 50}, {0, 0, 5, 65}}; // by consume_type, from 1

// Returns 0, or the reason why the player can't pay.
uint8_t payForWashing(Player &player, const WashPrice &price, int times)
{
	if(!takeFromBag(player, WASH_STONE, price.stones * times))
		return NO_WASH_STONES;
	if(!pay(player, RewardType::eCoin, price.coins * times))
		return NO_COINS;
	if(!pay(player, RewardType::eGold, price.gold * times))
		return NO_GOLD;
	return 0;
}

// Returns the new value of an attribute after this number of washes.
int washAttribute(Wardrobe &wardrobe, int value, int maxValue, int riseChance, int times)
{
	const int maxChange = std::max(1, maxValue / 12);
	for(int i = 0; i < times; i++) {
		const int change = 1 + wardrobe.random() % maxChange;
		const int washedValue = wardrobe.rollPercent(riseChance) ? value + change : value - change;
		value = std::clamp(washedValue, 0, std::max(maxValue, value));
	}
	return value;
}

// The new attributes only count after the player has accepted them.
EquipmentWashed washItem(Player &player, const WashEquipment &request)
{
	auto &wardrobe = player.data<Wardrobe>();
	DATA_GOODS_BRIEF *item = wardrobe.findWorn(request.equip_id);
	if(!item || !item->equip_info->can_wash)
		return {CANNOT_WASH, request.equip_id};
	if(request.consume_type < 1 || request.consume_type > std::size(WASH_PRICES) || request.wash_times < 1)
		return {INVALID_REQUEST, request.equip_id};
	const WashPrice &price = WASH_PRICES[request.consume_type - 1];
	if(const uint8_t refusal = payForWashing(player, price, request.wash_times))
		return {refusal, request.equip_id};

	wardrobe.washedItem = item->id;
	wardrobe.washResult.clear();
	const auto &attributes = item->equip_info->wash_attr_info;
	for(size_t i = 0; i < attributes.size(); i++) {
		const int oldValue = attributes[i].value;
		const int maxValue = table<EquipPartCfg>().getEquipMaxWash(item->goods_id, i + 1, player.role.ga.lv);
		const int newValue = washAttribute(wardrobe, oldValue, maxValue, price.riseChance, request.wash_times);
		wardrobe.washResult.push_back({attributes[i].attr_type, newValue - oldValue});
	}
	return {0, item->id, wardrobe.washResult};
}

enum ChoiceRefusal : uint8_t { NO_WASH_RESULT = 1 };

// Ends the player's choice between the old and the new attributes. Returns the item, or null if the player had no such
// choice.
DATA_GOODS_BRIEF *finishWashing(Player &player, ObjId itemId)
{
	auto &wardrobe = player.data<Wardrobe>();
	DATA_GOODS_BRIEF *item = wardrobe.findWorn(itemId);
	if(!item)
		return nullptr;
	const bool hasWashResult = wardrobe.washedItem == itemId;
	wardrobe.washedItem = {};
	return hasWashResult ? item : nullptr;
}

WashedAttributesKept keepWashResult(Player &player, const KeepWashedAttributes &request)
{
	DATA_GOODS_BRIEF *item = finishWashing(player, request.equip_id);
	if(!item)
		return {NO_WASH_RESULT};

	auto &attributes = item->equip_info->wash_attr_info;
	const auto &changes = player.data<Wardrobe>().washResult;
	for(size_t i = 0; i < attributes.size() && i < changes.size(); i++)
		attributes[i].value += changes[i].value;
	updateWornItem(player, *item);
	return {0};
}

WashedAttributesDiscarded discardWashResult(Player &player, const DiscardWashedAttributes &request)
{
	if(!finishWashing(player, request.equip_id))
		return {NO_WASH_RESULT};
	return {0};
}

// ---------------------------------------------------------------- decomposing and selling items

std::vector<DATA_REWARD_ITEM> stonesInItem(const DATA_GOODS_BRIEF &item)
{
	std::vector<DATA_REWARD_ITEM> stones;
	if(item.equip_info)
		for(auto &hole : item.equip_info->hole_infos)
			if(hole.base_goods_id)
				stones.push_back({RewardType::eGoods, 1, hole.base_goods_id});
	return stones;
}

// Takes apart one item of a stack. The player gets coins, materials and the stones that were in the item. They are also
// added to `allRewards` and `allStones`. Returns 0, or the reason why the item stays whole.
uint8_t decomposeItem(Player &player, ObjId itemId, int type, std::vector<DATA_REWARD_ITEM> &allRewards,
					  std::vector<DATA_REWARD_ITEM> &allStones)
{
	enum Refusal : uint8_t { NOT_IN_BAG = 1, CANNOT_DECOMPOSE = 2 };

	DATA_GOODS_BRIEF *item = player.data<Bag>().findItem(itemId);
	const GoodsRow *goods = item ? table<GoodsCfg>().get(item->goods_id) : nullptr;
	if(!goods)
		return NOT_IN_BAG;
	if(goods->type != type || goods->decompose_items.empty())
		return CANNOT_DECOMPOSE;

	std::vector<DATA_REWARD_ITEM> rewards = rewardsForCareer(goods->decompose_items, player.role.ga.career);
	if(item->equip_info && item->equip_info->decompose_coin)
		rewards.push_back({RewardType::eCoin, item->equip_info->decompose_coin});
	const std::vector<DATA_REWARD_ITEM> stones = stonesInItem(*item);

	item->num--;
	sendBagCell(player, *item);
	if(item->num == 0)
		player.data<Bag>().goods.erase(item->cell);

	giveRewards(player, rewards);
	giveRewards(player, stones);
	mergeRewards(allRewards, rewards);
	mergeRewards(allStones, stones);
	return 0;
}

EquipmentDecomposed decomposeEquipment(Player &player, const DecomposeEquipment &request)
{
	EquipmentDecomposed reply{.equip_id = request.equip_id};
	reply.ret = decomposeItem(player, request.equip_id, GoodType::eEquip, reply.reward_items, reply.reward_jadestone);
	return reply;
}

EquipmentBatchDecomposed decomposeEquipmentBatch(Player &player, const DecomposeEquipmentBatch &request)
{
	EquipmentBatchDecomposed reply;
	for(const ObjId id : request.equip_id) {
		const uint8_t result = decomposeItem(player, id, GoodType::eEquip, reply.reward_items, reply.reward_jadestone);
		reply.ret_info.push_back({result, id});
	}
	return reply;
}

EquipmentFragmentsDecomposed decomposeFragments(Player &player, const DecomposeEquipmentFragments &request)
{
	EquipmentFragmentsDecomposed reply;
	std::vector<DATA_REWARD_ITEM> stones; // stays empty: fragments contain none
	for(const ObjId id : request.fragment_id) {
		const uint8_t result = decomposeItem(player, id, GoodType::eEquipFragment, reply.reward_items, stones);
		reply.ret_info.push_back({result, id});
	}
	return reply;
}

ItemSold sellItem(Player &player, ObjId itemId)
{
	enum Refusal : uint8_t { NOT_IN_BAG = 1, NOT_FOR_SALE = 2 };

	DATA_GOODS_BRIEF *item = player.data<Bag>().findItem(itemId);
	const GoodsRow *goods = item ? table<GoodsCfg>().get(item->goods_id) : nullptr;
	if(!goods)
		return {NOT_IN_BAG, itemId};
	if(!goods->can_sell)
		return {NOT_FOR_SALE, itemId};

	const int coins = goods->sell_price * item->num;
	item->num = 0;
	sendBagCell(player, *item);
	player.data<Bag>().goods.erase(item->cell);
	giveRewards(player, {{RewardType::eCoin, coins}});
	return {0, itemId, coins};
}

const Feature workshop([](GameServer &server) {
	server.answer<StrengthenEquipment>(strengthenItem);
	server.answer<UpgradeEquipmentQuality>(
		[](Player &player, const UpgradeEquipmentQuality &request) { return raiseQuality(player, request.equip_id); });
	server.answer<WashEquipment>(washItem);
	server.answer<KeepWashedAttributes>(keepWashResult);
	server.answer<DiscardWashedAttributes>(discardWashResult);
	server.answer<SellItem>([](Player &player, const SellItem &request) { return sellItem(player, request.goods_id); });
	server.answer<DecomposeEquipment>(decomposeEquipment);
	server.answer<DecomposeEquipmentBatch>(decomposeEquipmentBatch);
	server.answer<DecomposeEquipmentFragments>(decomposeFragments);
});
}
