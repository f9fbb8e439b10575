#include "scene/brains/PassByBrain.h"
#include "battle/BattleAuthority.h"
#include "battle/skill/SkillMove.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"

void PassByBrain::think()
{
	constexpr float CLOSE = 10;
	if(me.riding.isMountPending())
		return;
	if(std::abs(me.position().x - getExitX()) < CLOSE) {
		if(me.visible()) {
			me.setVisible(false);
			me.authority().onLeftScene(me);
			me.death();
		}
		return;
	}
	me.walkTo({getExitX(), me.position().y}, {}, true);
	if(!struck)
		tryAttack();
}

float PassByBrain::getExitX() const
{
	constexpr float BEYOND = 20;
	const auto &config = me.getSceneConfig();
	const auto orient = config.find("initOrient");
	const Size map = the<MapLayer>().getTileMapSize();
	const Rect area = me.actArea.value_or(Rect{0, 0, map.width, map.height});
	return orient != config.end() && orient->second == "left" ? area.x - BEYOND : area.right() + BEYOND;
}

void PassByBrain::tryAttack()
{
	const MainRole *hero = me.scene()->hero();
	if(!hero || hero->isDeadFightingObj() || !me.canChangeToState(ObjState::eSKILL) ||
	   !hero->calcBeAtkRect().contains(me.position()))
		return;
	if(const auto *row = the<SkillCfg>().getSkillMoveLevel(getRandomSkillId(), 1, 1))
		struck = me.launchSkillMove(*row);
}
