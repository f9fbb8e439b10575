/*
 * Every think() that gets past the wait for a mount either makes the monster leave at its exit or
 * walks it on towards that exit, trying to attack on the way until one launch has succeeded.
 */
#include "scene/brains/PassByBrain.h"
#include "battle/BattleAuthority.h"
#include "battle/skill/SkillMove.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"

void PassByBrain::think()
{
	constexpr float ARRIVAL_DISTANCE = 10;
	if(me.riding.isMountPending())
		return;

	const bool isAtExit = std::abs(me.position().x - getExitX()) < ARRIVAL_DISTANCE;
	if(isAtExit) {
		// Being visible marks a monster that hasn't left yet, so hiding it keeps later calls from
		// reporting and ending it again.
		if(me.visible()) {
			me.setVisible(false);
			me.authority().onLeftScene(me);
			me.death();
		}
		return;
	}

	walkAnywhere({getExitX(), me.position().y});
	if(!hasAttacked)
		tryAttack();
}

float PassByBrain::getExitX() const
{
	constexpr float DISTANCE_FROM_AREA = 20;
	const Size map = the<MapLayer>().getTileMapSize();
	const Rect area = me.actArea.value_or(Rect{0, 0, map.width, map.height});
	// On a map 1000 wide without an actArea, the exit is at -20 or 1020, depending on the
	// configured facing.
	const bool goesLeft = MonsterSetup(me.getSceneConfig()).facing == ObjOrientation::eLeft;
	return goesLeft ? area.x - DISTANCE_FROM_AREA : area.right() + DISTANCE_FROM_AREA;
}

void PassByBrain::tryAttack()
{
	const MainRole *hero = me.scene()->hero();
	if(!hero || hero->isDeadFightingObj() || !me.canChangeToState(ObjState::eSKILL))
		return;
	const bool touchesHero = hero->calcBeAtkRect().contains(me.position());
	if(!touchesHero)
		return;
	if(const auto *row = the<SkillCfg>().getSkillMoveLevel(getRandomSkillId(), 1, 1))
		hasAttacked = me.launchSkillMove(*row);
}
