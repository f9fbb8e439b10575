#include "features/demon/DemonFight.h"
#include "core/MultiLang.h"
#include "features/demon/DemonController.h"
#include "hud/BoutClock.h"
#include "hud/Hud.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "ui/FloatingMsg.h"
#include <cmath>

namespace {
constexpr int FIGHT_SECONDS = 60;
// The demon's id at the moment when it joins the scene. It gets another id later if a player has the same one.
constexpr ObjId DEMON_INSTANCE_ID{1001};
}

DemonFight::DemonFight(int power, int64_t demonLife)
	: Bout("demon.exit_demon_scene"), power(std::max(1, power)), life(demonLife)
{
	keepSubscription(the<Event>().Register(ON_SCENE_MON_ADDED, [this](Obj &monster) {
		if(monster.getInstID() == DEMON_INSTANCE_ID)
			enemy = std::dynamic_pointer_cast<Monster>(monster.shared_from_this());
	}));
}

void DemonFight::adjustHeroAttributes(MainRole &hero)
{
	hero.attr.hpLim *= power;
	hero.attr.hp = hero.attr.hpLim;
	hero.attr.total_defence *= power;
	hero.attr.total_attack *= power;
}

void DemonFight::addHudPanels(Hud &hud)
{
	hud.node("nodeTopCenter").addNew<PlateClock>();
}

// Tells the server how long the fight lasts. The server replies with the time left.
void DemonFight::startCountdown()
{
	setDisplayedTime(FIGHT_SECONDS, Count::down);
	the<GameSocket>().send(SetDemonFightTime{FIGHT_SECONDS});
}

void DemonFight::onHeroEntered()
{
	startCountdown();
	keepSubscription(the<Event>().Register(ON_ROLE_DEATH, whileAlive(*this, [this](const Role &) { endFight(); })));
	keepSubscription(the<Event>().Register(ON_MONSTER_KILLED,
										   whileAlive(*this, [this](Monster &monster) { onMonsterKilled(monster); })));
	if(endsAfterLoading)
		endFight();
}

void DemonFight::setSecondsLeft(int seconds)
{
	if(!isFightOver())
		setDisplayedTime(seconds, Count::down);
}

void DemonFight::onMonsterKilled(const Monster &monster)
{
	if(&monster != demon())
		return;
	isDemonDefeated = true;
	endFight();
}

// Waits until the scene has loaded. Otherwise the demon would attack the hero while the result is shown.
void DemonFight::onStoppedByServer()
{
	if(the<SceneEntry>().isEnterSceneCompleted())
		endFight();
	else
		endsAfterLoading = true;
}

// Reports the demon's remaining life to the server. The function may be called twice, for example if the time runs out
// just after the hero's defeat. The server ignores the second report.
void DemonFight::endFight()
{
	constexpr double RESULT_TIMEOUT = 10; // seconds; the result may get lost
	if(stopFight())
		leaveWithoutResultAfter(RESULT_TIMEOUT);

	if(const Monster *monster = demon())
		life = std::ceil(std::max(0.0, double(monster->attr.hp)));
	if(isDemonDefeated)
		life = 0;

	the<DemonController>().reportFight(life);
}

void DemonFight::onResultRefused()
{
	if(leaveWithoutResult())
		showFailMsg(text("common.unknownmsg"));
}
