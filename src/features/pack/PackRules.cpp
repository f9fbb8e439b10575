/*
 * Decides which goods deserve a notice mark, from a goods id, the config tables and the current
 * state of the hero, the mount and the bag. The rules for a single goods id are passed to
 * isAnyInBag, so the mark on a cell and the badge that sums up the whole bag follow the same
 * conditions. Goods without a table row count neither as better equipment nor as a gift. Results
 * aren't stored here, so callers have to ask again after a change.
 */
#include "features/pack/PackRules.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MountCfg.h"
#include "core/Enums.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/mount/MountController.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"

namespace {
template <class Predicate> bool isAnyInBag(Predicate isWanted)
{
	auto &goods = the<PackController>().getGoodsList();
	return std::any_of(goods.begin(), goods.end(), [&](auto &entry) { return isWanted(entry.second.goods_id); });
}

// Compares the leading digits, whatever the length of the id: 85100412 matches, 85200412 doesn't.
bool isStaminaItem(int goodsId)
{
	constexpr const char *FIRST_DIGITS = "851004";
	return std::to_string(goodsId).starts_with(FIRST_DIGITS);
}

// Compares the power given by the tables. If it is equal, the item of higher quality is better.
bool isBetter(const GoodsRow &newItem, const DATA_GOODS_BRIEF *wornItem)
{
	// An empty place is improved by whatever fits into it.
	if(!wornItem)
		return true;
	const int wornPower = get_equip_power(wornItem->goods_id), newPower = get_equip_power(newItem.id);
	if(newPower != wornPower)
		return newPower > wornPower;
	// Reached only if the power is equal, for example 500 and 500. Then color 4 beats color 3,
	// while equal colors give no mark. A worn item without a table row is never beaten here.
	const GoodsRow *wornRow = the<GoodsCfg>().get(wornItem->goods_id);
	return wornRow && newItem.color > wornRow->color;
}

bool isRoleEquipMorePowerful(const GoodsRow &goods)
{
	const auto &role = the<RoleController>();
	const int cell = get_equip_cell_by_id(goods.id);
	if(cell < EquipSubtype::eHat || cell > EquipSubtype::eBelt)
		return false;
	// Goods with career 0 pass for every career.
	const bool isForOtherCareer = goods.career && goods.career != role.get_career();
	if(isForOtherCareer)
		return false;

	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	// A part without a table row counts as open. Reaching open_lv exactly is enough, and the same
	// holds for the item's own level.
	const bool isPartLocked = part && part->open_lv > role.get_lv();
	if(isPartLocked || goods.level > role.get_lv())
		return false;
	return isBetter(goods, the<EquipController>().get_load_equip_by_cell(cell));
}

bool isMountEquipMorePowerful(const GoodsRow &goods)
{
	const int cell = get_equip_cell_by_id(goods.id);
	if(cell < MountEquipSubtype::eFlies || cell > MountEquipSubtype::eArmor)
		return false;
	// Mount equipment is measured against the mount's training level, not against the hero's
	// level.
	if(goods.level > the<MountController>().getMountInfo().train_lv)
		return false;
	return isBetter(goods, the<EquipController>().getMountEquipPartInfoByPart(cell));
}
}

int countInBag(int goodsId)
{
	return the<PackController>().get_good_num_by_base_good_id(goodsId);
}

bool isEquipMorePowerful(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	if(!goods)
		return false;
	switch(goods->type) {
	case GoodType::eEquip: return isRoleEquipMorePowerful(*goods);
	case GoodType::eMountEquip: return isMountEquipMorePowerful(*goods);
	default: return false;
	}
}

bool any_equip_more_powerful()
{
	return isAnyInBag(isEquipMorePowerful);
}

bool isGiftBagCanUse(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	if(!goods || goods->type != GoodType::eGiftBag || isStaminaItem(goodsId))
		return false;
	// Other gifts need no further condition. This subtype also needs its id in the list that
	// PackController keeps.
	if(goods->subtype != PREFERENTIAL_GIFT)
		return true;
	const auto &receivableGifts = the<PackController>().getReceivablePreferentialGiftBagBaseIds();
	return std::find(receivableGifts.begin(), receivableGifts.end(), goodsId) != receivableGifts.end();
}

bool hasUseMark(int goodsId)
{
	return goodsId == DRAW_BREEZE10_GOODS_ID || isGiftBagCanUse(goodsId);
}

bool isAnythingCanUse()
{
	return isAnyInBag(hasUseMark) || any_equip_more_powerful();
}

bool any_mount_train_material()
{
	constexpr int TRAINING_MATERIAL = 5; // goods subtype
	const auto isTrainingMaterial = [](int id) {
		const GoodsRow *goods = the<GoodsCfg>().get(id);
		return goods && goods->type == GoodType::eMountGoods && goods->subtype == TRAINING_MATERIAL;
	};
	if(isAnyInBag(isTrainingMaterial))
		return true;

	// Without training material, an upgrade can still give the mark. The mount must have reached
	// the training limit of its level, and the bag must hold enough of the first required goods:
	// if 10 are needed, 9 give false and 10 give true.
	const auto &mount = the<MountController>().getMountInfo();
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(mount.level);
	if(!upgrade || upgrade->required_goods.empty() || mount.train_lv < upgrade->train_lv_limit)
		return false;
	const GoodsNum &requiredGoods = upgrade->required_goods.front();
	return the<PackController>().get_good_num_by_base_good_id(requiredGoods.goods_id) >= requiredGoods.num;
}
