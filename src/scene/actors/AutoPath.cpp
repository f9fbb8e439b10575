#include "scene/actors/AutoPath.h"
#include "battle/fighter/Act.h"
#include "config/tables/PortalCfg.h"
#include "config/tables/SceneCfg.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/NPC.h"
#include "scene/actors/Portal.h"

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
void AutoPath::walk(Vec2 to)
{
	mIsFindingPath = true;
	const int itsNumber = ++number;
	hero.walkTo(to, [this, itsNumber](Ended how) {
		if(how != Ended::gone && number == itsNumber)
			mIsFindingPath = false;
	});
}

// Scenes are connected in the order of their ids. The hero walks to the portal that leads towards the wanted scene, and
// the path continues in the next scene.
void AutoPath::walkToScene(int sceneRow)
{
	const int here = sceneRowId(the<Game>().getSceneID());
	Obj *way = nullptr;
	for(Obj *portal : hero.scene()->findObjsByType(ObjType::ePortal)) {
		const PortalRow *row = the<PortalCfg>().get(portal->mTpltID);
		const bool leads = row && row->portalType == PortalType::eScenePortal &&
						   (sceneRow > here ? row->targetSceneID > here : sceneRow < here && row->targetSceneID < here);
		if(leads)
			way = portal;
	}
	if(!way)
		return;
	// A portal stays closed until the hero has stood outside of it. He may already stand in it when the game starts, so
	// open it, unless it is already carrying him off.
	if(auto *portal = dynamic_cast<Portal *>(way); portal && !hero.mIgnoreJs)
		portal->open();
	const int itsNumber = ++number;
	mIsFindingPath = true;
	hero.walkTo(way->position(), [this, itsNumber](Ended how) {
		// The portal interrupts the walk when it carries the hero off. That doesn't end the path.
		const bool stopped = how == Ended::broken && !hero.mIgnoreJs;
		if(stopped && number == itsNumber)
			mIsFindingPath = false;
	});
}
