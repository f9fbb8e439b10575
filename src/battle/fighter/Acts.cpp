#include "battle/fighter/Acts.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/show/Direction.h"
#include "core/Log.h"
#include "scene/Scene.h"

namespace {
// gravity in units per second squared, for thrown fighters and for jumps
constexpr double FALL = 2400, JUMP_FALL = 2500;
constexpr double JUMP_AHEAD = 1.3; // speed factor, so that a jump is above its destination before it lands
constexpr double LOWEST_JUMP = 10;
constexpr double HURT_WITHOUT_MOVEMENT = 0.3; // seconds that a hurt fighter stops if the body has no hurt animation
// Seconds that a message between clients may take. A fighter who was knocked down needs longer to get up.
constexpr double WORD_TRAVELS = 0.5;

double timeToFall(double height, double pull)
{
	return std::sqrt(2 * height / pull);
}
}

void Stand::start(Obj &obj)
{
	if(const auto facing = obj.getFixOrient())
		obj.setOrient(*facing);
	Act::start(obj);
	obj.authority().stood(obj);
}

void Walk::start(Obj &obj)
{
	from = obj.position();
	obj.heldBack = false;
	obj.setOrient(obj.getFixOrient().value_or(calcuDir({}, way.velocity)));
	if(way.factor > 0)
		obj.setBoneAnimationSpeedScale(way.factor);
	Act::start(obj);
	obj.authority().walked(obj, way.velocity);
}

Way Walk::rest() const
{
	Way left = way;
	left.fix = way.fix * (1 - std::min(passed, 1.0));
	return left;
}

// Another player's hero may still be in the previous area. The current area holds him only after he has entered it.
bool Walk::isHeld(const Obj &obj) const
{
	const Scene *scene = way.told ? obj.scene() : nullptr;
	return !way.anywhere && (!scene || scene->areas.holds(obj.position(), scene->areas.current));
}

// Other clients may not know this edge, so they are told when it stops the object and when it lets the object go. If
// the edge opens while the object runs against it, the walk continues from there.
void Walk::meetEdge(Obj &obj, float goal, double dt)
{
	const float x = obj.position().x, leap = edge ? x - *edge - way.velocity.x * dt : 0;
	const bool opened = leap * way.velocity.x > 0;
	if(opened) {
		from.x -= goal - x + leap;
		obj.setX(x - leap);
	}
	const bool held = !opened && way.velocity.x != 0 && x != goal, before = edge.has_value();
	edge = held ? std::optional(x) : std::nullopt;
	if(held != before && obj.authority().isShared())
		tell(obj);
}

void Walk::tell(const Obj &obj) const
{
	const Vec2 rest{edge ? 0 : way.velocity.x, way.velocity.y};
	rest == Vec2{} ? obj.authority().stood(obj) : obj.authority().walked(obj, rest);
}

bool Walk::step(Obj &obj, double dt)
{
	passed += dt;
	const bool held = isHeld(obj);
	bool there = false;
	if(way.to) {
		const Vec2 left = *way.to - obj.position();
		const float step = dt * obj.getCurSpeed() * way.factor, length = left.length();
		there = length <= step;
		obj.setPosition(there ? *way.to : obj.position() + left * (step / length));
	} else // computed from the start, so that rounding errors don't add up
		obj.setPosition(from + way.velocity * passed + way.fix * std::min(passed, 1.0));
	const float goal = obj.position().x;
	if(held)
		obj.keepInArea();
	// Only y is limited outside the current area. All areas of a map have the same y range.
	else if(way.told && !way.anywhere) {
		const Rect &area = *obj.scene()->areas.current;
		obj.setY(std::clamp(obj.position().y, area.y, area.top()));
	}
	if(!way.to && !way.told)
		meetEdge(obj, goal, dt);
	return there;
}

void Struck::start(Obj &obj)
{
	if(!at)
		at = obj.position();
	body.start(obj, movement);
}

void Struck::bePushed(Obj &obj, double dt)
{
	passed += dt;
	const Vec2 from = obj.position();
	push.step(obj, dt);
	obj.keepInArea(from);
}

