/*
 * Runs one fight from the accepted challenge to the result screen. The constructor assigns the
 * fighters to slots, and onHeroEntered places them in the scene and stores their instance ids.
 * These ids then connect a slot with its figure: for choosing targets, recognizing deaths and
 * reading the life that is left. The brains start only after the start sign. Both the deaths and
 * the time limit lead to finish_game, which reports the losses to the server once and then shows
 * the result.
 */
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
#include "scene/actors/Allies.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/actors/Ward.h"
#include "scene/brains/Brain.h"
#include <cmath>

namespace {
constexpr int LIFE_FACTOR = 3; // for a general's life during the fight
constexpr int MAX_COOLDOWN = 30; // full cooldown to assume for the skill of a defeated general, in seconds
constexpr bool VICTORY = true, DEFEAT = false;

// For the fighter in each slot: the slots of the preferred targets, the first choice first.
constexpr int PREFERRED_TARGETS[][ExpeditionFight::GENERALS] = {{4, 5, 6}, {5, 4, 6}, {6, 5, 4},
																{1, 2, 3}, {2, 3, 1}, {3, 2, 1}};

bool isGeneral(int slot)
{
	return slot <= ExpeditionFight::GENERALS;
}
}

// A fighter keeps the slot of its position in the message: generals get slots 1 to 3, defenders 4
// to 6. One without life or without a table row leaves its slot empty, and the others don't move
// up. If the second of three generals has no life, slots 1 and 3 are filled.
ExpeditionFight::ExpeditionFight(const ExpeditionBarrierChallenged &accepted) : Bout("expedition.exit_confirm")
{
	const auto &generals = accepted.general_battle_info;
	for(int i = 0; i < std::min<int>(GENERALS, generals.size()); i++) {
		const GeneralRow *row = the<GeneralCfg>().get(generals[i].id);
		if(row && generals[i].ba.hp > 0)
			fighters[1 + i] = {.name = row->name,
							   .monster_id = row->monster_id,
							   .general_base_id = row->id,
							   .cd = generals[i].cd,
							   .ba = generals[i].ba};
	}

	const auto &defenders = accepted.defender_battle_info;
	for(int i = 0; i < std::min<int>(GENERALS, defenders.size()); i++) {
		const MonsterRow *row = the<MonsterCfg>().get(defenders[i].id);
		if(row && defenders[i].ba.hp > 0)
			fighters[1 + GENERALS + i] = {.name = row->name, .monster_id = row->id, .ba = defenders[i].ba};
	}
}

const ExpeditionFight::Fighter *ExpeditionFight::getFighter(int slot) const
{
	const auto it = fighters.find(slot);
	return it == fighters.end() ? nullptr : &it->second;
}

AssistNPC *ExpeditionFight::findGeneral(int slot) const
{
	const Fighter *general = getFighter(slot);
	return general ? dynamic_cast<AssistNPC *>(the<Scene>().findObj(general->instId)) : nullptr;
}

void ExpeditionFight::preloadFighters(ObjMgr &preloads)
{
	for(auto &[slot, fighter] : fighters)
		if(const MonsterRow *row = the<MonsterCfg>().get(fighter.monster_id))
			preloads.requestArmCache(row->res_id);
}

void ExpeditionFight::onHeroEntered()
{
	// All fighters must be placed before the deaths are registered and the brains start, because
	// both need the instance ids that are stored here.
	for(auto &[slot, fighter] : fighters) {
		if(isGeneral(slot))
			placeGeneral(slot, fighter);
		else
			placeDefender(slot, fighter);
	}

	deaths = the<Event>().Register(ON_MONSTER_REAL_DEATH, [this](const Monster &monster) { onDefeated(monster); });
	// After a disconnect, defeats don't end the fight any more. Only the time limit or the player can end it.
	disconnects = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { deaths.cancel(); });

	// Display and time limit start at the same moment with the same duration, so they run out
	// together.
	setDisplayedTime(GAME_TIME, Count::down);
	the<Scene>().callLater(GAME_TIME, whileAlive(*this, [this] { finish_game(DEFEAT); }));
	showStartSign([this] { startFighters(); });
}

// Returns where the fighter in a slot starts: generals on the left, defenders on the right. On both sides, fighters in
// higher slots start closer to the enemy and higher on the screen.
Vec2 ExpeditionFight::getStartPosition(int slot) const
{
	constexpr float LEFT = 100, RIGHT = 850, DISTANCE = 50;
	// The row is 1 to 3 on both sides. Slots 1 and 3 start at x = 150 and 250, slots 4 and 6 at
	// 800 and 700.
	const int row = isGeneral(slot) ? slot : slot - GENERALS;
	const float x = isGeneral(slot) ? LEFT + DISTANCE * row : RIGHT - DISTANCE * row;
	const Rect &area = *the<Scene>().areas.current;
	// Dividing by one more than the number of rows puts them at a quarter, half and three quarters
	// of the height, away from the edges.
	return {x, area.y + area.height * row / (GENERALS + 1)};
}

