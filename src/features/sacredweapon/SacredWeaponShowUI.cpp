/*
 * Presents a weapon by its goods id, with its figure and a picture of its name, which is hidden if
 * there is none.
 */
#include "features/sacredweapon/SacredWeaponShowUI.h"
#include "features/pack/SpiritArrivals.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"

void SacredWeaponShowUI::initUI()
{
	if(const SacredWeaponRow *weapon = findWeaponByGoods(goodsId))
		showWeaponFigure(node("nodeShow"), *weapon, 1.4f);
	auto &name = node<Sprite>("sprName");
	name.setVisible(name.setFrame("shenbing_" + std::to_string(goodsId) + ".png"));
}
