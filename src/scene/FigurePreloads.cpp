/*
 * Collects the resource ids that a scene's fighters need and passes them to ObjMgr, either as
 * armatures or as hit effects. The hero comes first, then shared effects, the ready sign, the
 * assisting general and the mode's own fighters. The scene type and the current mode must be set
 * before, since both decide what is requested.
 */
#include "scene/FigurePreloads.h"
#include "config/tables/MountCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include "features/general/AssistGeneral.h"
#include "features/general/GeneralController.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/SceneController.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"

namespace {
void requestHeroPreloads(const MainRole &hero)
{
	constexpr int ATTACK_EFFECTS = 5; // so many may be visible at the same time
	auto &preloads = the<ObjMgr>();
	if(!the<Game>().isTown() && hero.mRes.mAttackLightID > 0) {
		cclog("preload attackLightId of mainrole resource %d", hero.mResId);
		preloads.requestArmCache(hero.mRes.mAttackLightID, ATTACK_EFFECTS);
	}

	preloadEquipment(preloads, getHeroEquipment(), the<RoleController>().get_career());
	if(const MountRow *mount = the<MountCfg>().getMountById(the<SceneController>().getHeroMountId()))
		preloads.requestArmCache(mount->res_id);
	for(int resId : hero.getSkillTargetEffectsResIdTbl())
		preloads.requestHitEffectPreload(resId);
}
}

void requestFigurePreloads()
{
	auto &preloads = the<ObjMgr>();
	// Without a hero, only his part is skipped.
	if(const MainRole *hero = the<Game>().getMainRole())
		requestHeroPreloads(*hero);
	for(int resId : {MonDeathEffectId, SuperBodyEffectID})
		preloads.requestHitEffectPreload(resId);

	const int sceneType = the<Game>().getSceneType();
	auto &mode = the<SceneFeatures>().getCurrentFeature();
	// Both must agree: the kind of scene has such a sign, and the current mode may still leave it
	// out.
	if(sceneKind(sceneType).readySign && mode.showsReadySign())
		preloads.requestArmCache(ReadyFightEffectId);
	if(const auto *general = the<GeneralController>().get_on_camp_general())
		preloadAssistGeneral(sceneType, *general, preloads);
	mode.preloadFighters(preloads);
}
