#include "features/guildbattle/GuildFinalFight.h"
#include "features/role/RoleController.h"
#include "hud/FightingUI.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"

static const DATA_GUILD_BATTLE_PLAYER *findPlayer(const GuildFinalFight::Players &among, ObjId id)
{
	const auto it = std::ranges::find(among, id, &DATA_GUILD_BATTLE_PLAYER::player_id);
	return it == among.end() ? nullptr : &*it;
}

void GuildMatch::initFrom(const SCMD40208 &message)
{
	playerLists = message;
	timeLeft = TimeLeft(message.remain_time);
	const auto stand = [this](const GuildFinalFight::Players &among, CampType::Value as) {
		if(const auto *self = findPlayer(among, the<RoleController>().getRoleID())) {
			ownCamp = as;
			heroAttributes = self->battle_attr;
		}
	};
	stand(message.defender_player_list, CampType::DEFENDER);
	stand(message.attacker_player_list, CampType::ATTACKER);
}

GuildFinalFight::GuildFinalFight(GuildMatch match) : Bout("guildbattle.exit_confirm"), match(std::move(match))
{
	showTimeLeft(this->match.timeLeft);
	keepSubscription(the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { onRoleAdded(role); }));
}

void GuildFinalFight::preloadFighters(ObjMgr &preloads)
{
	for(auto *side : {&getAllies(), &getEnemies()})
		for(auto &it : *side)
			preloads.requestRoleAttackLightArmCache(it.career, it.gender);
}

void GuildFinalFight::adjustHeroAttributes(MainRole &hero)
{
	if(match.heroAttributes)
		hero.apply_data_battle_attr(*match.heroAttributes);
}

void GuildFinalFight::onRoleAdded(Obj &role) const
{
	const bool defender = findPlayer(getPlayers(true), role.getInstID());
	if(!defender && !findPlayer(getPlayers(false), role.getInstID()))
		return;
	role.side.camp = defender ? CampType::DEFENDER : CampType::ATTACKER;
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
	const bool fightsAlone = match.usesAutoFight || hero->isAIActive();
	if(fightsAlone) {
		hero->AIStop();
		hero->interruptAndStand();
	}
	waitForOtherPlayers([this, fightsAlone] {
		showStartSign([this, fightsAlone] {
			MainRole *hero = the<Scene>().hero();
			if(!hero)
				return;
			if(fightsAlone && !isFightOver()) { // the match may be over if the other players have left
				hero->AIStart();
				FightingUI::setAutofightMarkVisible(true);
			}
			hero->updateHpDisplay();
		});
	});
}
