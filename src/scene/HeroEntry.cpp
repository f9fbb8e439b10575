#include "scene/HeroEntry.h"
#include "battle/show/Marks.h"
#include "config/GameCfg.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/brains/Brain.h"

namespace {
const SceneKind &currentSceneKind()
{
	return sceneKind(the<Game>().getSceneType());
}

// Between the maps of a barrier (campaign level), the hero keeps his attributes.
void resetAttributes(MainRole &hero)
{
	auto &mode = the<SceneFeatures>().getCurrentFeature();
	const SceneKind &kind = currentSceneKind();
	const bool hasValues = hero.attr.hpLim > 0; // false if the player reconnects during a barrier (campaign level)
	if(hasValues && (!kind.resetsHero || mode.keepsHeroAttributes()))
		return;

	hero.buffs.endAll();
	for(MainRole *body : {&hero, &hero.getOriginalBody()}) { // a story may have given the hero another body
		body->calcPlayerProp();
		body->attr.hpLim = body->attr.hpLim * kind.life;
		body->attr.hp = body->attr.hpLim;
	}
	mode.adjustHeroAttributes(hero);
	if(the<GameCfg>().sanity_mode() && the<Game>().getSceneType() == SceneType::stCopy)
		hero.brain->start();
}

void clearTracesOfLastScene(MainRole &hero)
{
	hero.clearAtkInput();
	hero.mIgnoreJs = false;
	hero.mPendingPickItem = {};
	hero.mLastAtkMonInstID = {}; // the monsters of each map have the same range of ids
	hero.setCurrentFloatingHeight(0);
	hero.setVisible(true);
	hero.sayNode().hide();
	hero.sayNode().removeAllExtraChildren();
	hero.attachedData<Marks>().removeAndUnloadEffects();
	hero.invulnerable.clear();
}

void addMountToScene(MainRole &hero)
{
	Mount *mount = hero.riding.mount();
	if(!mount || mount->scene())
		return;
	mount->setShaking(false);
	mount->setPosition(hero.position());
	the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(mount->shared_from_this()));
}

void equipSacredWeapon(MainRole &hero)
{
	const auto weapons = currentSceneKind().sacredWeapons;
	if(weapons == SceneKind::none)
		hero.getOriginalBody().clearSacredWeapon();
	else if(weapons == SceneKind::filled && !the<SceneFeatures>().getCurrentFeature().keepsHeroAttributes())
		hero.getOriginalBody().initSacredWeapon();
}
}

void resetHeroForScene(MainRole &hero, Vec2 position)
{
	resetAttributes(hero);
	hero.turnRight();
	hero.setPosition(position);
	clearTracesOfLastScene(hero);
}

void addHeroToScene(MainRole &hero)
{
	if(!hero.isBodyChanged())
		dress(hero, getHeroEquipment());
	addMountToScene(hero);
	the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(hero.shared_from_this()));
	hero.interruptAndStand();
	if(the<Game>().isBattleControlledByRemote() && !hero.isBodyChanged())
		the<SceneController>().applyReportedHp(hero); // the hero may have lost life before he entered
	equipSacredWeapon(hero);
}
