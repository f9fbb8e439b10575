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
constexpr int WASH_STONE = 91170001;
enum Strengthen { TOP_STEP = 2, NO_COINS = 3, LEVEL = 4, NOT_WORN = 6 };
enum Quality { NO_MATERIAL = 1, NO_COINS_FOR_IT = 2, LEVEL_FOR_IT = 3, HIGHEST = 4, NEVER = 5 };
enum Wash { NO_COINS_TO_WASH = 1, NO_GOLD = 2, CANNOT_WASH = 3, NO_STONES = 4, FAILED = 5 };
enum Decompose { NOT_IN_BAG = 1, STAYS_WHOLE = 2 };

constexpr int SAFE_STEPS = 5; // strengthening up to this step always succeeds
constexpr int MAX_LUCK = 100, LUCK_PER_FAILURE = 10; // luck is added to the chance of success, in percent
int strengthenChance(int step, int luck)
{
	return step < SAFE_STEPS ? 100 : std::max(50, 95 - 2 * step) + luck;
}

int strengthenRefusal(const Player &player, const DATA_GOODS_BRIEF *item)
{
	if(!item)
		return NOT_WORN;
	const int step = item->equip_info->strengthen_step;
	if(!table<StrengthenCfg>().get_base_strengthen_cost(step + 1))
		return TOP_STEP;
	return player.role.ga.lv < step + 1 ? LEVEL : 0;
}

// Strengthens an item as often as asked, or until coins, level or steps run out. Sends the reply before the item's new
// attributes: the client compares the new step with the old one to see whether the strengthening succeeded.
void strengthenItem(Player &player, const StrengthenEquipment &asked)
{
	if(asked.part == EquipSubtype::eWeapon) {
		const EquipmentStrengthened weapon = strengthenWeapon(player);
		countDailyTaskProgress(player, FunctionIDS::Strengthen, weapon.ret == 0);
		return player.push(weapon);
	}
	auto &wardrobe = player.data<Wardrobe>();
	DATA_GOODS_BRIEF *item = wardrobe.wornItemAt(asked.part);
	int refused = 0, done = 0;
	for(; done < asked.num && !(refused = strengthenRefusal(player, item)); done++) {
		auto &info = *item->equip_info;
		const int price = table<StrengthenCfg>().get_base_strengthen_cost(info.strengthen_step)->need_coin;
		if(!pay(player, RewardType::eCoin, price)) {
			refused = NO_COINS;
			break;
		}
		const bool succeeded =
			wardrobe.rollPercent(strengthenChance(info.strengthen_step, info.strengthen_lucky_value));
		info.strengthen_lucky_value =
			succeeded ? 0 : std::min(MAX_LUCK, info.strengthen_lucky_value + LUCK_PER_FAILURE);
		info.strengthen_step += succeeded;
	}
	if(!done)
		return player.push(EquipmentStrengthened{.ret = uint8_t(refused), .part = asked.part});
	countDailyTaskProgress(player, FunctionIDS::Strengthen, done);
	const auto &info = *item->equip_info;
	player.push(EquipmentStrengthened{0, asked.part, info.strengthen_step, info.strengthen_lucky_value});
	updateWornItem(player, *item);
}

