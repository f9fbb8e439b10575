/*
 * Shows the intro of the first material that the weapon's first star requires, and the places to
 * get it. If that star has no row or requires no goods, just the title's visibility is set.
 */
#include "features/sacredweapon/SacredWeaponAdviceUI.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "engine/Controls.h"
#include "features/dungeon/BarrierPath.h"
#include "features/equip/MaterialSources.h"

void SacredWeaponAdviceUI::initUI()
{
	constexpr int FIRST_STAR = 1;
	node("nodeTitle").setVisible(titled);
	const SacredWeaponStarRow *row = the<SacredWeaponCfg>().get_base_star(weapon, FIRST_STAR);
	if(!row || row->required_goods.empty())
		return;
	const int material = row->required_goods[0].goods_id;
	if(const GoodsRow *goods = the<GoodsCfg>().get(material))
		node<Label>("ttfIntro").setText(goods->intro);
	showMaterialSources(node("nodeMaterial"), material, {.openBarrier = findPathToBarrier});
}
