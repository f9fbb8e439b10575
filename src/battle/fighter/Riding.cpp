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

bool Riding::onMount(std::shared_ptr<Mount> newMount)
{
	if(!newMount || currentMount)
		return false;
	newMount->setRider(rider);
	pending = std::move(newMount);
	return mountIfBodiesLoaded();
}

bool Riding::mountIfBodiesLoaded()
{
	if(!pending || !rider.isResLoaded() || !pending->isResLoaded())
		return false;
	const bool left = rider.isGraphFaceLeft();
	currentMount = std::exchange(pending, nullptr);
	attachBodies();
	setFacing(left);
	resumeWalk();
	cclog("on Mount success");
	the<Event>().Trigger(ON_MOUNT_SUCCESS, *currentMount);
	return true;
}

void Riding::attachBodies()
{
	Armature *body = rider.getArmature(), *animal = currentMount->getArmature();
	if(!animal)
		return;
	animal->moveInto(rider);
	if(!body || !animal->hasBone(SEAT))
		return ccwarn("no seat in mount");
	mirror(*body, !drawnAlike(rider, *currentMount));
	body->setY(0);
	animal->attachNode(SEAT, body->shared_from_this());
	rider.nameNode().setY(rider.getResourceHeight() + currentMount->getResourceHeight());
}

// Restores the rider's direction after mounting or dismounting. Otherwise he would turn round if his pictures face the
// other way than those of the mount.
void Riding::setFacing(bool left)
{
	rider.setOrient(left ? ObjOrientation::eLeft : ObjOrientation::eRight);
}

// Continues a walk that began before the mount had loaded. A hero steered by the joystick stands for a moment, until
// the joystick reports its direction again.
void Riding::resumeWalk()
{
	auto *walk = rider.currentActAs<Walk>();
	const WalkPlan way = walk ? walk->remainingPlan() : WalkPlan();
	if(way.destination)
		rider.walkTo(*way.destination, std::exchange(walk->onEnded, nullptr), way.mayLeaveArea, way.speedFactor);
	else if(way.isReported)
		rider.startWalk(way);
	else
		rider.interruptAndStand();
}

std::shared_ptr<Mount> Riding::offMount()
{
	if(const auto awaited = std::exchange(pending, nullptr))
		awaited->removeSelf(); // otherwise it could stay in the scene alone, since its body may load before the rider's
	const auto last = std::exchange(currentMount, nullptr);
	if(!last)
		return nullptr;
	Armature *body = rider.getArmature(), *animal = last->getArmature();
	const bool left = (last->mRes.mOrient > 0) == rider.isFlipx();
	if(body && body->parent() != &rider) {
		body->moveInto(rider);
		animal->removeFirstDisplay(SEAT);
		mirror(*body, false);
	}
	if(animal)
		animal->moveInto(*last);
	setFacing(left);
	last->onRiderDismounted(rider);
	rider.setCurrentFloatingHeight(0);
	rider.nameNode().setY(rider.getResourceHeight());
	rider.interruptAndStand();
	return last;
}

std::string Riding::addMountSuffix(const std::string &movement) const
{
	return currentMount ? movement + currentMount->getMovementSuffix() : movement;
}

void Riding::playMountMovement(const Act &riderAct)
{
	if(!currentMount)
		return;
	for(const char *name : {"stand", "run", "hurt"})
		if(riderAct.movement == addMountSuffix(name) && currentMount->checkAnimation(name))
			currentMount->runAnimation(name);
}
