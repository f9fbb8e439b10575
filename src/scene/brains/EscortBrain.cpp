#include "scene/brains/EscortBrain.h"
#include "battle/fighter/Obj.h"
#include "config/tables/PortalCfg.h"
#include "core/Random.h"
#include "scene/Scene.h"

namespace {
constexpr float WAITS_WITHIN = 200; // distance from the area's right edge
constexpr float EXIT_REACHED_WITHIN = 7;
}

void EscortBrain::think()
{
	if(!mayChooseNextAct())
		return;
	if(const Obj *portal = findExit()) {
		if(self.position().distance(portal->position()) > EXIT_REACHED_WITHIN)
			goTo(portal->position());
		return;
	}
	const auto &area = self.subArea ? self.subArea : self.scene()->areas.current;
	if(!area)
		return;
	const float left = std::max(1.f, area->right() - WAITS_WITHIN), width = std::max(0.f, area->right() - left);
	if(!Rect{left, area->y, width, area->height}.contains(self.position()))
		return goTo({left + (width > 0 ? the<GameRandom>().fromOneTo(width) : 0),
					 area->y + the<GameRandom>().fromOneTo(area->height)});
	if(mGetHurt)
		walkToRandomPlace();
}

// The first portal in the current area, if it is meant for escorted NPCs and within reach.
const Obj *EscortBrain::findExit() const
{
	const Scene &scene = *self.scene();
	for(const Obj *portal : scene.findObjsByType(ObjType::ePortal)) {
		if(!scene.areas.isInside(portal->position(), scene.areas.current))
			continue;
		const PortalRow *row = the<PortalCfg>().get(portal->mTpltID);
		const bool his = row && row->portalType == PortalType::eNPCEscapePortal;
		return his && scene.areas.isInside(portal->position(), self.subArea) ? portal : nullptr;
	}
	return nullptr;
}

void EscortBrain::goTo(Vec2 to)
{
	if(walk(to, true))
		mAIState = AI_Busy;
}

void EscortBrain::walkToRandomPlace()
{
	const Vec2 to = self.getRandomDest();
	const auto &areas = self.scene()->areas;
	if(!areas.isInside(to, areas.current) || !walk(to)) // the NPC can't walk while he still flinches
		return;
	mAIState = AI_Random;
	mGetHurt = false;
}
