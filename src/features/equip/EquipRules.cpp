/*
 * Works out from the current items, money, level and config tables what can be done with the worn
 * equipment. Nothing is cached, so an answer holds only until one of these changes. The checks for
 * a single cell are the building blocks: findEquipCell() runs them over all cells for the general
 * notices and the default selection, and canImproveEquipInTab() assigns them to the workshop's
 * tabs. auto_inhert_equip() alone sends requests. The functions at the end take goods ids apart
 * and calculate power and strengthened values.
 */
#include "features/equip/EquipRules.h"
#include "config/tables/ComposeCfg.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/Enums.h"
#include "features/equip/EquipController.h"
#include "features/pack/PackController.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "ui/CombatPower.h"

namespace {
constexpr int OPEN_HOLES = 4; // the same for every quality
// A new item of better quality inherits the strengthening even if its level is lower by up to this number.
constexpr int MOST_LEVELS_LOST = 20;

const StrengthenCostRow *getStrengthenCost(int step)
{
	return the<StrengthenCfg>().get_base_strengthen_cost(step);
}

template <class Condition> bool bagHasStone(Condition isWanted)
{
	const auto stones = the<PackController>().getGoodsListByType(GoodType::eStone);
	return std::any_of(stones.begin(), stones.end(), [&](auto *stone) { return isWanted(stone->goods_id); });
}

// A stone whose level has no cost row counts as not payable.
bool canPayInlay(int stone)
{
	const InlayCostRow *row = the<EquipPartCfg>().getEquipInlayCost(get_jade_stone_level(stone));
	return row && canPay(row->inlay_cost_type, row->inlay_cost);
}

bool isOpen(int function)
{
	return the<RoleController>().is_function_open(function);
}
}

// Also returns null for a worn item without equip_info, so callers can use equip_info after this
// one check.
const DATA_GOODS_BRIEF *getWornEquip(int cell)
{
	const DATA_GOODS_BRIEF *item = the<EquipController>().get_load_equip_by_cell(cell);
	return item && item->equip_info ? item : nullptr;
}

// Returns the first match from hat to belt. 0 means no match, which lets callers use the result as
// a condition.
int findEquipCell(const std::function<bool(int)> &check)
{
	for(int cell = EquipSubtype::eHat; cell <= EquipSubtype::eBelt; cell++)
		if(check(cell))
			return cell;
	return 0;
}

bool canPay(int currencyType, int amount)
{
	const auto &role = the<RoleController>();
	// Any type other than gold is compared with the coins.
	const int money = currencyType == CurrencyType::eGold ? role.get_gold() : role.get_coin();
	return amount <= money;
}

// The first failed condition decides the reason, so a hero who lacks both coins and level gets
// noCoin. The reasons up to lowLevel rule out even one step; the later ones only rule out three.
StrengthenCheck checkEquipCanbeStrened(int cell)
{
	using enum StrengthenCheck::Reason;
	const DATA_GOODS_BRIEF *item = getWornEquip(cell);
	if(!item)
		return {notWorn};

	const int step = item->equip_info->strengthen_step;
	const int level = the<RoleController>().get_lv(), coins = the<RoleController>().get_coin();
	const StrengthenCostRow *firstCost = getStrengthenCost(step);
	// An item at the last step of the table still finds its own row but not this one, and
	// therefore counts as topStep.
	const StrengthenCostRow *secondCost = getStrengthenCost(step + 1);
	const StrengthenCostRow *thirdCost = getStrengthenCost(step + 2);

	// Whether one step is possible
	if(!firstCost || !secondCost)
		return {topStep};
	if(coins < firstCost->need_coin)
		return {noCoin};
	// The step can't exceed the hero's level: going from step 10 to 11 takes level 11.
	if(level < step + 1)
		return {lowLevel};

	// Whether three steps are possible. Near the top level the third one has no price any more.
	if(level <= step + 3)
		return {levelForMore};
	// The cast makes the whole sum 64 bits wide. Three prices of 800000000 add up to 2400000000,
	// which is more than an int holds.
	if(!thirdCost || coins < int64_t(firstCost->need_coin) + secondCost->need_coin + thirdCost->need_coin)
		return {coinForMore};
	return {};
}

bool checkEquipCanbeStrenedOnce(int cell)
{
	return checkEquipCanbeStrened(cell).canStrengthenOnce();
}

bool isAnyEquipCanbeStrened()
{
	return findEquipCell(checkEquipCanbeStrenedOnce);
}

int getStoneOpenHoldNum(int)
{
	return OPEN_HOLES;
}

