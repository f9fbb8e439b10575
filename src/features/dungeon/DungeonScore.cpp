/*
 * Turns a fight into numbers. takeAreaRecord() copies the HUD's counters for one area and resets
 * them; calculateScore() adds up the seconds of such records and grades the hero's remaining HP.
 */
#include "features/dungeon/DungeonScore.h"
#include "battle/show/HitsShow.h"
#include "core/Enums.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"
#include <cmath>

namespace {
int getGrade(double lifePercent)
{
	constexpr double FIRST_GRADE_PERCENT = 80, SECOND_GRADE_PERCENT = 60;
	if(lifePercent >= FIRST_GRADE_PERCENT)
		return DungeonEvaluation::eFirstGrade;
	if(lifePercent >= SECOND_GRADE_PERCENT)
		return DungeonEvaluation::eSecondGrade;
	return DungeonEvaluation::eThirdGrade;
}
}

AreaRecord takeAreaRecord()
{
	AreaRecord area{.monsters = the<MapLayer>().waves.getMonsterCountInCurArea()};
	if(const FightingUI *hud = the<Huds>().get<FightingUI>()) {
		HitsShow &hits = hud->getHitsShow();
		// Rounded up, so 12.1 seconds count as 13. Without the HUD, all fields but `monsters` stay
		// 0.
		area.seconds = int(std::ceil(hits.getBattleUsedTime()));
		area.maxCombo = hits.getMaxCombo();
		area.hits = hits.getTotalHits();
		area.hitsTaken = hits.getTotalBeHit();
		hits.reset();
	}
	return area;
}

DungeonScore calculateScore(const std::vector<AreaRecord> &areas, int barrier)
{
	constexpr int BARRIER_WITH_BEST_GRADE = 41000207; // always gets the best grade
	const MainRole *hero = the<Game>().getMainRole();
	// Without a hero or with a limit of 0, this skips the division and takes 0 percent, the third
	// grade. With 700 of 1000 HP, 70 percent gives the second.
	const double lifePercent = hero && hero->attr.hpLim > 0 ? std::floor(hero->attr.hp / hero->attr.hpLim * 100) : 0;

	DungeonScore score{.grade = getGrade(lifePercent)};
	if(barrier == BARRIER_WITH_BEST_GRADE)
		score.grade = DungeonEvaluation::eFirstGrade;
	for(const AreaRecord &area : areas)
		score.battleUsedTime += area.seconds;
	return score;
}
