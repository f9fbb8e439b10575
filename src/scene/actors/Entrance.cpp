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
	bool waits, hidden, stays;
} KINDS[] = {
	{eNormal, false, false, false},			  {eInactive, true, false, true},		   {eOutOfView, true, true, true},
	{eAttackingNPC, false, false, false},	  {eOutOfViewWalkIn, false, false, false}, {eStand, false, false, true},
	{eShowUp, false, false, false},			  {eWalkToMainRole, false, false, false},  {eFallIn, true, true, true},
	{eJumpFromUpsideArea, true, true, false},
};

constexpr float OFF_STAGE = 300; // distance from the monster's area, for monsters that walk in
// Some monsters are placed above their area before they jump in: by OVER_AREA for eOutOfView, and by HIGH_OVER_AREA for
// eJumpFromUpsideArea.
constexpr float OVER_AREA = 1, HIGH_OVER_AREA = 120;
constexpr double JUMP = 200, HOP = 10, FALL = 700; // heights of the jump, of the hop after a fall, and of the fall

int draw(int n)
{
	return the<GameRandom>().fromOneTo(n);
}

float drawHeight(const Rect &area)
{
	return area.y + draw(area.height + 1) - 1;
}

double moment()
{
	return 0.5 + the<GameRandom>().zeroToOne(); // seconds until a jump or fall begins
}
}

void Entrance::prepare(int initState, const std::string &param)
{
	const bool known = initState > 0 && initState < int(std::size(KINDS));
	kind = known ? KINDS[initState].kind : eNormal;
	initialPosition = me.position();
	facedLeft = me.isFaceLeft();
	const auto &row = KINDS[kind];
	waits = row.waits;
	me.setVisible(!row.hidden);
	if(row.stays)
		me.mSpeed = 0;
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
	const bool hides = KINDS[kind].hidden;
	me.setVisible(!hides);
	waits = hides;
	if(hides) {
		me.mSpeed = 0;
		return;
	}
	me.setOrient(facedLeft ? ObjOrientation::eLeft : ObjOrientation::eRight);
	setWalkInPos();
}

void Entrance::setWalkInPos()
{
	me.stand();
	if(!me.actArea)
		return ccwarn("nil act area for mon:%d", me.getInstID().value());
	me.setPosition(facedLeft ? me.actArea->right() + OFF_STAGE : me.actArea->x - OFF_STAGE,
				   initialPosition.value_or(me.position()).y);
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
	constexpr float CLOSE = 200;
	if(!waits || kind != eWalkToMainRole)
		return false;
	cclog("walking to mainrole");
	const MainRole *hero = me.scene()->hero();
	if(!hero || me.position().distance(hero->position()) <= CLOSE) {
		waits = false;
		me.invulnerable.clear();
		return false;
	}
	Vec2 to = hero->position();
	if(const auto &area = me.subArea ? me.subArea : me.actArea)
		to.x = std::max(area->x + me.getBodyWidthHalf(), to.x - CLOSE);
	me.walkTo(to, {}, true, 2);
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
	const Vec2 at = me.position();
	if(at.y < area.y || at.y > area.top()) {
		pendingJumpIn(kind == eJumpFromUpsideArea ? std::optional(chooseJumpFromAbove()) : std::nullopt);
		return true;
	}
	if(kind != eOutOfViewWalkIn || (at.x >= area.x && at.x <= area.right()))
		return false;
	const float half = me.getBodyWidthHalf();
	me.walkTo({at.x < area.x ? area.x + half : area.right() - half, drawHeight(area)}, {}, true);
	return true;
}

void Entrance::stopWaiting(const Rect &area)
{
	waits = false;
	me.mSpeed = me.row.walkSpeed;
	if(kind == eOutOfView)
		me.setY(area.top() + OVER_AREA);
	else if(kind == eJumpFromUpsideArea)
		me.setY(area.top() + HIGH_OVER_AREA);
}

// ---------------------------------------------------------------- jumping and falling in

JumpWay Entrance::chooseJumpFromAbove()
{
	constexpr int NEAREST = 149, RANGE = 51;
	const bool left = draw(2) == 1;
	me.setOrient(left ? ObjOrientation::eLeft : ObjOrientation::eRight);
	const float aside = NEAREST + draw(RANGE), down = NEAREST + draw(RANGE);
	return {me.position(), me.position() + Vec2{left ? -aside : aside, -down}};
}

JumpWay Entrance::chooseJumpFromSide()
{
	constexpr float NEAREST = 150;
	const Rect &sight = me.scene()->visibleRect;
	const bool fromLeft = fromAnySide ? draw(100) >= 50 : !facedLeft;
	me.setOrient(fromLeft ? ObjOrientation::eRight : ObjOrientation::eLeft);
	const float start = fromLeft ? sight.x : sight.right(), inward = draw(200) + NEAREST;
	const float height = me.actArea ? drawHeight(*me.actArea) : 100;
	return {{start, me.position().y}, {fromLeft ? start + inward : start - inward, height}};
}

void Entrance::pendingJumpIn(const std::optional<JumpWay> &way)
{
	me.pauseAIFlag = true;
	me.callLater(moment(), [this, way] { jumpIn(way); });
}

void Entrance::pendingFallIn(const std::optional<JumpWay> &way)
{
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
	me.setCurrentFloatingHeight(FALL);
	me.callLater(moment(), [this, way] { fallIn(way); });
}

void Entrance::jumpIn(const std::optional<JumpWay> &given)
{
	me.pauseAIFlag = true;
	me.setVisible(true);
	const JumpWay way = given ? *given : chooseJumpFromSide();
	me.setPosition(way.from);
	me.authority().onJumpedIn(me, way.from, way.to);
	me.jump(JUMP, way.to, [this](Ended how) { onArrived(how); });
}

void Entrance::fallIn(const std::optional<JumpWay> &way)
{
	me.setVisible(true);
	if(way)
		me.setPosition(way->from);
	me.authority().onJumpedIn(me, me.position(), way ? way->to : me.position());
	me.jump(0, way ? std::optional(way->to) : std::nullopt, [this](Ended how) {
		if(how == Ended::done)
			me.jump(HOP, {}, [this](Ended hopped) { onArrived(hopped); });
		else
			onArrived(how);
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
