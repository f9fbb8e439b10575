#include "scene/actors/Entrance.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Act.h"
#include "battle/show/SkillEffect.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/MonsterEvents.h"

using enum MonsterInitState::Value;

namespace {
// How a monster starts, until it wakes up or is hit. `waits`: it doesn't fight; `hidden`: it is invisible; `stays`: it
// can't walk.
constexpr struct {
	MonsterInitState::Value kind;
	bool waits = false, hidden = false, stays = false;
} KINDS[] = {
	{.kind = eNormal},
	{.kind = eInactive, .waits = true, .stays = true},
	{.kind = eOutOfView, .waits = true, .hidden = true, .stays = true},
	{.kind = eAttackingNPC},
	{.kind = eOutOfViewWalkIn},
	{.kind = eStand, .stays = true},
	{.kind = eShowUp},
	{.kind = eWalkToMainRole},
	{.kind = eFallIn, .waits = true, .hidden = true, .stays = true},
	{.kind = eJumpFromUpsideArea, .waits = true, .hidden = true},
};

// For unknown kinds, returns the row of eNormal.
const auto &findKind(int kind)
{
	for(auto &row : KINDS)
		if(row.kind == kind)
			return row;
	return KINDS[0];
}

constexpr bool MAY_LEAVE_AREA = true; // for `walkTo`

int draw(int n)
{
	return the<GameRandom>().fromOneTo(n);
}

float drawY(const Rect &area)
{
	return area.y + draw(area.height + 1) - 1;
}

double drawDelaySeconds() // until a jump or fall begins
{
	return 0.5 + the<GameRandom>().zeroToOne();
}
}

void Entrance::prepare(int initState, const std::string &param)
{
	const auto &row = findKind(initState);
	kind = row.kind;
	initialPosition = me.position();
	facedLeft = me.isFaceLeft();

	waits = row.waits;
	me.setVisible(!row.hidden);
	if(row.stays)
		me.mSpeed = 0;

	// The meaning of the parameter depends on the kind.
	needsBlow = kind == eInactive && param == "1";
	fromAnySide = kind == eOutOfView && param == "1";
	fallEffect = kind == eFallIn ? std::atoi(param.c_str()) : 0;

	if(kind == eOutOfViewWalkIn)
		setWalkInPos();
	else if(kind == eInactive)
		me.stand("inactive", true);
	else
		me.stand();
}

void Entrance::restartAfterRevival()
{
	const bool isHidden = findKind(kind).hidden;
	me.setVisible(!isHidden);
	waits = isHidden;
	if(isHidden) {
		me.mSpeed = 0;
		return;
	}
	me.mSpeed = me.row.walkSpeed; // still 0 if the first blow killed the monster in its sleep
	me.setOrient(facedLeft ? ObjOrientation::eLeft : ObjOrientation::eRight);
	setWalkInPos();
}

void Entrance::setWalkInPos()
{
	constexpr float DISTANCE_FROM_AREA = 300;
	me.stand();
	if(!me.actArea)
		return ccwarn("nil act area for mon:%d", me.getInstID().value());
	const float x = facedLeft ? me.actArea->right() + DISTANCE_FROM_AREA : me.actArea->x - DISTANCE_FROM_AREA;
	me.setPosition(x, initialPosition.value_or(me.position()).y);
}

// ---------------------------------------------------------------- walking in

void Entrance::walkToMainRole()
{
	kind = eWalkToMainRole;
	waits = true;
	me.invulnerable.ensureSecondsLeft(Deadline::FOREVER);
}

bool Entrance::continueWalkToMainRole()
{
	constexpr float ARRIVAL_DISTANCE = 200;
	if(!waits || kind != eWalkToMainRole)
		return false;

	cclog("walking to mainrole");
	const MainRole *hero = me.scene()->hero();
	if(!hero || me.position().distance(hero->position()) <= ARRIVAL_DISTANCE) {
		waits = false;
		me.invulnerable.clear();
		return false;
	}

	Vec2 destination = hero->position();
	if(const auto &area = me.subArea ? me.subArea : me.actArea)
		destination.x = std::max(area->x + me.getBodyWidthHalf(), destination.x - ARRIVAL_DISTANCE);
	constexpr double SPEED_FACTOR = 2;
	me.walkTo(destination, {}, MAY_LEAVE_AREA, SPEED_FACTOR);
	return true;
}

bool Entrance::continueEntering(const Rect &area)
{
	if(waits) {
		stopWaiting(area);
		if(kind == eFallIn) {
			pendingFallIn();
			return true;
		}
	}

	const Vec2 position = me.position();
	const bool isAboveOrBelowArea = position.y < area.y || position.y > area.top();
	if(isAboveOrBelowArea) {
		if(kind == eJumpFromUpsideArea) {
			const JumpWay way = chooseJumpFromAbove();
			turnTowardsEnd(way);
			pendingJumpIn(way);
		} else
			pendingJumpIn();
		return true;
	}

	const bool isBesideArea = position.x < area.x || position.x > area.right();
	if(kind != eOutOfViewWalkIn || !isBesideArea)
		return false;
	walkIntoArea(area);
	return true;
}

