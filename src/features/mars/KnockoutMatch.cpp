#include "features/mars/KnockoutMatch.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/duel/DuelUI.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"

namespace {
void resetFighter(Role &fighter, ObjType::Value enemy, const DATA_BATTLE_ATTR &values)
{
	fighter.side.enemyType = enemy;
	fighter.refloats.limit = the<Registry>().get("battleConf.totalRefloatLimPVP", 0); // the server uses the same limit
	fighter.buffs.endAll();
	fighter.apply_data_battle_attr(values);
	fighter.superBody.clear();
	fighter.clearState();
	fighter.resetState();
	fighter.updateHpDisplay();
	fighter.updateForceDisplay();
}

void placeFighter(Role &fighter, int x, int y, bool right)
{
	fighter.setPosition(x, y);
	right ? fighter.turnRight() : fighter.turnLeft();
}

void faceEachOther(Obj &other)
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return;
	const bool right = hero->position().x < other.position().x;
	right ? hero->turnRight() : hero->turnLeft();
	right ? other.turnLeft() : other.turnRight();
}
}

KnockoutMatch::KnockoutMatch(const DATA_MARS_DEFENDER &opponent, const TimeLeft &timeToRound)
	: HostedDuel(createRival(opponent), true, {}, ""), timeToRound(timeToRound)
{
}

// Until the first round begins, the fighters only face each other.
void KnockoutMatch::onHeroEntered()
{
	setDisplayedTime(timeToRound.seconds(), Count::down);
	setCountdownCaptionVisible(true);
	if(Role *other = opponent())
		faceEachOther(*other);
	// The opponent may enter the scene after the hero.
	keepSubscription(the<Event>().Register(ON_SCENE_ROLE_ADDED, [](Obj &other) { faceEachOther(other); }));
	if(earlyRound)
		beginRound(*earlyRound);
}

bool KnockoutMatch::askWhetherToLeave()
{
	leave();
	return true;
}

void KnockoutMatch::setCountdownCaptionVisible(bool visible) const
{
	if(DuelUI *strip = the<Huds>().get<DuelUI>())
		strip->node("labelGameStartCountDown").setVisible(visible);
}

void KnockoutMatch::placeFighters(const SCMD58011 &at) const
{
	if(MainRole *hero = the<Scene>().hero()) {
		placeFighter(*hero, at.self_x, at.self_y, at.self_dir == 1);
		hero->interruptAndStand(); // also sends the position to the server
	}
	if(Role *other = opponent())
		placeFighter(*other, at.defender_x, at.defender_y, at.self_dir != 1);
}

void KnockoutMatch::beginRound(const SCMD58011 &told)
{
	if(!the<SceneEntry>().isEnterSceneCompleted()) {
		earlyRound = told;
		return;
	}
	ChallengeResultUI::closeDlg(); // it may still show the result of the previous round
	if(MainRole *hero = the<Scene>().hero()) {
		resetFighter(*hero, ObjType::eRole, told.self_battle_attr);
		hero->initSacredWeapon();
		if(FightingUI *hud = the<Huds>().get<FightingUI>())
			hud->updateSkillButtons();
		if(std::exchange(usesAutoFight, false))
			hero->AIStart(); // the hero starts to fight when the start sign has disappeared
	}
	if(Role *other = opponent())
		resetFighter(*other, ObjType::eMainRole, told.defender_battle_attr);
	placeFighters(told);
	setDisplayedTime(told.remain_time);
	showStartSign([=, this, mine = ++roundNumber] {
		if(mine != roundNumber)
			return;
		setCountdownCaptionVisible(false);
		setDisplayedTime(told.remain_time, Count::down);
		placeFighters(told);
	});
}

void KnockoutMatch::endRound(const SCMD58013 &result)
{
	roundNumber++;
	earlyRound.reset();
	// If a player leaves between two rounds, the match ends while the previous round's result is still open.
	ChallengeResultUI::closeDlg();
	for(Role *fighter : {static_cast<Role *>(the<Scene>().hero()), opponent()})
		if(fighter)
			fighter->side.enemyType.reset();
	// Stop auto-fight. Otherwise the hero would keep attacking behind the result.
	if(MainRole *hero = the<Scene>().hero(); hero && hero->isAIActive()) {
		usesAutoFight = true;
		hero->AIStop();
		hero->interruptAndStand();
	}
	if(result.match_result != 0)
		return void(ChallengeResultUI::showDlg(
			ChallengeResult{.won = result.match_result == 1,
							.desc = {.content = text("mars.match_result_" + std::to_string(result.match_result))},
							.countDown = 2.0 * result.count_down}));
	const bool closes = result.count_down > 0; // the result closes by itself; otherwise the player closes it
	ChallengeResultUI::showDlg(
		ChallengeResult{.won = result.fight_result == 1,
						.desc = {.content = text("mars.round_num", result.next_round)},
						.countDown = closes ? std::optional<double>(result.count_down) : std::nullopt,
						.btn = {.visible = !closes},
						.callFunc = [] {}});
}
