/*
 * Keeps the boss, the countdown, the damage panel and the hero's automatic fighting in step with
 * the server during one fight. The boss can join the scene before or after the hero, so both
 * onBossAppeared and onHeroEntered set the countdown. The controller passes in rankings, revivals
 * and the end of the fight. bossHp holds the server's latest value, which is given to the boss
 * when it appears.
 */
#include "features/worldboss/WorldBossFight.h"
#include "battle/BattleEvent.h"
#include "config/tables/MonsterCfg.h"
#include "core/GameClock.h"
#include "core/MultiLang.h"
#include "features/role/RoleController.h"
#include "features/worldboss/WorldBossBattleFailUI.h"
#include "features/worldboss/WorldBossController.h"
#include "hud/FightingUI.h"
#include "net/messages/pt_52.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "ui/widgets/HurtRank.h"

WorldBossFight::WorldBossFight(int bossId, int64_t bossHp, double startTime, double endTime)
	: bossId(bossId), bossHp(bossHp), startTime(startTime), endTime(endTime)
{
	// Subscribed here rather than in onHeroEntered, so that a boss which joins the scene before
	// the hero is noticed too.
	keepSubscription(the<Event>().Register(ON_SCENE_MON_ADDED, [this](Obj &added) {
		auto *monster = dynamic_cast<Monster *>(&added);
		if(monster && monster->getMonsterType() == MonsterType::eBoss) // The boss may summon other monsters.
			onBossAppeared(*monster);
	}));
}

// Preloads the boss, and the attack effects of the other careers. Those of the hero are loaded anyway.
void WorldBossFight::preloadFighters(ObjMgr &preloads)
{
	using enum Career::Value;
	const auto &role = the<RoleController>();
	for(auto [career, gender] :
		{std::pair(eSpear, GenderType::Male), {eSword, GenderType::Female}, {eFefan, GenderType::Male}}) {
		// Career and gender must both match; a hero of the same career but the other gender still
		// needs this preload.
		const bool isLikeHero = career == role.get_career() && gender == role.get_gender();
		if(!isLikeHero)
			preloads.requestRoleAttackLightArmCache(career, gender);
	}

	// The monster table needs the id from the boss list, because bossId identifies the boss in the
	// scene. Without a matching row the boss is not preloaded.
	const int bossMonsterId = the<WorldBossController>().getLastEnteredBossId();
	if(const MonsterRow *row = the<MonsterCfg>().get(bossMonsterId))
		preloads.requestArmCache(row->res_id);
}

void WorldBossFight::addHudPanels(Hud &hud)
{
	auto &panel = hud.node("nodeWorldBossRank").addNew<HurtRank>();
	// The HUD owns the panel. The weak pointer lets showDamageRanking skip it once the HUD is
	// gone.
	ranking = std::static_pointer_cast<HurtRank>(panel.shared_from_this());
}

void WorldBossFight::onHeroEntered()
{
	// Samples the automatic mode whenever the hero is hit, so that a recent value is known when
	// the hero falls.
	keepSubscription(the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double) {
		if(target.getType() == ObjType::eMainRole)
			rememberAutoFight(static_cast<MainRole &>(target));
	}));
	Obj *bossObj = findBoss();
	if(bossObj)
		bossObj->updateHpDisplay();
	showCountdown(bossObj != nullptr);
	if(isFightOver()) // The fight may have ended while the map was loading.
		onFightEnded();
}

Obj *WorldBossFight::findBoss() const
{
	const auto objs = the<Scene>().getObjs();
	// Scene ids are wider than bossId, so just their lower 32 bits are compared.
	const auto boss = std::ranges::find(objs, bossId, [](const Obj *obj) { return obj->getInstID().lower32Bits(); });
	return boss == objs.end() ? nullptr : *boss;
}

void WorldBossFight::onBossAppeared(Monster &monster)
{
	// From here on findBoss searches for the id of the boss that really appeared, even if it
	// differs from the one sent on entry.
	bossId = monster.getInstID().lower32Bits();
	if(bossHp > 0) // 0 if nobody has hurt the boss yet
		monster.attr.hp = bossHp;
	monster.superBodyOverride = true;

	constexpr bool HAS_APPEARED = true;
	showCountdown(HAS_APPEARED);
}

// Counts down to the start of the fight or, once the boss has appeared, to its end.
void WorldBossFight::showCountdown(bool hasBossAppeared)
{
	FightingUI *hud = the<Huds>().get<FightingUI>();
	if(!hud)
		return;
	const double now = the<GameClock>().timeSinceAppStart();
	// With a start at 130 and now at 110, this shows 20 seconds to the start; as soon as the boss
	// is there, it shows the time to the end. A startTime of 0 goes straight to the end time.
	const bool isBeforeStart = !hasBossAppeared && now < startTime;
	if(isBeforeStart)
		hud->startCountDown(text("fightingui.remain_start_time"), startTime - now);
	else
		hud->startCountDown(text("fightingui.remain_end_time"), endTime - now);
}

void WorldBossFight::onHeroDied()
{
	WorldBossBattleFailUI::showDlg();
}

// A defeated hero no longer fights automatically, so the value from before the defeat is kept.
void WorldBossFight::rememberAutoFight(const MainRole &hero)
{
	if(hero.attr.hp > 0)
		usesAutoFight = hero.isAIActive();
}

void WorldBossFight::showDamageRanking(const WorldBossDamageRanking &message)
{
	if(const MainRole *hero = the<Game>().getMainRole())
		rememberAutoFight(*hero);
	if(const auto panel = ranking.lock())
		panel->updateHurtRankList(message);
	// Stored even if the boss is not in the scene, so that onBossAppeared can apply it later.
	bossHp = message.boss_hp;
	if(Obj *bossObj = findBoss())
		bossObj->updateHpDisplay();
}

void WorldBossFight::reviveHero(int64_t hp)
{
	MainRole *hero = reviveHeroInPlace(hp);
	if(!hero)
		return;
	// Uses the mode remembered from before the defeat. After the end of the fight the hero is
	// revived but stays idle.
	if(usesAutoFight && !isFightOver()) {
		hero->AIStart();
		FightingUI::setAutofightMarkVisible(true);
	}
	hero->initSacredWeapon();
}

void WorldBossFight::onFightEnded()
{
	// Can run twice, on the server's message and again from onHeroEntered. If the first call comes
	// before the HUD exists, the second one clears it.
	stopFight();
	if(FightingUI *hud = the<Huds>().get<FightingUI>()) {
		hud->hideRightTop();
		hud->stopCountDown();
	}
}
