#include "features/expedition/ExpeditionFight.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "engine/Label.h"
#include "features/expedition/ExpeditionFightingUI.h"
#include "features/expedition/ExpeditionResultUI.h"
#include "features/general/GeneralController.h"
#include "features/general/GeneralLook.h"
#include "features/login/LoginEvents.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/actors/Ward.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"
#include <cmath>
#include <utility>

namespace {
constexpr int LIVES = 3; // factor for a general's life during the fight
constexpr int MAX_CD = 30; // full cooldown to assume for the skill of a defeated general, in seconds

// For the fighter in each slot: the slots of the preferred targets, the first choice first.
constexpr int FOES[][ExpeditionFight::GENERALS] = {{4, 5, 6}, {5, 4, 6}, {6, 5, 4}, {1, 2, 3}, {2, 3, 1}, {3, 2, 1}};

bool isGeneral(int slot)
{
	return slot <= ExpeditionFight::GENERALS;
}
}

ExpeditionFight::ExpeditionFight(const SCMD12582 &accepted) : Bout("expedition.exit_confirm")
{
	for(int i = 0; i < std::min<int>(GENERALS, accepted.general_battle_info.size()); i++) {
		const auto &told = accepted.general_battle_info[i];
		if(const GeneralRow *row = the<GeneralCfg>().get(told.id); row && told.ba.hp > 0)
			fighters[1 + i] = {row->name, row->monster_id, row->id, told.cd, told.ba, {}, false};
	}
	for(int i = 0; i < std::min<int>(GENERALS, accepted.defender_battle_info.size()); i++) {
		const auto &told = accepted.defender_battle_info[i];
		if(const MonsterRow *row = the<MonsterCfg>().get(told.id); row && told.ba.hp > 0)
			fighters[1 + GENERALS + i] = {row->name, row->id, 0, 0, told.ba, {}, false};
	}
}

const ExpeditionFight::Fighter *ExpeditionFight::getFighter(int slot) const
{
	const auto it = fighters.find(slot);
	return it == fighters.end() ? nullptr : &it->second;
}

AssistNPC *ExpeditionFight::findGeneral(int slot) const
{
	const Fighter *who = getFighter(slot);
	return who ? dynamic_cast<AssistNPC *>(the<Scene>().findObj(who->instId)) : nullptr;
}

void ExpeditionFight::preloadFighters(ObjMgr &preloads)
{
	for(auto &[slot, who] : fighters)
		if(const MonsterRow *row = the<MonsterCfg>().get(who.monster_id))
			preloads.requestArmCache(row->res_id);
}

void ExpeditionFight::onHeroEntered()
{
	for(auto &[slot, who] : fighters)
		isGeneral(slot) ? placeGeneral(slot, who) : placeDefender(slot, who);
	deaths = the<Event>().Register(ON_MONSTER_REAL_DEATH, [this](const Monster &who) { onDefeated(who); });
	// After a disconnect, defeats don't end the fight any more. Only the time limit or the player can end it.
	cut = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { deaths.cancel(); });
	setDisplayedTime(GAME_TIME, Count::down);
	the<Scene>().callLater(GAME_TIME, whileAlive(*this, [this] { finish_game(false); }));
	showStartSign([this] { startFighters(); });
}

// Returns where the fighter in a slot starts: generals on the left, defenders on the right. On both sides, fighters in
// higher slots start closer to the enemy and higher on the screen.
Vec2 ExpeditionFight::getStartPosition(int slot) const
{
	constexpr float LEFT = 100, RIGHT = 850, STEP = 50;
	const int row = isGeneral(slot) ? slot : slot - GENERALS;
	const Rect &ground = *the<Scene>().areas.current;
	return {isGeneral(slot) ? LEFT + STEP * row : RIGHT - STEP * row, ground.y + ground.height * row / (GENERALS + 1)};
}

