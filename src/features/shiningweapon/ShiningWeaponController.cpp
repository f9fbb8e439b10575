#include "features/shiningweapon/ShiningWeaponController.h"
#include "battle/show/Graph.h"
#include "config/tables/RoleTpltCfg.h"

void ShiningWeaponController::load_weapon(Graph &figure, int glow) const
{
	constexpr const char *BONE = "wuqi_effect", *OTHER_HAND = "wuqi2_effect";
	constexpr int OF_A_CAREER = 10000;
	figure.removeSubResource(BONE);
	figure.removeSubResource(OTHER_HAND);
	if(glow <= 0)
		return;
	const int career = the<RoleTpltCfg>().getCareerGenderByResId(figure.mResId).first;
	const int resId = glow + career * OF_A_CAREER;
	figure.addSubResource(resId, BONE);
	if(career == Career::eSword)
		figure.addSubResource(resId, OTHER_HAND);
}
