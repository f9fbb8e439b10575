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
constexpr int RANKED_MOUNT = 0, LENT_MOUNT = 2; // values of MountRow::special_flag

const MountState &mountInfo()
{
	return the<MountController>().getMountInfo();
}

// Whether the player has the training and the coins for the upgrade. The goods are checked elsewhere.
bool hasTrainingAndCoinsFor(const MountUpgradeRow &upgrade)
{
	return mountInfo().train_lv >= upgrade.train_lv_limit && the<RoleController>().get_coin() >= upgrade.coin;
}
}

bool checkCanTrain()
{
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(mountInfo().level);
	return upgrade && mountInfo().train_lv < upgrade->train_lv_limit;
}

std::string formatTrainingExp(int level, int exp)
{
	const MountTrainRow *training = the<MountCfg>().getMountTrainListByLevel(level);
	const int requiredExp = training ? training->exp_limit : 0;
	const bool isHighestLevel = level > 0 && requiredExp == 0;
	return isHighestLevel ? text("equip.stren_top_lv") : fillPlaceholders("%d/%d", {exp, requiredExp});
}

bool canUpgradeMount()
{
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(mountInfo().level);
	if(!upgrade || upgrade->required_goods.empty())
		return false;
	// This counts pills, whatever goods the table names. Only their number is read from it.
	const int requiredPills = std::max(1, upgrade->required_goods[0].num);
	return countInBag(MOUNT_PILL) >= requiredPills && hasTrainingAndCoinsFor(*upgrade);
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
	if(!worn || !worn->equip_info)
		return false;

	const auto &rules = the<StrengthenCfg>();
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

bool checkAnyCanDo()
{
	return isMountCanTrainOrUpgrade() || checkAnyEquipCanDo();
}

std::vector<const MountRow *> listMounts()
{
	std::vector<const MountRow *> mounts = listRows(the<MountCfg>().getMounts());
	std::erase_if(mounts, [](const MountRow *mount) { return mount->level <= 0; });
	std::ranges::stable_sort(mounts, {}, [](const MountRow *it) { return std::pair(it->special_flag, it->level); });
	return mounts;
}

bool isRankedMount(const MountRow &mount)
{
	return mount.special_flag == RANKED_MOUNT;
}

bool isLentMount(const MountRow &mount)
{
	return mount.special_flag == LENT_MOUNT;
}

const MountRow *findMountOfRankBelow(const MountRow &mount)
{
	for(auto &[id, row] : the<MountCfg>().getMounts())
		if(isRankedMount(row) && row.level == mount.level - 1)
			return &row;
	return nullptr;
}

bool canActivateMount(const MountRow &mount)
{
	if(isLentMount(mount))
		return countInBag(MOUNT_SUMMONS) > 0;

	const MountRow *mountBelow = findMountOfRankBelow(mount);
	if(!mountBelow)
		return false;
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(mountBelow->level);
	if(!upgrade || upgrade->required_goods.empty())
		return false;
	// Unlike canUpgradeMount, this counts the goods that the table names, since MountActiveUI shows them as the price.
	const auto &[goodsId, num] = upgrade->required_goods[0];
	return countInBag(goodsId) >= num && hasTrainingAndCoinsFor(*upgrade);
}
