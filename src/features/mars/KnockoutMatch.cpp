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
void resetFighter(Role &fighter, ObjType::Value enemyType, const DATA_BATTLE_ATTR &values)
{
	fighter.side.enemyType = enemyType;
	fighter.refloats.limit = the<Registry>().get("battleConf.totalRefloatLimPVP", 0); // the server uses the same limit
	fighter.buffs.endAll();
	fighter.apply_data_battle_attr(values);
	fighter.superBody.clear();
	fighter.clearState();
	fighter.resetState();
	fighter.updateHpDisplay();
	fighter.updateForceDisplay();
}

void turnFighter(Obj &fighter, bool toRight)
{
	if(toRight)
		fighter.turnRight();
	else
		fighter.turnLeft();
}

void placeFighter(Role &fighter, int x, int y, bool facesRight)
{
	fighter.setPosition(x, y);
	turnFighter(fighter, facesRight);
}

// Lets the hero and the opponent face each other.
void faceEachOther(Obj &opponent)
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return;
	const bool isHeroOnLeft = hero->position().x < opponent.position().x;
	turnFighter(*hero, isHeroOnLeft);
	turnFighter(opponent, !isHeroOnLeft);
}
}

KnockoutMatch::KnockoutMatch(const DATA_MARS_DEFENDER &opponent, const TimeLeft &timeToRound)
	: HostedDuel(createRival(opponent), true, {}, nullptr), timeToRound(timeToRound)
{
}

// Until the first round begins, the fighters only face each other.
void KnockoutMatch::onHeroEntered()
{
	setDisplayedTime(timeToRound.seconds(), Count::down);
	setCountdownCaptionVisible(true);
	if(Role *enemy = opponent())
		faceEachOther(*enemy);
	// The opponent may enter the scene after the hero.
	keepSubscription(the<Event>().Register(ON_SCENE_ROLE_ADDED, [](Obj &enemy) { faceEachOther(enemy); }));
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
	if(DuelUI *hud = the<Huds>().get<DuelUI>())
		hud->node("labelGameStartCountDown").setVisible(visible);
}

void KnockoutMatch::placeFighters(const KnockoutRoundStarted &round) const
{
	const bool isHeroFacingRight = round.self_dir == 1;
	if(MainRole *hero = the<Scene>().hero()) {
		placeFighter(*hero, round.self_x, round.self_y, isHeroFacingRight);
		hero->interruptAndStand(); // also sends the position to the server
	}
	if(Role *enemy = opponent())
		placeFighter(*enemy, round.defender_x, round.defender_y, !isHeroFacingRight);
}

void KnockoutMatch::beginRound(const KnockoutRoundStarted &round)
{
	if(!the<SceneEntry>().isEnterSceneCompleted()) {
		earlyRound = round;
		return;
	}

	ChallengeResultUI::closeDlg(); // it may still show the result of the previous round
	if(MainRole *hero = the<Scene>().hero()) {
		resetFighter(*hero, ObjType::eRole, round.self_battle_attr);
		hero->initSacredWeapon();
		if(FightingUI *hud = the<Huds>().get<FightingUI>())
			hud->updateSkillButtons();
		if(usesAutoFight) {
			usesAutoFight = false;
			hero->AIStart(); // the hero starts to fight when the start sign has disappeared
		}
	}
	if(Role *enemy = opponent())
		resetFighter(*enemy, ObjType::eMainRole, round.defender_battle_attr);
	placeFighters(round);
	setDisplayedTime(round.remain_time);

	roundChanges++;
	showStartSign([=, this, changesBeforeSign = roundChanges] {
		const bool isRoundOver = changesBeforeSign != roundChanges;
		if(isRoundOver)
			return;
		setCountdownCaptionVisible(false);
		setDisplayedTime(round.remain_time, Count::down);
		placeFighters(round);
	});
}

void KnockoutMatch::endRound(const KnockoutFightResult &result)
{
	roundChanges++;
	earlyRound.reset();
	// If a player leaves between two rounds, the match ends while the previous round's result is still open.
	ChallengeResultUI::closeDlg();

	for(Role *fighter : {static_cast<Role *>(the<Scene>().hero()), opponent()})
		if(fighter)
			fighter->side.enemyType.reset();
	stopAutoFight();

	const bool isMatchOver = result.match_result != 0;
	if(isMatchOver)
		showMatchResult(result);
	else
		showRoundResult(result);
}

// Otherwise the hero would keep attacking behind the result.
void KnockoutMatch::stopAutoFight()
{
	MainRole *hero = the<Scene>().hero();
	if(!hero || !hero->isAIActive())
		return;
	usesAutoFight = true;
	hero->AIStop();
	hero->interruptAndStand();
}

void KnockoutMatch::showMatchResult(const KnockoutFightResult &result)
{
	const std::string message = text("mars.match_result_" + std::to_string(result.match_result));
	ChallengeResultUI::showDlg(ChallengeResult{
		.won = result.match_result == 1, .desc = {.content = message}, .countDown = 2.0 * result.count_down});
}

void KnockoutMatch::showRoundResult(const KnockoutFightResult &result)
{
	const bool closesItself = result.count_down > 0; // otherwise the player closes it
	ChallengeResultUI::showDlg(
		ChallengeResult{.won = result.fight_result == 1,
						.desc = {.content = text("mars.round_num", result.next_round)},
						.countDown = closesItself ? std::optional<double>(result.count_down) : std::nullopt,
						.btn = {.visible = !closesItself},
						.callFunc = [] {}}); // the player stays for the next round
}
