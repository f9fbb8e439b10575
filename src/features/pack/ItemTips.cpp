#include "config/tables/GoodsCfg.h"
#include "features/pack/PackRules.h"
#include "features/pack/PackUI.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"

namespace {
// The fourth of the eight digits in a goods id tells what kind of sacred goods it is.
bool isSacredMaterial(int goodsId)
{
	constexpr int OTHER_GOODS = 1;
	return goodsId / 10000 % 10 != OTHER_GOODS;
}

TipsType::Value getTipsType(const GoodsRow &goods)
{
	switch(goods.type) {
	case GoodType::eEquip: return TipsType::eEquip;
	case GoodType::eStone: return TipsType::eStone;
	case GoodType::eMountGoods:
	case GoodType::eEquipFragment: return TipsType::eMaterial;
	case GoodType::eSacredWeaponGoods:
		return isSacredMaterial(goods.id) ? TipsType::eMaterial : TipsType::eGoodsGeneral;
	default: return TipsType::eGoodsGeneral;
	}
}
}

void showItemTips(const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell)
{
	const bool opensAfterRecharge = goods.type == GoodType::eGiftBag && goods.subtype == PREFERENTIAL_GIFT;
	if(opensAfterRecharge) {
		the<Screens>().show("PreferentialGiftBagUI", {goods.id});
		return;
	}
	the<TipsManager>().showTips(getTipsType(goods), item, cell);
}
