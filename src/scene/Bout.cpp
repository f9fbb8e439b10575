#include "scene/Bout.h"
#include "battle/fighter/RemoteWalk.h"
#include "core/GameClock.h"
#include "core/MultiLang.h"
#include "features/dungeon/DungeonResultUI.h"
#include "hud/BattleCues.h"
#include "scene/BattleCourse.h"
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
	// Seconds until the screen is unlocked anyway, so that the player can at least leave.
	constexpr double PATIENCE = 15;
	if(settled) // already decided while the scene was loading
		return;
	the<ScreenLock>().showLoadingEffect(PATIENCE);
	keepSubscription(
		the<Event>().Register(ON_ALL_ROLES_ENTER_SCENE, whileAlive(*this, [this, onAllLoaded = std::move(onAllLoaded)] {
								  // The event is sent again when a player reconnects.
								  if(!std::exchange(allPlayersLoaded, true))
									  onAllLoaded();
							  })));
}

// The screen has to be unlocked even if a lost connection has destroyed the fight. So the unlocking doesn't depend on
// `whileAlive`.
void Bout::showStartSign(Call onDone)
{
	if(settled) // already decided, for example because the other players have left
		return the<ScreenLock>().unlockScreen();
	the<ScreenLock>().lockScreen();
	MainRole *hero = the<Scene>().hero();
	const bool fightsAlone = hero && hero->isAIActive(); // the AI may still be active from the previous round
	if(fightsAlone) {
		hero->AIStop();
		hero->interruptAndStand();
	}
	const auto begin = whileAlive(*this, [this, fightsAlone, onDone = std::move(onDone)] {
		if(MainRole *hero = the<Scene>().hero(); hero && fightsAlone && !settled)
			hero->AIStart();
		onDone();
	});
	showReadyFight(the<SceneEntry>().whileInScene([begin] {
		the<ScreenLock>().unlockScreen();
		begin();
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
	const double passed = the<GameClock>().timeSinceAppStart() - displayedSince;
	return count == Count::up
			   ? displayedSeconds + passed
			   : std::ceil(std::max(0.0, count == Count::down ? displayedSeconds - passed : displayedSeconds));
}

// ---------------------------------------------------------------- result

bool Bout::stopFight()
{
	if(std::exchange(settled, true))
		return false;
	if(const auto alert = leaveQuestion.lock(); alert && alert->isOnStage())
		hideAlert(alert); // the question is obsolete now
	if(isCountingDown())
		setDisplayedTime(getDisplayedSeconds());
	the<BattleCourse>().alreadyPassed();
	the<BattleCourse>().stopAutoFight();
	const bool told = the<Game>().isBattleControlledByRemote();
	for(Obj *it : the<Scene>().getObjs()) {
		if(it->brain)
			it->brain->stop();
		if(told && it->getType() != ObjType::eMainRole)
			cancelRemoteWalk(*it);
	}
	return true;
}

void Bout::finishAfterVictoryPose(Role *winner, Call showResult)
{
	stopFight();
	if(std::exchange(finished, true))
		return;
	const auto then = whileAlive(*this, [this, show = std::move(showResult)] {
		if(!leaving)
			show();
	});
	// The fight may be decided while the scene is still loading. Then wait until the hero has entered, since his entry
	// would close the result.
	if(!the<SceneEntry>().isEnterSceneCompleted())
		keepSubscription(the<Event>().Register(ON_ENTER_SCENE, [then](int64_t) { then(); }));
	else if(!winner || winner->attr.hp <= 0)
		then();
	else if(winner == the<Scene>().hero())
		the<BattleCourse>().victory(then);
	else
		winner->victory(then);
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
		finish([] { the<BattleCourse>().loseBattle(); });
}

void Bout::leaveWithoutResultAfter(double seconds)
{
	the<Scene>().callLater(seconds, whileAlive(*this, [this] { leaveWithoutResult(); }));
}

bool Bout::leaveWithoutResult()
{
	if(std::exchange(finished, true))
		return false;
	if(!leaving)
		leave();
	return true;
}

bool Bout::askWhetherToLeave()
{
	if(settled)
		leave();
	else
		leaveQuestion = showAlert(AlertOKCancel{
			.content = text(exitQuestion), .inFights = true, .okCallback = whileAlive(*this, [this] { giveUp(); })});
	return true;
}

void Bout::leave()
{
	stopFight();
	leaving = true;
	the<BattleCourse>().returnToTown();
}
