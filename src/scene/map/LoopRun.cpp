/*
 * Turns the movement of the ground into a lap number and a distance, and creates props and
 * monsters when the distance gets to them. update receives the start of the ground copy at the
 * right screen edge, and takes a jump of that value to the right as a new lap. The monsters are
 * remembered by weak pointers, so that the last lap can stop their AI and the end of the loop can
 * send them away.
 */
#include "scene/map/LoopRun.h"
#include "core/Log.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Mount.h"
#include "scene/brains/Brain.h"

LoopRun::LoopRun(const Loop &loop, const TileMap &lap)
	: loop(loop), lapWidth(lap.size().width), course(lap, loop.laps, loop.endless)
{
}

void LoopRun::update(float groundX)
{
	// While a copy is at the edge, its start falls: 3045, 3030, 3015. When the next copy gets
	// there, the value rises, say to 5000. The first call has no earlier value and begins lap 1.
	const bool isOnNextCopy = !lastGroundX || *lastGroundX < groundX;
	lastGroundX = groundX;
	if(isOnNextCopy)
		startNextLap();
	if(isOver())
		return;

	// With laps of 2000, a right edge at 5500 and a copy that starts at 5000, lap 3 gives 500 + 2
	// * 2000 = 4500.
	distance = the<Scene>().visibleRect.right() - groundX + (curLoopCount - 1) * lapWidth;
	// Props are created up to half a lap before they come into view, monsters when the edge gets
	// to their place.
	while(const auto entry = course.takeNextObj(distance + lapWidth / 2))
		createLoopObj(*entry);
	while(const auto entry = course.takeNextMonster(distance))
		createLoopMonster(*entry);
}

void LoopRun::startNextLap()
{
	curLoopCount++;
	cclog("curLoopCount:%d", curLoopCount);
	// Props are taken half a lap ahead, so the next lap must be there early. With laps = 3, lap 3
	// adds lap 4, and lap 4 adds lap 5.
	if(loop.endless && curLoopCount >= loop.laps)
		course.addRepeatedLap(curLoopCount + 1);

	const bool isLastLap = !loop.endless && curLoopCount == loop.laps;
	if(isLastLap)
		stopAllLoopMonstersAI();
}

int LoopRun::getCurrentPercent() const
{
	// With 4 laps of 2000 and a distance of 3000, this is 37.5, cut to 37. The distance no longer
	// changes once the loop is over.
	return distance / (loop.laps * lapWidth) * 100;
}

// ---------------------------------------------------------------- props and monsters

void LoopRun::createLoopObj(const LoopCourse::Entry &entry) const
{
	auto &scene = the<Scene>();
	const auto prop = LoopProp::create(entry.id);
	prop->loadAnimate();
	prop->initSceneConfig(loop.speed, entry.touch);
	// This is the prop's exact place on the ground, no matter in which frame it is created.
	prop->setPosition(scene.visibleRect.right() + entry.x - distance, entry.y);
	scene.objJoinScene(prop);
}

void LoopRun::createLoopMonster(const LoopCourse::Entry &entry)
{
	constexpr float DISTANCE_FROM_SCREEN = 200;
	const auto monster = std::dynamic_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, entry.id));
	if(!monster)
		return ccwarn("can't create loop monster %d", entry.id);

	auto &scene = the<Scene>();
	// Monsters whose area lies left of the hero's come in from the left. If either area is
	// missing, they come from the right.
	const bool comesFromBehind = loop.monsterArea && loop.roleArea && loop.monsterArea->x < loop.roleArea->x;
	if(comesFromBehind)
		monster->setPosition(scene.visibleRect.x - DISTANCE_FROM_SCREEN, entry.y);
	else
		monster->setPosition(scene.visibleRect.right() + DISTANCE_FROM_SCREEN, entry.y);
	monster->mTpltID = entry.id;
	monster->actArea = loop.monsterArea;
	monster->setFixOrient(ObjOrientation::eRight);
	scene.objJoinScene(monster);
	if(monster->brain)
		monster->brain->start();

	if(entry.mountId)
		if(const auto mount = the<ObjMgr>().create(ObjType::eMount, entry.mountId))
			std::static_pointer_cast<Mount>(mount)->joinSceneWithRider(*monster);
	createdMonsters.push_back(monster);
}

std::vector<std::shared_ptr<Monster>> LoopRun::getActiveMonsters() const
{
	std::vector<std::shared_ptr<Monster>> monsters;
	for(auto &createdMonster : createdMonsters) {
		const auto monster = createdMonster.lock();
		// A monster may still exist after it has left the scene; it is skipped like a destroyed
		// one.
		if(monster && monster->scene())
			monsters.push_back(monster);
	}
	return monsters;
}

void LoopRun::stopAllLoopMonstersAI()
{
	for(auto &monster : getActiveMonsters())
		if(monster->brain)
			monster->brain->stop();
}

void LoopRun::removeAllLoopMonsters()
{
	// The returned list shares ownership, so no monster is destroyed while the list is gone
	// through.
	for(auto &monster : getActiveMonsters())
		monster->rushOut();
}
