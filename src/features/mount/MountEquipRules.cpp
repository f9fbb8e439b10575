/*
 * Answers yes-or-no questions from the current bag, worn pieces, cost tables and coins. Nothing is
 * cached, so callers have to ask again after a change. The checks for a single part do the work,
 * and the "any" checks run them over the four parts, stopping at the first success.
 */
#include "features/mount/MountEquipRules.h"
#include "config/tables/StrengthenCfg.h"
#include "core/Enums.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/mount/MountController.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"

namespace {
constexpr int EQUIP_PARTS[] = {MountEquipSubtype::eFlies, MountEquipSubtype::eSaddle, MountEquipSubtype::eStirrup,
							   MountEquipSubtype::eArmor};
}

bool checkMountEquipBagIsFull()
{
	const MountBag &bag = the<MountController>().getMountEquipGoodsInfo();
	// Without the first test, an unknown bag (0 goods, 0 cells) would count as full.
	return bag.mount_cell_num > 0 && int(bag.goods.size()) >= bag.mount_cell_num;
}

bool checkEquipPartCanbeStrengthen(int part)
{
	const DATA_GOODS_BRIEF *worn = the<EquipController>().getMountEquipPartInfoByPart(part);
	if(!worn || !worn->equip_info)
		return false;

	const auto &rules = the<StrengthenCfg>();
	// A piece at step 4 can go on only if the table has a row for step 5.
	const bool hasNextStep = rules.getMountEquipStrengthenCfgByStep(worn->equip_info->strengthen_step + 1);
	const MountEquipCostRow *cost = rules.getMountEquipStrengthenCostCfg(worn->goods_id);
	if(!hasNextStep || !cost)
		return false;

	const auto hasEnough = [](auto &material) { return countInBag(material.goods_id) >= material.num; };
	return the<RoleController>().get_coin() >= cost->consume_coin &&
		   std::ranges::all_of(cost->consume_material, hasEnough);
}

bool checkAnyEquipPartCanbeStrengthen()
{
	return std::any_of(std::begin(EQUIP_PARTS), std::end(EQUIP_PARTS), checkEquipPartCanbeStrengthen);
}

bool checkEquipPartCanbeEquipped(int part)
{
	const auto &goodsByCell = the<MountController>().getMountEquipGoodsInfo().goods;
	return std::ranges::any_of(goodsByCell, [&](auto &entry) {
		const int goodsId = entry.second.goods_id;
		// The part is compared first, so pieces for other parts never reach the power comparison.
		return get_equip_cell_by_id(goodsId) == part && isEquipMorePowerful(goodsId);
	});
}

bool checkAnyEquipPartCanbeEquipped()
{
	return std::any_of(std::begin(EQUIP_PARTS), std::end(EQUIP_PARTS), checkEquipPartCanbeEquipped);
}

bool checkAnyEquipCanDo()
{
	return checkAnyEquipPartCanbeEquipped() || checkAnyEquipPartCanbeStrengthen();
}
