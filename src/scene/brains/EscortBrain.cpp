#include "scene/brains/EscortBrain.h"
#include "battle/fighter/Obj.h"
#include "config/tables/PortalCfg.h"
#include "core/Random.h"
#include "scene/Scene.h"

void EscortBrain::think()
{
	constexpr float ARRIVAL_DISTANCE = 7; // at this distance, the exit counts as reached
	constexpr float WAITING_WIDTH = 200; // the NPC waits in a strip of this width at the area's right edge
	if(!mayChooseNextAct())
		return;
	if(const Obj *portal = findExit()) {
		if(self.position().distance(portal->position()) > ARRIVAL_DISTANCE)
			goTo(portal->position());
		return;
	}

	const auto &area = self.subArea ? self.subArea : self.scene()->areas.current;
	if(!area)
		return;
	const float left = std::max(1.f, area->right() - WAITING_WIDTH);
	const Rect waitingPlace{left, area->y, std::max(0.f, area->right() - left), area->height};
	if(!waitingPlace.contains(self.position())) {
		auto &random = the<GameRandom>();
		const float x = left + (waitingPlace.width > 0 ? random.fromOneTo(waitingPlace.width) : 0);
		const float y = area->y + random.fromOneTo(area->height);
		goTo({x, y});
	} else if(mGetHurt)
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
		const bool isForNpcs = row && row->portalType == PortalType::eNPCEscapePortal;
		const bool isWithinReach = scene.areas.isInside(portal->position(), self.subArea);
		return isForNpcs && isWithinReach ? portal : nullptr;
	}
	return nullptr;
}

void EscortBrain::goTo(Vec2 destination)
{
	if(walk(destination, true))
		mAIState = AI_Busy;
}

void EscortBrain::walkToRandomPlace()
{
	const Vec2 destination = self.getRandomDest();
	const auto &areas = self.scene()->areas;
	if(!areas.isInside(destination, areas.current) || !walk(destination)) // false while the escorted person flinches
		return;
	mAIState = AI_Random;
	mGetHurt = false;
}
