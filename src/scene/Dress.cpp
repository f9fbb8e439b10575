/*
 * Puts wings, title, jade stones and weapon on a figure, and requests wings and weapon ahead of a
 * scene. All of it passes through a Dress: getHeroEquipment fills one from the hero's data, then
 * either dress applies it to a figure or preloadEquipment requests its armatures. createHeroFigure
 * joins reading and dressing in one call.
 */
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
	const auto *current = body ? dynamic_cast<Armature *>(body->attachedNode(bone)) : nullptr;
	const ResRow *newRow = resId ? the<ResCfg>().get(resId) : nullptr;
	// Compares paths, not ids, so two ids whose rows share one mPath count as the same resource.
	// With resId 0, or without an armature on the bone, this is false: the bone is cleared and,
	// for a nonzero id, filled anew.
	const bool isAlreadyAttached = current && newRow && current->armatureName() == newRow->mPath;
	if(isAlreadyAttached)
		return;

	figure.removeSubResource(bone);
	if(resId)
		figure.addSubResource(resId, bone);
}

void preloadEquipment(ObjMgr &preloads, const Dress &equipment, int career)
{
	if(const WingRow *wings = the<WingCfg>().get(equipment.wing))
		preloads.requestArmCache(wings->res_id);
	if(equipment.weapon > 0) {
		const int resId = the<ShiningWeaponController>().get_weapon_res_id_by_career(equipment.weapon, career);
		const int weaponCount = career == Career::eSword ? 2 : 1;
		preloads.requestArmCache(resId, weaponCount);
	}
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
	const auto &look = the<RoleTpltCfg>().getByCareerGender(player.get_career(), player.get_gender());
	const auto figure = RoleGraph::create(look.res_id);
	dress(*figure, getHeroEquipment(withTitle));
	return figure;
}

void addGroundLight(Node &parent, float scale)
{
	constexpr int LIGHT_EFFECT_ID = 1503;
	constexpr float LIGHT_Y = -10; // a little below the feet
	const auto light = SceneEffect::create(LIGHT_EFFECT_ID, {.removes = false, .movement = "effect2"});
	// Relative to the parent, so the light lies under a figure only if that stands at the parent's
	// origin. The offset stays -10 at every scale.
	light->setPosition(0, LIGHT_Y);
	light->setScale(scale);
	parent.add(light);
}
