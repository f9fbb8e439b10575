/*
 * Assigns the players of one match to their camps and keeps the player's hero from fighting until
 * the start sign. A server message fills a GuildMatch, and the fight takes that over as a
 * constant. From then on its two player lists decide the camp of each role that appears in the
 * scene. The player's own hero is prepared separately when it enters, and auto-fight resumes only
 * after the wait for the other players and the start sign.
 */
#include "features/guildbattle/GuildFinalFight.h"
#include "features/role/RoleController.h"
#include "hud/FightingUI.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"

static const DATA_GUILD_BATTLE_PLAYER *findPlayer(const GuildFinalFight::Players &players, ObjId id)
{
	const auto it = std::ranges::find(players, id, &DATA_GUILD_BATTLE_PLAYER::player_id);
	return it == players.end() ? nullptr : &*it;
}

void GuildMatch::initFrom(const GuildBattleMatchFound &message)
{
	playerLists = message;
	timeLeft = TimeLeft(message.remain_time);
	const auto joinIfListed = [this](const GuildFinalFight::Players &players, CampType::Value camp) {
		// A player in neither list keeps the attributes of the previous match, not only its camp.
		if(const auto *ownPlayer = findPlayer(players, the<RoleController>().getRoleID())) {
			ownCamp = camp;
			heroAttributes = ownPlayer->battle_attr;
		}
	};
	joinIfListed(message.defender_player_list, CampType::DEFENDER);
	joinIfListed(message.attacker_player_list, CampType::ATTACKER);
}

GuildFinalFight::GuildFinalFight(GuildMatch match) : Bout("guildbattle.exit_confirm"), match(std::move(match))
{
	// The member is meant here: the parameter of the same name has already been moved from.
	showTimeLeft(this->match.timeLeft);
	keepSubscription(the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { onRoleAdded(role); }));
}

void GuildFinalFight::preloadFighters(ObjMgr &preloads)
{
	for(auto *players : {&getAllies(), &getEnemies()})
		for(auto &player : *players)
			preloads.requestRoleAttackLightArmCache(player.career, player.gender);
}

void GuildFinalFight::adjustHeroAttributes(MainRole &hero)
{
	if(match.heroAttributes)
		hero.apply_data_battle_attr(*match.heroAttributes);
}

void GuildFinalFight::onRoleAdded(Obj &role) const
{
	// A role in neither list leaves this method with its camp and name color unchanged.
	if(findPlayer(getDefenders(), role.getInstID()))
		role.side.camp = CampType::DEFENDER;
	else if(findPlayer(getAttackers(), role.getInstID()))
		role.side.camp = CampType::ATTACKER;
	else
		return;
	role.setNameColor(role.side.camp == match.ownCamp ? Color::BLUE : Color::RED);
}

void GuildFinalFight::onHeroEntered()
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return;
	hero->side.camp = match.ownCamp;
	hero->setNameColor(Color::BLUE);
	if(!isPlayerDefending())
		hero->turnLeft();
	hero->addShadowEffect();

	// Must be read before AIStop below. The value then travels through both callbacks, so that the
	// fight can turn auto-fight on again.
	const bool usesAutoFight = match.usesAutoFight || hero->isAIActive();
	if(usesAutoFight) { // not before the fight starts
		hero->AIStop();
		hero->interruptAndStand();
	}
	waitForOtherPlayers(
		[this, usesAutoFight] { showStartSign([this, usesAutoFight] { onFightStarted(usesAutoFight); }); });
}

void GuildFinalFight::onFightStarted(bool usesAutoFight) const
{
	// The hero is looked up again because this runs after a wait, during which it may have left
	// the scene.
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return;
	if(usesAutoFight && !isFightOver()) { // the match may be over if the other players have left
		hero->AIStart();
		FightingUI::setAutofightMarkVisible(true);
	}
	hero->updateHpDisplay();
}
