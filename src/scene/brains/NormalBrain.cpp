#include "scene/brains/NormalBrain.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"

namespace {
constexpr bool EVEN_IF_NEAR = true, UNLESS_NEAR = false; // for `approach`
constexpr bool BEHIND = true; // for `getReach`

int draw(int n)
{
	return the<GameRandom>().fromOneTo(n);
}

// These two functions limit a value to a range. If the range is empty, as in a place narrower than a body, the first
// returns `low`, and the second `high`.
float clampOrLow(float value, float low, float high)
{
	return std::max(std::min(value, high), low);
}

float clampOrHigh(float value, float low, float high)
{
	return std::min(std::max(value, low), high);
}

// Returns -1 or 1: the direction in which a monster steps back, if its distance from the target is `offset`.
float chooseDirectionAway(float offset)
{
	constexpr float SAME_PLACE = 3; // up to this distance, the direction is random
	if(std::abs(offset) <= SAME_PLACE)
		return draw(2) == 1 ? -1 : 1;
	return offset < 0 ? -1 : 1;
}
}

void NormalBrain::think()
{
	if(!prepareToAct() || me.entrance.continueWalkToMainRole())
		return;

	me.checkAndFindTarget();
	const Obj *target = me.getTarget();
	if(target && target->isDeadFightingObj())
		return;
	if(!target || !canSee(*target)) {
		if(!me.entrance.isWaiting())
			patrol();
		return;
	}

	const auto area = getWalkableArea();
	if(area && me.entrance.continueEntering(*area))
		return;

	me.onTargetSeen();
	if(canAtk)
		attackOrMove(*target);
	else if(approach(*target, UNLESS_NEAR) == inReach)
		walkToRandomPlaceNearby();
}

// A monster with a fixed target always sees it. It doesn't patrol, so otherwise it might wait outside of the area
// forever.
bool NormalBrain::canSee(const Obj &target) const
{
	if(me.hasSeenTarget())
		return true;
	if(me.entrance.wakesOnlyWhenHit())
		return false;
	return me.fixTarget || me.position().distance(target.position()) <= me.row.vision;
}

// ---------------------------------------------------------------- attacking

void NormalBrain::attackOrMove(const Obj &target)
{
	if(tryAttack(target))
		return;
	const bool follows = draw(100) <= me.row.followProbality;
	if(!follows || approach(target, EVEN_IF_NEAR) == impossible)
		stepBackFrom(target);
}

bool NormalBrain::tryAttack(const Obj &target)
{
	const MainRole *hero = me.scene()->hero();
	const bool isHeroDead = hero && hero->isDeadFightingObj();
	if(isHeroDead || !me.canChangeToState(ObjState::eSKILL))
		return false;

	const SkillMoveLevelRow *specialMove = me.getSpecialMove();
	const SkillMoveLevelRow *moveRow = specialMove;
	if(!moveRow)
		moveRow = the<SkillCfg>().getSkillMoveLevel(getRandomSkillId(), 1, 1);
	if(!moveRow)
		return false;

	nextMove = std::make_shared<SkillMove>(*moveRow);
	nextMove->aiTarget = target.getInstID();
	const bool hitsFromAnywhere = specialMove || nextMove->leapsToTarget || nextMove->needsNoTarget();
	const bool canComeCloser = me.getCurSpeed() > 0;
	const bool mustBeInReach = canComeCloser && !hitsFromAnywhere && !mayAttackOutOfReach();
	if(mustBeInReach && !turnToReach(target.calcBeAtkRect()))
		return false;

	me.launchSkillMove(nextMove);
	canAtk = false;
	if(!me.fixTarget)
		me.setTarget(nullptr);
	if(specialMove)
		me.onSpecialMoveLaunched();
	return true;
}

// The area that the last chosen move would hit. Without such a move, it is only the position of the monster.
Rect NormalBrain::getReach(bool behind) const
{
	return nextMove ? me.getActualAffectRect(*nextMove, behind) : Rect{me.position().x, me.position().y};
}

bool NormalBrain::turnToReach(const Rect &target)
{
	if(getReach().intersects(target))
		return true;
	if(!getReach(BEHIND).intersects(target))
		return false;
	me.reverseOrient();
	return true;
}

// ---------------------------------------------------------------- walking

bool NormalBrain::canWalk() const
{
	return me.canChangeToState(ObjState::eWALK) && me.getCurSpeed() > 0;
}

bool NormalBrain::isInReach(const Rect &target) const
{
	return getReach().intersects(target) || getReach(BEHIND).intersects(target);
}

// Walks towards the target until the last chosen move would hit. From then on, the monster stays as long as the target
// only moves a little.
NormalBrain::Track NormalBrain::approach(const Obj &target, bool evenIfNear)
{
	const Rect reach = getReach();
	const bool hasNoReach = reach.width <= 0 || reach.height <= 0;
	if(!canWalk() || (me.fixTarget && hasNoReach))
		return impossible;

	const bool mayStay = wasInReach && !evenIfNear && !me.fixTarget;
	wasInReach = (mayStay && isInHoverRange(target.position())) || isInReach(target.calcBeAtkRect());
	if(wasInReach)
		return inReach;

	const auto area = getWalkableArea();
	if(!area) {
		ccwarn("MonsterTrack, nil ActArea");
		return impossible;
	}
	walkAnywhere(choosePlaceToAttack(target, *area));
	return walking;
}

