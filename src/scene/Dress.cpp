#include "scene/Dress.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/WingCfg.h"
#include "core/Enums.h"
#include "engine/Runtime.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/wing/WingController.h"
#include "scene/ObjMgr.h"

void dress(Graph &figure, const Dress &equipment)
{
	the<WingController>().load_wing(figure, equipment.wing);
	if(equipment.title > 0)
		figure.updateTitle(equipment.title);
	figure.updateJadeStoneSuite(equipment.jadeStones);
	the<ShiningWeaponController>().load_weapon(figure, equipment.weapon);
}

void attachResource(Graph &figure, const std::string &bone, int resId)
{
	const Armature *body = figure.getArmature();
	const auto *worn = body ? dynamic_cast<Armature *>(body->attachedNode(bone)) : nullptr;
	const ResRow *wanted = resId ? the<ResCfg>().get(resId) : nullptr;
	if(worn && wanted && worn->armatureName() == wanted->mPath)
		return;
	figure.removeSubResource(bone);
	if(resId)
		figure.addSubResource(resId, bone);
}

void preloadEquipment(ObjMgr &preloads, const Dress &equipment, int career)
{
	if(const WingRow *wings = the<WingCfg>().get(equipment.wing))
		preloads.requestArmCache(wings->res_id);
	if(equipment.weapon > 0)
		preloads.requestArmCache(the<ShiningWeaponController>().get_weapon_res_id_by_career(equipment.weapon, career),
								 career == Career::eSword ? 2 : 1);
}

Dress getHeroEquipment(bool withTitle)
{
	const auto &player = the<RoleController>();
	return {.wing = player.get_wing_id(),
			.title = withTitle ? player.get_title_id() : 0,
			.jadeStones = player.get_jade_stone_suite_id(),
			.weapon = player.get_shining_weapon_id()};
}

std::shared_ptr<RoleGraph> createHeroFigure(bool withTitle)
{
	const auto &player = the<RoleController>();
	const auto figure =
		RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(player.get_career(), player.get_gender()).res_id);
	dress(*figure, getHeroEquipment(withTitle));
	return figure;
}

void addGroundLight(Node &parent, float scale)
{
	constexpr int LIGHT = 1503;
	constexpr float BELOW_FEET = -10;
	const auto light = SceneEffect::create(LIGHT, {.removes = false, .movement = "effect2"});
	light->setPosition(0, BELOW_FEET);
	light->setScale(scale);
	parent.add(light);
}
