/*
 * Creates the NPCs and generals who accompany the hero, and removes escaped NPCs. Both ways of
 * creating one set the template id and position first and the instance id next, so that the
 * character is complete when he joins the scene or the hero's followers. Without a hero, nobody is
 * added as a follower.
 */
#include "scene/actors/Allies.h"
#include "battle/show/BattleShow.h"
#include "config/tables/MonsterCfg.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/MainRole.h"

std::shared_ptr<EscapeNPC> createEscapeNPC(Vec2 at, int monsterId, ObjId id, bool joins)
{
	const auto npc = std::dynamic_pointer_cast<EscapeNPC>(the<ObjMgr>().create(ObjType::eEscapeNPC, monsterId));
	npc->mTpltID = monsterId;
	npc->setPosition(at);
	npc->ptOrigPos = at;
	if(id)
		npc->setInstID(id);
	if(joins)
		the<Scene>().objJoinScene(npc);
	if(MainRole *hero = the<Game>().getMainRole())
		hero->followers->addFollower(*npc);
	return npc;
}

void removeEscapeNPC(Obj &npc)
{
	constexpr int EFFECT_ID = 302;
	if(BattleShow *show = npc.battleShow())
		show->playEffect(EFFECT_ID, 0, npc);
	npc.removeSelf();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->followers->removeFollower(npc);
}

std::shared_ptr<AssistNPC> createAssistNPC(Vec2 at, int monsterId, AssistWay how)
{
	// Checked before the creation, because its result is used without a null check.
	if(!the<MonsterCfg>().get(monsterId))
		return nullptr;
	const auto general = std::dynamic_pointer_cast<AssistNPC>(the<ObjMgr>().create(ObjType::eAssistNPC, monsterId));
	general->mTpltID = monsterId;
	general->setPosition(at);
	general->setInstID(how.id ? how.id : the<Scene>().reserveId(ObjType::eAssistNPC));
	// Also sent if the general doesn't join yet, so listeners may get one who has an id and a
	// position but no scene.
	the<Event>().Trigger(ON_SCENE_ROLE_ADDED, *general);
	if(how.joins)
		the<Scene>().objJoinScene(general);
	MainRole *hero = the<Game>().getMainRole();
	if(how.follows && hero)
		hero->followers->addFollower(*general);
	return general;
}
