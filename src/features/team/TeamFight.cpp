#include "features/team/TeamFight.h"
#include "features/role/RoleController.h"
#include "features/team/TeamBars.h"
#include "hud/FightingUI.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/actors/MainRole.h"

namespace {
// Turns the defeated hero into a ghost, who can only watch.
void turnIntoGhost(MainRole &hero)
{
	if(!hero.isBodyChanged())
		hero.changeBody(GHOST_MON_ID);
	hero.invulnerable.ensureSecondsLeft(Deadline::FOREVER); // until the next map, whose entry calls this function again
	if(FightingUI *hud = the<Huds>().get<FightingUI>())
		hud->setAttackBtnsVisible(false);
}
}

void TeamFight::preloadFighters(ObjMgr &preloads)
{
	for(auto &member : team.team_members) {
		if(!member.player_id || member.player_id == the<RoleController>().getRoleID())
			continue;
		preloads.requestRoleAttackLightArmCache(member.career, member.gender);
		for(auto &skill : member.skill_infos)
			preloads.requestSkillHitEffectsPreload(skill.id, skill.level);
	}
}

void TeamFight::addHudPanels(Hud &hud)
{
	hud.node("nodeTeammate").addNew<TeamBars>(team);
}

void TeamFight::onHeroEntered()
{
	keepSubscription(the<Event>().Register(ON_ROLE_DEATH, [this](Role &fighter) { onDefeated(fighter); }));

	// The hero may have been defeated on an earlier map, or before a reconnect.
	MainRole *hero = the<Game>().getMainRole();
	const bool isDefeated = hero && (hero->attr.hp <= 0 || hero->isBodyChanged());
	if(isDefeated)
		turnIntoGhost(*hero);
}

void TeamFight::onDefeated(Role &fighter)
{
	if(auto *hero = dynamic_cast<MainRole *>(&fighter))
		return turnIntoGhost(*hero);
	fighter.clearState();
	fighter.changeBody(GHOST_MON_ID);
}
