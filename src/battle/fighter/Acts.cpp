#include "battle/fighter/Acts.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/show/Direction.h"
#include "core/Log.h"
#include "scene/Scene.h"

namespace {
// In units per second squared, for thrown fighters and for jumps.
constexpr double THROW_GRAVITY = 2400, JUMP_GRAVITY = 2500;
constexpr double MIN_JUMP_HEIGHT = 10;
// The longest time in seconds that a message from another client is expected to take. A walk that is reported so soon
// after a throw or a knock-down counts as outdated. Getting up takes longer, so the next walk is accepted.
constexpr double MAX_MESSAGE_SECONDS = 0.5;

double secondsToFall(double height, double gravity)
{
	return std::sqrt(2 * height / gravity);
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
	const float x = obj.position().x;
	// How much farther than one step the object has moved since the edge stopped it.
	const float leap = edgeX ? x - *edgeX - plan.velocity.x * dt : 0;
	const bool hasEdgeOpened = leap * plan.velocity.x > 0;
	if(hasEdgeOpened) {
		startPosition.x -= wantedX - x + leap;
		obj.setX(x - leap);
	}

	const bool wasStopped = edgeX.has_value();
	const bool isStopped = !hasEdgeOpened && plan.velocity.x != 0 && x != wantedX;
	edgeX = isStopped ? std::optional(x) : std::nullopt;
	if(isStopped != wasStopped && obj.authority().isBattleShared())
		reportVelocity(obj);
}

void Walk::reportVelocity(const Obj &obj) const
{
	const bool isStoppedByEdge = edgeX.has_value();
	const Vec2 actualVelocity{isStoppedByEdge ? 0 : plan.velocity.x, plan.velocity.y};
	if(actualVelocity == Vec2{})
		obj.authority().onStop(obj);
	else
		obj.authority().onWalk(obj, actualVelocity);
}

bool Walk::moveToDestination(Obj &obj, double dt) const
{
	const Vec2 distance = *plan.destination - obj.position();
	const float step = dt * obj.getCurSpeed() * plan.speedFactor, length = distance.length();
	const bool hasArrived = length <= step;
	obj.setPosition(hasArrived ? *plan.destination : obj.position() + distance * (step / length));
	return hasArrived;
}

bool Walk::step(Obj &obj, double dt)
{
	passed += dt;
	const bool wasBoundToArea = isBoundToArea(obj);
	bool hasArrived = false;
	if(plan.destination)
		hasArrived = moveToDestination(obj, dt);
	else // computed from the start, so that rounding errors don't add up
		obj.setPosition(startPosition + plan.velocity * passed + plan.positionCorrection * std::min(passed, 1.0));

	const float wantedX = obj.position().x;
	if(wasBoundToArea)
		obj.keepInArea();
	else if(plan.isReported && !plan.mayLeaveArea) {
		// Only y is limited outside the current area. All areas of a map have the same y range.
		const Rect &area = *obj.scene()->areas.current;
		obj.setY(std::clamp(obj.position().y, area.y, area.top()));
	}
	if(!plan.destination && !plan.isReported)
		handleAreaEdge(obj, wantedX, dt);
	return hasArrived;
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
	constexpr double SECONDS_WITHOUT_ANIMATION = 0.3;
	HitReaction::start(obj);
	if(!obj.checkAnimation(movement))
		minSeconds = SECONDS_WITHOUT_ANIMATION;
}

bool Hurt::step(Obj &obj, double dt)
{
	if(standsUp)
		return body.step(obj, dt);

	applyPush(obj, dt);
	const bool isAnimationOver = body.step(obj, dt);
	const bool isPushed = push.destination.has_value();
	if(!isAnimationOver || isPushed || passed < minSeconds)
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
	startHeight = obj.getCurrentFloatingHeight();
	topHeight = std::max(0.0, startHeight + how.height);
	landTime = how.riseSeconds + secondsToFall(topHeight, THROW_GRAVITY);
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
	const double secondsUntilLanding = landTime - (passed - dt); // from the start of this step
	const Vec2 oldPosition = obj.position();
	obj.setX(oldPosition.x + speed * std::min(dt, secondsUntilLanding));
	if(!how.affectsDead)
		obj.keepInArea(oldPosition);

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

	if(phase == rising) { // slower and slower
		const double remainingShare = 1 - passed / how.riseSeconds;
		obj.setCurrentFloatingHeight(startHeight + how.height * (1 - remainingShare * remainingShare));
	} else {
		const double fallSeconds = passed - how.riseSeconds;
		obj.setCurrentFloatingHeight(topHeight - THROW_GRAVITY * fallSeconds * fallSeconds / 2);
	}
	return false;
}

Jump::Jump(double height, std::optional<Vec2> to)
	: Act(ObjState::eJUMP, "jumpUp"), height(std::max(height, MIN_JUMP_HEIGHT)), to(to)
{
}

void Jump::start(Obj &obj)
{
	// Factor for the horizontal speed. The object is already above its destination before it lands.
	constexpr double HORIZONTAL_SPEED_FACTOR = 1.3;
	Act::start(obj);
	startHeight = obj.getCurrentFloatingHeight();
	const double riseSeconds = secondsToFall(height, JUMP_GRAVITY);
	const double totalSeconds = riseSeconds + secondsToFall(height + startHeight, JUMP_GRAVITY);
	startSpeed = JUMP_GRAVITY * riseSeconds;
	if(to)
		way.setDestination(*to, obj.position().distance(*to) / totalSeconds * HORIZONTAL_SPEED_FACTOR);
}

bool Jump::step(Obj &obj, double dt)
{
	passed += dt;
	way.step(obj, dt);
	if(!isFalling && passed * JUMP_GRAVITY >= startSpeed) {
		isFalling = true;
		if(obj.checkAnimation("jumpDown"))
			obj.runAnimation("jumpDown");
	}

	const double newHeight = startHeight + startSpeed * passed - JUMP_GRAVITY * passed * passed / 2;
	obj.setCurrentFloatingHeight(std::max(newHeight, 0.0));
	const bool hasLanded = isFalling && newHeight < 0;
	if(!hasLanded)
		return false;
	if(way.destination)
		obj.setPosition(*way.destination);
	return true;
}
