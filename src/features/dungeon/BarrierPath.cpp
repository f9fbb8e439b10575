/*
 * Leads the hero from a town to a barrier and picks the way by the type of the barrier's chapter.
 * An elite barrier opens a screen, while a single one is stored as the target of the chapter map
 * before the hero walks to a portal. findPathToBarrier() makes a stricter check and then hands
 * over to leadPlayerToBarrier(), which tests for the town again because it can also be called
 * directly.
 */
#include "features/dungeon/BarrierPath.h"
#include "config/tables/SceneCfg.h"
#include "core/Log.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/task/TaskController.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Portal.h"

namespace {
// Returns the last portal to the barriers, or null if this town has none.
const Portal *openBarrierPortals()
{
	const Portal *lastPortal = nullptr;
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::ePortal)) {
		auto *portal = static_cast<Portal *>(obj);
		if(portal->getPortalType() == PortalType::eBarrierPortal) {
			// Every barrier portal is opened, though the hero only walks to the last one found.
			portal->open();
			lastPortal = portal;
		}
	}
	return lastPortal;
}

void walkToPortal(MainRole &hero)
{
	const Portal *portal = openBarrierPortals();
	if(!portal)
		return cclog("this town has no portal to the barriers");
	hero.path.autoFindPath({.autoFindPathType = AutoFindPathType::ePosition,
							.scene = sceneRowId(the<Game>().getSceneID()),
							.position = portal->position()});
}
}

void findPathToBarrier(int barrier)
{
	// getBarrierInfo() is null until the server has reported the barrier, so a barrier known only
	// from the tables is refused here, while leadPlayerToBarrier() accepts it.
	if(!the<Game>().isTown() || !the<Campaign>().getBarrierInfo(barrier))
		return ccerr("can't lead the player to barrier %d: unknown barrier, or not in a town", barrier);
	the<TaskController>().set_finding_sweep_task_state(false);
	leadPlayerToBarrier(barrier);
}

void leadPlayerToBarrier(int barrier)
{
	const int dungeonType = Campaign::getDungeonType(barrier);
	MainRole *hero = the<Game>().getMainRole();
	if(!the<Game>().isTown() || !hero || !dungeonType)
		return ccerr("can't lead the player to barrier %d: unknown barrier, or not in a town", barrier);

	switch(dungeonType) {
	case DungeonType::eElite: the<Screens>().show("EliteDungeonUI", {.number = barrier}); return;
	case DungeonType::eSingle:
		DungeonEntryUI::setTargetBarrier(barrier);
		walkToPortal(*hero);
		return;
	default: ccerr("can't lead the player to barrier %d in a chapter of type %d", barrier, dungeonType);
	}
}
