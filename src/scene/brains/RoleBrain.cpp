#include "scene/brains/RoleBrain.h"
#include "battle/BattleAuthority.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/PortalCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "features/skill/SlotSkill.h"
#include "scene/BattleCourse.h"
#include "scene/Scene.h"
#include "scene/actors/Role.h"
#include "scene/map/MapLayer.h"
#include <utility>

namespace {
constexpr float IN_FRONT = 80; // distance from the target during an attack
constexpr int IN_FRONT_SPREAD = 30;
constexpr float ASIDE = 200;
// Without enemies, the role walks to a goal near the area's right edge. GOAL_FROM_EDGE is the distance from the edge,
// as a share of the screen's width. At a distance of GOAL_NEAR units, the goal counts as reached.
constexpr float GOAL_FROM_EDGE = 0.3f, GOAL_NEAR = 100;

int random(int n)
{
	return the<GameRandom>().fromOneTo(n);
}
}

RoleBrain::RoleBrain(Role &self) : DecidingBrain(self), role(self) {}

void RoleBrain::stop()
{
	DecidingBrain::stop();
	chosen = nullptr;
}

void RoleBrain::think()
{
	if(!mayChooseNextAct() || role.mSpeed <= 0)
		return;
	Scene &scene = *role.scene();
	const Obj *target = scene.findObj(mTargetInstId);
	const bool isNew = !target || !target->visible() || target->isDeadFightingObj();
	if(isNew && !AIFindTarget())
		return moveWithoutTarget();
	target = scene.findObj(mTargetInstId);
	if(!chosen) {
		AIGetSkillToAttack();
		if(!chosen)
			ccwarn("Role AI: can not select a skill");
		const auto &area = scene.areas.current;
		if(area && (!chosen || (!isNew && mEscDistAfterAtk > 0)))
			return stepAside(*area);
	}
	// Other clients are only told of skills and walks. So in a shared battle, don't turn while neither is possible.
	if(role.canChangeToState(ObjState::eSKILL) || !role.authority().isBattleShared())
		role.setOrient(role.position().x < target->position().x ? ObjOrientation::eRight : ObjOrientation::eLeft);
	const bool reaches =
		chosen && target->getType() != ObjType::ePortal &&
		(chosen->needsNoTarget() || role.getActualAffectRect(*chosen).intersects(target->calcBeAtkRect()));
	reaches ? attack() : approach(*target);
}

void RoleBrain::attack()
{
	role.stand();
	chosen->aiTarget = mTargetInstId;
	if(role.launchSkillMove(std::exchange(chosen, nullptr))) {
		mAIState = AI_Busy;
		role.onSkillUsed(mAISkillSlot, mAISkillCD);
	}
}

// Two fighters who go after each other would run side by side forever, so one of them has to wait.
bool RoleBrain::isBeingApproachedBy(const Obj &target) const
{
	const auto *other = dynamic_cast<const RoleBrain *>(target.brain.get());
	return other && other->mTargetInstId == role.getInstID() && target.getState() == ObjState::eWALK &&
		   std::abs(target.position().x - role.position().x) < IN_FRONT;
}

void RoleBrain::approach(const Obj &target)
{
	if(isBeingApproachedBy(target)) {
		role.stand();
		return;
	}
	Vec2 to = target.position();
	if(target.isFightingObj()) {
		const float away = IN_FRONT + random(IN_FRONT_SPREAD + 1) - 1;
		to.x += target.isFaceLeft() ? -away : away;
	}
	walk(to);
}

// Goes to a random point on an ellipse around the current place. The ellipse is half as high as wide.
void RoleBrain::stepAside(const Rect &area)
{
	const float wide = mEscDistAfterAtk > 0 ? mEscDistAfterAtk : ASIDE, margin = role.getBodyWidthHalf();
	const Vec2 at = role.position();
	const float x = std::max(std::min(at.x - wide + random(2 * wide + 1) - 1, area.right() - margin), area.x + margin);
	const float share = (x - at.x) / wide;
	float off = wide / 2 * std::sqrt(std::max(0.f, 1 - share * share));
	if(random(100) > 50)
		off = -off;
	if(at.y + off > area.top() || at.y + off < area.y)
		off = -off;
	goTo({x, at.y + off});
}

