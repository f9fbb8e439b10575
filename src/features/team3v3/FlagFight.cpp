#include "features/team3v3/FlagFight.h"
#include "battle/BattleEvent.h"
#include "battle/show/LifeBar.h"
#include "config/Registry.h"
#include "engine/Action.h"
#include "features/role/RoleController.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/team3v3/Team3v3FightingUI.h"
#include "hud/FightingUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "ui/ScreenLock.h"
#include <utility>

namespace {
constexpr double RESPAWN_PER_DEATH = 5; // seconds

const DATA_TEAM_MEMBER *findMember(const DATA_TEAM_INFO_DETAIL &team, ObjId who)
{
	const auto it = std::ranges::find(team.team_members, who, &DATA_TEAM_MEMBER::player_id);
	return who && it != team.team_members.end() ? &*it : nullptr;
}

void setCamp(Obj &who, int camp)
{
	const bool red = camp == CampType::RED;
	who.side.camp = camp;
	who.setNameColor(red ? Color::RED : Color::BLUE);
	red ? who.turnRight() : who.turnLeft();
}

// Prepares a lamp or flag: hits never interrupt its animation, and it gets a life bar.
void prepareGuardedObj(Obj &guarded)
{
	constexpr float ABOVE = 24, HIGHEST = 320; // HIGHEST keeps a flag's life bar below the team mates' panels.
	constexpr Size BAR_SCALE{0.5, 0.6};
	guarded.superBodyOverride = true;
	attachLifeBar(guarded, {0, std::min(guarded.getResourceHeight() + ABOVE, HIGHEST)}, BAR_SCALE);
}

void playBlinking(Obj &who)
{
	constexpr int TIMES = 6;
	constexpr double HALF = 0.25;
	const auto show = [&who](bool on) { return call([&who, on] { who.setAnimationVisible(on); }); };
	who.run(repeat(TIMES, sequence(show(false), wait(HALF), show(true), wait(HALF))));
}
}

FlagFight::FlagFight(SCMD24155 found) : Bout("3v3.exit_confirm"), match(std::move(found))
{
	auto &bus = the<Event>();
	keepSubscription(bus.Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { onRoleAdded(role); }));
	keepSubscription(bus.Register(ON_SCENE_MON_ADDED, prepareGuardedObj));
	keepSubscription(bus.Register(ON_HP_CHANGE, [this](Obj &who) { onLifeChanged(who); }));
	keepSubscription(bus.Register(ON_REVIVE, [this](Obj &who) { onRevived(who); }));
	// An amount of 0 refills the hero completely, as the items in this fight should. But the server sends 1.
	keepSubscription(the<GameSocket>().subscribeTo<SCMD12024>([](const SCMD12024 &drop) {
		if(auto *item = dynamic_cast<DropItem *>(the<Scene>().findObj(drop.instance_id)))
			item->setAmount(0);
	}));
}

void FlagFight::preloadFighters(ObjMgr &preloads)
{
	const auto &own = the<RoleController>();
	for(auto *team : {&match.self_team_info, &match.defender_team_info})
		for(auto &member : team->team_members)
			if(member.player_id && (member.career != own.get_career() || member.gender != own.get_gender()))
				preloads.requestRoleAttackLightArmCache(member.career, member.gender);
}

void FlagFight::adjustHeroAttributes(MainRole &hero)
{
	if(const auto *member = findMember(match.self_team_info, the<RoleController>().getRoleID()))
		hero.apply_data_battle_attr(member->battle_attr);
}

void FlagFight::onHeroEntered()
{
	if(MainRole *hero = the<Scene>().hero()) {
		setCamp(*hero, match.self_camp);
		hero->addShadowEffect();
	}
	if(isHeroDefeated) // The hero was defeated while the scene was loading, before there was a HUD.
		showReviveCountdown();
	for(Monster *guarded : the<Scene>().getAreaMonsters())
		guarded->invulnerable.ensureSecondsLeft(Deadline::FOREVER); // until the server says which one can be attacked
	the<GameSocket>().send(CCMD24158{});
	waitForOtherPlayers([this] {
		// If the screen isn't locked, the others are already fighting, and there is no start sign.
		const bool waited = the<ScreenLock>().isLocked();
		the<ScreenLock>().unlockScreen();
		if(waited)
			showStartSign([] {});
	});
}

void FlagFight::onRoleAdded(Obj &role) const
{
	if(findMember(match.self_team_info, role.getInstID()))
		setCamp(role, match.self_camp);
	else if(findMember(match.defender_team_info, role.getInstID()))
		setCamp(role, match.defender_camp);
}

void FlagFight::updateGuardedObjects(const SCMD24158 &message)
{
	const auto &scene = the<Scene>();
	for(const ObjId next : {message.camp_red_current_obj, message.camp_blue_current_obj})
		if(Obj *guarded = scene.findObj(next))
			guarded->invulnerable.clear();
	const auto belong = [&](const std::vector<ObjId> &objs, int camp) {
		for(const ObjId id : objs)
			if(Obj *guarded = scene.findObj(id))
				guarded->side.camp = camp;
	};
	belong(message.camp_red_objs, CampType::RED);
	belong(message.camp_blue_objs, CampType::BLUE);
}

// ---------------------------------------------------------------- defeat and revival

void FlagFight::onLifeChanged(Obj &fighter)
{
	updateLifeBar(fighter);
	if(const auto *hero = dynamic_cast<MainRole *>(&fighter);
	   hero && hero->attr.hp <= 0 && !std::exchange(isHeroDefeated, true))
		onHeroDefeated(*hero);
}

void FlagFight::onHeroDefeated(const MainRole &hero)
{
	wasAutoFighting = hero.isAIActive();
	deadTimes++;
	showReviveCountdown();
}

void FlagFight::showReviveCountdown() const
{
	if(auto *hud = the<Huds>().get<Team3v3FightingUI>())
		hud->startRecoverTimer(RESPAWN_PER_DEATH * deadTimes);
}

void FlagFight::onRevived(Obj &fighter)
{
	if(auto *hero = dynamic_cast<MainRole *>(&fighter))
		onHeroRevived(*hero);
	fighter.invulnerable.ensureSecondsLeft(TEAM_3V3_INVULNERABLE_DURATION);
	playBlinking(fighter);
}

void FlagFight::onHeroRevived(MainRole &hero)
{
	constexpr float BORN_Y = 100;
	const bool red = match.self_camp == CampType::RED;
	isHeroDefeated = false;
	hero.setPosition(the<Registry>().get(red ? "team_3v3_born_point_x_red" : "team_3v3_born_point_x_blue", 0), BORN_Y);
	hero.interruptAndStand(); // This sends the new position to the other players.
	if(!wasAutoFighting || isFightOver())
		return;
	hero.AIStart();
	FightingUI::setAutofightMarkVisible(true);
}

// During the fight the exit button asks the player first. After its end the button leaves at once. In both cases
// giveUp() also leaves the team.
bool FlagFight::askWhetherToLeave()
{
	if(!isFightOver())
		return Bout::askWhetherToLeave();
	giveUp();
	return true;
}

void FlagFight::giveUp()
{
	the<Team3v3Controller>().onFightLeft();
	leave();
}
