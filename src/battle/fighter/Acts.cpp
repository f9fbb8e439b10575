#include "battle/fighter/Acts.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/show/Direction.h"
#include "core/Log.h"
#include "scene/Scene.h"

namespace {
// gravity in units per second squared, for thrown fighters and for jumps
constexpr double FALL = 2400, JUMP_FALL = 2500;
// Factor for the horizontal speed of a jump. The object is already above its destination before it lands.
constexpr double JUMP_AHEAD = 1.3;
constexpr double LOWEST_JUMP = 10;
constexpr double HURT_WITHOUT_MOVEMENT = 0.3; // seconds that a hurt fighter stops if the body has no hurt animation
// The longest time in seconds that a message from another client is expected to take. A walk that is reported so soon
// after a throw or a knock-down counts as outdated. Getting up takes longer, so the next walk is accepted.
constexpr double MAX_MESSAGE_SECONDS = 0.5;

double timeToFall(double height, double pull)
{
	return std::sqrt(2 * height / pull);
}
}

void Stand::start(Obj &obj)
{
	if(const auto facing = obj.getFixedOrient())
		obj.setOrient(*facing);
	Act::start(obj);
	obj.authority().onStop(obj);
}

void Walk::start(Obj &obj)
{
	startPosition = obj.position();
	obj.wasStoppedByEdge = false;
	obj.setOrient(obj.getFixedOrient().value_or(calcuDir({}, plan.velocity)));
	if(plan.speedFactor > 0)
		obj.setBoneAnimationSpeedScale(plan.speedFactor);
	Act::start(obj);
	obj.authority().onWalk(obj, plan.velocity);
}

WalkPlan Walk::remainingPlan() const
{
	WalkPlan left = plan;
	left.positionCorrection = plan.positionCorrection * (1 - std::min(passed, 1.0));
	return left;
}

// Another player's hero may still be in the previous area. The current area holds him only after he has entered it.
bool Walk::isBoundToArea(const Obj &obj) const
{
	const Scene *scene = plan.isReported ? obj.scene() : nullptr;
	return !plan.mayLeaveArea && (!scene || scene->areas.isInside(obj.position(), scene->areas.current));
}

// Other clients may not know the edge of the area on this client. So this client reports when the edge stops the object
// and when the object can go on. If the edge opens while the object runs against it, the walk continues from there.
void Walk::handleAreaEdge(Obj &obj, float wantedX, double dt)
{
	const float x = obj.position().x, leap = edgeX ? x - *edgeX - plan.velocity.x * dt : 0;
	const bool opened = leap * plan.velocity.x > 0;
	if(opened) {
		startPosition.x -= wantedX - x + leap;
		obj.setX(x - leap);
	}
	const bool held = !opened && plan.velocity.x != 0 && x != wantedX, before = edgeX.has_value();
	edgeX = held ? std::optional(x) : std::nullopt;
	if(held != before && obj.authority().isBattleShared())
		reportVelocity(obj);
}

void Walk::reportVelocity(const Obj &obj) const
{
	const Vec2 rest{edgeX ? 0 : plan.velocity.x, plan.velocity.y};
	rest == Vec2{} ? obj.authority().onStop(obj) : obj.authority().onWalk(obj, rest);
}

bool Walk::step(Obj &obj, double dt)
{
	passed += dt;
	const bool held = isBoundToArea(obj);
	bool there = false;
	if(plan.destination) {
		const Vec2 left = *plan.destination - obj.position();
		const float step = dt * obj.getCurSpeed() * plan.speedFactor, length = left.length();
		there = length <= step;
		obj.setPosition(there ? *plan.destination : obj.position() + left * (step / length));
	} else // computed from the start, so that rounding errors don't add up
		obj.setPosition(startPosition + plan.velocity * passed + plan.positionCorrection * std::min(passed, 1.0));
	const float goal = obj.position().x;
	if(held)
		obj.keepInArea();
	// Only y is limited outside the current area. All areas of a map have the same y range.
	else if(plan.isReported && !plan.mayLeaveArea) {
		const Rect &area = *obj.scene()->areas.current;
		obj.setY(std::clamp(obj.position().y, area.y, area.top()));
	}
	if(!plan.destination && !plan.isReported)
		handleAreaEdge(obj, goal, dt);
	return there;
}

void HitReaction::start(Obj &obj)
{
	if(!hitPosition)
		hitPosition = obj.position();
	body.start(obj, movement);
}

void HitReaction::applyPush(Obj &obj, double dt)
{
	passed += dt;
	const Vec2 from = obj.position();
	push.step(obj, dt);
	obj.keepInArea(from);
}

Hurt::Hurt(std::string movement, std::string upMovement, Slide push, double minHurtSeconds)
	: HitReaction(ObjState::eHITTED, std::move(movement), push), upMovement(std::move(upMovement)),
	  minSeconds(minHurtSeconds)
{
}

void Hurt::start(Obj &obj)
{
	HitReaction::start(obj);
	if(!obj.checkAnimation(movement))
		minSeconds = HURT_WITHOUT_MOVEMENT;
}

bool Hurt::step(Obj &obj, double dt)
{
	if(standsUp)
		return body.step(obj, dt);
	applyPush(obj, dt);
	if(!body.step(obj, dt) || push.destination || passed < minSeconds)
		return false;
	standsUp = true;
	body.start(obj, upMovement);
	return !obj.checkAnimation(upMovement);
}

bool Collapse::wasJustKnockedDown() const
{
	return bySkill && passed < MAX_MESSAGE_SECONDS;
}

bool Collapse::step(Obj &obj, double dt)
{
	applyPush(obj, dt);
	return !obj.checkAnimation(movement) || (body.step(obj, dt) && !push.destination);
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

void Lay::playHitReaction(Obj &obj)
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
	landTime = how.riseSeconds + timeToFall(top, FALL);
	speed = landTime > 0 ? how.horizontalDistance / landTime : 0;
}

// Being thrown up again while floating doesn't count: the fighter's own client already knows that he is in the air.
bool FloatFly::wasJustThrown() const
{
	return !how.onlyWhileFloating && passed < MAX_MESSAGE_SECONDS;
}

bool FloatFly::step(Obj &obj, double dt)
{
	if(phase == landing)
		return body.step(obj, dt);
	passed += dt;
	const Vec2 before = obj.position();
	obj.setX(before.x + speed * std::min(dt, landTime - (passed - dt)));
	if(!how.affectsDead)
		obj.keepInArea(before);
	if(phase == rising && passed >= how.riseSeconds) {
		phase = falling;
		body.start(obj, "hurtFall");
	}
	if(passed >= landTime) {
		phase = landing;
		obj.setCurrentFloatingHeight(0);
		body.start(obj, "hurtLand");
		return !obj.checkAnimation("hurtLand");
	}
	const double left = 1 - passed / how.riseSeconds, fell = passed - how.riseSeconds;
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
		way.setDestination(*to, obj.position().distance(*to) / all * JUMP_AHEAD);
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
	if(way.destination)
		obj.setPosition(*way.destination);
	return true;
}