// ---------------------------------------------------------------- no enemies

// Goes on to the next fight, or wanders around if enemies may still come here.
void RoleBrain::moveWithoutTarget()
{
	const Scene &scene = *role.scene();
	const auto &area = scene.areas.current;
	const Vec2 at = role.position();
	if(const auto line = the<BattleCourse>().getPendingNextAreaX()) {
		if(at.x <= *line)
			goTo({*line + role.getBodyWidthHalf() + 1, at.y});
		return;
	}
	if(!area)
		return;
	const auto emptyArea = the<MapLayer>().check_empty_area();
	const float goal =
		emptyArea ? area->x + *emptyArea : std::max(0.f, area->right() - scene.visibleRect.width * GOAL_FROM_EDGE);
	if(at.x > goal - GOAL_NEAR)
		return wander(*area);
	if(walk({goal, at.y}) && emptyArea)
		mAIState = AI_Random;
}

void RoleBrain::wander(Rect area)
{
	const float margin = role.getBodyWidthHalf();
	area = {area.x + margin, area.y, std::max(0.f, area.width - 2 * margin), area.height};
	if(const Vec2 to = role.getRandomDest(); area.contains(to))
		goTo(to);
}

void RoleBrain::goTo(Vec2 to)
{
	if(walk(to))
		mAIState = AI_Random;
}

// ---------------------------------------------------------------- target and skill

// Chooses the nearest enemy who can be hurt. Exits count as well, since the role has to walk into them.
bool RoleBrain::AIFindTarget()
{
	chosen = nullptr;
	const Scene &scene = *role.scene();
	auto found = scene.enemiesOf(role);
	std::erase_if(found, [](Obj *enemy) { return enemy->invulnerable.isRunning(); });
	for(Obj *portal : scene.findObjsByType(ObjType::ePortal)) {
		const PortalRow *row = the<PortalCfg>().get(portal->mTpltID);
		const bool isExit = !row || row->portalType != PortalType::eNPCEscapePortal;
		if(isExit && portal->visible() && scene.areas.isInside(portal->position(), scene.areas.current))
			found.push_back(portal);
	}
	const Obj *nearest = role.getNearestObj(found);
	if(nearest)
		mTargetInstId = nearest->getInstID();
	return nearest;
}

std::optional<RoleBrain::Choice> RoleBrain::chooseSkill() const
{
	std::optional<Choice> best;
	int highest = 0, candidates = 0;
	for(int slot = EventType::eAttack; slot <= EventType::eAtkSkill5; slot++) {
		const auto skill = role.getSkillInfoFromSlot(slot);
		const SkillRow *row = skill ? the<SkillCfg>().get(skill->id) : nullptr;
		const SkillLevelRow *level = row ? the<SkillCfg>().getSkillLevel(skill->id, skill->level) : nullptr;
		if(!level || row->AIPrio <= 0 || role.coolDownLeft(slot) > 0)
			continue;
		const bool takes = mAISelectRandomSkill ? random(++candidates) == 1 : row->AIPrio > highest;
		if(takes) {
			highest = row->AIPrio;
			best = {slot, level};
		}
	}
	return best;
}

void RoleBrain::AIGetSkillToAttack()
{
	const auto choice = role.getState() == ObjState::eSKILL ? std::nullopt : chooseSkill();
	if(!choice)
		return;
	mAISkillSlot = choice->slot;
	mAISkillCD = choice->level->cd;
	role.resetCombo();
	const SkillMoveLevelRow *move = role.checkAttackSkill(choice->level->skillId, choice->level->level);
	if(!move) { // too little force
		mAISkillSlot = EventType::eAttack;
		mAISkillCD = 0;
		move = role.checkAttackSkill();
	}
	if(move)
		chosen = std::make_shared<SkillMove>(*move);
}
