#include "scene/actors/Portal.h"
#include "battle/show/ArmCache.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/PortalCfg.h"
#include "engine/Action.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "scene/BattleCourse.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"

namespace {
constexpr int ENTERING = 304; // id of the effect around the hero while he enters
constexpr float OVER_FEET = 60;
// Seconds: step into the portal, pause after the effect, longest wait for the next scene.
constexpr double STEP_IN = 0.2, AFTER_EFFECT = 0.1, WAIT_AT_MOST = 5;
}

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
	box.y -= box.height / 2;
	return box;
}

void Portal::step(double dt)
{
	MainRole *hero = scene() ? scene()->hero() : nullptr;
	if(!visible()) {
		const bool byLevel =
			getPortalType() == PortalType::eScenePortal || getPortalType() == PortalType::eBarrierPortal;
		// The hero may have reached the required level.
		return setVisible(byLevel && the<RoleController>().get_lv() >= row->isShow);
	}
	Obj::step(dt);
	if(!hero || !row)
		return;
	if(row->portalType == PortalType::eNPCEscapePortal)
		return letEscortedNpcsFlee(*hero);
	if(!isPointPickPortal(hero->position()))
		closed = closed && row->portalType == PortalType::eDungeonPortal;
	else if(!closed)
		enterPortal(*hero);
}

void Portal::letEscortedNpcsFlee(MainRole &hero)
{
	for(auto &follower : std::vector(hero.followers->getFollowers()))
		if(follower->getType() == ObjType::eEscapeNPC && isPointPickPortal(follower->position()) &&
		   mNPCEscaped.insert(follower->getInstID()).second)
			the<BattleCourse>().NPCEscape(mNPCEscapeAndWin, follower.get());
}

void Portal::enterPortal(MainRole &hero)
{
	closed = true;
	the<ScreenLock>().lockScreen();
	hero.mIgnoreJs = true;
	hero.stand();
	hero.run(sequence(moveTo(STEP_IN, position()), call([&hero] {
						  const auto effect = SceneEffect::create(ENTERING, {.movement = "stand"});
						  effect->setPosition(0, OVER_FEET);
						  hero.add(effect);
					  })));
	callLater(STEP_IN + resourceMovementSeconds(ENTERING, "stand") + AFTER_EFFECT, [this] { transportHero(); });
}

// Looks the hero up again, since he may have changed his body meanwhile.
void Portal::transportHero()
{
	the<ScreenLock>().unlockScreen();
	MainRole *hero = scene()->hero();
	if(!hero)
		return;
	hero->mIgnoreJs = hero->getOriginalBody().mIgnoreJs = false;
	switch(row->portalType) {
	case PortalType::eScenePortal:
		the<SacredWeaponController>().erase_return_info();
		the<ScreenLock>().showLoadingEffect(WAIT_AT_MOST);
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
