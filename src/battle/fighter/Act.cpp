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
	if(const auto call = std::exchange(onEnded, nullptr))
		call(how);
}

void Playback::start(Obj &obj, const std::string &which)
{
	movement = which;
	passed = 0;
	if(obj.checkAnimation(movement))
		obj.runAnimation(movement);
}

bool Playback::step(const Obj &obj, double dt)
{
	if(!obj.isResLoaded())
		return false;
	passed += dt * obj.getBoneAnimationSpeedScale();
	constexpr double CLOSE = 1e-6;
	return passed >= obj.movementSeconds(movement) - CLOSE;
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
	const Vec2 from = lastPosition.value_or(obj.position()), way = *destination - from;
	const float length = way.length(), step = dt * speed;
	lastPosition = length <= step ? *destination : from + way * (step / length);
	obj.setPosition(*lastPosition);
	if(length <= step)
		destination.reset();
}
