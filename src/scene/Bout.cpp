#include "scene/Bout.h"
#include "app/GameMgr.h"
#include "core/GameClock.h"
#include "hud/BattleCues.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include <cmath>

Bout::~Bout() = default;

void Bout::keep(Subscription subscription)
{
	subscriptions.push_back(std::move(subscription));
}

void Bout::awaitOthers(Call then)
{
	constexpr double PATIENCE = 15; // seconds; then he may at least leave
	the<ScreenLock>().showLoadingEffect(PATIENCE);
	keep(the<Event>().Register(ON_ALL_ROLES_ENTER_SCENE, whileAlive(*this, std::move(then))));
}

// The lock has to go also when the line was cut meanwhile.
void Bout::showSign(Call then)
{
	the<ScreenLock>().lockScreen();
	showReadyFight(the<SceneEntry>().whileHere([then = whileAlive(*this, std::move(then))] {
		the<ScreenLock>().unlockScreen();
		then();
	}));
}

void Bout::leave()
{
	leaving = true;
	the<GameMgr>().returnToMainScene();
}

void Bout::renewPanels(std::initializer_list<const char *> places)
{
	Hud *hud = the<Huds>().at(HudKind::fighting);
	if(!hud)
		return;
	for(const char *place : places)
		hud->node(place).removeAll();
	addPanels(*hud);
}

MainRole *Bout::raiseHero(double hp)
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return nullptr;
	hero->attr.hp = hp;
	hero->attr.force = hero->attr.forceLim;
	hero->resetState();
	hero->stand({}, true);
	hero->updateHpDisplay();
	hero->updateForceDisplay();
	return hero;
}

void Bout::showTime(double seconds, Count from)
{
	time = std::max(0.0, seconds);
	since = the<GameClock>().timeSinceAppStart();
	count = from;
}

int Bout::shownTime() const
{
	const double passed = the<GameClock>().timeSinceAppStart() - since;
	return count == Count::up ? time + passed : std::ceil(std::max(0.0, count == Count::down ? time - passed : time));
}

void Bout::askBeforeLeaving(const std::string &words, Call leaves)
{
	question = showAlert(AlertOKCancel{.content = words, .okCallback = whileAlive(*this, std::move(leaves))});
}

void Bout::hideQuestion()
{
	if(const auto alert = question.lock(); alert && alert->running())
		hideAlert(alert);
}