// The item keeps its strengthening and stones, and the washed attributes that its new quality also has.
EquipmentQualityUpgraded raiseQuality(Player &player, ObjId id)
{
	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().findWorn(id);
	if(!item)
		return {NEVER};
	const EquipUpgradeRow *rule = table<GoodsCfg>().get_equip_upgrade_quality_cfg(item->goods_id);
	if(!rule)
		return {HIGHEST};
	const GoodsRow *target = table<GoodsCfg>().get(rule->target_equip_id);
	if(!target || player.role.ga.lv < target->level)
		return {LEVEL_FOR_IT};
	for(auto &need : rule->need_goods)
		if(player.data<Bag>().count(need.goods_id) < need.num)
			return {NO_MATERIAL};
	if(!pay(player, RewardType::eCoin, rule->need_coin))
		return {NO_COINS_FOR_IT};
	for(auto &need : rule->need_goods)
		takeFromBag(player, need.goods_id, need.num);
	DATA_EQUIP_INFO info = newEquipInfo(target->id);
	info.strengthen_step = item->equip_info->strengthen_step;
	info.hole_infos = item->equip_info->hole_infos;
	for(auto &line : info.wash_attr_info)
		for(auto &oldLine : item->equip_info->wash_attr_info)
			if(oldLine.attr_type == line.attr_type)
				line.value = oldLine.value;
	item->goods_id = target->id;
	item->equip_info = info;
	updateWornItem(player, *item);
	countTaskProgress(player, "equip_level");
	return {0};
}

// ---------------------------------------------------------------- washing

struct WashPrice {
	int stones, coins, gold;
	int better; // chance that an attribute rises, in percent
} constexpr WASH_PRICES[] = {{1, 0, 0, 50}, {0, 2000, 0, 50}, {0, 0, 5, 65}}; // by consume_type, from 1

int payForWashing(Player &player, const WashPrice &price, int times)
{
	if(!takeFromBag(player, WASH_STONE, price.stones * times))
		return NO_STONES;
	if(!pay(player, RewardType::eCoin, price.coins * times))
		return NO_COINS_TO_WASH;
	return pay(player, RewardType::eGold, price.gold * times) ? 0 : NO_GOLD;
}

EquipmentWashed washItem(Player &player, const WashEquipment &asked)
{
	auto &wardrobe = player.data<Wardrobe>();
	DATA_GOODS_BRIEF *item = wardrobe.findWorn(asked.equip_id);
	if(!item || !item->equip_info->can_wash)
		return {CANNOT_WASH, asked.equip_id};
	if(asked.consume_type < 1 || asked.consume_type > std::size(WASH_PRICES) || asked.wash_times < 1)
		return {FAILED, asked.equip_id};
	const WashPrice &price = WASH_PRICES[asked.consume_type - 1];
	if(const int refused = payForWashing(player, price, asked.wash_times))
		return {uint8_t(refused), asked.equip_id};
	wardrobe.washedItem = item->id;
	wardrobe.washResult.clear();
	const auto &lines = item->equip_info->wash_attr_info;
	for(size_t i = 0; i < lines.size(); i++) {
		const int max = table<EquipPartCfg>().getEquipMaxWash(item->goods_id, i + 1, player.role.ga.lv);
		const int stride = std::max(1, max / 12);
		int value = lines[i].value;
		for(int time = 0; time < asked.wash_times; time++) {
			const int change = 1 + wardrobe.random() % stride;
			value =
				std::clamp(value + (wardrobe.rollPercent(price.better) ? change : -change), 0, std::max(max, value));
		}
		wardrobe.washResult.push_back({lines[i].attr_type, value - lines[i].value});
	}
	return {0, item->id, wardrobe.washResult};
}

bool finishWashing(Player &player, ObjId id, bool keepsResult)
{
	auto &wardrobe = player.data<Wardrobe>();
	DATA_GOODS_BRIEF *item = wardrobe.findWorn(id);
	if(!item || std::exchange(wardrobe.washedItem, {}) != id)
		return false;
	auto &lines = item->equip_info->wash_attr_info;
	for(size_t i = 0; keepsResult && i < lines.size() && i < wardrobe.washResult.size(); i++)
		lines[i].value += wardrobe.washResult[i].value;
	if(keepsResult)
		updateWornItem(player, *item);
	return true;
}

// ---------------------------------------------------------------- decomposing items