void ExpeditionFight::placeGeneral(int slot, Fighter &fighter)
{
	const auto ally =
		the<MapLayer>().createAssistNPC(getStartPosition(slot), fighter.monster_id, {.joins = true, .follows = false});
	if(!ally)
		return;
	fighter.instId = ally->getInstID();
	ally->actArea = the<Scene>().areas.current;
	ally->turnRight();
	const GeneralRow &row = *the<GeneralCfg>().get(fighter.general_base_id);
	ally->setName(fighter.name, Color::GREEN);
	ally->setCareerIcon(get_career_icon_res(row.career));
	const GeneralInfo *his = the<GeneralController>().get_general_info(row.id);
	if(his && !row.active_skill.empty()) {
		ally->setSpecialSkillInfo(row.active_skill.front(), his->star_lv + 1, slot);
		if(fighter.cd > 0)
			ally->applySpecialSkillCD(fighter.cd);
	}
	ally->apply_data_battle_attr(fighter.ba);
	ally->attr.hp *= LIVES;
	ally->attr.hpLim *= LIVES;
	ally->updateHpDisplay();
}

void ExpeditionFight::placeDefender(int slot, Fighter &fighter)
{
	constexpr float NAME_HEIGHT = 20;
	const auto monster =
		std::dynamic_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, fighter.monster_id));
	if(!monster)
		return;
	monster->mTpltID = fighter.monster_id;
	monster->setPosition(getStartPosition(slot));
	monster->actArea = the<Scene>().areas.current;
	monster->initSceneConfig();
	monster->turnLeft();
	monster->setName(fighter.name, Color::WHITE);
	monster->apply_data_battle_attr(fighter.ba);
	monster->nameNode().mNameTtf.setY(NAME_HEIGHT);
	addLifeBar(*monster, "commonnew_hongtiao", 0);
	the<Scene>().objJoinScene(monster);
	fighter.instId = monster->getInstID();
}

void ExpeditionFight::startFighters()
{
	for(auto &[slot, who] : fighters)
		if(auto *fighter = dynamic_cast<Monster *>(the<Scene>().findObj(who.instId)); fighter && !isFightOver()) {
			fighter->targetPriorityTbl = getPreferredTargets(slot);
			fighter->brain->start();
		}
}

// Returns the preferred targets of the fighter in a slot, up to the first target that doesn't exist. When they are
// defeated, the fighter attacks the nearest enemy.
std::vector<ObjId> ExpeditionFight::getPreferredTargets(int slot) const
{
	std::vector<ObjId> foes;
	for(int foe : FOES[slot - 1]) {
		const Fighter *who = getFighter(foe);
		if(!who)
			break;
		foes.push_back(who->instId);
	}
	return foes;
}

// ---------------------------------------------------------------- the end of the fight

void ExpeditionFight::onDefeated(const Monster &fighter)
{
	const auto it = std::ranges::find_if(fighters, [&](auto &it) { return it.second.instId == fighter.getInstID(); });
	if(it == fighters.end())
		return;
	if(std::exchange(it->second.isDefeated, true))
		return ccerr("ExpeditionController: death event on same Obj, %d", fighter.getInstID().value());
	if(!hasFightersLeft(false))
		finish_game(true);
	else if(!hasFightersLeft(true))
		finish_game(false);
}

bool ExpeditionFight::hasFightersLeft(bool onPlayersSide) const
{
	return std::ranges::any_of(fighters,
							   [&](auto &it) { return isGeneral(it.first) == onPlayersSide && !it.second.isDefeated; });
}

// After a lost fight all generals in it count as defeated, also those who are still standing.
void ExpeditionFight::finish_game(bool won)
{
	if(!stopFight())
		return;
	CCMD12583 report;
	std::vector<ExpeditionSurvivor> generals;
	for(auto &[slot, who] : fighters) {
		const Obj *fighter = the<Scene>().findObj(who.instId);
		if(isGeneral(slot)) {
			generals.push_back(createSurvivor(who, won));
			report.general_hp_info.push_back(generals.back());
		} else
			report.defender_hp_info.push_back({who.monster_id, fighter ? int64_t(std::ceil(fighter->attr.hp)) : 0, 0});
	}
	the<GameSocket>().send(report);
	if(auto *hud = the<Huds>().get<ExpeditionFightingUI>())
		hud->hideTimer();
	finish([=] { ExpeditionResultUI::showDlg(won, generals); });
}

ExpeditionSurvivor ExpeditionFight::createSurvivor(const Fighter &general, bool won) const
{
	const auto *ally = dynamic_cast<AssistNPC *>(the<Scene>().findObj(general.instId));
	if(!ally)
		return {{general.general_base_id, 0, 0}, MAX_CD};
	const int64_t life = won ? std::ceil(ally->attr.hp / LIVES) : 0;
	return {{general.general_base_id, life, int(ally->specialSkillCDLeft())}, int(ally->specialSkillCD())};
}
