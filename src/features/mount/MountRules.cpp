#include "features/mount/MountRules.h"
#include "config/tables/MountCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/mount/MountController.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"

namespace {
constexpr int EQUIP_PARTS[] = {MountEquipSubtype::eFlies, MountEquipSubtype::eSaddle, MountEquipSubtype::eStirrup,
							   MountEquipSubtype::eArmor};

const SCMD16000 &record()
{
	return the<MountController>().getMountInfo();
}
}

bool checkCanTrain()
{
	const MountUpgradeRow *row = the<MountCfg>().getUpgradeInfoByLevel(record().level);
	return row && record().train_lv < row->train_lv_limit;
}

std::string formatTrainingExp(int level, int exp)
{
	const MountTrainRow *row = the<MountCfg>().getMountTrainListByLevel(level);
	const int limit = row ? row->exp_limit : 0;
	return level > 0 && limit == 0 ? text("equip.stren_top_lv") : fillPlaceholders("%d/%d", {exp, limit});
}

bool canUpgradeMount()
{
	const MountUpgradeRow *row = the<MountCfg>().getUpgradeInfoByLevel(record().level);
	return row && !row->required_goods.empty() && record().train_lv >= row->train_lv_limit &&
		   countInBag(MOUNT_PILL) >= std::max(1, row->required_goods[0].num) &&
		   the<RoleController>().get_coin() >= row->coin;
}

bool isMountCanTrainOrUpgrade()
{
	return countInBag(MOUNT_FODDER) > 0 || canUpgradeMount();
}

bool checkMountEquipBagIsFull()
{
	const MountBag &bag = the<MountController>().getMountEquipGoodsInfo();
	return bag.mount_cell_num > 0 && int(bag.goods.size()) >= bag.mount_cell_num;
}

bool checkEquipPartCanbeStrengthen(int part)
{
	const DATA_GOODS_BRIEF *worn = the<EquipController>().getMountEquipPartInfoByPart(part);
	const auto &rules = the<StrengthenCfg>();
	if(!worn || !worn->equip_info || !rules.getMountEquipStrengthenCfgByStep(worn->equip_info->strengthen_step + 1))
		return false;
	const MountEquipCostRow *cost = rules.getMountEquipStrengthenCostCfg(worn->goods_id);
	return cost && the<RoleController>().get_coin() >= cost->consume_coin &&
		   std::all_of(cost->consume_material.begin(), cost->consume_material.end(),
					   [](auto &need) { return countInBag(need.goods_id) >= need.num; });
}

bool checkAnyEquipPartCanbeStrengthen()
{
	return std::any_of(std::begin(EQUIP_PARTS), std::end(EQUIP_PARTS), checkEquipPartCanbeStrengthen);
}

bool checkEquipPartCanbeEquipped(int part)
{
	const auto &goods = the<MountController>().getMountEquipGoodsInfo().goods;
	return std::any_of(goods.begin(), goods.end(), [&](auto &entry) {
		const int id = entry.second.goods_id;
		return get_equip_cell_by_id(id) == part && isEquipMorePowerful(id);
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

bool checkAnyCanDo()
{
	return isMountCanTrainOrUpgrade() || checkAnyEquipCanDo();
}

std::vector<const MountRow *> listMounts()
{
	std::vector<const MountRow *> list = listRows(the<MountCfg>().getMounts());
	std::erase_if(list, [](const MountRow *mount) { return mount->level <= 0; });
	std::ranges::stable_sort(list, {}, [](const MountRow *it) { return std::pair(it->special_flag, it->level); });
	return list;
}

bool isLentMount(const MountRow &mount)
{
	return mount.special_flag == 2;
}

const MountRow *findMountOfRankBelow(const MountRow &mount)
{
	for(auto &[id, row] : the<MountCfg>().getMounts())
		if(row.special_flag == 0 && row.level == mount.level - 1)
			return &row;
	return nullptr;
}

bool canActivateMount(const MountRow &mount)
{
	if(isLentMount(mount))
		return countInBag(MOUNT_SUMMONS) > 0;
	const MountRow *before = findMountOfRankBelow(mount);
	const MountUpgradeRow *row = before ? the<MountCfg>().getUpgradeInfoByLevel(before->level) : nullptr;
	return row && !row->required_goods.empty() && the<RoleController>().get_coin() >= row->coin &&
		   record().train_lv >= row->train_lv_limit &&
		   countInBag(row->required_goods[0].goods_id) >= row->required_goods[0].num;
}
