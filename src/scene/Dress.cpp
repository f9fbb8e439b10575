#include "scene/Dress.h"
#include "engine/Runtime.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/wing/WingController.h"
#include "scene/actors/Role.h"

void dress(Role &figure, const Dress &what)
{
	the<WingController>().load_wing(figure, what.wing);
	if(what.title > 0)
		figure.updateTitle(what.title);
	figure.updateJadeStoneSuite(what.jadeStones);
	the<ShiningWeaponController>().load_weapon(figure, what.weapon);
}