// Takes apart one item of a stack. The player gets coins, materials and the stones that were in the item.
int decomposeItem(Player &player, ObjId id, int type, std::vector<DATA_REWARD_ITEM> &rewards,
				  std::vector<DATA_REWARD_ITEM> &stones)
{
	DATA_GOODS_BRIEF *item = player.data<Bag>().findItem(id);
	const GoodsRow *goods = item ? table<GoodsCfg>().get(item->goods_id) : nullptr;
	if(!goods)
		return NOT_IN_BAG;
	if(goods->type != type || goods->decompose_items.empty())
		return STAYS_WHOLE;
	std::vector<DATA_REWARD_ITEM> gained = rewardsForCareer(goods->decompose_items, player.role.ga.career), freed;
	if(item->equip_info) {
		if(item->equip_info->decompose_coin)
			gained.push_back({RewardType::eCoin, item->equip_info->decompose_coin});
		for(auto &hole : item->equip_info->hole_infos)
			if(hole.base_goods_id)
				freed.push_back({RewardType::eGoods, 1, hole.base_goods_id});
	}
	item->num--;
	sendBagCell(player, *item);
	if(item->num == 0)
		player.data<Bag>().goods.erase(item->cell);
	giveRewards(player, gained);
	giveRewards(player, freed);
	mergeRewards(rewards, gained);
	mergeRewards(stones, freed);
	return 0;
}

ItemSold sellItem(Player &player, ObjId id)
{
	enum { GONE = 1, NOT_FOR_SALE = 2 };
	DATA_GOODS_BRIEF *item = player.data<Bag>().findItem(id);
	const GoodsRow *goods = item ? table<GoodsCfg>().get(item->goods_id) : nullptr;
	if(!goods)
		return {GONE, id};
	if(!goods->can_sell)
		return {NOT_FOR_SALE, id};
	const int coins = goods->sell_price * std::exchange(item->num, 0);
	sendBagCell(player, *item);
	player.data<Bag>().goods.erase(item->cell);
	giveRewards(player, {{RewardType::eCoin, coins}});
	return {0, id, coins};
}

const Feature workshop([](GameServer &server) {
	server.answer<StrengthenEquipment>(strengthenItem);
	server.answer<UpgradeEquipmentQuality>(
		[](Player &player, const UpgradeEquipmentQuality &asked) { return raiseQuality(player, asked.equip_id); });
	server.answer<WashEquipment>(washItem);
	server.answer<KeepWashedAttributes>([](Player &player, const KeepWashedAttributes &asked) {
		return WashedAttributesKept{uint8_t(!finishWashing(player, asked.equip_id, true))};
	});
	server.answer<DiscardWashedAttributes>([](Player &player, const DiscardWashedAttributes &asked) {
		return WashedAttributesDiscarded{uint8_t(!finishWashing(player, asked.equip_id, false))};
	});
	server.answer<SellItem>([](Player &player, const SellItem &asked) { return sellItem(player, asked.goods_id); });
	server.answer<DecomposeEquipment>([](Player &player, const DecomposeEquipment &asked) {
		EquipmentDecomposed reply{.equip_id = asked.equip_id};
		reply.ret = decomposeItem(player, asked.equip_id, GoodType::eEquip, reply.reward_items, reply.reward_jadestone);
		return reply;
	});
	server.answer<DecomposeEquipmentBatch>([](Player &player, const DecomposeEquipmentBatch &asked) {
		EquipmentBatchDecomposed reply;
		for(ObjId id : asked.equip_id)
			reply.ret_info.push_back(
				{uint8_t(decomposeItem(player, id, GoodType::eEquip, reply.reward_items, reply.reward_jadestone)), id});
		return reply;
	});
	server.answer<DecomposeEquipmentFragments>([](Player &player, const DecomposeEquipmentFragments &asked) {
		EquipmentFragmentsDecomposed reply;
		std::vector<DATA_REWARD_ITEM> none;
		for(ObjId id : asked.fragment_id)
			reply.ret_info.push_back(
				{uint8_t(decomposeItem(player, id, GoodType::eEquipFragment, reply.reward_items, none)), id});
		return reply;
	});
});
}
