#include "scene/brains/NormalBrain.h"
#include "battle/show/BattleLines.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"

namespace {
int draw(int n)
{
	return the<GameRandom>().fromOneTo(n);
}

// Limits a value to a range. If the range is empty, as in a place narrower than a body, the result is `last`.
float within(float value, float first, float last)
{
	return std::max(std::min(value, first), last);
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
		if(!me.entrance.waits)
			patrol();
		return;
	}
	if(const auto area = getWalkableArea(); area && me.entrance.continueEntering(*area))
		return;
	if(!std::exchange(me.mAlreadyInVision, true))
		sayLine(me, me.dialogInVision, {.showTime = 5, .fadeTime = 2});
	if(!canAtk) {
		if(approach(*target, false) == inReach)
			walkToRandomPlaceNearby();
	} else if(!tryAttack(*target) && (draw(100) > me.row.followProbality || approach(*target, true) == nothing))
		stepBackFrom(*target);
}

// A monster with a fixed target always sees it. It doesn't patrol, so otherwise it might wait outside of the area
// forever.
bool NormalBrain::canSee(const Obj &target) const
{
	const auto near = [&] { return me.position().distance(target.position()) <= me.row.vision; };
	return me.mAlreadyInVision || (!me.entrance.wakesOnlyWhenHit() && (me.fixTarget || near()));
}

// ---------------------------------------------------------------- attacking

bool NormalBrain::tryAttack(const Obj &target)
{
	const MainRole *hero = me.scene()->hero();
	if(!me.canChangeToState(ObjState::eSKILL) || (hero && hero->isDeadFightingObj()))
		return false;
	const SkillMoveLevelRow *special = me.getSpecialMove();
	const auto *row = special ? special : the<SkillCfg>().getSkillMoveLevel(getRandomSkillId(), 1, 1);
	if(!row)
		return false;
	nextMove = std::make_shared<SkillMove>(*row);
	nextMove->aiTarget = target.getInstID();
	const bool anywhere = special || mayAttackOutOfReach() || me.getCurSpeed() <= 0 || nextMove->leapsToTarget ||
						  nextMove->needsNoTarget();
	if(!anywhere && !turnToReach(target.calcBeAtkRect()))
		return false;
	me.launchSkillMove(nextMove);
	canAtk = false;
	if(!me.fixTarget)
		me.setTarget(nullptr);
	if(special)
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
	if(!getReach(true).intersects(target))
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
	return getReach().intersects(target) || getReach(true).intersects(target);
}

// Walks towards the target until the last chosen move would hit. From then on, the monster stays as long as the target
// only moves a little.
NormalBrain::Track NormalBrain::approach(const Obj &target, bool evenIfNear)
{
	const Rect range = getReach(), body = target.calcBeAtkRect();
	if(!canWalk() || (me.fixTarget && (range.width <= 0 || range.height <= 0)))
		return nothing;
	const Vec2 at = target.position();
	bool hovers = false;
	if(!evenIfNear && !me.fixTarget && wasInReach) {
		const auto &hover = the<Registry>().getList("battleConf.MonsterAIHoverRange").list();
		if(hover.size() == 2) {
			const float width = hover[0].num(), height = hover[1].num();
			hovers = isInReach({at.x - width / 2, at.y - height / 2, width, height});
		}
	}
	wasInReach = hovers || isInReach(body);
	if(wasInReach)
		return inReach;
	const auto area = getWalkableArea();
	if(!area) {
		ccwarn("MonsterTrack, nil ActArea");
		return nothing;
	}
	const float half = me.getBodyWidthHalf(), left = area->x + half, right = area->right() - half;
	const float aside = (body.width + range.width) / 2, height = body.height + range.height;
	const bool fromLeft = me.position().x < at.x - aside;
	const float x = fromLeft ? within(at.x - aside, right, left) : std::min(std::max(at.x + aside, left), right);
	const float y = at.y + (height >= 1 ? draw(height) : 0) - height / 2;
	me.walkTo({x, within(y, area->top(), area->y)}, {}, true);
	return walking;
}

void NormalBrain::walkToRandomPlaceNearby()
{
	const auto area = getWalkableArea();
	if(!canWalk() || me.fixTarget || !area)
		return;
	const Vec2 to = me.getRandomDest(me.row.changingRoundX, me.row.changingRoundY);
	const float half = me.getBodyWidthHalf();
	if(Rect{area->x + half, area->y, std::max(0.f, area->width - 2 * half), area->height}.contains(to))
		me.walkTo(to, {}, true);
}

void NormalBrain::stepBackFrom(const Obj &target)
{
	constexpr float NEAR_X = 250, NEAR_Y = 100, AWAY_X = 300, AWAY_Y = 150, ABREAST = 3;
	const Vec2 way = me.position() - target.position();
	const auto area = getWalkableArea();
	if(!canWalk() || me.fixTarget || !area || std::abs(way.x) > NEAR_X || std::abs(way.y) > NEAR_Y)
		return;
	const auto side = [](float offset) {
		const bool back = std::abs(offset) <= ABREAST ? draw(2) == 1 : offset < 0;
		return back ? -1.f : 1.f;
	};
	const float x = target.position().x + AWAY_X * side(way.x), y = target.position().y + AWAY_Y * side(way.y);
	const float half = me.getBodyWidthHalf();
	me.walkTo({std::min(std::max(x, area->x + half), area->right() - half),
			   within(std::max(y, area->y), area->top(), area->y)},
			  {}, true);
}

// ---------------------------------------------------------------- patrolling

// Walks back and forth around the monster's place.
void NormalBrain::patrol()
{
	if(!canWalk() || me.getState() == ObjState::eWALK || me.fixTarget || !updatePatrolRoute())
		return;
	const float x = me.position().x;
	const bool toLeft = me.isFaceLeft() ? patrolRoute->left.x < x : patrolRoute->right.x <= x;
	me.walkTo(toLeft ? patrolRoute->left : patrolRoute->right, {}, true);
}

bool NormalBrain::updatePatrolRoute()
{
	constexpr float FROM_EDGE = 10;
	const auto area = getWalkableArea();
	if(me.row.patrolLength <= 0)
		return false;
	if(!area) {
		ccwarn("NextPatrolPosition, nil ActArea");
		return false;
	}
	Vec2 centre = me.entrance.getInitialPosition().value_or(me.position());
	if(patrolRoute) {
		// False for a general who has gone on to another area.
		const bool isHere = area->contains((patrolRoute->left + patrolRoute->right) * 0.5f);
		if(isHere && area->contains(centre))
			return true;
		centre = me.position();
	}
	me.setOrient(draw(100) <= 40 ? ObjOrientation::eLeft : ObjOrientation::eRight);
	const float half = std::min(area->width, float(me.row.patrolLength)) / 2;
	const float x = std::min(std::max(centre.x, area->x + half + FROM_EDGE), area->right() - half - FROM_EDGE);
	patrolRoute = {{x - half, centre.y}, {x + half, centre.y}};
	return true;
}
