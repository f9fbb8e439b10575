/*
 * Owns the objects of a fight in a map by id and drives them step by step. `step` destroys what
 * has left before, advances the scene's own time, runs the delayed calls that are due, lets active
 * objects act, then takes out the finished ones and revives monsters. Objects enter by
 * `objJoinScene` and leave by `objLeaveScene`, which only parks them in `removedObjs`, so that raw
 * pointers to them last until the next sweep. The queries return such raw pointers, filtered by
 * type, area, camp or state.
 */
#include "scene/Scene.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "battle/skill/Targets.h"
#include "config/tables/SkillCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapView.h"
#include <cmath>
#include <utility>

namespace {
struct IdRange {
	int first, last;
};
constexpr IdRange MONSTER_IDS{10000, 11000}, OTHER_IDS{11001, 20000};

// If two fighters strike at the same moment, the first one interrupts the other. So the order changes from frame to
// frame, in a way that looks random but is the same in every run.
bool stepsInReverse(uint32_t frame)
{
	// The multiplication wraps at 32 bits, and the highest bit of the result decides. Frame 0
	// gives 0, so the order is normal; frame 1 gives 2654435761, which is above 2147483648, so it
	// is reversed; frame 2 wraps to 1013904226 and is normal again.
	return frame * 2654435761u >> 31;
}
}

Scene::Scene()
	: authority(std::make_shared<BattleAuthority>()), lastMonsterId(MONSTER_IDS.first), lastOtherId(OTHER_IDS.first)
{
}

Scene::~Scene()
{
	// Others may share an object and keep it longer than the scene, so its pointer to the scene
	// must not dangle.
	for(auto &[id, obj] : objs)
		obj->currentScene = nullptr;
}

// Counts in scene time, which stands still during a pause. Because the due time is later than
// `time`, a call that schedules itself again with 0 seconds can't keep the loop in `step` running
// for ever.
void Scene::callLater(double seconds, std::function<void()> call)
{
	// In the next frame at the earliest.
	delayed.emplace(std::max(time + seconds, std::nextafter(time, INFINITY)), std::move(call));
}

void Scene::step(double dt)
{
	const Monitored here("Scene::step");
	// Comes before the check for a pause, so removed objects are destroyed even while the fight is
	// paused.
	destroyRemovedObjs();
	if(paused)
		return;

	time += dt;
	// Each call is taken out of the container before it runs, so it may itself add calls or clear
	// the scene.
	while(!delayed.empty() && delayed.begin()->first <= time)
		callSafely(delayed.extract(delayed.begin()).mapped());

	std::vector<std::shared_ptr<Obj>> currentObjs; // a copy, since objects may join or leave meanwhile
	for(auto &[id, obj] : objs)
		currentObjs.push_back(obj);
	if(stepsInReverse(frames))
		std::reverse(currentObjs.begin(), currentObjs.end());
	frames++;

	for(auto &obj : currentObjs) {
		// An object's action may pause the fight, and then the others must not act any more.
		if(paused)
			break;
		// An object that acted earlier in this loop may have made this one leave. The copied
		// pointer keeps it alive, but it must not act.
		if(obj->scene() != this || isInactive(*obj))
			continue;
		obj->step(dt);
		obj->think(dt);
	}
	for(auto &obj : currentObjs)
		if(obj->scene() == this && obj->isPendingRemove())
			objLeaveScene(*obj);

	if(!playsStory && the<MapView>().getMapMode() == MapMode::eNormal)
		reviveMonsters();
}

// Monsters in other areas don't act, except those that can be revived.
bool Scene::isInactive(const Obj &obj) const
{
	if(obj.getType() != ObjType::eMonster || playsStory || awakeEverywhere)
		return false;
	const bool isInOtherArea = obj.actArea && areas.current && *obj.actArea != *areas.current;
	if(!isInOtherArea)
		return false;
	const auto *monster = dynamic_cast<const Monster *>(&obj);
	// A dead monster that waits for its revival counts as inactive in another area. This is how
	// `reviveMonsters` recognizes the ones to remove.
	const bool canBeRevived = monster && monster->isReviveMon() && !monster->isPendingRevive();
	return !canBeRevived;
}

