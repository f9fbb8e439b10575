#include "features/sacredweapon/SacredWeaponShowUI.h"
#include "config/tables/SacredWeaponCfg.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"

void SacredWeaponShowUI::initUI()
{
	const int weapon = 30900 + goodsId % 100; // a weapon and its goods have the same last two digits
	if(const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon))
		showWeaponFigure(node("nodeShow"), *row, 1.4f);
	auto &name = node<Sprite>("sprName");
	name.setVisible(name.setFrame("shenbing_" + std::to_string(goodsId) + ".png"));
}
