/*
 * Two dialogs about a technology: one compares its level with the next and sends the upgrade, the
 * other only describes it. Both draw what they show from `tech`. The upgrade dialog replaces
 * `tech` when a reply reports a new level, and then draws everything again.
 */
#include "features/guild/UnionTechDialogs.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildLook.h"
#include "net/GameSocket.h"
#include "ui/Dialog.h"
#include "ui/Formats.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

void UnionTechUpgradeUI::initUI()
{
	onButton("onConfirm", [this] {
		the<GuildController>().upgrade_skill(tech.skill_id);
		closeDlg();
	});
	// If the dialog is opened again before the reply to the last upgrade, it shows an outdated level. Update it, so
	// that the player doesn't pay for a level that isn't shown.
	keepSubscription(
		the<GameSocket>().subscribeTo<GuildTechnologyUpgraded>([this](const GuildTechnologyUpgraded &reply) {
			const auto *row = the<GuildCfg>().getSkill(reply.skill_id, reply.skill_lv);
			// Skips failed upgrades, those of other technologies, and levels that the
			// configuration doesn't have.
			if(reply.ret != 0 || reply.skill_id != tech.skill_id || !row)
				return;
			tech = {*row, reply.skill_lv, {}};
			if(!canUpgradeTech(tech))
				return closeDlg();
			// The button now stands for the following level, so a tap that was meant for the last
			// one must not count.
			ignoreImpatientTap(*dialog());
			showTech();
		}));
	showTech();
}

void UnionTechUpgradeUI::showTech()
{
	const auto setText = [this](const char *label, const std::string &value) { node<Label>(label).setText(value); };
	const GuildRecord &guild = the<GuildController>().getPlayerUnionInfo();
	// Null if the configuration has no further level. The bonus of the next level is then left
	// empty.
	const auto *next = the<GuildCfg>().getSkill(tech.skill_id, tech.skill_lv + 1);
	// The guild's required level comes from the next level's row, but the cost from the current
	// one: an upgrade from 3 to 4 reads the level from row 4 and the wealth from row 3.
	const int requiredLevel = next ? next->upgrade_required_lv : tech.upgrade_required_lv;

	setText("ttfName", tech.skill_name);
	setText("ttfLevel", fillPlaceholders("Lv%d", {tech.skill_lv}));
	setText("ttfAdd", fillPlaceholders("+%d%%", {tech.buff_param}));
	setText("ttfNextLevel", fillPlaceholders("Lv%d", {tech.skill_lv + 1}));
	setText("ttfNextAdd", next ? fillPlaceholders("+%d%%", {next->buff_param}) : "");
	setText("ttfCost", std::to_string(tech.upgrade_required_wealth));
	setText("ttfRequiredLv", levelText(requiredLevel));

	const auto colorCondition = [this](const char *label, bool isMet) {
		node<Label>(label).setColor(colorOnLightBackground(isMet ? Color::GREEN : Color::RED));
	};
	// Having exactly the required amount is enough, here and for the level.
	colorCondition("ttfCost", guild.wealth >= tech.upgrade_required_wealth);
	colorCondition("ttfRequiredLv", guild.guild_lv >= requiredLevel);

	for(const char *icon : {"sprIcon1", "sprIcon2"})
		node<Sprite>(icon).setFrame(getUnionTechIconSpriteFrameName(tech.skill_id));
}

void UnionTechDescUI::initUI()
{
	node<Label>("ttfName").setText(tech.skill_name);
	node<Label>("ttfLevel").setText(fillPlaceholders("Lv%d", {tech.skill_lv}));
	node<Label>("ttfDesc").setText(tech.skill_desc);
	node<Sprite>("sprIcon").setFrame(getUnionTechIconSpriteFrameName(tech.skill_id));
}
