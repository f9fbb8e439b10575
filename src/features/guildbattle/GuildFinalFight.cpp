#include "features/guildbattle/GuildFinalFight.h"
#include "core/MultiLang.h"
#include "features/role/RoleController.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"

const DATA_GUILD_BATTLE_PLAYER *findPlayer(const GuildFinalFight::Players &among, ObjId id)
{
	const auto it = std::ranges::find(among, id, &DATA_GUILD_BATTLE_PLAYER::player_id);
	return it == among.end() ? nullptr : &*it;
}

GuildFinalFight::GuildFinalFight(SCMD40208 told, const TimeLeft &left) : told(std::move(told)), left(left)
{
	if(findPlayer(this->told.attacker_player_list, the<RoleController>().getRoleID()))
		camp = CampType::ATTACKER;
	showTime(left.seconds(), Count::down);
	keep(the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { joined(role); }));
}

void GuildFinalFight::preload(ObjMgr &preloads)
{
	for(auto *side : {&allies(), &enemies()})
		for(auto &it : *side)
			preloads.requestRoleAttackLightArmCache(it.career, it.gender);
}

void GuildFinalFight::strengthen(MainRole &hero)
{
	if(const auto *self = findPlayer(allies(), the<RoleController>().getRoleID()))
		hero.apply_data_battle_attr(self->battle_attr);
}

void GuildFinalFight::joined(Obj &role) const
{
	const bool defender = findPlayer(told.defender_player_list, role.getInstID());
	if(!defender && !findPlayer(told.attacker_player_list, role.getInstID()))
		return;
	role.side.camp = defender ? CampType::DEFENDER : CampType::ATTACKER;
	role.setNameColor(role.side.camp == camp ? Color::BLUE : Color::RED);
}

void GuildFinalFight::entered()
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return;
	hero->side.camp = camp;
	hero->setNameColor(Color::BLUE);
	if(!defends())
		hero->turnLeft();
	hero->addShadowEffect();
	const bool fightsAlone = hero->isAIActive();
	if(fightsAlone) {
		hero->AIStop();
		hero->stand({}, true);
	}
	awaitOthers([this, fightsAlone] {
		showSign([fightsAlone] {
			MainRole *hero = the<Scene>().hero();
			if(!hero)
				return;
			if(fightsAlone)
				hero->AIStart();
			hero->updateHpDisplay();
		});
	});
}

bool GuildFinalFight::askToLeave()
{
	askBeforeLeaving(text("guildbattle.exit_confirm"), [this] { leave(); });
	return true;
}