// `inlaid` is the goods id of the stone in the hole, or 0 for an empty hole. A filled hole counts
// if its stone can be replaced or upgraded; an empty one needs a stone of the right type whose
// inlay can be paid.
bool checkEquipHoldCanbeInlaid(int part, int hole, int inlaid)
{
	if(inlaid > 0)
		return isInlaidJadeCanBeReplace(inlaid) || isInlaidJadeCanBeUpgrade(inlaid);

	const EquipPartRow *row = the<EquipPartCfg>().get(part);
	if(!row || hole < 1 || hole > int(row->holeTypes.size()))
		return false;
	const int fittingType = row->holeTypes[hole - 1];
	return bagHasStone([&](int stone) { return get_jade_stone_type(stone) == fittingType && canPayInlay(stone); });
}

bool checkEquipCanbeInlaid(int cell)
{
	const DATA_GOODS_BRIEF *item = getWornEquip(cell);
	const GoodsRow *row = item ? the<GoodsCfg>().get(item->goods_id) : nullptr;
	if(!row)
		return false;

	const auto &holes = item->equip_info->hole_infos;
	// The smaller number keeps the index below within the list: with three entries and four open
	// holes, only holes 1 to 3 are checked.
	const int openHoles = std::min<int>(holes.size(), getStoneOpenHoldNum(row->color));
	for(int hole = 1; hole <= openHoles; hole++)
		if(checkEquipHoldCanbeInlaid(cell, hole, holes[hole - 1].base_goods_id))
			return true;
	return false;
}

bool isAnyEquipCanbeInlaid()
{
	return findEquipCell(checkEquipCanbeInlaid);
}

// If a rule requires three stones, two in the bag are enough, because the inlaid one is the third.
bool isInlaidJadeCanBeUpgrade(int stone)
{
	const ComposeRow *rule = the<ComposeCfg>().get(stone);
	if(!rule)
		return false;
	const int stoneCount = countInBag(stone) + 1; // including the one in the hole
	return rule->required_num <= stoneCount && canPay(rule->currency_type, rule->currency_num);
}

// Only a higher level of the same type counts as a replacement, and the inlay of the new stone has
// to be payable.
bool isInlaidJadeCanBeReplace(int stone)
{
	if(stone <= 0)
		return false;
	return bagHasStone([&](int stoneInBag) {
		return get_jade_stone_type(stoneInBag) == get_jade_stone_type(stone) &&
			   get_jade_stone_level(stoneInBag) > get_jade_stone_level(stone) && canPayInlay(stoneInBag);
	});
}

// Depends only on the item. Whether there are wash stones is left to the callers.
bool checkEquipCanbeWashed(int cell)
{
	const DATA_GOODS_BRIEF *item = getWornEquip(cell);
	return item && the<EquipPartCfg>().getEquipWash(item->goods_id);
}

bool isAnyEquipCanbeWashed()
{
	return findEquipCell(checkEquipCanbeWashed) && countInBag(WASH_STONE) >= 1;
}

// With one to four stones a wash is possible but not yet announced.
bool hasWashNotice()
{
	constexpr int STONES_FOR_NOTICE = 5;
	return isAnyEquipCanbeWashed() && countInBag(WASH_STONE) >= STONES_FOR_NOTICE;
}

bool checkEquipCanUpgrade(int cell)
{
	const DATA_GOODS_BRIEF *item = the<EquipController>().get_load_equip_by_cell(cell);
	const EquipUpgradeRow *rule = item ? the<GoodsCfg>().get_equip_upgrade_quality_cfg(item->goods_id) : nullptr;
	const GoodsRow *target = rule ? the<GoodsCfg>().get(rule->target_equip_id) : nullptr;
	// The hero needs the level of the item that results from the upgrade, not of the worn one.
	if(!target || the<RoleController>().get_lv() < target->level)
		return false;

	// A rule that needs no goods passes here.
	return std::all_of(rule->need_goods.begin(), rule->need_goods.end(),
					   [](auto &need) { return countInBag(need.goods_id) >= need.num; });
}

// Each kind of improvement counts only if its function is open. Strengthening needs an item that
// can take three steps; a single possible step isn't enough.
bool check_if_weapon_any_can_do()
{
	using namespace FunctionIDS;
	const auto canStrengthenThreeTimes = [](int cell) {
		return checkEquipCanbeStrened(cell).canStrengthenThreeTimes();
	};
	if(isOpen(Strengthen) && findEquipCell(canStrengthenThreeTimes))
		return true;
	if(isOpen(StrengthenUpgradeQuality) && findEquipCell(checkEquipCanUpgrade))
		return true;
	if(isOpen(StrengthenInlay) && isAnyEquipCanbeInlaid())
		return true;
	return isOpen(StrengthenWash) && hasWashNotice();
}

