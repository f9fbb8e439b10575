/*
 * Puts the player's chosen general into a scene as an allied fighter. placeAssistGeneral looks up
 * the table row, creates the ally beside the hero and then gives it the name, attributes and skill
 * from the row and the player's record. preloadAssistGeneral applies the same scene rule, so
 * nothing is requested for scenes where the general can't join.
 */
#include "features/general/AssistGeneral.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "features/dungeon/DungeonController.h"
#include "features/general/GeneralLook.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneKind.h"
#include "scene/actors/Allies.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/Formats.h"

namespace {
// In a barrier the general is placed on the first map, and then follows the hero to the next ones like all companions.
bool mayGeneralJoin(int sceneType)
{
	const bool isLaterMap = sceneType == SceneType::stCopy && the<DungeonController>().getCurBarrierOrder() != 1;
	return sceneKind(sceneType).general && !isLaterMap;
}
}

void placeAssistGeneral(int sceneType, const DATA_GENERAL_INFO &general)
{
	const GeneralRow *row = the<GeneralCfg>().get(general.base_id);
	const MainRole *hero = the<Game>().getMainRole();
	if(!row || !hero || !mayGeneralJoin(sceneType))
		return;

	constexpr int DISTANCE = 10, LIFE_FACTOR = 3;
	const Vec2 position{hero->position().x - DISTANCE, hero->position().y};
	const auto ally = createAssistNPC(position, row->monster_id, {.joins = true});
	if(!ally)
		return;

	ally->setName(row->name, getRGBColorByQuality(row->color));
	ally->setCareerIcon(get_career_icon_res(row->career));
	ally->apply_data_battle_attr(general.ba);
	// Must come after apply_data_battle_attr, so that the tripled value is the one that stays.
	// With 500 hp in the record, the general starts with 1500 of 1500.
	ally->attr.hpLim = ally->attr.hp = general.ba.hp * LIFE_FACTOR;
	ally->updateHpDisplay();
	// Only the first active skill is used. A general with 2 stars passes 3 here, one without stars
	// passes 1.
	if(!row->active_skill.empty())
		ally->setSpecialSkillInfo(row->active_skill.front(), general.star_lv + 1);

	if(sceneType == SceneType::stCopy) // the start sign will start the general together with all other fighters
		return;
	// The area is set before the brain starts to act.
	ally->actArea = the<Scene>().areas.current;
	if(ally->brain)
		ally->brain->start();
}

void preloadAssistGeneral(int sceneType, const DATA_GENERAL_INFO &general, ObjMgr &preloads)
{
	const GeneralRow *row = mayGeneralJoin(sceneType) ? the<GeneralCfg>().get(general.base_id) : nullptr;
	const MonsterRow *monster = row ? the<MonsterCfg>().get(row->monster_id) : nullptr;
	if(monster)
		preloads.requestArmCache(monster->res_id);
}
