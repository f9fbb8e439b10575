#include "features/guild/UnionTechDialogs.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/friend/PlayerRow.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildLook.h"
#include "ui/widgets/Palette.h"

void UnionTechUpgradeUI::initUI()
{
	const auto write = [this](const char *label, const std::string &words) { node<Label>(label).setText(words); };
	const GuildRecord &guild = the<GuildController>().getPlayerUnionInfo();
	const auto *next = the<GuildCfg>().getSkill(tech.skill_id, tech.skill_lv + 1);
	const int requiredLevel = next ? next->upgrade_required_lv : tech.upgrade_required_lv;
	write("ttfName", tech.skill_name);
	write("ttfLevel", fill("Lv%d", {tech.skill_lv}));
	write("ttfAdd", fill("+%d%%", {tech.buff_param}));
	write("ttfNextLevel", fill("Lv%d", {tech.skill_lv + 1}));
	write("ttfNextAdd", next ? fill("+%d%%", {next->buff_param}) : "");
	write("ttfCost", std::to_string(tech.upgrade_required_wealth));
	write("ttfRequiredLv", levelText(requiredLevel));
	const auto judge = [this](const char *label, bool enough) {
		node<Label>(label).setColor(onPaper(enough ? Color::GREEN : Color::RED));
	};
	judge("ttfCost", guild.wealth >= tech.upgrade_required_wealth);
	judge("ttfRequiredLv", guild.guild_lv >= requiredLevel);
	for(const char *icon : {"sprIcon1", "sprIcon2"})
		node<Sprite>(icon).setFrame(getUnionTechIconSpriteFrameName(tech.skill_id));
	onButton("onConfirm", [this] {
		the<GuildController>().upgrade_skill(tech.skill_id);
		closeDlg();
	});
}

void UnionTechDescUI::initUI()
{
	node<Label>("ttfName").setText(tech.skill_name);
	node<Label>("ttfLevel").setText(fill("Lv%d", {tech.skill_lv}));
	node<Label>("ttfDesc").setText(tech.skill_desc);
	node<Sprite>("sprIcon").setFrame(getUnionTechIconSpriteFrameName(tech.skill_id));
}