// The monsters of a group are revived together. Dead monsters in an area that the fight has left are removed.
void Scene::reviveMonsters()
{
	std::vector<Monster *> deadMonsters;
	std::set<int> waitingGroups; // groups in which a monster can't be revived yet
	for(Monster *monster : monstersExceptNonLiving()) {
		if(!monster->isReviveMon())
			continue;
		if(!monster->isRevivable())
			waitingGroups.insert(monster->getReviveGroupID());
		if(monster->isPendingRevive())
			deadMonsters.push_back(monster);
	}

	for(Monster *monster : deadMonsters) {
		if(isInactive(*monster)) {
			objLeaveScene(*monster);
			continue;
		}
		const int group = monster->getReviveGroupID();
		// Group 0 means no group, so such a monster depends only on itself; 0 may be in
		// `waitingGroups` too and is therefore not looked up. In any other group, one monster that
		// isn't ready holds back all the dead ones.
		const bool isReady = group ? !waitingGroups.contains(group) : monster->isRevivable();
		if(isReady)
			monster->revive();
	}
}

ObjId Scene::reserveId(ObjType::Value type)
{
	const bool isMonster = type == ObjType::eMonster;
	const IdRange range = isMonster ? MONSTER_IDS : OTHER_IDS;
	int &lastId = isMonster ? lastMonsterId : lastOtherId;
	// Advances before it tests, so the first monster gets 10001, and 10000 comes up only when the
	// search wraps after 11000. Going on from the last id avoids reusing a freed id soon. The
	// search needs at least one free id in the range.
	do
		lastId = lastId < range.last ? lastId + 1 : range.first;
	while(objs.contains(ObjId(lastId)) || reserved.contains(ObjId(lastId)));
	return *reserved.emplace(lastId).first;
}

void Scene::objJoinScene(std::shared_ptr<Obj> obj)
{
	if(obj->scene())
		return ccwarn("obj %d is in a scene already", obj->getInstID().value());
	// A preloaded object already has the id that was reserved for it, and keeps it.
	if(!obj->getInstID())
		obj->setInstID(reserveId(obj->getType()));
	cclog("obj %d join scene", obj->getInstID().value());
	obj->currentScene = this;
	obj->isLeaving = false;
	insertObj(obj);
	if(show)
		show->onObjJoined(obj);
	else
		obj->loadNow(); // loads the body at once, since a battle host may have no engine that loads it later
}

// The newcomer wins a conflict over an id. If A has 11002 and B is inserted with 11002, B keeps it
// and A moves to a newly reserved id, such as 11003. From then on, a remembered 11002 finds B.
void Scene::insertObj(std::shared_ptr<Obj> obj)
{
	const ObjId id = obj->getInstID();
	const auto previousObj = std::exchange(objs[id], std::move(obj));
	if(!previousObj)
		return;
	previousObj->side.id = reserveId(previousObj->getType());
	objs[previousObj->getInstID()] = previousObj;
}

// `obj` must be in this scene. Its entry is taken out before the id changes, because the map knows
// it by the old id.
void Scene::changeId(Obj &obj, ObjId newId)
{
	const auto node = objs.extract(obj.getInstID());
	obj.side.id = newId;
	insertObj(node.mapped());
}

void Scene::objLeaveScene(Obj &obj)
{
	if(obj.scene() != this)
		return cclog("obj %d not found", obj.getInstID().value());

	cclog("obj %d leave scene", obj.getInstID().value());
	// `removedObjs` takes over the ownership first, so `obj` stays valid for the rest of this
	// method and for the caller. Its id becomes free at once.
	removedObjs.push_back(objs.extract(obj.getInstID()).mapped());
	reserved.erase(obj.getInstID());
	obj.currentScene = nullptr;
	obj.onLeaveScene();
	obj.remove();
}

void Scene::destroyRemovedObjs()
{
	const Monitored here("Scene::sweep");
	// The list is swapped out before its objects are destroyed, so a destructor that makes another
	// object leave doesn't alter the list in the middle of its destruction.
	std::exchange(removedObjs, {});
}

void Scene::clear()
{
	frames = 0;
	delayed.clear();
	reserved.clear();
	lastMonsterId = MONSTER_IDS.first; // the monsters of the next map get the same range of ids
	// Fetches the first object anew each time, since `onLeaveScene` may change the map and
	// invalidate an iterator.
	while(!objs.empty())
		objLeaveScene(*objs.begin()->second);
}

MainRole *Scene::hero() const
{
	const auto heroes = findObjsByType(ObjType::eMainRole);
	return heroes.empty() ? nullptr : dynamic_cast<MainRole *>(heroes.front());
}

Obj *Scene::findObj(ObjId id) const
{
	const auto it = objs.find(id);
	return it == objs.end() ? nullptr : it->second.get();
}

std::vector<Obj *> Scene::getObjs() const
{
	std::vector<Obj *> list;
	for(auto &[id, obj] : objs)
		list.push_back(obj.get());
	return list;
}

