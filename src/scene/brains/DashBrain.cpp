#include "scene/brains/DashBrain.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"

namespace {
constexpr float WAITING_DISTANCE = 200; // from the area or the screen, while the monster waits
}

void DashBrain::start()
{
	if(isActive())
		return;
	MonsterBrain::start();
	me.setVisible(false);
	if(me.actArea)
		waitingX = {me.actArea->x - WAITING_DISTANCE, me.actArea->right() + WAITING_DISTANCE};
	toRight = !me.entrance.facedLeftInitially();
}

void DashBrain::think()
{
	if(me.riding.isMountPending() || !prepareToAct())
		return;
	me.checkAndFindTarget();

	const Rect &visibleRect = me.scene()->visibleRect;
	if(!waitingX)
		waitingX = {visibleRect.x - WAITING_DISTANCE, visibleRect.right() + WAITING_DISTANCE};

	const bool isIdle = me.getState() == ObjState::eIDLE;
	switch(state) {
	case waiting:
		if(canAtk)
			dashIn();
		break;
	case dashingIn:
		if(isIdle && isNear(attackPos.x))
			strike();
		else if(isIdle)
			walkAnywhere(attackPos);
		break;
	case attacking:
		if(isIdle) {
			state = dashingOut;
			dashOut();
		}
		break;
	case dashingOut: dashOut(); break;
	}
}

bool DashBrain::isNear(float x) const
{
	constexpr float CLOSE = 10;
	return std::abs(me.position().x - x) < CLOSE;
}

void DashBrain::dashIn()
{
	constexpr float DISTANCE_FROM_EDGE = 200; // of the screen, where a monster strikes that dashes only once
	const Rect &visibleRect = me.scene()->visibleRect;
	Vec2 start{toRight ? waitingX->left : waitingX->right, me.position().y};
	if(!once && me.actArea)
		start.y = chooseRandomY(*me.actArea);
	me.setPosition(start);
	me.setVisible(true);

	attackPos.y = start.y;
	if(!once)
		attackPos.x = visibleRect.x + the<GameRandom>().fromOneTo(visibleRect.width + 1) - 1;
	else if(toRight)
		attackPos.x = visibleRect.x + DISTANCE_FROM_EDGE;
	else
		attackPos.x = visibleRect.right() - DISTANCE_FROM_EDGE;
	walkAnywhere(attackPos);
	state = dashingIn;
}

void DashBrain::strike()
{
	const int skillId = getDashMonSkillId();
	cclog("skillId:%d", skillId);
	if(const auto *row = the<SkillCfg>().getSkillMoveLevel(skillId, 1, 1)) {
		me.launchSkillMove(*row);
		canAtk = false;
		me.setTarget(nullptr);
	}
	state = attacking;
}

// The first skill is for targets in front of the monster, the second for targets behind it.
int DashBrain::getDashMonSkillId() const
{
	const auto &skills = me.row.skill;
	if(skills.empty())
		ccwarn("not enough skill configured for dash mon");
	if(skills.size() < 2)
		return skills.empty() ? 0 : skills[0].id;
	const Obj *target = me.getTarget();
	if(!target)
		return 0;
	const bool isTargetOnLeft = target->position().x <= me.position().x;
	const bool isTargetInFront = isTargetOnLeft == me.isFaceLeft();
	return skills[isTargetInFront ? 0 : 1].id;
}

// A monster that dashes only once leaves where it came in. Others cross the area, and come back from that side.
void DashBrain::dashOut()
{
	const bool leavesToLeft = once ? toRight : !toRight;
	const float exitX = leavesToLeft ? waitingX->left : waitingX->right;
	if(isNear(exitX)) {
		toRight = leavesToLeft;
		state = waiting;
		me.setVisible(false);
		if(once)
			me.realDeath();
	} else if(me.getState() == ObjState::eIDLE)
		walkAnywhere({exitX, me.position().y});
}