bool canImproveEquipInTab(int tab, int cell)
{
	switch(tab) {
	case EquipTab::TabStrengthen: return checkEquipCanbeStrened(cell).canStrengthenThreeTimes();
	case EquipTab::TabInlay: return checkEquipCanbeInlaid(cell);
	case EquipTab::UpgradeQuality: return checkEquipCanUpgrade(cell);
	case EquipTab::TabXilian: return checkEquipCanbeWashed(cell);
	default: return false;
	}
}

// Prefers the first cell that can be improved in this tab, then the first one with an item, and
// takes the hat if nothing is worn.
int getDefaultSelectedEquip(int tab)
{
	if(const int cell = findEquipCell([&](int it) { return canImproveEquipInTab(tab, it); }))
		return cell;
	const int worn = findEquipCell([](int it) { return the<EquipController>().get_load_equip_by_cell(it); });
	return worn ? worn : int(EquipSubtype::eHat);
}

const DATA_GOODS_BRIEF *findItemToInheritFrom(int goodsId)
{
	const GoodsRow *newGoods = the<GoodsCfg>().get(goodsId);
	// The cell is the subtype without its last digit: 42 belongs to cell 4.
	const DATA_GOODS_BRIEF *wornItem = newGoods ? getWornEquip(newGoods->subtype / 10) : nullptr;
	const GoodsRow *wornGoods = wornItem ? the<GoodsCfg>().get(wornItem->goods_id) : nullptr;
	// An item at step 0 has nothing to pass on.
	if(!wornGoods || wornItem->equip_info->strengthen_step == 0)
		return nullptr;

	bool isBetter = false;
	// With equal quality the new item needs a higher level. With better quality, level 60 is
	// enough against a worn level 80, but 59 is not. Lower quality never inherits.
	if(newGoods->color == wornGoods->color)
		isBetter = newGoods->level > wornGoods->level;
	else if(newGoods->color > wornGoods->color)
		isBetter = newGoods->level + MOST_LEVELS_LOST >= wornGoods->level;
	return isBetter ? wornItem : nullptr;
}

// An id that isn't found in the bag skips the comparison and goes to load_equip() like an item
// that can't inherit.
void auto_inhert_equip(ObjId id)
{
	if(!id)
		return;

	const DATA_GOODS_BRIEF *item = the<PackController>().get_good_info_by_id(id);
	const DATA_GOODS_BRIEF *wornItem = item ? findItemToInheritFrom(item->goods_id) : nullptr;
	if(wornItem)
		the<EquipController>().inhert_equip(wornItem->id, id);
	else
		the<EquipController>().load_equip(id);
}

int get_equip_power(int goodsId)
{
	using namespace BattleAttribute;
	constexpr int COUNTED_ATTRIBUTES[] = {hp, total_defence, hit,	   dodge,		 crit,	   tenacity,
										  ap, block,		 blessing, total_attack, accuracy, cursing};
	const GoodsRow *row = the<GoodsCfg>().get(goodsId);
	if(!row)
		return 0;

	// Summed as a double and cut to a whole number only on return, so that fractions of several
	// attributes can add up.
	double power = 0;
	for(int attribute : COUNTED_ATTRIBUTES)
		power += count_ba_attr_power(attribute, row->attributes[attribute]);
	return power;
}

// Takes the sixth digit from the right: 1234567 gives 2.
int get_equip_cell_by_id(int goodsId)
{
	return goodsId / 100000 % 10;
}

// Takes the third and fourth digits from the right: 12340500 gives 5.
int get_jade_stone_level(int stone)
{
	return stone / 100 % 100;
}

// Drops the last four digits: 12340500 gives 1234.
int get_jade_stone_type(int stone)
{
	return stone / 10000;
}

// Keep the order of these operations, since their rounding error counts: a gain of 14 at 50 steps makes 8, not 7.
int getStrengthenedValue(int base, int hundredthsPerStep, int steps)
{
	// The gain is rounded up: a base of 100 with 25 hundredths per step gains 0.75 in three steps
	// and becomes 101. Dividing by an integer 100 would turn every gain below 100 into 0.
	return base + std::ceil(hundredthsPerStep / 100.0 * steps);
}

// Contains only the attributes that strengthening raises, not all of the item's attributes. The
// result is empty if the goods id has no strengthening row.
std::vector<AttrValue> getStrengthenedValues(int goodsId, int steps)
{
	const StrengthenRow *row = the<StrengthenCfg>().get_base_strengthen(goodsId);
	if(!row)
		return {};

	// A modifiable map, because the lookup below inserts 0 for an attribute that the item doesn't
	// have by itself.
	std::map<int, int> baseValues = the<GoodsCfg>().get_goods_battle_attribute(goodsId);
	std::vector<AttrValue> values;
	for(auto &[type, hundredthsPerStep] : row->attr_list)
		values.push_back({type, getStrengthenedValue(baseValues[type], hundredthsPerStep, steps)});
	return values;
}
