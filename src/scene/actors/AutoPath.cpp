#include "scene/actors/AutoPath.h"
#include "battle/fighter/Act.h"
#include "config/tables/PortalCfg.h"
#include "config/tables/SceneCfg.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/NPC.h"
#include "scene/actors/Portal.h"

namespace {
// Scenes are connected in the order of their ids. Returns whether the portal leads from the current scene towards the
// wanted one.
bool leadsTowards(const Obj &portal, int currentSceneRow, int wantedSceneRow)
{
	const PortalRow *row = the<PortalCfg>().get(portal.mTpltID);
	if(!row || row->portalType != PortalType::eScenePortal)
		return false;
	if(wantedSceneRow > currentSceneRow)
		return row->targetSceneID > currentSceneRow;
	return wantedSceneRow < currentSceneRow && row->targetSceneID < currentSceneRow;
}

// A portal blocks the joystick while it carries the hero off.
bool mayBeCarriedByPortal(const MainRole &hero)
{
	return hero.mIgnoreJs;
}
}

void AutoPath::autoFindPath(const PathGoal &goal)
{
	if(!hero.scene())
		return;
	switch(goal.autoFindPathType) {
	case AutoFindPathType::eNpc: walkToNpc(goal.npcid); break;
	case AutoFindPathType::ePosition: walk(goal.position); break;
	case AutoFindPathType::eScene: walkToScene(goal.scene); break;
	}
}

void AutoPath::walkToNpc(ObjId id)
{
	auto *npc = dynamic_cast<NPC *>(hero.scene()->findObj(id));
	if(!npc)
		return;
	npc->setMainRoleFindingPath(true);
	walk(npc->position());
}

// The path ends when the hero ends his walk. If a new path has begun meanwhile, the end of the old walk is ignored.
void AutoPath::walk(Vec2 destination)
{
	mIsFindingPath = true;
	currentPathNumber++;
	hero.walkTo(destination, [this, pathNumber = currentPathNumber](Ended how) {
		if(how != Ended::gone && pathNumber == currentPathNumber)
			mIsFindingPath = false;
	});
}

// The hero walks to the portal that leads towards the wanted scene, and the path continues in the next scene.
void AutoPath::walkToScene(int sceneRow)
{
	const int currentSceneRow = sceneRowId(the<Game>().getSceneID());
	Obj *portalObj = nullptr;
	for(Obj *obj : hero.scene()->findObjsByType(ObjType::ePortal))
		if(leadsTowards(*obj, currentSceneRow, sceneRow))
			portalObj = obj;
	if(!portalObj)
		return;

	// A portal stays closed until the hero has stood outside of it. He may already stand in it when the game starts, so
	// open it, unless it is already carrying him off.
	auto *portal = dynamic_cast<Portal *>(portalObj);
	if(portal && !mayBeCarriedByPortal(hero))
		portal->open();

	mIsFindingPath = true;
	currentPathNumber++;
	hero.walkTo(portalObj->position(), [this, pathNumber = currentPathNumber](Ended how) {
		// The portal interrupts the walk when it carries the hero off. That doesn't end the path.
		const bool wasStopped = how == Ended::broken && !mayBeCarriedByPortal(hero);
		if(wasStopped && pathNumber == currentPathNumber)
			mIsFindingPath = false;
	});
}
