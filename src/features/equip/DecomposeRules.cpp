/*
 * Lists the items that can be decomposed and decides whether the player must confirm. Equipment is
 * judged by the quality in its id, fragments by the upgrades that the worn equipment still needs.
 * The order of the list matters to callers that take only its first items, because these are the
 * ones given up first.
 */
#include "features/equip/DecomposeRules.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/mount/MountController.h"
#include "features/pack/PackController.h"
#include "ui/RewardText.h"

namespace {
constexpr int HIGHEST_COMMON_QUALITY = 3; // equipment of a higher quality is precious

int getEquipmentQuality(const DATA_GOODS_BRIEF &item)
{
	return item.goods_id % 10; // The last digit of the id is the quality.
}

int getGoodsLevel(const DATA_GOODS_BRIEF &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	// Goods without a row count as level 0.
	return goods ? goods->level : 0;
}

// Whether a quality upgrade of the worn equipment needs this item.
bool isNeededForUpgrades(int goodsId)
{
	const auto isThisItem = [goodsId](const GoodsNum &need) { return need.goods_id == goodsId; };
	for(auto &[cell, wornItem] : the<EquipController>().getWornItems()) {
		const EquipUpgradeRow *rule = the<GoodsCfg>().get_equip_upgrade_quality_cfg(wornItem.goods_id);
		// Worn items without an upgrade rule need nothing and are skipped.
		if(rule && std::ranges::any_of(rule->need_goods, isThisItem))
			return true;
	}
	return false;
}

std::string getEquipmentWarning(const std::vector<DATA_GOODS_BRIEF> &items)
{
	// One item is enough: an id that ends in 4 leads to the question, one that ends in 3 doesn't.
	const bool hasPreciousItem =
		std::ranges::any_of(items, [](auto &item) { return getEquipmentQuality(item) > HIGHEST_COMMON_QUALITY; });
	return hasPreciousItem ? text("equip.decompose_alert") : "";
}

std::string getFragmentWarning(const std::vector<DATA_GOODS_BRIEF> &items)
{
	std::string neededNames;
	for(auto &item : items) {
		if(!isNeededForUpgrades(item.goods_id))
			continue;
		if(!neededNames.empty())
			neededNames += ",";
		neededNames += getGoodName(item.goods_id);
	}
	return neededNames.empty() ? "" : text("equip.decompose_needed_fragment", neededNames);
}
}

std::vector<DATA_GOODS_BRIEF> getDecomposableItems(int kind)
{
	std::vector<DATA_GOODS_BRIEF> items;
	// Mount gear isn't taken from the bag but from the mount controller. Both branches copy the
	// items, so later changes there don't affect the list.
	if(kind == GoodType::eMountEquip)
		for(auto &[cell, item] : the<MountController>().getMountEquipGoodsInfo().goods)
			items.push_back(item);
	else
		for(auto *item : the<PackController>().getGoodsListByType(kind))
			items.push_back(*item);

	const auto getValue = kind == GoodType::eEquipFragment ? getGoodsLevel : getEquipmentQuality;
	// The stable sort keeps items of equal value in the order of their source.
	std::stable_sort(items.begin(), items.end(), [getValue](auto &a, auto &b) { return getValue(a) < getValue(b); });
	return items;
}

std::string getDecomposeWarning(int kind, const std::vector<DATA_GOODS_BRIEF> &items)
{
	switch(kind) {
	case GoodType::eEquip: return getEquipmentWarning(items);
	case GoodType::eEquipFragment: return getFragmentWarning(items);
	// Mount gear gets no warning, whatever its quality.
	default: return "";
	}
}
