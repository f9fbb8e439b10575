/*
 * Picks a monster's way into the fight from a table row and then carries it out. `prepare` records
 * position and facing and applies the row, which may leave the monster waiting. `continueEntering`
 * ends the wait, then decides by kind and position between a fall, a jump and a walk; a result of
 * false means that no entrance is left to start. `JumpIn` does the falls and jumps. The walk to
 * the hero reuses `waits` as its own "still on the way" flag.
 */
#include "scene/actors/Entrance.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"

using enum MonsterInitState::Value;

namespace {
struct EntranceKind {
	MonsterInitState::Value kind;
	// Before the monster wakes up or is hit:
	bool waits = false; // it doesn't fight
	bool isHidden = false;
	bool canWalk = true;
	// When the monster wakes up, it is placed at this height above its area, so that it has to jump in.
	std::optional<float> jumpStartHeight;
};

// `findKind` falls back to the first row, so eNormal must stay there. The height of 120 suits the
// jump from above, which goes down by 150 to 200: the monster lands 30 to 80 below the area's top.
constexpr EntranceKind KINDS[] = {
	{.kind = eNormal},
	{.kind = eInactive, .waits = true, .canWalk = false},
	{.kind = eOutOfView, .waits = true, .isHidden = true, .canWalk = false, .jumpStartHeight = 1},
	{.kind = eAttackingNPC},
	{.kind = eOutOfViewWalkIn},
	{.kind = eStand, .canWalk = false},
	{.kind = eShowUp},
	{.kind = eWalkToMainRole},
	{.kind = eFallIn, .waits = true, .isHidden = true, .canWalk = false},
	{.kind = eJumpFromUpsideArea, .waits = true, .isHidden = true, .jumpStartHeight = 120},
};

// For unknown kinds, returns the row of eNormal.
const EntranceKind &findKind(int kind)
{
	for(auto &row : KINDS)
		if(row.kind == kind)
			return row;
	return KINDS[0];
}

constexpr bool MAY_LEAVE_AREA = true; // for `walkTo`
}

void Entrance::prepare(int initState, const std::string &param)
{
	const EntranceKind &row = findKind(initState);
	kind = row.kind;
	initialPosition = me.position();
	facedLeft = me.isFaceLeft();

	waits = row.waits;
	me.setVisible(!row.isHidden);
	// Kinds that wait get their speed back in `wakeUp`. eStand doesn't wait, so it keeps 0.
	if(!row.canWalk)
		me.mSpeed = 0;

	// The meaning of the parameter depends on the kind.
	needsBlow = kind == eInactive && param == "1";
	jump.fromAnySide = kind == eOutOfView && param == "1";
	// `atoi` returns 0 for text that isn't a number, and then no mark is shown on the ground.
	jump.fallEffect = kind == eFallIn ? std::atoi(param.c_str()) : 0;

	if(kind == eOutOfViewWalkIn)
		setWalkInPos();
	else if(kind == eInactive)
		me.stand("inactive", true);
	else
		me.stand();
}

// Hidden monsters enter the fight as they did before. All others walk in from outside.
void Entrance::restartAfterRevival()
{
	const bool isHidden = findKind(kind).isHidden;
	me.setVisible(!isHidden);
	waits = isHidden;
	if(isHidden) {
		me.mSpeed = 0;
		return;
	}
	me.mSpeed = me.row.walkSpeed; // still 0 if the first blow killed the monster in its sleep
	// Must match the side chosen by `setWalkInPos`: a monster that faced left starts to the right
	// of the area and so looks towards it.
	me.setOrient(facedLeft ? ObjOrientation::eLeft : ObjOrientation::eRight);
	setWalkInPos();
}

void Entrance::setWalkInPos()
{
	constexpr float DISTANCE_FROM_AREA = 300;
	me.stand();
	if(!me.actArea)
		return ccwarn("nil act area for mon:%d", me.getInstID().value());
	// For an area from x = 0 to 1000, the monster starts at 1300 if it faced left, otherwise at
	// -300.
	const float x = facedLeft ? me.actArea->right() + DISTANCE_FROM_AREA : me.actArea->x - DISTANCE_FROM_AREA;
	me.setPosition(x, initialPosition.value_or(me.position()).y);
}

// ---------------------------------------------------------------- entering the fight

bool Entrance::continueEntering(const Rect &area)
{
	if(waits) {
		wakeUp(area);
		// A fall doesn't depend on the position, so it is started before the checks below. As
		// `waits` is now false, later calls go straight to those checks.
		if(kind == eFallIn) {
			jump.pendingFallIn();
			return true;
		}
	}

	const Vec2 position = me.position();
	const bool isAboveOrBelowArea = position.y < area.y || position.y > area.top();
	if(isAboveOrBelowArea) {
		if(kind == eJumpFromUpsideArea)
			jump.pendingJumpFromAbove();
		else
			jump.pendingJumpIn();
		return true;
	}

	const bool isBesideArea = position.x < area.x || position.x > area.right();
	// Other kinds count as having entered even if they stand beside the area.
	if(kind != eOutOfViewWalkIn || !isBesideArea)
		return false;
	walkIntoArea(area);
	return true;
}

// Raising the monster above the area is what makes `continueEntering` choose a jump. A hidden
// monster stays hidden here; `JumpIn` shows it.
void Entrance::wakeUp(const Rect &area)
{
	waits = false;
	me.mSpeed = me.row.walkSpeed;
	if(const auto height = findKind(kind).jumpStartHeight)
		me.setY(area.top() + *height);
}

void Entrance::walkIntoArea(const Rect &area)
{
	const float bodyHalf = me.getBodyWidthHalf();
	const bool comesFromLeft = me.position().x < area.x;
	// Aims half a body's width inside the edge. With an area from 0 to 1000 and a half width of
	// 40, the goal is 40 or 960.
	const float x = comesFromLeft ? area.x + bodyHalf : area.right() - bodyHalf;
	me.walkTo({x, chooseRandomY(area)}, {}, MAY_LEAVE_AREA);
}

void Entrance::jumpIn(const JumpWay &way)
{
	if(kind == eFallIn)
		jump.pendingFallIn(way);
	else
		jump.jumpIn(way);
}

// ---------------------------------------------------------------- walking to the hero

void Entrance::walkToMainRole()
{
	kind = eWalkToMainRole;
	waits = true;
	me.invulnerable.ensureSecondsLeft(Deadline::FOREVER);
}

bool Entrance::continueWalkToMainRole()
{
	constexpr float ARRIVAL_DISTANCE = 200;
	// Both checks are needed: `waits` may belong to another kind, and `prepare` can set this kind
	// without waiting.
	if(!waits || kind != eWalkToMainRole)
		return false;

	cclog("walking to mainrole");
	const MainRole *hero = me.scene()->hero();
	// Without a hero, the walk ends as if he had been reached. Otherwise the monster would stay
	// invulnerable.
	if(!hero || me.position().distance(hero->position()) <= ARRIVAL_DISTANCE) {
		waits = false;
		me.invulnerable.clear();
		return false;
	}

	Vec2 destination = hero->position();
	// Stops 200 to the left of the hero, but not beyond the area's left edge. With the edge at 0
	// and a half width of 40, a hero at 1000 gives 800, and a hero at 150 gives 40.
	if(const auto &area = me.subArea ? me.subArea : me.actArea)
		destination.x = std::max(area->x + me.getBodyWidthHalf(), destination.x - ARRIVAL_DISTANCE);
	constexpr double SPEED_FACTOR = 2;
	me.walkTo(destination, {}, MAY_LEAVE_AREA, SPEED_FACTOR);
	return true;
}
