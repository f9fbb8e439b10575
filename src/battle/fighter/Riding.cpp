#include "battle/fighter/Riding.h"
#include "battle/fighter/Acts.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include "scene/actors/Mount.h"
#include <utility>

namespace {
constexpr const char *SEAT = "seat";

bool drawnAlike(const Obj &one, const Obj &other)
{
	return (one.mRes.mOrient > 0) == (other.mRes.mOrient > 0);
}

void mirror(Armature &body, bool on)
{
	body.setScale(std::copysign(body.scaleX(), on ? -1 : 1), body.scaleY());
}
}

bool Riding::onMount(std::shared_ptr<Mount> to)
{
	if(!to || under)
		return false;
	to->setRider(rider);
	pending = std::move(to);
	return bodyLoaded();
}

bool Riding::bodyLoaded()
{
	if(!pending || !rider.isResLoaded() || !pending->isResLoaded())
		return false;
	const bool left = rider.isGraphFaceLeft();
	under = std::exchange(pending, nullptr);
	carry();
	face(left);
	goOn();
	cclog("on Mount success");
	the<Event>().Trigger(ON_MOUNT_SUCCESS, *under);
	return true;
}

void Riding::carry()
{
	Armature *body = rider.getArmature(), *animal = under->getArmature();
	if(!animal)
		return;
	animal->moveInto(rider);
	if(!body || !animal->hasBone(SEAT))
		return ccwarn("no seat in mount");
	mirror(*body, !drawnAlike(rider, *under));
	body->setY(0);
	animal->attachNode(SEAT, body->shared_from_this());
	rider.nameNode().setY(rider.getResourceHeight() + under->getResourceHeight());
}

// Restores the direction: a rider drawn facing the other way than his mount would turn round when mounting or
// dismounting.
void Riding::face(bool left)
{
	rider.setOrient(left ? ObjOrientation::eLeft : ObjOrientation::eRight);
}

// Continues a walk that began before the mount had loaded. The joystick reports its direction again by itself.
void Riding::goOn()
{
	auto *walk = rider.actsAs<Walk>();
	const Way way = walk ? walk->rest() : Way();
	if(way.to)
		rider.walkTo(*way.to, std::exchange(walk->ended, nullptr), way.anywhere, way.factor);
	else if(way.told)
		rider.startWalk(way);
	else
		rider.standNow();
}

std::shared_ptr<Mount> Riding::offMount()
{
	if(const auto awaited = std::exchange(pending, nullptr))
		awaited->removeSelf(); // otherwise it could stay in the scene alone, since its body may load before the rider's
	const auto last = std::exchange(under, nullptr);
	if(!last)
		return nullptr;
	Armature *body = rider.getArmature(), *animal = last->getArmature();
	const bool left = (last->mRes.mOrient > 0) == rider.isFlipx();
	if(body && body->parent() != &rider) {
		body->moveInto(rider);
		animal->removeDisplay(SEAT);
		mirror(*body, false);
	}
	if(animal)
		animal->moveInto(*last);
	face(left);
	last->leftBehind(rider);
	rider.setCurrentFloatingHeight(0);
	rider.nameNode().setY(rider.getResourceHeight());
	rider.standNow();
	return last;
}

std::string Riding::movement(const std::string &name) const
{
	return under ? name + under->getMovementSuffix() : name;
}

void Riding::playAlong(const Act &act)
{
	if(!under)
		return;
	for(const char *name : {"stand", "run", "hurt"})
		if(act.movement == movement(name) && under->checkAnimation(name))
			under->runAnimation(name);
}
