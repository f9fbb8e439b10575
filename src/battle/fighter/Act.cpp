/*
 * Starts an act's animation and reports its end, times animations by their length, and moves an
 * object step by step towards a point.
 */
#include "battle/fighter/Act.h"
#include "battle/fighter/Obj.h"
#include <utility>

void Act::start(Obj &obj)
{
	if(!movement.empty() && obj.checkAnimation(movement))
		obj.runAnimation(movement);
}

void Act::reportEnd(Ended how)
{
	// The callback is cleared before it runs, so a second report, even one made from inside the
	// callback, does nothing.
	if(const auto call = std::exchange(onEnded, nullptr))
		call(how);
}

void Playback::start(Obj &obj, const std::string &newMovement)
{
	movement = newMovement;
	passed = 0;
	if(obj.checkAnimation(movement))
		obj.runAnimation(movement);
}

bool Playback::step(const Obj &obj, double dt)
{
	constexpr double TOLERANCE = 1e-6; // for rounding errors
	if(!obj.isResLoaded())
		return false;
	passed += dt * obj.getBoneAnimationSpeedScale();
	return passed >= obj.movementSeconds(movement) - TOLERANCE;
}

void Slide::setDestination(Vec2 newDestination, double newSpeed)
{
	if(newSpeed <= 0)
		return;
	destination = newDestination;
	speed = newSpeed;
	lastPosition.reset();
}

void Slide::step(Obj &obj, double dt)
{
	if(!destination)
		return;
	const Vec2 from = lastPosition.value_or(obj.position()), distance = *destination - from;
	const float length = distance.length(), step = dt * speed;
	// A length of 0 counts as arrival, so the division by `length` below is not reached then.
	const bool arrives = length <= step;
	lastPosition = arrives ? *destination : from + distance * (step / length);
	obj.setPosition(*lastPosition);
	if(arrives)
		destination.reset();
}