std::vector<Obj *> Scene::findObjsByType(ObjType::Value type) const
{
	std::vector<Obj *> list = getObjs();
	std::erase_if(list, [&](Obj *obj) { return obj->getType() != type; });
	return list;
}

// Bullets of other camps don't count as enemies, since they can't be attacked.
std::vector<Obj *> Scene::enemiesOf(const Obj &fighter) const
{
	std::vector<Obj *> list = getObjs();
	std::erase_if(list, [&](Obj *obj) {
		return obj->getType() == ObjType::eFlyEffect || obj->isDeadFightingObj() || !obj->visible() ||
			   !isEnemy(fighter.side, obj->side) || !areas.isInside(obj->position(), areas.current);
	});
	return list;
}

std::vector<Obj *> Scene::getAreaObjsByType(ObjType::Value type) const
{
	std::vector<Obj *> list = findObjsByType(type);
	std::erase_if(list, [&](Obj *obj) { return !areas.isInside(obj->position(), areas.current); });
	return list;
}

std::vector<Monster *> Scene::monsters() const
{
	std::vector<Monster *> list;
	for(auto &[id, obj] : objs) {
		auto *monster = dynamic_cast<Monster *>(obj.get());
		if(monster && monster->getType() == ObjType::eMonster)
			list.push_back(monster);
	}
	return list;
}

std::vector<Monster *> Scene::monstersExceptNonLiving() const
{
	auto list = monsters();
	std::erase_if(list, [](Monster *it) { return it->isLifeless(); });
	return list;
}

// Tells which monsters still have to be beaten in the current area. `lastHitOnMonster` takes an
// empty result as a sign that the wave is over.
std::vector<Monster *> Scene::getAreaMonsters(bool onlyLiving) const
{
	auto list = monstersExceptNonLiving();
	std::erase_if(list, [&](Monster *monster) {
		if(onlyLiving && monster->attr.hp <= 0)
			return true;
		// If monsters that come back counted, the area might never become empty.
		if(monster->isReviveMon() || monster->isFrozen() || monster->isPendingRemove())
			return true;
		// Without a current area, there is no place to compare, so the monsters that passed the
		// checks above all count.
		if(!areas.current)
			return false;

		const bool belongsToOtherArea = monster->actArea && *monster->actArea != *areas.current;
		const bool jumpsIn = monster->isAIPaused(); // the monster waits above the area before it jumps in
		const float y = monster->position().y;
		// Only the height is compared, so a monster beyond the left or right edge still counts. In
		// an area from y = 100 to 400, one at y = 450 doesn't count, unless it is about to jump
		// in.
		const bool isOutside = !jumpsIn && (y < areas.current->y || y > areas.current->top());
		return belongsToOtherArea || isOutside;
	});
	return list;
}

void Scene::startMonAI()
{
	// If the battle is decided elsewhere, the brains here stay untouched.
	if(authority->isBattleDecidedHere())
		for(Monster *it : monsters())
			if(it->isFighting)
				it->brain->start();
}

void Scene::stopMonAI()
{
	if(authority->isBattleDecidedHere())
		for(Monster *it : monsters())
			if(it->isFighting)
				it->brain->stop();
}

void Scene::freezeAllMons(bool onlyRevive)
{
	for(Monster *it : monstersExceptNonLiving())
		if(!onlyRevive || it->isReviveMon())
			it->freeze();
}

void Scene::clearAllReviveMons(float fromX)
{
	for(Monster *monster : monstersExceptNonLiving()) {
		if(!monster->isReviveMon())
			continue;
		// Monsters run away from `fromX`: with 300, one at x = 500 turns right, and one at 100 or
		// exactly 300 turns left.
		if(fromX < monster->position().x)
			monster->turnRight();
		else
			monster->turnLeft();
		monster->rushOut();
	}
}

std::vector<Obj *> Scene::getAttackObjsByArea(const Obj &attacker, const Rect &rect, TargetFilters filters) const
{
	std::vector<Obj *> hitObjs;
	if(playsStory)
		return hitObjs;
	for(auto &[id, obj] : objs) {
		// If both have a sub-area, the target must stand in the attacker's. Otherwise the current
		// area of the fight is the limit.
		const auto &area = obj->subArea && attacker.subArea ? attacker.subArea : areas.current;
		if(obj->visible() && areas.isInside(obj->position(), area) && checkTargetFilter(attacker, *obj, filters) &&
		   rect.intersects(obj->calcBeAtkRect()))
			hitObjs.push_back(obj.get());
	}
	return hitObjs;
}
