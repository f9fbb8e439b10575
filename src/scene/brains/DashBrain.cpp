#include "scene/brains/DashBrain.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"

namespace {
// BESIDE is the distance from the area, or from the screen, while the monster waits. A monster that dashes only
// once strikes at the distance INSIDE from the edge of the screen.
constexpr float BESIDE = 200, INSIDE = 200;
}

void DashBrain::start()
{
	if(isActive())
		return;
	MonsterBrain::start();
	me.setVisible(false);
	if(me.actArea)
		offStage = {me.actArea->x - BESIDE, me.actArea->right() + BESIDE};
	toRight = !me.entrance.facedLeftInitially();
}

void DashBrain::think()
{
	if(me.riding.isMountPending() || !prepareToAct())
		return;
	me.checkAndFindTarget();
	const Rect &sight = me.scene()->visibleRect;
	if(!offStage)
		offStage = {sight.x - BESIDE, sight.right() + BESIDE};
	const bool idle = me.getState() == ObjState::eIDLE;
	if(state == waiting && canAtk)
		dashIn();
	else if(state == dashingIn && idle)
		isNear(attackPos.x) ? strike() : void(me.walkTo(attackPos, {}, true));
	else if(state == dashingOut || (state == attacking && idle)) {
		state = dashingOut;
		dashOut();
	}
}

bool DashBrain::isNear(float x) const
{
	constexpr float CLOSE = 10;
	return std::abs(me.position().x - x) < CLOSE;
}

void DashBrain::dashIn()
{
	const Rect &sight = me.scene()->visibleRect;
	auto &random = the<GameRandom>();
	Vec2 from{toRight ? offStage->left : offStage->right, me.position().y};
	if(!once && me.actArea)
		from.y = me.actArea->y + random.fromOneTo(me.actArea->height + 1) - 1;
	me.setPosition(from);
	me.setVisible(true);
	const float inside = toRight ? sight.x + INSIDE : sight.right() - INSIDE;
	attackPos = {once ? inside : sight.x + random.fromOneTo(sight.width + 1) - 1, from.y};
	me.walkTo(attackPos, {}, true);
	state = dashingIn;
}

void DashBrain::strike()
{
	const int skill = getDashMonSkillId();
	cclog("skillId:%d", skill);
	if(const auto *row = the<SkillCfg>().getSkillMoveLevel(skill, 1, 1)) {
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
	const bool onLeft = target->position().x <= me.position().x;
	return skills[onLeft == me.isFaceLeft() ? 0 : 1].id;
}

void DashBrain::dashOut()
{
	const float out = toRight == once ? offStage->left : offStage->right;
	if(isNear(out)) {
		toRight = toRight == once;
		state = waiting;
		me.setVisible(false);
		if(once)
			me.realDeath();
	} else if(me.getState() == ObjState::eIDLE)
		me.walkTo({out, me.position().y}, {}, true);
}
