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
constexpr float ATTACK_DISTANCE = 80; // from the target
constexpr int ATTACK_DISTANCE_RANGE = 30; // the distance may be larger by this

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
	const bool needsNewTarget = !target || !target->visible() || target->isDeadFightingObj();
	if(needsNewTarget && !AIFindTarget())
		return moveWithoutTarget();
	target = scene.findObj(mTargetInstId);

	if(!chosen) {
		AIGetSkillToAttack();
		if(!chosen)
			ccwarn("Role AI: can not select a skill");
		const bool pausesBetweenAttacks = !needsNewTarget && mEscDistAfterAtk > 0;
		const auto &area = scene.areas.current;
		if(area && (!chosen || pausesBetweenAttacks))
			return stepAside(*area);
	}

	// Other clients are only told of skills and walks. So in a shared battle, don't turn while neither is possible.
	if(role.canChangeToState(ObjState::eSKILL) || !role.authority().isBattleShared())
		role.setOrient(role.position().x < target->position().x ? ObjOrientation::eRight : ObjOrientation::eLeft);
	if(canHit(*target))
		attack();
	else
		approach(*target);
}

bool RoleBrain::canHit(const Obj &target) const
{
	if(!chosen || target.getType() == ObjType::ePortal)
		return false;
	return chosen->needsNoTarget() || role.getActualAffectRect(*chosen).intersects(target.calcBeAtkRect());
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
	const auto *targetBrain = dynamic_cast<const RoleBrain *>(target.brain.get());
	const bool isAfterThisRole = targetBrain && targetBrain->mTargetInstId == role.getInstID();
	return isAfterThisRole && target.getState() == ObjState::eWALK &&
		   std::abs(target.position().x - role.position().x) < ATTACK_DISTANCE;
}

void RoleBrain::approach(const Obj &target)
{
	if(isBeingApproachedBy(target)) {
		role.stand();
		return;
	}

	Vec2 destination = target.position();
	if(target.isFightingObj()) { // the place in front of the target
		const float distance = ATTACK_DISTANCE + random(ATTACK_DISTANCE_RANGE + 1) - 1;
		destination.x += target.isFaceLeft() ? -distance : distance;
	}
	walk(destination);
}

// Goes to a random point on an ellipse around the current place. The ellipse is half as high as wide.
void RoleBrain::stepAside(const Rect &area)
{
	constexpr float DEFAULT_RADIUS = 200;
	const float radiusX = mEscDistAfterAtk > 0 ? mEscDistAfterAtk : DEFAULT_RADIUS, radiusY = radiusX / 2;
	const Vec2 centre = role.position();

	const float margin = role.getBodyWidthHalf();
	const float randomX = centre.x - radiusX + random(2 * radiusX + 1) - 1;
	const float x = std::max(std::min(randomX, area.right() - margin), area.x + margin);

	const float shareX = (x - centre.x) / radiusX;
	float offsetY = radiusY * std::sqrt(std::max(0.f, 1 - shareX * shareX));
	if(random(100) > 50)
		offsetY = -offsetY;
	const bool isOutsideOfArea = centre.y + offsetY > area.top() || centre.y + offsetY < area.y;
	if(isOutsideOfArea)
		offsetY = -offsetY;
	goTo({x, centre.y + offsetY});
}

// ---------------------------------------------------------------- no enemies

// Goes on to the next fight, or wanders around if enemies may still come here.
void RoleBrain::moveWithoutTarget()
{
	const Scene &scene = *role.scene();
	const auto &area = scene.areas.current;
	const Vec2 position = role.position();
	if(const auto nextAreaX = the<BattleCourse>().getPendingNextAreaX()) {
		if(position.x <= *nextAreaX)
			goTo({*nextAreaX + role.getBodyWidthHalf() + 1, position.y});
		return;
	}
	if(!area)
		return;

	constexpr float DISTANCE_FROM_EDGE = 0.3f; // between the usual goal and the area's right edge, in screen widths
	constexpr float ARRIVAL_DISTANCE = 100; // at this distance, the goal counts as reached
	const auto emptyAreaDistance = the<MapLayer>().check_empty_area();
	float goalX = std::max(0.f, area->right() - scene.visibleRect.width * DISTANCE_FROM_EDGE);
	if(emptyAreaDistance)
		goalX = area->x + *emptyAreaDistance;
	if(position.x > goalX - ARRIVAL_DISTANCE)
		return wander(*area);
	if(walk({goalX, position.y}) && emptyAreaDistance)
		mAIState = AI_Random;
}

void RoleBrain::wander(Rect area)
{
	const float margin = role.getBodyWidthHalf();
	const Rect placesForBody{area.x + margin, area.y, std::max(0.f, area.width - 2 * margin), area.height};
	const Vec2 destination = role.getRandomDest();
	if(placesForBody.contains(destination))
		goTo(destination);
}

void RoleBrain::goTo(Vec2 destination)
{
	if(walk(destination))
		mAIState = AI_Random;
}

// ---------------------------------------------------------------- target and skill

// Chooses the nearest enemy who can be hurt. Exits count as well, since the role has to walk into them.
bool RoleBrain::AIFindTarget()
{
	chosen = nullptr;
	const Scene &scene = *role.scene();
	auto targets = scene.enemiesOf(role);
	std::erase_if(targets, [](Obj *enemy) { return enemy->invulnerable.isRunning(); });
	for(Obj *portal : scene.findObjsByType(ObjType::ePortal)) {
		const PortalRow *row = the<PortalCfg>().get(portal->mTpltID);
		const bool isExit = !row || row->portalType != PortalType::eNPCEscapePortal;
		if(isExit && portal->visible() && scene.areas.isInside(portal->position(), scene.areas.current))
			targets.push_back(portal);
	}

	const Obj *nearest = role.getNearestObj(targets);
	if(nearest)
		mTargetInstId = nearest->getInstID();
	return nearest;
}

std::optional<RoleBrain::Choice> RoleBrain::chooseSkill() const
{
	std::optional<Choice> choice;
	int highestPriority = 0, candidateCount = 0;
	for(int slot = EventType::eAttack; slot <= EventType::eAtkSkill5; slot++) {
		const auto skill = role.getSkillInfoFromSlot(slot);
		const SkillRow *row = skill ? the<SkillCfg>().get(skill->id) : nullptr;
		const SkillLevelRow *level = row ? the<SkillCfg>().getSkillLevel(skill->id, skill->level) : nullptr;
		if(!level || row->AIPrio <= 0 || role.coolDownLeft(slot) > 0)
			continue;

		candidateCount++;
		bool isChosen = false;
		if(mAISelectRandomSkill) // chance 1, 1/2, 1/3 ..., so that all skills are equally likely in the end
			isChosen = random(candidateCount) == 1;
		else
			isChosen = row->AIPrio > highestPriority;
		if(isChosen) {
			highestPriority = row->AIPrio;
			choice = {slot, level};
		}
	}
	return choice;
}

void RoleBrain::AIGetSkillToAttack()
{
	if(role.getState() == ObjState::eSKILL)
		return;
	const auto choice = chooseSkill();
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
