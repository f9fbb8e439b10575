/*
 * Decides which mounts are listed and what the player can unlock, train or upgrade, from the
 * tables, the mounts' state, the bag and the coins. Unlocking and upgrading share findUpgrade and
 * hasRequirementsFor. The row of a rank holds the price of the rank after it, so the price of rank
 * 5 is in row 4.
 */
#include "features/mount/MountRules.h"
#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipRules.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"

namespace {
constexpr int RANKED_MOUNT = 0, LENT_MOUNT = 2; // values of MountRow::special_flag

const MountState &mountInfo()
{
	return the<MountController>().getMountInfo();
}

// Returns what the rank after this one requires, or null for the highest rank.
const MountUpgradeRow *findUpgrade(int rank)
{
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(rank);
	// The check for empty goods also lets the callers read required_goods[0].
	return upgrade && !upgrade->required_goods.empty() ? upgrade : nullptr;
}

// Whether the player has enough of these goods, training and coins.
bool hasRequirementsFor(const MountUpgradeRow &upgrade, int goodsId)
{
	return countInBag(goodsId) >= upgrade.required_goods[0].num && mountInfo().train_lv >= upgrade.train_lv_limit &&
		   the<RoleController>().get_coin() >= upgrade.coin;
}
}

std::vector<const MountRow *> listMounts()
{
	std::vector<const MountRow *> mounts = listRows(the<MountCfg>().getMounts());
	std::erase_if(mounts, [](const MountRow *mount) { return mount->level <= 0; });
	// Sorts by flag, then by level: (0, 3) comes before (0, 7), and both before (2, 1).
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
	// Lent mounts have no rank to reach; one summons is enough.
	if(isLentMount(mount))
		return countInBag(MOUNT_SUMMONS) > 0;

	// The first mount has none below it and therefore no price, so the result is false.
	const MountRow *mountBelow = findMountOfRankBelow(mount);
	const MountUpgradeRow *upgrade = mountBelow ? findUpgrade(mountBelow->level) : nullptr;
	return upgrade && hasRequirementsFor(*upgrade, upgrade->required_goods[0].goods_id);
}

std::string formatTrainingExp(int level, int exp)
{
	const MountTrainRow *training = the<MountCfg>().getMountTrainListByLevel(level);
	const int requiredExp = training ? training->exp_limit : 0;
	// Above level 0, a limit of 0 or a missing row marks the highest level. Level 0 is exempt and
	// still shows numbers.
	const bool isHighestLevel = level > 0 && requiredExp == 0;
	return isHighestLevel ? text("equip.stren_top_lv") : fillPlaceholders("%d/%d", {exp, requiredExp});
}

bool checkCanTrain()
{
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(mountInfo().level);
	return upgrade && mountInfo().train_lv < upgrade->train_lv_limit;
}

bool canUpgradeMount()
{
	// The price is always in pills, whatever goods the table names, and at least one.
	const MountUpgradeRow *upgrade = findUpgrade(mountInfo().level);
	// Without the count of pills, a table row that asks for 0 of them would pass with none in the
	// bag.
	return upgrade && countInBag(MOUNT_PILL) > 0 && hasRequirementsFor(*upgrade, MOUNT_PILL);
}

bool isMountCanTrainOrUpgrade()
{
	return countInBag(MOUNT_FODDER) > 0 || canUpgradeMount();
}

bool checkAnyCanDo()
{
	return isMountCanTrainOrUpgrade() || checkAnyEquipCanDo();
}
