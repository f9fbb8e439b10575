#include "battle/fighter/Riding.h"
#include "battle/fighter/Acts.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include "scene/actors/Mount.h"
#include <utility>

namespace {
constexpr const char *SEAT = "seat";

// Whether the pictures of both figures face the same way.
bool haveSameArtDirection(const Obj &one, const Obj &other)
{
	return (one.mRes.mOrient > 0) == (other.mRes.mOrient > 0);
}

void setMirrored(Armature &body, bool isMirrored)
{
	body.setScale(std::copysign(body.scaleX(), isMirrored ? -1 : 1), body.scaleY());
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

	const bool facedLeft = rider.isGraphFaceLeft();
	currentMount = std::exchange(pending, nullptr);
	attachBodies();
	setFacing(facedLeft);
	resumeWalk();
	cclog("on Mount success");
	the<Event>().Trigger(ON_MOUNT_SUCCESS, *currentMount);
	return true;
}

void Riding::attachBodies()
{
	Armature *riderBody = rider.getArmature(), *mountBody = currentMount->getArmature();
	if(!mountBody)
		return;
	mountBody->moveInto(rider);
	if(!riderBody || !mountBody->hasBone(SEAT))
		return ccwarn("no seat in mount");

	setMirrored(*riderBody, !haveSameArtDirection(rider, *currentMount));
	riderBody->setY(0);
	mountBody->attachNode(SEAT, riderBody->shared_from_this());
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
	const WalkPlan plan = walk ? walk->remainingPlan() : WalkPlan();
	if(plan.destination)
		rider.walkTo(*plan.destination, std::exchange(walk->onEnded, nullptr), plan.mayLeaveArea, plan.speedFactor);
	else if(plan.isReported)
		rider.startWalk(plan);
	else
		rider.interruptAndStand();
}

std::shared_ptr<Mount> Riding::offMount()
{
	// A mount that is still loading could stay in the scene alone, since its body may load before the rider's.
	if(const auto loadingMount = std::exchange(pending, nullptr))
		loadingMount->removeSelf();
	const auto oldMount = std::exchange(currentMount, nullptr);
	if(!oldMount)
		return nullptr;

	Armature *riderBody = rider.getArmature(), *mountBody = oldMount->getArmature();
	const bool facedLeft = (oldMount->mRes.mOrient > 0) == rider.isFlipx();
	if(riderBody && riderBody->parent() != &rider) {
		riderBody->moveInto(rider);
		mountBody->removeFirstDisplay(SEAT);
		setMirrored(*riderBody, false);
	}
	if(mountBody)
		mountBody->moveInto(*oldMount);

	setFacing(facedLeft);
	oldMount->onRiderDismounted(rider);
	rider.setCurrentFloatingHeight(0);
	rider.nameNode().setY(rider.getResourceHeight());
	rider.interruptAndStand();
	return oldMount;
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
