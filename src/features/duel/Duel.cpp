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
Rival lasting(Rival rival, double lives)
{
	if(auto &attr = rival.battle_attr)
		attr->hp = attr->hpLim = attr->hp * lives;
	return rival;
}

bool lives(const Obj *fighter)
{
	return fighter && fighter->attr.hp > 0;
}
}

Duel::Duel(Rival whom, bool facesRight, const char *exitQuestion)
	: Bout(exitQuestion), rival(std::move(whom)), facesRight(facesRight)
{
	roles = the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { joined(role); });
}

void Duel::joined(Obj &role)
{
	opponentId = role.getInstID();
	if(const DATA_SCENE_USER *seen = the<SceneController>().getOtherRoleInfo(opponentId)) {
		rival.wing_id = seen->wing_id;
		rival.jade_stone_suite_id = seen->jade_stone_suite_id;
		rival.shining_weapon = seen->shining_weapon;
	}
	role.side.enemyType = ObjType::eMainRole;
	ready(role, !facesRight);
}

Role *Duel::opponent() const
{
	return dynamic_cast<Role *>(the<Scene>().findObj(opponentId));
}

void Duel::preload(ObjMgr &preloads)
{
	// the opponent's figure
	preloads.requestArmCache(the<RoleTpltCfg>().getByCareerGender(rival.career, rival.gender).res_id);
	preloadEquipment(preloads, {.wing = rival.wing_id, .weapon = rival.shining_weapon}, rival.career);
	preloads.requestRoleAttackLightArmCache(rival.career, rival.gender);
}

void Duel::ready(Obj &fighter, bool right) const
{
	right ? fighter.turnRight() : fighter.turnLeft();
	fighter.refloats.limit = refloats;
}

void Duel::onHeroEntered()
{
	if(MainRole *hero = the<Scene>().hero()) {
		hero->side.enemyType = ObjType::eRole;
		ready(*hero, facesRight);
	}
	comeIn([this] {
		showStartSign([this] {
			if(!isFightOver()) // the opponent may have left
				fight();
		});
	});
}

void Duel::finish(bool won, Call showResult)
{
	Role *const hero = the<Scene>().hero(), *const other = opponent();
	if(isCountingDown() && lives(hero) && lives(other))
		setDisplayedTime(0); // the time has run out
	finishAfterPose(won ? hero : other, std::move(showResult));
}

// ---------------------------------------------------------------- against a copy

CopyDuel::CopyDuel(Rival rival, double lives, const char *exitQuestion)
	: Duel(lasting(std::move(rival), lives), true, exitQuestion)
{
}

void CopyDuel::onHeroEntered()
{
	if(MainRole *hero = the<Scene>().hero())
		hero->keepInArea(); // a hero above the walkable area would not be attacked until he moves
	joinCopy(rival);
	keep(the<Event>().Register(ON_ROLE_DEATH, whileAlive(*this, [this](const Role &who) { fell(who); })));
	Duel::onHeroEntered();
}

void CopyDuel::fight()
{
	if(Role *copy = opponent())
		copy->AIStart();
	setDisplayedTime(0, Count::up);
}

void CopyDuel::fell(const Role &who)
{
	if(!stopFight()) // already decided: both fighters may be defeated at once
		return;
	const bool won = who.getType() != ObjType::eMainRole;
	the<SoundManager>().playEffect(won ? "sound/ui/battle_win.wav" : "sound/ui/battle_fail.wav");
	report(won);
}

void CopyDuel::giveUp()
{
	if(stopFight())
		report(false);
}

// ---------------------------------------------------------------- run by the server

HostedDuel::HostedDuel(Rival rival, bool facesRight, DuelTime time, const char *exitQuestion)
	: Duel(std::move(rival), facesRight, exitQuestion), time(time)
{
	setDisplayedTime(time.seconds);
}

void HostedDuel::remain(DuelTime left)
{
	time = left;
	if(!isFightOver())
		setDisplayedTime(time.seconds, Count::down);
}

// If the player has lost and the opponent has already left, no result is shown, and the player can leave at any time.
// While the scene is still loading, the opponent isn't there yet, so the result is shown.
void HostedDuel::finish(bool won, Call showResult)
{
	if(won || opponent() || !the<SceneEntry>().isEnterSceneCompleted())
		Duel::finish(won, std::move(showResult));
	else
		stopFight();
}
