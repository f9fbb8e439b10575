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
// Returns null if the player isn't in the team.
const DATA_TEAM_MEMBER *findMember(const DATA_TEAM_INFO_DETAIL &team, ObjId playerId)
{
	if(!playerId) // free places have no player id
		return nullptr;
	const auto it = std::ranges::find(team.team_members, playerId, &DATA_TEAM_MEMBER::player_id);
	return it == team.team_members.end() ? nullptr : &*it;
}

void setCamp(Obj &role, int camp)
{
	role.side.camp = camp;
	if(camp == CampType::RED) {
		role.setNameColor(Color::RED);
		role.turnRight();
	} else {
		role.setNameColor(Color::BLUE);
		role.turnLeft();
	}
}

// Prepares a lamp or flag: hits never interrupt its animation, and it gets a life bar.
void prepareGuardedObj(Obj &guarded)
{
	constexpr float BAR_DISTANCE = 24; // between the object and its life bar
	constexpr float MAX_BAR_Y = 320; // keeps a flag's life bar below the team mates' panels
	constexpr Size BAR_SCALE{0.5, 0.6};
	guarded.superBodyOverride = true;
	attachLifeBar(guarded, {0, std::min(guarded.getResourceHeight() + BAR_DISTANCE, MAX_BAR_Y)}, BAR_SCALE);
}

void playBlinking(Obj &fighter)
{
	constexpr int TIMES = 6;
	constexpr double SECONDS = 0.25; // for which the fighter is hidden, and then visible
	const auto setVisible = [&fighter](bool isVisible) {
		return call([&fighter, isVisible] { fighter.setAnimationVisible(isVisible); });
	};
	fighter.run(repeat(TIMES, sequence(setVisible(false), wait(SECONDS), setVisible(true), wait(SECONDS))));
}
}

FlagFight::FlagFight(FlagBattleMatched newMatch) : Bout("3v3.exit_confirm"), match(std::move(newMatch))
{
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { onRoleAdded(role); }));
	keepSubscription(events.Register(ON_SCENE_MON_ADDED, prepareGuardedObj));
	keepSubscription(events.Register(ON_HP_CHANGE, [this](Obj &fighter) { onLifeChanged(fighter); }));
	keepSubscription(events.Register(ON_REVIVE, [this](Obj &fighter) { onRevived(fighter); }));

	// An amount of 0 refills the hero completely, as the items in this fight should. But the server sends 1.
	keepSubscription(the<GameSocket>().subscribeTo<ItemDropped>([](const ItemDropped &drop) {
		if(auto *item = dynamic_cast<DropItem *>(the<Scene>().findObj(drop.instance_id)))
			item->setAmount(0);
	}));
}

void FlagFight::preloadFighters(ObjMgr &preloads)
{
	const auto &player = the<RoleController>();
	for(auto *team : {&match.self_team_info, &match.defender_team_info})
		for(auto &member : team->team_members) {
			const bool looksLikeHero = member.career == player.get_career() && member.gender == player.get_gender();
			if(member.player_id && !looksLikeHero)
				preloads.requestRoleAttackLightArmCache(member.career, member.gender);
		}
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
	the<GameSocket>().send(RequestFlagBattleTargets{});

	waitForOtherPlayers([this] {
		// If the screen isn't locked, the others are already fighting, and there is no start sign.
		const bool hasWaited = the<ScreenLock>().isLocked();
		the<ScreenLock>().unlockScreen();
		if(hasWaited)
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

void FlagFight::updateGuardedObjects(const FlagBattleTargets &message)
{
	const auto &scene = the<Scene>();
	for(const ObjId attackable : {message.camp_red_current_obj, message.camp_blue_current_obj})
		if(Obj *guarded = scene.findObj(attackable))
			guarded->invulnerable.clear();

	const auto assignToCamp = [&](const std::vector<ObjId> &objs, int camp) {
		for(const ObjId id : objs)
			if(Obj *guarded = scene.findObj(id))
				guarded->side.camp = camp;
	};
	assignToCamp(message.camp_red_objs, CampType::RED);
	assignToCamp(message.camp_blue_objs, CampType::BLUE);
}

// ---------------------------------------------------------------- defeat and revival

void FlagFight::onLifeChanged(Obj &fighter)
{
	updateLifeBar(fighter);
	const auto *hero = dynamic_cast<MainRole *>(&fighter);
	if(hero && hero->attr.hp <= 0 && !isHeroDefeated)
		onHeroDefeated(*hero);
}

void FlagFight::onHeroDefeated(const MainRole &hero)
{
	isHeroDefeated = true;
	wasAutoFighting = hero.isAIActive();
	deadTimes++;
	showReviveCountdown();
}

void FlagFight::showReviveCountdown() const
{
	constexpr double SECONDS_PER_DEFEAT = 5; // the hero waits longer after each defeat
	if(auto *hud = the<Huds>().get<Team3v3FightingUI>())
		hud->startRecoverTimer(SECONDS_PER_DEFEAT * deadTimes);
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
	constexpr float REVIVAL_Y = 100;
	isHeroDefeated = false;
	const bool isRed = match.self_camp == CampType::RED;
	const int x = the<Registry>().get(isRed ? "team_3v3_born_point_x_red" : "team_3v3_born_point_x_blue", 0);
	hero.setPosition(x, REVIVAL_Y);
	hero.interruptAndStand(); // This sends the new position to the other players.

	if(wasAutoFighting && !isFightOver()) {
		hero.AIStart();
		FightingUI::setAutofightMarkVisible(true);
	}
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
