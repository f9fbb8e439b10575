/*
 * Brings a monster into the scene by a jump or a fall. The pending functions pause its AI at once
 * and begin the movement after a delay. Each movement reports its start and end to the battle
 * authority before it begins, and finishes in `onArrived`, which resumes the AI and triggers the
 * event for the arrival.
 */
#include "scene/actors/JumpIn.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Act.h"
#include "battle/show/SkillEffect.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"
#include "scene/actors/MonsterEvents.h"

namespace {
constexpr int MIN_JUMP_DISTANCE = 150;

double chooseDelaySeconds() // until a jump or fall begins
{
	return 0.5 + the<GameRandom>().zeroToOne();
}
}

float chooseRandomY(const Rect &area)
{
	// Includes both edges: for y = 50 and a height of 100, the result is 50 to 150. The added 1
	// also keeps the random range valid for a height of 0.
	return area.y + the<GameRandom>().fromOneTo(area.height + 1) - 1;
}

void JumpIn::turnTowardsEnd(const JumpWay &way)
{
	me.setOrient(way.to.x < way.from.x ? ObjOrientation::eLeft : ObjOrientation::eRight);
}

// ---------------------------------------------------------------- jumping

void JumpIn::pendingJumpIn(const std::optional<JumpWay> &way)
{
	me.pauseAI();
	// `way` is captured by value, since the caller's object may be gone when the delay ends.
	me.callLater(chooseDelaySeconds(), [this, way] {
		if(way)
			jumpIn(*way);
		else
			jumpInFromSide();
	});
}

void JumpIn::pendingJumpFromAbove()
{
	// Chosen before the delay, so that the monster already faces its goal while it waits.
	const JumpWay way = chooseWayFromAbove();
	turnTowardsEnd(way);
	pendingJumpIn(way);
}

void JumpIn::jumpInFromSide()
{
	// Chosen after the delay, so that the jump starts at the edge of what is visible by then.
	const JumpWay way = chooseWayFromSide();
	turnTowardsEnd(way);
	jumpIn(way);
}

void JumpIn::jumpIn(const JumpWay &way)
{
	constexpr double JUMP_HEIGHT = 200;
	me.pauseAI();
	me.setVisible(true);
	me.setPosition(way.from);
	me.authority().onJumpedIn(me, way.from, way.to);
	me.jump(JUMP_HEIGHT, way.to, [this](Ended how) { onArrived(how); });
}

JumpWay JumpIn::chooseWayFromAbove() const
{
	constexpr int MAX_DISTANCE = 200;
	constexpr int RANGE = MAX_DISTANCE - MIN_JUMP_DISTANCE + 1;
	auto &random = the<GameRandom>();
	const bool jumpsLeft = random.fromOneTo(2) == 1;
	// Gives 150 to 200: 149 plus a number from 1 to 51.
	const float distanceX = MIN_JUMP_DISTANCE - 1 + random.fromOneTo(RANGE);
	const float distanceY = MIN_JUMP_DISTANCE - 1 + random.fromOneTo(RANGE);
	return {me.position(), me.position() + Vec2{jumpsLeft ? -distanceX : distanceX, -distanceY}};
}

JumpWay JumpIn::chooseWayFromSide() const
{
	constexpr int RANGE = 200;
	constexpr float Y_WITHOUT_AREA = 100;
	auto &random = the<GameRandom>();
	const Rect &visibleRect = me.scene()->visibleRect;
	const bool comesFromLeft = fromAnySide ? random.fromOneTo(100) >= 50 : !me.entrance.facedLeftInitially();
	const float startX = comesFromLeft ? visibleRect.x : visibleRect.right();
	// Gives 151 to 350. From a left screen edge at 1000, the monster lands between 1151 and 1350.
	const float distance = MIN_JUMP_DISTANCE + random.fromOneTo(RANGE);
	const float endX = comesFromLeft ? startX + distance : startX - distance;
	const float endY = me.actArea ? chooseRandomY(*me.actArea) : Y_WITHOUT_AREA;
	return {{startX, me.position().y}, {endX, endY}};
}

// ---------------------------------------------------------------- falling

void JumpIn::pendingFallIn(const std::optional<JumpWay> &way)
{
	constexpr double FALL_HEIGHT = 700;
	me.pauseAI();
	me.side.arriving = true;
	if(fallEffect > 0)
		markLandingPlace();
	me.setCurrentFloatingHeight(FALL_HEIGHT);
	me.callLater(chooseDelaySeconds(), [this, way] { fallIn(way); });
}

// Until the monster lands, only the mark on the ground is visible.
void JumpIn::markLandingPlace()
{
	constexpr double BEHIND_BODY = -1;
	me.setVisible(true);
	if(!me.battleShow())
		return;
	// The mark has to outlast its animation, because the fall may take longer; `onArrived` hides
	// it.
	landingMark = SkillEffect::create(fallEffect, {.hidesAfterwards = false});
	me.add(landingMark, BEHIND_BODY);
	me.nameNode().setVisible(false);
}

void JumpIn::fallIn(const std::optional<JumpWay> &way)
{
	constexpr double HOP_HEIGHT = 10; // after the fall, the monster hops once
	me.setVisible(true);
	if(way)
		me.setPosition(way->from);
	me.authority().onJumpedIn(me, me.position(), way ? way->to : me.position());

	const auto destination = way ? std::optional(way->to) : std::nullopt;
	// A jump of height 0 has no rise, so the monster just drops from the floating height set in
	// `pendingFallIn`. The hop follows only a completed fall; any other ending goes straight to
	// `onArrived`.
	me.jump(0, destination, [this](Ended howFallEnded) {
		if(howFallEnded == Ended::done)
			me.jump(HOP_HEIGHT, {}, [this](Ended howHopEnded) { onArrived(howHopEnded); });
		else
			onArrived(howFallEnded);
	});
}

// Also called if a blow prevented the jump. Otherwise the monster would never join the fight.
void JumpIn::onArrived(Ended how)
{
	if(how == Ended::gone)
		return;
	// A refused jump never brought the monster down, so it would keep floating at the height from
	// which it was to fall.
	if(how == Ended::refused)
		me.setCurrentFloatingHeight(0);
	me.resumeAI();
	me.side.arriving = false;
	if(landingMark) {
		landingMark->setVisible(false);
		me.nameNode().setVisible(true);
	}
	the<Event>().Trigger(MON_FINISH_JUMP_IN, me);
}