void Entrance::walkIntoArea(const Rect &area)
{
	const float bodyHalf = me.getBodyWidthHalf();
	const bool comesFromLeft = me.position().x < area.x;
	const float x = comesFromLeft ? area.x + bodyHalf : area.right() - bodyHalf;
	me.walkTo({x, drawY(area)}, {}, MAY_LEAVE_AREA);
}

void Entrance::stopWaiting(const Rect &area)
{
	// Monsters that jump in are first placed above their area.
	constexpr float USUAL_HEIGHT = 1, HEIGHT_FROM_UPSIDE = 120;
	waits = false;
	me.mSpeed = me.row.walkSpeed;
	if(kind == eOutOfView)
		me.setY(area.top() + USUAL_HEIGHT);
	else if(kind == eJumpFromUpsideArea)
		me.setY(area.top() + HEIGHT_FROM_UPSIDE);
}

// ---------------------------------------------------------------- jumping and falling in

void Entrance::turnTowardsEnd(const JumpWay &way)
{
	me.setOrient(way.to.x < way.from.x ? ObjOrientation::eLeft : ObjOrientation::eRight);
}

JumpWay Entrance::chooseJumpFromAbove() const
{
	constexpr int MIN_DISTANCE = 150, MAX_DISTANCE = 200;
	constexpr int RANGE = MAX_DISTANCE - MIN_DISTANCE + 1;
	const bool jumpsLeft = draw(2) == 1;
	const float distanceX = MIN_DISTANCE - 1 + draw(RANGE);
	const float distanceY = MIN_DISTANCE - 1 + draw(RANGE);
	return {me.position(), me.position() + Vec2{jumpsLeft ? -distanceX : distanceX, -distanceY}};
}

JumpWay Entrance::chooseJumpFromSide() const
{
	constexpr float MIN_DISTANCE = 150;
	constexpr int RANGE = 200;
	constexpr float Y_WITHOUT_AREA = 100;
	const Rect &visibleRect = me.scene()->visibleRect;
	const bool comesFromLeft = fromAnySide ? draw(100) >= 50 : !facedLeft;
	const float startX = comesFromLeft ? visibleRect.x : visibleRect.right();
	const float distance = draw(RANGE) + MIN_DISTANCE;
	const float endX = comesFromLeft ? startX + distance : startX - distance;
	const float endY = me.actArea ? drawY(*me.actArea) : Y_WITHOUT_AREA;
	return {{startX, me.position().y}, {endX, endY}};
}

void Entrance::pendingJumpIn(const std::optional<JumpWay> &way)
{
	me.pauseAIFlag = true;
	me.callLater(drawDelaySeconds(), [this, way] { jumpIn(way); });
}

void Entrance::pendingFallIn(const std::optional<JumpWay> &way)
{
	constexpr double FALL_HEIGHT = 700;
	me.pauseAIFlag = true;
	me.side.arriving = true;
	if(fallEffect > 0) {
		me.setVisible(true);
		if(me.battleShow()) {
			fallMark = SkillEffect::create(fallEffect, {.hidesAfterwards = false});
			me.add(fallMark, -1);
			me.nameNode().setVisible(false); // only the mark on the ground is visible until the monster lands
		}
	}
	me.setCurrentFloatingHeight(FALL_HEIGHT);
	me.callLater(drawDelaySeconds(), [this, way] { fallIn(way); });
}

void Entrance::jumpIn(const std::optional<JumpWay> &givenWay)
{
	constexpr double JUMP_HEIGHT = 200;
	me.pauseAIFlag = true;
	me.setVisible(true);
	const JumpWay way = givenWay ? *givenWay : chooseJumpFromSide();
	if(!givenWay)
		turnTowardsEnd(way);
	me.setPosition(way.from);
	me.authority().onJumpedIn(me, way.from, way.to);
	me.jump(JUMP_HEIGHT, way.to, [this](Ended how) { onArrived(how); });
}

void Entrance::fallIn(const std::optional<JumpWay> &way)
{
	constexpr double HOP_HEIGHT = 10; // after the fall, the monster hops once
	me.setVisible(true);
	if(way)
		me.setPosition(way->from);
	me.authority().onJumpedIn(me, me.position(), way ? way->to : me.position());

	const auto destination = way ? std::optional(way->to) : std::nullopt;
	me.jump(0, destination, [this](Ended howFallEnded) {
		if(howFallEnded == Ended::done)
			me.jump(HOP_HEIGHT, {}, [this](Ended howHopEnded) { onArrived(howHopEnded); });
		else
			onArrived(howFallEnded);
	});
}

// Also called if a blow prevented the jump. Otherwise the monster would never join the fight.
void Entrance::onArrived(Ended how)
{
	if(how == Ended::gone)
		return;
	if(how == Ended::refused)
		me.setCurrentFloatingHeight(0);
	me.pauseAIFlag = false;
	me.side.arriving = false;
	if(fallMark) {
		fallMark->setVisible(false);
		me.nameNode().setVisible(true);
	}
	the<Event>().Trigger(MON_FINISH_JUMP_IN, me);
}
