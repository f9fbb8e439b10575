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

void GuildMatch::arrange(const SCMD40208 &next)
{
	told = next;
	left = TimeLeft(next.remain_time);
	const auto stand = [this](const GuildFinalFight::Players &among, CampType::Value as) {
		if(const auto *self = findPlayer(among, the<RoleController>().getRoleID())) {
			camp = as;
			strength = self->battle_attr;
		}
	};
	stand(next.defender_player_list, CampType::DEFENDER);
	stand(next.attacker_player_list, CampType::ATTACKER);
}

GuildFinalFight::GuildFinalFight(GuildMatch match) : Bout("guildbattle.exit_confirm"), match(std::move(match))
{
	endsIn(this->match.left);
	keep(the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { joined(role); }));
}

void GuildFinalFight::preload(ObjMgr &preloads)
{
	for(auto *side : {&allies(), &enemies()})
		for(auto &it : *side)
			preloads.requestRoleAttackLightArmCache(it.career, it.gender);
}

void GuildFinalFight::adjustHeroValues(MainRole &hero)
{
	if(match.strength)
		hero.apply_data_battle_attr(*match.strength);
}

void GuildFinalFight::joined(Obj &role) const
{
	const bool defender = findPlayer(camps(true), role.getInstID());
	if(!defender && !findPlayer(camps(false), role.getInstID()))
		return;
	role.side.camp = defender ? CampType::DEFENDER : CampType::ATTACKER;
	role.setNameColor(role.side.camp == match.camp ? Color::BLUE : Color::RED);
}

void GuildFinalFight::onHeroEntered()
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return;
	hero->side.camp = match.camp;
	hero->setNameColor(Color::BLUE);
	if(!defends())
		hero->turnLeft();
	hero->addShadowEffect();
	const bool fightsAlone = match.fightsAlone || hero->isAIActive();
	if(fightsAlone) {
		hero->AIStop();
		hero->standNow();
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