Hurt::Hurt(std::string movement, std::string upMovement, Slide push, double hold)
	: Struck(ObjState::eHITTED, std::move(movement), push), upMovement(std::move(upMovement)), hold(hold)
{
}

void Hurt::start(Obj &obj)
{
	Struck::start(obj);
	if(!obj.checkAnimation(movement))
		hold = HURT_WITHOUT_MOVEMENT;
}

bool Hurt::step(Obj &obj, double dt)
{
	if(standsUp)
		return body.step(obj, dt);
	bePushed(obj, dt);
	if(!body.step(obj, dt) || push.to || passed < hold)
		return false;
	standsUp = true;
	body.start(obj, upMovement);
	return !obj.checkAnimation(upMovement);
}

bool Collapse::justStruck() const
{
	return bySkill && passed < WORD_TRAVELS;
}

bool Collapse::step(Obj &obj, double dt)
{
	bePushed(obj, dt);
	return !obj.checkAnimation(movement) || (body.step(obj, dt) && !push.to);
}

bool Lay::step(Obj &obj, double dt)
{
	passed += dt;
	if(twitch && twitch->step(obj, dt)) {
		twitch.reset();
		Act::start(obj);
	}
	return passed >= layTime;
}

void Lay::hurt(Obj &obj)
{
	if(!obj.checkAnimation("hurtLand"))
		ccerr("obj %d of type %d don't have %s animation", obj.mTpltID, obj.getType(), "hurtLand");
	twitch.emplace().start(obj, "hurtLand");
}

void FloatFly::start(Obj &obj)
{
	Act::start(obj);
	from = obj.getCurrentFloatingHeight();
	top = std::max(0.0, from + how.height);
	landTime = how.rise + timeToFall(top, FALL);
	speed = landTime > 0 ? how.drift / landTime : 0;
}

// A fighter who is thrown up again has been in the air for a while, so his own client already knows it.
bool FloatFly::justThrown() const
{
	return !how.again && passed < WORD_TRAVELS;
}

bool FloatFly::step(Obj &obj, double dt)
{
	if(phase == landing)
		return body.step(obj, dt);
	passed += dt;
	const Vec2 before = obj.position();
	obj.setX(before.x + speed * std::min(dt, landTime - (passed - dt)));
	if(!how.evenDead)
		obj.keepInArea(before);
	if(phase == rising && passed >= how.rise) {
		phase = falling;
		body.start(obj, "hurtFall");
	}
	if(passed >= landTime) {
		phase = landing;
		obj.setCurrentFloatingHeight(0);
		body.start(obj, "hurtLand");
		return !obj.checkAnimation("hurtLand");
	}
	const double left = 1 - passed / how.rise, fell = passed - how.rise;
	obj.setCurrentFloatingHeight(phase == rising ? from + how.height * (1 - left * left)
												 : top - FALL * fell * fell / 2);
	return false;
}

Jump::Jump(double height, std::optional<Vec2> to)
	: Act(ObjState::eJUMP, "jumpUp"), height(std::max(height, LOWEST_JUMP)), to(to)
{
}

void Jump::start(Obj &obj)
{
	Act::start(obj);
	from = obj.getCurrentFloatingHeight();
	const double rise = timeToFall(height, JUMP_FALL), all = rise + timeToFall(height + from, JUMP_FALL);
	speed = JUMP_FALL * rise;
	if(to)
		way.head(*to, obj.position().distance(*to) / all * JUMP_AHEAD);
}

bool Jump::step(Obj &obj, double dt)
{
	passed += dt;
	way.step(obj, dt);
	if(!falls && passed * JUMP_FALL >= speed) {
		falls = true;
		if(obj.checkAnimation("jumpDown"))
			obj.runAnimation("jumpDown");
	}
	const double at = from + speed * passed - JUMP_FALL * passed * passed / 2;
	obj.setCurrentFloatingHeight(std::max(at, 0.0));
	if(!falls || at >= 0)
		return false;
	if(way.to)
		obj.setPosition(*way.to);
	return true;
}
