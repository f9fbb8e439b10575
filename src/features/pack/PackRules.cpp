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
constexpr int STAMINA_GOODS = 851004; // first digits of the ids of stamina items
constexpr int TRAINING_MATERIAL = 5; // goods subtype

template <class Wanted> bool isAnyInBag(Wanted wanted)
{
	auto &goods = the<PackController>().getGoodsList();
	return std::any_of(goods.begin(), goods.end(), [&](auto &entry) { return wanted(entry.second.goods_id); });
}

// Compares the power given by the tables. If it is equal, the item of higher quality is better.
bool isBetter(const GoodsRow &fresh, const DATA_GOODS_BRIEF *worn)
{
	if(!worn)
		return true;
	const int now = get_equip_power(worn->goods_id), then = get_equip_power(fresh.id);
	const GoodsRow *old = the<GoodsCfg>().get(worn->goods_id);
	return then > now || (then == now && old && fresh.color > old->color);
}

bool isRoleEquipMorePowerful(const GoodsRow &goods)
{
	const auto &role = the<RoleController>();
	const int cell = get_equip_cell_by_id(goods.id);
	if(cell < EquipSubtype::eHat || cell > EquipSubtype::eBelt)
		return false;
	if(goods.career && goods.career != role.get_career())
		return false;
	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	if((part && part->open_lv > role.get_lv()) || goods.level > role.get_lv())
		return false;
	return isBetter(goods, the<EquipController>().get_load_equip_by_cell(cell));
}

bool isMountEquipMorePowerful(const GoodsRow &goods)
{
	const int cell = get_equip_cell_by_id(goods.id);
	if(cell < MountEquipSubtype::eFlies || cell > MountEquipSubtype::eArmor)
		return false;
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
	if(!goods || goods->type != GoodType::eGiftBag ||
	   std::to_string(goodsId).starts_with(std::to_string(STAMINA_GOODS)))
		return false;
	const auto &ready = the<PackController>().getReceivablePreferentialGiftBagBaseIds();
	return goods->subtype != PREFERENTIAL_GIFT || std::find(ready.begin(), ready.end(), goodsId) != ready.end();
}

bool isAnythingCanUse()
{
	return isAnyInBag([](int id) { return id == DRAW_BREEZE10_GOODS_ID || isGiftBagCanUse(id); }) ||
		   any_equip_more_powerful();
}

bool any_mount_train_material()
{
	const auto isMaterial = [](int id) {
		const GoodsRow *goods = the<GoodsCfg>().get(id);
		return goods && goods->type == GoodType::eMountGoods && goods->subtype == TRAINING_MATERIAL;
	};
	if(isAnyInBag(isMaterial))
		return true;
	const auto &mount = the<MountController>().getMountInfo();
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(mount.level);
	if(!upgrade || upgrade->required_goods.empty() || mount.train_lv < upgrade->train_lv_limit)
		return false;
	const GoodsNum &need = upgrade->required_goods.front();
	return the<PackController>().get_good_num_by_base_good_id(need.goods_id) >= need.num;
}