// Whether the last chosen move would hit a larger area around the target, so that the monster needn't follow yet.
bool NormalBrain::isInHoverRange(Vec2 targetPosition) const
{
	const auto &range = the<Registry>().getList("battleConf.MonsterAIHoverRange").list();
	if(range.size() != 2)
		return false;
	const float width = range[0].num(), height = range[1].num();
	return isInReach({targetPosition.x - width / 2, targetPosition.y - height / 2, width, height});
}

// Returns a place beside the target where the last chosen move just reaches it, at a random height.
Vec2 NormalBrain::choosePlaceToAttack(const Obj &target, const Rect &area) const
{
	const Rect reach = getReach(), body = target.calcBeAtkRect();
	const Vec2 targetPosition = target.position();

	const float bodyHalf = me.getBodyWidthHalf();
	const float minX = area.x + bodyHalf, maxX = area.right() - bodyHalf;
	const float distance = (body.width + reach.width) / 2;
	const float leftX = targetPosition.x - distance, rightX = targetPosition.x + distance;
	const bool comesFromLeft = me.position().x < leftX;
	const float x = comesFromLeft ? clampOrLow(leftX, minX, maxX) : clampOrHigh(rightX, minX, maxX);

	const float height = body.height + reach.height;
	const int randomHeight = height >= 1 ? draw(height) : 0;
	const float y = targetPosition.y + randomHeight - height / 2;
	return {x, clampOrLow(y, area.y, area.top())};
}

void NormalBrain::walkToRandomPlaceNearby()
{
	const auto area = getWalkableArea();
	if(!canWalk() || me.fixTarget || !area)
		return;

	const Vec2 destination = me.getRandomDest(me.row.changingRoundX, me.row.changingRoundY);
	const float bodyHalf = me.getBodyWidthHalf();
	const Rect placesForBody{area->x + bodyHalf, area->y, std::max(0.f, area->width - 2 * bodyHalf), area->height};
	if(placesForBody.contains(destination))
		walkAnywhere(destination);
}

void NormalBrain::stepBackFrom(const Obj &target)
{
	constexpr float NEAR_X = 250, NEAR_Y = 100; // a monster that is farther away doesn't step back
	constexpr float DISTANCE_X = 300, DISTANCE_Y = 150; // between the target and the monster's new place
	const Vec2 offset = me.position() - target.position();
	const bool isNear = std::abs(offset.x) <= NEAR_X && std::abs(offset.y) <= NEAR_Y;
	const auto area = getWalkableArea();
	if(!canWalk() || me.fixTarget || !area || !isNear)
		return;

	const float x = target.position().x + DISTANCE_X * chooseDirectionAway(offset.x);
	const float y = target.position().y + DISTANCE_Y * chooseDirectionAway(offset.y);
	const float bodyHalf = me.getBodyWidthHalf();
	const Vec2 destination{clampOrHigh(x, area->x + bodyHalf, area->right() - bodyHalf),
						   clampOrLow(y, area->y, area->top())};
	walkAnywhere(destination);
}

// ---------------------------------------------------------------- patrolling

// Walks back and forth around the monster's place.
void NormalBrain::patrol()
{
	if(!canWalk() || me.getState() == ObjState::eWALK || me.fixTarget || !updatePatrolRoute())
		return;

	// The monster keeps its direction until it reaches that end of the route.
	const float x = me.position().x;
	const bool goesLeft = me.isFaceLeft() ? patrolRoute->left.x < x : patrolRoute->right.x <= x;
	walkAnywhere(goesLeft ? patrolRoute->left : patrolRoute->right);
}

bool NormalBrain::updatePatrolRoute()
{
	constexpr float MARGIN = 10; // between the route and the edge of the area
	constexpr int LEFT_PERCENT = 40; // chance that the monster starts to the left
	if(me.row.patrolLength <= 0)
		return false;
	const auto area = getWalkableArea();
	if(!area) {
		ccwarn("NextPatrolPosition, nil ActArea");
		return false;
	}

	Vec2 centre = me.entrance.getInitialPosition().value_or(me.position());
	if(patrolRoute) {
		// False for a general who has gone on to another area.
		const bool isRouteInArea = area->contains((patrolRoute->left + patrolRoute->right) * 0.5f);
		if(isRouteInArea && area->contains(centre))
			return true;
		centre = me.position();
	}

	me.setOrient(draw(100) <= LEFT_PERCENT ? ObjOrientation::eLeft : ObjOrientation::eRight);
	const float halfLength = std::min(area->width, float(me.row.patrolLength)) / 2;
	const float x = clampOrHigh(centre.x, area->x + halfLength + MARGIN, area->right() - halfLength - MARGIN);
	patrolRoute = {{x - halfLength, centre.y}, {x + halfLength, centre.y}};
	return true;
}