void ExpeditionFight::placeGeneral(int slot, Fighter &fighter)
{
	const auto general =
		createAssistNPC(getStartPosition(slot), fighter.monster_id, {.joins = true, .follows = false});
	if(!general)
		return;
	fighter.instId = general->getInstID();
	general->actArea = the<Scene>().areas.current;
	general->turnRight();

	// The lookup can't be null here, because the constructor only accepts generals with a table
	// row.
	const GeneralRow &row = *the<GeneralCfg>().get(fighter.general_base_id);
	general->setName(fighter.name, Color::GREEN);
	general->setCareerIcon(get_career_icon_res(row.career));

	const GeneralInfo *info = the<GeneralController>().get_general_info(row.id);
	if(info && !row.active_skill.empty()) {
		// The slot passed here comes back as the value of the event with which
		// ExpeditionFightingUI finds the skill's button.
		general->setSpecialSkillInfo(row.active_skill.front(), info->star_lv + 1, slot);
		if(fighter.cd > 0)
			general->applySpecialSkillCD(fighter.cd);
	}

	general->apply_data_battle_attr(fighter.ba);
	// The factor has to follow the server's attributes, which would otherwise replace the result.
	// Life and limit grow alike, so the life bar keeps its share: 600 of 1200 becomes 1800 of
	// 3600. getGeneralAfterFight divides by the same factor.
	general->attr.hp *= LIFE_FACTOR;
	general->attr.hpLim *= LIFE_FACTOR;
	general->updateHpDisplay();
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
	// Defenders fight with the life from the server, without LIFE_FACTOR, so finish_game reports
	// it undivided.
	monster->apply_data_battle_attr(fighter.ba);
	monster->nameNode().mNameTtf.setY(NAME_HEIGHT);
	addLifeBar(*monster, "commonnew_hongtiao", 0);

	the<Scene>().objJoinScene(monster);
	fighter.instId = monster->getInstID();
}

void ExpeditionFight::startFighters()
{
	for(auto &[slot, fighter] : fighters) {
		auto *figure = dynamic_cast<Monster *>(the<Scene>().findObj(fighter.instId));
		// The fight may already be over when the start sign ends, and then the brains must stay
		// off.
		if(figure && !isFightOver()) {
			// Set before the brain starts, so that its first choice of a target already follows
			// the list.
			figure->targetPriorityTbl = getPreferredTargets(slot);
			figure->brain->start();
		}
	}
}

// Returns the preferred targets of the fighter in a slot, up to the first target that doesn't exist. When they are
// defeated, the fighter attacks the nearest enemy.
std::vector<ObjId> ExpeditionFight::getPreferredTargets(int slot) const
{
	std::vector<ObjId> targets;
	for(int targetSlot : PREFERRED_TARGETS[slot - 1]) {
		const Fighter *target = getFighter(targetSlot);
		// With defenders in slots 4 and 5 only, the general in slot 2 gets the targets 5 and 4.
		// With a defender in slot 4 only, its first choice is missing and the list stays empty.
		if(!target)
			break;
		targets.push_back(target->instId);
	}
	return targets;
}

// ---------------------------------------------------------------- the end of the fight

void ExpeditionFight::onDefeated(const Monster &monster)
{
	// The event reports the death of any monster, so those that aren't in a slot are ignored.
	const auto it = std::ranges::find_if(fighters, [&](auto &it) { return it.second.instId == monster.getInstID(); });
	if(it == fighters.end())
		return;
	Fighter &fighter = it->second;
	if(fighter.isDefeated)
		return ccerr("ExpeditionController: death event on same Obj, %d", monster.getInstID().value());

	fighter.isDefeated = true;
	const auto isStandingDefender = [](auto &it) { return !isGeneral(it.first) && !it.second.isDefeated; };
	const auto isStandingGeneral = [](auto &it) { return isGeneral(it.first) && !it.second.isDefeated; };
	// The defenders are checked first. Empty slots aren't in the map, so they don't delay the end.
	if(std::ranges::none_of(fighters, isStandingDefender))
		finish_game(VICTORY);
	else if(std::ranges::none_of(fighters, isStandingGeneral))
		finish_game(DEFEAT);
}

// After a lost fight all generals in it count as defeated, also those who are still standing.
void ExpeditionFight::finish_game(bool hasWon)
{
	// stopFight returns false if the fight was already decided, for example when the time runs out
	// after the last death. Returning here keeps the report and the result screen from coming
	// twice.
	const bool wasDecidedBefore = !stopFight();
	if(wasDecidedBefore)
		return;

	ReportExpeditionFight report;
	std::vector<GeneralAfterFight> generals;
	// The map is sorted by slot, so the result screen gets the generals in the order of their
	// slots.
	for(auto &[slot, fighter] : fighters) {
		if(isGeneral(slot)) {
			generals.push_back(getGeneralAfterFight(fighter, hasWon));
			// Only the part with id, life and cooldown goes into the report; max_cd is kept for
			// the result screen.
			report.general_hp_info.push_back(generals.back());
		} else {
			const Obj *defender = the<Scene>().findObj(fighter.instId);
			// Rounded up, so that a defender with a fraction of a point left isn't reported as
			// defeated. One that is no longer in the scene has no life.
			const int64_t life = defender ? std::ceil(defender->attr.hp) : 0;
			report.defender_hp_info.push_back({fighter.monster_id, life, 0});
		}
	}
	the<GameSocket>().send(report);

	if(auto *hud = the<Huds>().get<ExpeditionFightingUI>())
		hud->hideTimer();
	finish([=] { ExpeditionResultUI::showDlg(hasWon, generals); });
}

GeneralAfterFight ExpeditionFight::getGeneralAfterFight(const Fighter &fighter, bool hasWon) const
{
	const auto *general = dynamic_cast<AssistNPC *>(the<Scene>().findObj(fighter.instId));
	// A defeated general is gone from the scene and can't be asked for its cooldown, so the full
	// cooldown is assumed.
	if(!general)
		return {{fighter.general_base_id, 0, 0}, MAX_COOLDOWN};
	// Takes LIFE_FACTOR out again, so that the server gets life on its own scale: 900 left in the
	// fight is reported as 300.
	const int64_t life = hasWon ? std::ceil(general->attr.hp / LIFE_FACTOR) : 0;
	const int cooldownLeft = general->specialSkillCDLeft(), cooldown = general->specialSkillCD();
	return {{fighter.general_base_id, life, cooldownLeft}, cooldown};
}
