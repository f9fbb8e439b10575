/*
 * Opens the right information for an item: gift bags of the preferential subtype get a screen of
 * their own, and other goods get tips whose type follows from their row in the goods table.
 */
#include "config/tables/GoodsCfg.h"
#include "features/pack/PackRules.h"
#include "features/pack/PackUI.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"

namespace {
// Goods for sacred weapons are whole weapons, or else spirits and materials. The fourth digit of their ids tells which.
bool isSacredWeapon(int goodsId)
{
	// For the id 12310042, dividing by 10000 gives 1231, and the last digit 1 marks a weapon.
	// 12320042 gives 2, so it counts as a spirit or material.
	constexpr int WEAPON = 1;
	return goodsId / 10000 % 10 == WEAPON;
}

TipsType::Value getTipsType(const GoodsRow &goods)
{
	switch(goods.type) {
	case GoodType::eEquip: return TipsType::eEquip;
	case GoodType::eStone: return TipsType::eStone;
	case GoodType::eMountGoods:
	case GoodType::eEquipFragment: return TipsType::eMaterial;
	case GoodType::eSacredWeaponGoods: return isSacredWeapon(goods.id) ? TipsType::eGoodsGeneral : TipsType::eMaterial;
	// Types that aren't listed above end up here, so a new type gets general tips until it has its
	// own case.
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
