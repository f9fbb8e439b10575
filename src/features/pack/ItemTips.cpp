#include "config/tables/GoodsCfg.h"
#include "features/pack/PackRules.h"
#include "features/pack/PackUI.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"

namespace {
constexpr int MATERIAL_DIGIT = 10000; // place value of the fourth digit in a goods id, which has eight digits

TipsType::Value getTipsType(const GoodsRow &goods)
{
	switch(goods.type) {
	case GoodType::eEquip: return TipsType::eEquip;
	case GoodType::eStone: return TipsType::eStone;
	case GoodType::eMountGoods:
	case GoodType::eEquipFragment: return TipsType::eMaterial;
	case GoodType::eSacredWeaponGoods:
		return goods.id / MATERIAL_DIGIT % 10 == 1 ? TipsType::eGoodsGeneral : TipsType::eMaterial;
	default: return TipsType::eGoodsGeneral;
	}
}
}

void showItemTips(const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell)
{
	if(goods.type == GoodType::eGiftBag && goods.subtype == PREFERENTIAL_GIFT) {
		the<Screens>().show("PreferentialGiftBagUI", {goods.id});
		return;
	}
	the<TipsManager>().showTips(getTipsType(goods), item, cell);
}
