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
	if(std::abs(me.position().x - end()) < CLOSE) {
		if(me.visible()) {
			me.setVisible(false);
			me.authority().onLeftScene(me);
			me.death();
		}
		return;
	}
	me.walkTo({end(), me.position().y}, {}, true);
	if(!struck)
		strike();
}

float PassByBrain::end() const
{
	constexpr float BEYOND = 20;
	const auto &config = me.getSceneConfig();
	const auto orient = config.find("initOrient");
	const Size map = the<MapLayer>().getTileMapSize();
	const Rect area = me.actArea.value_or(Rect{0, 0, map.width, map.height});
	return orient != config.end() && orient->second == "left" ? area.x - BEYOND : area.right() + BEYOND;
}

void PassByBrain::strike()
{
	const MainRole *hero = me.scene()->hero();
	if(!hero || hero->isDeadFightingObj() || !me.canChangeToState(ObjState::eSKILL) ||
	   !hero->calcBeAtkRect().contains(me.position()))
		return;
	if(const auto *row = the<SkillCfg>().getSkillMoveLevel(getRandomSkillId(), 1, 1))
		struck = me.launchSkillMove(*row);
}
