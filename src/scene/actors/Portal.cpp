/*
 * Watches whether the hero or an escorted NPC stands in the portal's box. For the hero, step()
 * calls enterPortal(), which locks the screen and plays the entry, and a delayed transportHero()
 * unlocks it and acts by portal type. The `closed` flag keeps one visit from starting this twice.
 */
#include "scene/actors/Portal.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/PortalCfg.h"
#include "engine/Action.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "scene/AreaFight.h"
#include "scene/BattleCourse.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"

std::shared_ptr<Portal> Portal::create(int id)
{
	return std::make_shared<Portal>(id, the<PortalCfg>().get(id));
}

Portal::Portal(int id, const PortalRow *row) : Obj(row ? row->res_id : id, ObjType::ePortal), row(row)
{
	mTpltID = id;
	closed = getPortalType() != PortalType::eDungeonPortal;
}

int Portal::getPortalType() const
{
	return row ? row->portalType : -1;
}

Rect Portal::getBoundingBox() const
{
	Rect box = Obj::getBoundingBox();
	// With a box at y 100 and a height of 80, the result spans 60 to 140.
	box.y -= box.height / 2;
	return box;
}

void Portal::step(double dt)
{
	if(!visible()) {
		// An unknown id has type -1, so this is false and the null `row` isn't read below.
		const bool dependsOnLevel =
			getPortalType() == PortalType::eScenePortal || getPortalType() == PortalType::eBarrierPortal;
		// The hero may have reached the required level.
		return setVisible(dependsOnLevel && the<RoleController>().get_lv() >= row->isShow);
	}

	MainRole *hero = scene() ? scene()->hero() : nullptr;
	Obj::step(dt);
	if(!hero || !row)
		return;
	if(row->portalType == PortalType::eNPCEscapePortal)
		return letEscortedNpcsFlee(*hero);

	// This type starts open and stays closed after use until open() is called. The others reopen
	// once the hero is outside.
	const bool worksOnlyOnce = row->portalType == PortalType::eDungeonPortal;
	if(isPointPickPortal(hero->position())) {
		if(!closed)
			enterPortal(*hero);
	} else if(!worksOnlyOnce)
		closed = false;
}

void Portal::letEscortedNpcsFlee(MainRole &hero)
{
	// Loops over a copy, so the loop stays valid even if the hero's followers change meanwhile.
	for(auto &follower : std::vector(hero.followers->getFollowers())) {
		if(follower->getType() != ObjType::eEscapeNPC || !isPointPickPortal(follower->position()))
			continue;
		// An NPC can stand in the box for many frames, but insert() succeeds only in the first.
		const bool isFirstTime = mNPCEscaped.insert(follower->getInstID()).second;
		if(isFirstTime)
			the<AreaFight>().NPCEscape(mNPCEscapeAndWin, follower.get());
	}
}

void Portal::enterPortal(MainRole &hero)
{
	constexpr int EFFECT_ID = 304;
	constexpr double MOVE_SECONDS = 0.2, PAUSE_SECONDS = 0.1;
	// Must be set before the delay, since step() keeps finding the hero inside the box.
	closed = true;
	the<ScreenLock>().lockScreen();
	hero.mIgnoreJs = true;
	hero.stand();

	const auto addEffect = [&hero] {
		constexpr float HEIGHT_ABOVE_FEET = 60;
		const auto effect = SceneEffect::create(EFFECT_ID, {.movement = "stand"});
		effect->setPosition(0, HEIGHT_ABOVE_FEET);
		hero.add(effect);
	};
	hero.run(sequence(moveTo(MOVE_SECONDS, position()), call(addEffect)));
	const double effectSeconds = resourceMovementSeconds(EFFECT_ID, "stand");
	// An effect of 1 second gives a delay of 1.3 seconds.
	callLater(MOVE_SECONDS + effectSeconds + PAUSE_SECONDS, [this] { transportHero(); });
}

// Looks the hero up again, since he may have changed his body meanwhile.
void Portal::transportHero()
{
	constexpr double MAX_LOADING_SECONDS = 5;
	// Comes before the null check, or the screen would stay locked when the hero is gone.
	the<ScreenLock>().unlockScreen();
	MainRole *hero = scene()->hero();
	if(!hero)
		return;
	// enterPortal() set the flag on the body he had then, which may not be the present one.
	hero->getOriginalBody().mIgnoreJs = false;
	hero->mIgnoreJs = false;

	switch(row->portalType) {
	case PortalType::eScenePortal:
		the<SacredWeaponController>().erase_return_info();
		the<ScreenLock>().showLoadingEffect(MAX_LOADING_SECONDS);
		return the<SceneController>().enterScene(row->targetSceneID);
	case PortalType::eBarrierPortal:
		hero->path.cancelAutoFindPath();
		the<TaskController>().setCurFindingPathTask(0);
		the<Screens>().show("DungeonEntryUI");
		return;
	case PortalType::eDungeonPortal: return the<BattleCourse>().nextDungeon();
	default: return;
	}
}
