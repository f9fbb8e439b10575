/*
 * Wraps a bag view that has two modes, one for composing and one for jade stones. Switching sets
 * the filter, position and height again, so the modes can follow each other in any order.
 * `isComposing` decides what a tap on an item does.
 */
#include "features/equip/EquipBag.h"
#include "ui/TipsManager.h"

EquipBag::EquipBag(Node &place)
	: pack(place.addNew<PackUI>(PackOptions{
		  .columns = 5,
		  .tapItem = [this](auto &item, auto &, ListItem &cell) { onItemTapped(item, cell); },
	  }))
{
	pack.hideTidyButton();
}

void EquipBag::onItemTapped(const DATA_GOODS_BRIEF &item, ListItem &cell)
{
	if(isComposing)
		the<PackController>().prepare_for_compose(&item);
	else
		the<TipsManager>().showTips(TipsType::eStone, item, cell);
}

void EquipBag::showForComposing()
{
	constexpr float HEIGHT = 400;
	isComposing = true;
	pack.setFilterVisible(true);
	pack.setAlternativeFilter(PackFilter::eFilterMountGoods, PackFilter::eFilterEquip);
	// The filter row is visible in this mode, so the player can still change this initial choice.
	pack.onFilterClick(PackFilter::eFilterAll);
	pack.setY(0);
	pack.setViewSize(HEIGHT);
}

void EquipBag::showJadeStones()
{
	constexpr float HEIGHT = 264, Y_BELOW_HOLES = -150;
	isComposing = false;
	pack.setFilterVisible(false);
	pack.onFilterClick(PackFilter::eFilterStone);
	pack.setY(Y_BELOW_HOLES);
	pack.setViewSize(HEIGHT);
}
