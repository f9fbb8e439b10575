#include "battle/fighter/Act.h"
#include "battle/fighter/Obj.h"
#include <utility>

void Act::start(Obj &obj)
{
	if(!movement.empty() && obj.checkAnimation(movement))
		obj.runAnimation(movement);
}

void Act::finish(Ended how)
{
	if(const auto call = std::exchange(ended, nullptr))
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
	return passed >= obj.movementLength(movement) - CLOSE;
}

void Slide::head(Vec2 dest, double withSpeed)
{
	if(withSpeed <= 0)
		return;
	to = dest;
	speed = withSpeed;
	last.reset();
}

void Slide::step(Obj &obj, double dt)
{
	if(!to)
		return;
	const Vec2 from = last.value_or(obj.position()), way = *to - from;
	const float length = way.length(), step = dt * speed;
	last = length <= step ? *to : from + way * (step / length);
	obj.setPosition(*last);
	if(length <= step)
		to.reset();
}
