/*
 * Fills the dialog once with a skill's name, description and icon; a skill without a table row
 * gets an empty name, and one without an icon no picture.
 */
#include "features/general/GeneralSkillInfoUI.h"
#include "config/tables/SkillCfg.h"
#include "engine/Label.h"
#include "ui/Portraits.h"

void GeneralSkillInfoUI::initUI()
{
	const SkillRow *skill = the<SkillCfg>().get(row.skillId);
	node<Label>("ttfSkillName").setText(skill ? skill->name : "");
	node<Label>("ttfDesc").setText(row.desc);
	if(const auto icon = getSkillIcon(row.skillId))
		node("nodeSkillIcon").add(icon);
}
