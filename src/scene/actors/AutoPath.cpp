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
	case AutoFindPathType::eNpc: toNpc(goal.npcid); break;
	case AutoFindPathType::ePosition: walk(goal.position); break;
	case AutoFindPathType::eScene: toScene(goal.scene); break;
	}
}

void AutoPath::toNpc(ObjId id)
{
	auto *npc = dynamic_cast<NPC *>(hero.scene()->findObj(id));
	if(!npc)
		return;
	npc->setMainRoleFindingPath(true);
	walk(npc->position());
}

// Ends with its walk, unless that was only the last one's.
void AutoPath::walk(Vec2 to)
{
	mIsFindingPath = true;
	const int itsNumber = ++number;
	hero.walkTo(to, [this, itsNumber](Ended how) {
		if(how != Ended::gone && number == itsNumber)
			mIsFindingPath = false;
	});
}

// Scenes lie in the order of their ids. The portal takes the hero over, and in the next scene his path goes on.
void AutoPath::toScene(int wanted)
{
	const int here = sceneRowOf(the<Game>().getSceneID());
	Obj *way = nullptr;
	for(Obj *portal : hero.scene()->findObjsByType(ObjType::ePortal)) {
		const PortalRow *row = the<PortalCfg>().get(portal->mTpltID);
		const bool leads = row && row->portalType == PortalType::eScenePortal &&
						   (wanted > here ? row->targetSceneID > here : wanted < here && row->targetSceneID < here);
		if(leads)
			way = portal;
	}
	if(!way)
		return;
	// He may have come back to the game right in it. Whom it carries off already doesn't go twice.
	if(auto *portal = dynamic_cast<Portal *>(way); portal && !hero.mIgnoreJs)
		portal->open();
	const int itsNumber = ++number;
	mIsFindingPath = true;
	hero.walkTo(way->position(), [this, itsNumber](Ended how) {
		const bool stopped = how == Ended::broken && !hero.mIgnoreJs; // not by the portal, which carries him off
		if(stopped && number == itsNumber)
			mIsFindingPath = false;
	});
}
