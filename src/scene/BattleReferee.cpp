#include "scene/BattleReferee.h"
#include "battle/BattleEvent.h"
#include "features/login/LoginEvents.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/SceneKind.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"

void BattleReferee::start()
{
	battleEventSubscription = the<Scene>().events.connect([this](const BattleEvent &event) { onBattleEvent(event); });
	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { disconnected = true; });
	enterSceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { disconnected = false; });
}

void BattleReferee::onBattleEvent(const BattleEvent &event)
{
	if(!sceneKind(the<Game>().getSceneType()).refereed)
		return;
	auto &course = the<BattleCourse>();
	auto *monster = dynamic_cast<Monster *>(event.obj);
	// Generals are also of class Monster, but of another type. Their deaths don't count.
	const bool isCountedMonster = monster && monster->getType() == ObjType::eMonster && !disconnected;
	switch(event.type) {
	case EventType::eBattleHit:
		if(!isCountedMonster || monster->attr.hp > 0 || monster->isReviveMon())
			return;
		course.lastHitOnMonster(*monster);
		the<Event>().Trigger(ON_MONSTER_KILLED, *monster);
		return;
	case EventType::eMonsterDeath:
		if(isCountedMonster)
			course.killMonster();
		return;
	case EventType::eMainRoleDeath:
		if(!disconnected)
			course.mainRoleDeath();
		return;
	case EventType::eEscapeNPCDeath: onEscortDied(*event.obj); return;
	default: return;
	}
}

// The battle is lost if all escorted NPCs are dead, or one that is marked `oneForAll`.
void BattleReferee::onEscortDied(const Obj &npc)
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero || the<BattleCourse>().isPassed() || the<BattleCourse>().isFailed())
		return;

	auto &followers = *hero->followers;
	followers.EscapeNPCDead();
	const auto *escort = dynamic_cast<const EscapeNPC *>(&npc);
	const bool losesAlone = escort && escort->getOneForAll();
	const bool areAllDead = followers.getEscapeNPCDeadCount() >= followers.getEscapeNPCCount();
	if(!losesAlone && !areAllDead)
		return;

	the<BattleCourse>().stopAutoFight();
	the<BattleCourse>().alreadyFailed();
	if(!disconnected)
		the<BattleCourse>().showDefeat();
}
