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

WorldBossFight::WorldBossFight(int boss, int64_t bossHp, double opens, double closes)
	: boss(boss), bossHp(bossHp), opens(opens), closes(closes)
{
	keep(the<Event>().Register(ON_SCENE_MON_ADDED, [this](Obj &added) {
		auto *monster = dynamic_cast<Monster *>(&added);
		if(monster && monster->getMonsterType() == MonsterType::eBoss) // The boss may summon other monsters.
			bossCame(*monster);
	}));
}

// Preloads the boss, and the attack effects of the other careers. Those of the hero are loaded anyway.
void WorldBossFight::preload(ObjMgr &preloads)
{
	using enum Career::Value;
	const auto &role = the<RoleController>();
	for(auto [career, gender] :
		{std::pair(eSpear, GenderType::Male), {eSword, GenderType::Female}, {eFefan, GenderType::Male}})
		if(career != role.get_career() || gender != role.get_gender())
			preloads.requestRoleAttackLightArmCache(career, gender);
	if(const MonsterRow *row = the<MonsterCfg>().get(the<WorldBossController>().bossOf(0)))
		preloads.requestArmCache(row->res_id);
}

void WorldBossFight::addHudPanels(Hud &hud)
{
	auto &panel = hud.node("nodeWorldBossRank").addNew<HurtRank>();
	ranking = std::static_pointer_cast<HurtRank>(panel.shared_from_this());
}

void WorldBossFight::onHeroEntered()
{
	keep(the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double) {
		if(target.getType() == ObjType::eMainRole)
			noteHow(static_cast<MainRole &>(target));
	}));
	Obj *standing = findBoss();
	if(standing)
		standing->updateHpDisplay();
	countDown(standing);
	if(isFightOver()) // The fight may have ended while the map was loading.
		isOver();
}

Obj *WorldBossFight::findBoss() const
{
	const auto all = the<Scene>().getObjs();
	const auto it = std::ranges::find(all, boss, [](const Obj *obj) { return obj->getInstID().low(); });
	return it == all.end() ? nullptr : *it;
}

void WorldBossFight::bossCame(Monster &monster)
{
	boss = monster.getInstID().low();
	if(bossHp > 0) // 0 if nobody has hurt the boss yet
		monster.attr.hp = bossHp;
	monster.superBodyOverride = true;
	countDown(true);
}

// Counts down to the start of the fight or, once the boss has appeared, to its end.
void WorldBossFight::countDown(bool begun)
{
	FightingUI *hud = the<Huds>().get<FightingUI>();
	if(!hud)
		return;
	const double now = the<GameClock>().timeSinceAppStart();
	const bool waits = !begun && now < opens;
	hud->startCountDown(text(waits ? "fightingui.remain_start_time" : "fightingui.remain_end_time"),
						(waits ? opens : closes) - now);
}

void WorldBossFight::onHeroDied()
{
	WorldBossBattleFailUI::showDlg();
}

// Does nothing for a defeated hero, who no longer fights: the server may report the defeat before the client shows the
// hit.
void WorldBossFight::noteHow(const MainRole &hero)
{
	if(hero.attr.hp > 0)
		fightsAlone = hero.isAIActive();
}

void WorldBossFight::showHurt(const SCMD52005 &told)
{
	if(const MainRole *hero = the<Game>().getMainRole())
		noteHow(*hero);
	if(const auto panel = ranking.lock())
		panel->updateHurtRankList(told);
	bossHp = told.boss_hp;
	if(Obj *standing = findBoss())
		standing->updateHpDisplay();
}

void WorldBossFight::reviveHero(int64_t hp)
{
	MainRole *hero = reviveHeroInPlace(hp);
	if(!hero)
		return;
	if(fightsAlone && !isFightOver()) {
		hero->AIStart();
		FightingUI::setAutofightMarkVisible(true);
	}
	hero->initSacredWeapon();
}

void WorldBossFight::isOver()
{
	stopFight();
	if(FightingUI *hud = the<Huds>().get<FightingUI>()) {
		hud->hideRightTop();
		hud->stopCountDown();
	}
}
