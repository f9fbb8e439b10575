#include "scene/Bout.h"
#include "battle/fighter/RemoteWalk.h"
#include "core/GameClock.h"
#include "core/MultiLang.h"
#include "features/dungeon/DungeonResultUI.h"
#include "hud/BattleCues.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include <cmath>
#include <utility>

Bout::~Bout() = default;

void Bout::keepSubscription(Subscription subscription)
{
	subscriptions.push_back(std::move(subscription));
}

void Bout::waitForOtherPlayers(Call onAllLoaded)
{
	// Then the screen is unlocked anyway, so that the player can at least leave.
	constexpr double MAX_WAIT_SECONDS = 15;
	if(settled) // already decided while the scene was loading
		return;
	the<ScreenLock>().showLoadingEffect(MAX_WAIT_SECONDS);

	const auto onEvent = [this, onAllLoaded = std::move(onAllLoaded)] {
		if(allPlayersLoaded) // the event is sent again when a player reconnects
			return;
		allPlayersLoaded = true;
		onAllLoaded();
	};
	keepSubscription(the<Event>().Register(ON_ALL_ROLES_ENTER_SCENE, whileAlive(*this, onEvent)));
}

// The screen has to be unlocked even if a lost connection has destroyed the fight. So the unlocking doesn't depend on
// `whileAlive`.
void Bout::showStartSign(Call onDone)
{
	if(settled) // already decided, for example because the other players have left
		return the<ScreenLock>().unlockScreen();

	the<ScreenLock>().lockScreen();
	MainRole *hero = the<Scene>().hero();
	const bool fightsAutomatically = hero && hero->isAIActive(); // the AI may still be active from the previous round
	if(fightsAutomatically) {
		hero->AIStop();
		hero->interruptAndStand();
	}

	const auto startFight = whileAlive(*this, [this, fightsAutomatically, onDone = std::move(onDone)] {
		MainRole *hero = the<Scene>().hero();
		if(hero && fightsAutomatically && !settled)
			hero->AIStart();
		onDone();
	});
	showReadyFight(the<SceneEntry>().whileInScene([startFight] {
		the<ScreenLock>().unlockScreen();
		startFight();
	}));
}

MainRole *Bout::reviveHeroInPlace(double hp)
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return nullptr;
	hero->attr.hp = hp;
	hero->attr.force = hero->attr.forceLim;
	hero->resetState();
	hero->interruptAndStand();
	if(!settled)
		hero->followers->startAI();
	hero->updateHpDisplay();
	hero->updateForceDisplay();
	return hero;
}

void Bout::setDisplayedTime(double seconds, Count direction)
{
	displayedSeconds = std::max(0.0, seconds);
	displayedSince = the<GameClock>().timeSinceAppStart();
	count = direction;
}

int Bout::getDisplayedSeconds() const
{
	const double passedSeconds = the<GameClock>().timeSinceAppStart() - displayedSince;
	switch(count) {
	case Count::up: return displayedSeconds + passedSeconds;
	case Count::down: return std::ceil(std::max(0.0, displayedSeconds - passedSeconds));
	default: return std::ceil(displayedSeconds);
	}
}

// ---------------------------------------------------------------- result

bool Bout::stopFight()
{
	if(settled)
		return false;
	settled = true;

	const auto alert = leaveQuestion.lock();
	if(alert && alert->isOnStage())
		hideAlert(alert); // the question is obsolete now
	if(isCountingDown())
		setDisplayedTime(getDisplayedSeconds());

	the<BattleOutcome>().alreadyPassed();
	the<BattleOutcome>().stopAutoFight();
	const bool isControlledByServer = the<Game>().isBattleControlledByRemote();
	for(Obj *fighter : the<Scene>().getObjs()) {
		if(fighter->brain)
			fighter->brain->stop();
		if(isControlledByServer && fighter->getType() != ObjType::eMainRole)
			cancelRemoteWalk(*fighter);
	}
	return true;
}

void Bout::finishAfterVictoryPose(Role *winner, Call showResult)
{
	stopFight();
	if(finished)
		return;
	finished = true;

	const auto onReady = whileAlive(*this, [this, showResult = std::move(showResult)] {
		if(!leaving)
			showResult();
	});
	// The fight may be decided while the scene is still loading. Then wait until the hero has entered, since his entry
	// would close the result.
	if(!the<SceneEntry>().isEnterSceneCompleted())
		keepSubscription(the<Event>().Register(ON_ENTER_SCENE, [onReady](int64_t) { onReady(); }));
	else if(!winner || winner->attr.hp <= 0)
		onReady();
	else if(winner == the<Scene>().hero())
		the<BattleOutcome>().victory(onReady);
	else
		winner->victory(onReady);
}

void Bout::win(Call showResult)
{
	finishAfterVictoryPose(the<Scene>().hero(), std::move(showResult));
}

void Bout::showCampaignResult(bool won)
{
	if(won)
		win([] { DungeonResultUI::showDlg(); });
	else
		finish([] { the<BattleOutcome>().loseBattle(); });
}

void Bout::leaveWithoutResultAfter(double seconds)
{
	the<Scene>().callLater(seconds, whileAlive(*this, [this] { leaveWithoutResult(); }));
}

bool Bout::leaveWithoutResult()
{
	if(finished)
		return false;
	finished = true;
	if(!leaving)
		leave();
	return true;
}

bool Bout::askWhetherToLeave()
{
	if(settled)
		leave();
	else {
		const auto onConfirmed = whileAlive(*this, [this] { giveUp(); });
		leaveQuestion =
			showAlert(AlertOKCancel{.content = text(exitQuestion), .inFights = true, .okCallback = onConfirmed});
	}
	return true;
}

void Bout::leave()
{
	stopFight();
	leaving = true;
	the<BattleOutcome>().returnToTown();
}
