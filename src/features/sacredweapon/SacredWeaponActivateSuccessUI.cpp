#include "features/sacredweapon/SacredWeaponActivateSuccessUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SacredWeaponCfg.h"
#include "engine/Controls.h"
#include "features/guide/GuideManager.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"

void SacredWeaponActivateSuccessUI::initUI()
{
	constexpr int WOKEN = 803;
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon);
	if(!row)
		return;
	showFigure(node("nodeFigure"), *row, 1.5f);
	node("nodeFigure").add(SceneEffect::create(WOKEN));
	node<Label>("ttfName").setText(downwards(row->name));
}

std::span<const GuidePoint> SacredWeaponActivateSuccessUI::guidePoints() const
{
	static constexpr GuidePoint POINTS[] = {
		{GuideId::GUIDE_SACRED_WEAPON_1, 5, "btnOk", {188, 60}, "commonnew_tsanniu_Normal.png"}};
	return POINTS;
}

std::span<const GuideReport> SacredWeaponActivateSuccessUI::guideReports() const
{
	static constexpr GuideReport REPORTS[] = {{GuideId::GUIDE_SACRED_WEAPON_1, 4},
											  {GuideId::GUIDE_SACRED_WEAPON_1, 5, GuideReport::GONE}};
	return REPORTS;
}
