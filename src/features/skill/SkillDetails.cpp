/*
 * Fills the description of one skill, its price and the choice between the learn and the upgrade
 * button. Everything is read afresh from the controller and the tables on each call of show(), so
 * it has to be called again when the skill or the hero's means change.
 */
#include "features/skill/SkillDetails.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "ui/Formats.h"
#include "ui/Screen.h"
#include "ui/widgets/Palette.h"

void SkillDetails::show(int skillId)
{
	const SkillInfo *skill = the<SkillController>().get_skill_info_by_id(skillId);
	// An id without a record is treated like a skill that isn't learnt.
	const bool isSkillLearnt = skill && isLearnt(*skill);
	// Level 0 stands for not learnt, so that `level + 1` below is right for both cases: 1 is the
	// price of learning, and a skill on level 3 shows the price of level 4.
	const int level = isSkillLearnt ? skill->level : 0;
	isLearntSkillShown = isSkillLearnt;

	const SkillRow *row = the<SkillCfg>().get(skillId);
	const SkillLevelRow *currentLevel = the<SkillCfg>().getSkillLevel(skillId, level);
	screen.node<Label>("ttfName").setText(row ? row->name : "");
	screen.node<Label>("ttfLevel").setText(isSkillLearnt ? "Lv" + std::to_string(level) : "");
	screen.node<Label>("ttfSkillDesc").setText(currentLevel ? currentLevel->desc : "");

	screen.node("btnSkillActivate").setVisible(!isSkillLearnt);
	screen.node("btnSkillUpgrade").setVisible(isSkillLearnt);
	screen.node<Label>("ttfBtnDesc").setText(text(isSkillLearnt ? "skill.upgradeskill" : "skill.activateskill"));

	if(const SkillLevelRow *nextLevel = the<SkillCfg>().getSkillLevel(skillId, level + 1))
		showPrice(*nextLevel);
	else
		showMissingPrice();
}

void SkillDetails::showPrice(const SkillLevelRow &level)
{
	const auto &role = the<RoleController>();
	// The comparisons match those of the controller's checks: a cost of 500 is green for a hero
	// who has exactly 500.
	showCost("ttfUpgradeSkillExperience", std::to_string(level.learnEnergy),
			 level.learnEnergy <= role.get_experience());
	showCost("ttfUpgradeSkillCoin", std::to_string(level.learnCoin), level.learnCoin <= role.get_coin());
	showCost("ttfUpgradeSkillLv", levelText(level.learnLevel), level.learnLevel <= role.get_lv());
}

void SkillDetails::showCost(const char *labelName, const std::string &cost, bool hasEnough)
{
	screen.node<Label>(labelName).setText(cost);
	screen.node<Label>(labelName).setColor(colorOnLightBackground(hasEnough ? Color::GREEN : Color::RED));
}

void SkillDetails::showMissingPrice()
{
	for(const char *label : {"ttfUpgradeSkillExperience", "ttfUpgradeSkillCoin", "ttfUpgradeSkillLv"}) {
		screen.node<Label>(label).setText("--");
		// The color has to be set as well, or the red or green of the previous skill would remain.
		screen.node<Label>(label).setColor(colorOnLightBackground(Color::CANARY));
	}
}
