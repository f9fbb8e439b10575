/*
 * Turns the events of the fighters into the progress or defeat of the battle, in scenes that are
 * marked as refereed. start() subscribes to these events, and also to the two that set and clear
 * `disconnected`. A monster counts in two steps: the deadly hit announces the kill, and its later
 * death event lets AreaFight check whether the wave is over.
 */
#include "scene/BattleReferee.h"
#include "battle/BattleEvent.h"
#include "features/login/LoginEvents.h"
#include "scene/AreaFight.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/LastHit.h"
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
	auto *monster = dynamic_cast<Monster *>(event.obj);
	// Generals are also of class Monster, but of another type. Their deaths don't count.
	const bool isCountedMonster = monster && monster->getType() == ObjType::eMonster && !disconnected;
	switch(event.type) {
	case EventType::eBattleHit:
		// Monsters that revive aren't announced as killed here, but their death events still reach
		// killMonster().
		if(!isCountedMonster || monster->attr.hp > 0 || monster->isReviveMon())
			return;
		lastHitOnMonster(*monster);
		the<Event>().Trigger(ON_MONSTER_KILLED, *monster);
		return;
	case EventType::eMonsterDeath:
		if(isCountedMonster)
			the<AreaFight>().killMonster();
		return;
	case EventType::eMainRoleDeath:
		if(!disconnected)
			the<BattleOutcome>().mainRoleDeath();
		return;
	case EventType::eEscapeNPCDeath: onEscortDied(*event.obj); return;
	default: return;
	}
}

// The battle is lost if all escorted NPCs are dead, or one that is marked `oneForAll`.
void BattleReferee::onEscortDied(const Obj &npc)
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero || the<BattleOutcome>().isPassed() || the<BattleOutcome>().isFailed())
		return;

	auto &followers = *hero->followers;
	// Called before the counts are compared, so that this death is included. With three escorts,
	// the third death gives 3 >= 3 and loses the battle.
	followers.EscapeNPCDead();
	const auto *escort = dynamic_cast<const EscapeNPC *>(&npc);
	const bool losesAlone = escort && escort->getOneForAll();
	const bool areAllDead = followers.getEscapeNPCDeadCount() >= followers.getEscapeNPCCount();
	if(!losesAlone && !areAllDead)
		return;

	the<BattleOutcome>().stopAutoFight();
	the<BattleOutcome>().alreadyFailed();
	// After a lost connection, the battle is still marked as failed, but no defeat screen opens.
	if(!disconnected)
		the<BattleOutcome>().showDefeat();
}
