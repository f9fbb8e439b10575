#include "features/duel/Duel.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/SoundManager.h"
#include "scene/Dress.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include <utility>

namespace {
Rival multiplyLife(Rival rival, double factor)
{
	if(auto &attributes = rival.battle_attr) {
		attributes->hpLim = attributes->hp * factor;
		attributes->hp = attributes->hpLim;
	}
	return rival;
}

bool isAlive(const Obj *fighter)
{
	return fighter && fighter->attr.hp > 0;
}
}

Duel::Duel(Rival newRival, bool heroFacesRight, const char *exitQuestion)
	: Bout(exitQuestion), rival(std::move(newRival)), heroLooksRight(heroFacesRight)
{
	roles = the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { onOpponentJoined(role); });
}

void Duel::onOpponentJoined(Obj &opponent)
{
	opponentId = opponent.getInstID();
	if(const DATA_SCENE_USER *appearance = the<SceneController>().getOtherRoleInfo(opponentId)) {
		rival.wing_id = appearance->wing_id;
		rival.jade_stone_suite_id = appearance->jade_stone_suite_id;
		rival.shining_weapon = appearance->shining_weapon;
	}

	opponent.side.enemyType = ObjType::eMainRole;
	setUpFighter(opponent, !heroLooksRight);
}

Role *Duel::opponent() const
{
	return dynamic_cast<Role *>(the<Scene>().findObj(opponentId));
}

void Duel::preloadFighters(ObjMgr &preloads)
{
	// the opponent's figure
	preloads.requestArmCache(the<RoleTpltCfg>().getByCareerGender(rival.career, rival.gender).res_id);
	preloadEquipment(preloads, {.wing = rival.wing_id, .weapon = rival.shining_weapon}, rival.career);
	preloads.requestRoleAttackLightArmCache(rival.career, rival.gender);
}

void Duel::setUpFighter(Obj &fighter, bool facesRight) const
{
	if(facesRight)
		fighter.turnRight();
	else
		fighter.turnLeft();
	fighter.refloats.limit = maxRefloats;
}

void Duel::onHeroEntered()
{
	if(MainRole *hero = the<Scene>().hero()) {
		hero->side.enemyType = ObjType::eRole;
		setUpFighter(*hero, heroLooksRight);
	}

	prepareFight([this] {
		showStartSign([this] {
			if(!isFightOver()) // the opponent may have left
				startFight();
		});
	});
}

void Duel::finish(bool won, Call showResult)
{
	Role *const hero = the<Scene>().hero(), *const enemy = opponent();
	if(isCountingDown() && isAlive(hero) && isAlive(enemy))
		setDisplayedTime(0); // both fighters are alive, so the time must have run out
	finishAfterVictoryPose(won ? hero : enemy, std::move(showResult));
}

// ---------------------------------------------------------------- against a copy

CopyDuel::CopyDuel(Rival rival, double lifeFactor, const char *exitQuestion)
	: Duel(multiplyLife(std::move(rival), lifeFactor), true, exitQuestion)
{
}

void CopyDuel::onHeroEntered()
{
	if(MainRole *hero = the<Scene>().hero())
		hero->keepInArea(); // a hero above the walkable area would not be attacked until he moves
	addCopyToScene(rival);
	keepSubscription(
		the<Event>().Register(ON_ROLE_DEATH, whileAlive(*this, [this](const Role &fighter) { onDefeated(fighter); })));
	Duel::onHeroEntered();
}

void CopyDuel::startFight()
{
	if(Role *copy = opponent())
		copy->AIStart();
	setDisplayedTime(0, Count::up);
}

void CopyDuel::onDefeated(const Role &fighter)
{
	if(!stopFight()) // already decided: both fighters may be defeated at once
		return;
	const bool won = fighter.getType() != ObjType::eMainRole;
	the<SoundManager>().playEffect(won ? "sound/ui/battle_win.wav" : "sound/ui/battle_fail.wav");
	sendResult(won);
}

void CopyDuel::giveUp()
{
	if(stopFight())
		sendResult(false);
}

// ---------------------------------------------------------------- duels that the server runs

HostedDuel::HostedDuel(Rival rival, bool heroFacesRight, DuelTime time, const char *exitQuestion)
	: Duel(std::move(rival), heroFacesRight, exitQuestion), time(time)
{
	setDisplayedTime(time.seconds);
}

void HostedDuel::setTimeLeft(DuelTime timeLeft)
{
	time = timeLeft;
	if(!isFightOver())
		setDisplayedTime(time.seconds, Count::down);
}

// If the player has lost and the opponent has already left, no result is shown, and the player can leave at any time.
// While the scene is still loading, the result is always shown, because the opponent hasn't arrived yet.
void HostedDuel::finish(bool won, Call showResult)
{
	if(won || opponent() || !the<SceneEntry>().isEnterSceneCompleted())
		Duel::finish(won, std::move(showResult));
	else
		stopFight();
}
