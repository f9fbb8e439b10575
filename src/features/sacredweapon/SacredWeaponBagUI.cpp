/*
 * Embeds a PackUI without its filter and tidy button, feeds it copies of the goods of one type,
 * and passes its own destruction on to it.
 */
#include "features/sacredweapon/SacredWeaponBagUI.h"
#include "features/pack/PackUI.h"

void SacredWeaponBagUI::initUI()
{
	pack = &node("nodePack").addNew<PackUI>(PackOptions{.columns = 6, .height = 352, .tapItem = showItemTips});
	pack->setFilterVisible(false);
	pack->hideTidyButton();
	pack->setCustomFilter([] {
		std::vector<DATA_GOODS_BRIEF> goods;
		for(auto *item : the<PackController>().getGoodsListByType(GoodType::eSacredWeaponGoods))
			goods.push_back(*item);
		return goods;
	});
}

void SacredWeaponBagUI::destroy(bool)
{
	pack->destroy();
}
