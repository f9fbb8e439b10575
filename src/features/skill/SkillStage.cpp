/*
 * Puts a figure of the player's hero on a stage, dresses it and lets it perform a skill's first
 * move.
 */
#include "features/skill/SkillStage.h"
#include "config/tables/SkillCfg.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "scene/actors/Role.h"

namespace {
constexpr Vec2 HERO_POSITION{-60, 0};
}

SkillStage::SkillStage(float halfWidth)
	: ShowStage(halfWidth),
	  hero(addCharacter(the<RoleController>().get_career(), the<RoleController>().get_gender(), HERO_POSITION))
{
	// The figure is created from career and gender alone, so it gets its equipment here.
	updateEquipment();
}

void SkillStage::updateEquipment()
{
	Dress equipment = getHeroEquipment(false);
	equipment.jadeStones = 0;
	::dress(hero, equipment);
}

void SkillStage::demonstrateSkill(int skillId, int level)
{
	// Without a row for this skill and level, the hero just stands still.
	if(const SkillMoveLevelRow *move = the<SkillCfg>().getSkillMoveLevel(skillId, level, 1))
		ShowStage::perform(hero, *move);
}
