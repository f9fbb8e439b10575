/*
 * Shows the activated weapon's enlarged figure with an effect on it, and its name as vertical
 * text; a weapon without a row in the table leaves these nodes unfilled.
 */
#include "features/sacredweapon/SacredWeaponActivateSuccessUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SacredWeaponCfg.h"
#include "engine/Controls.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"

void SacredWeaponActivateSuccessUI::initUI()
{
	constexpr int ACTIVATED_EFFECT = 803;
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon);
	if(!row)
		return;
	showWeaponFigure(node("nodeFigure"), *row, 1.5f);
	node("nodeFigure").add(SceneEffect::create(ACTIVATED_EFFECT));
	node<Label>("ttfName").setText(toVerticalText(row->name));
}
