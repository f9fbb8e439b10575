/*
 * Shows a weapon that can be activated, with the spirit it needs and how many of them the player
 * has. The button sends the request for a star, since activation is the same request as a star
 * upgrade. The screen then waits for the controller's event, which replaces it with the success
 * screen.
 */
#include "features/sacredweapon/SacredWeaponActivateUI.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "features/sacredweapon/SacredWeaponActivateSuccessUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "ui/Icons.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

void SacredWeaponActivateUI::initUI()
{
	onButton("menuItemActivateWeapon", [this] { activate(); });
	onButton("menuItemGivingAdvice", [this] { showSpiritSources(weapon); });
	keepSubscription(
		the<Event>().Register(ON_SACRED_WEAPON_ACTIVATED_SUCCESS, [this](const DATA_SACRED_WEAPON &activatedWeapon) {
			SacredWeaponActivateSuccessUI::showDlg(activatedWeapon.base_id);
			hideDlg();
		}));

	// The buttons and the subscription are set up before this check, so they work even for a
	// weapon without a row.
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon);
	if(!row)
		return;
	writeInQualityColor(node<Label>("ttfName"), toVerticalText(row->name), row->color);
	showStars(node("nodeStar"), row->star_lv_after_active,
			  {.total = the<SacredWeaponCfg>().getMaxStar(weapon), .size = 40});

	if(const int spirit = getStarSpiritId(weapon))
		node("nodeSpirit").add(createGood(spirit, {62, 62}));
	const StarCheck check = check_weapon_can_upstar(weapon);
	// `need` is optional, and it is dereferenced only when it is there. With 3 of 10 spirits, the
	// label reads "3/10" in red.
	if(check.need) {
		node<Label>("ttfNeed").setText(std::to_string(check.have) + "/" + std::to_string(*check.need));
		node<Label>("ttfNeed").setColor(colorOnLightBackground(check.ok ? Color::GREEN : Color::RED));
	}

	showWeaponFigure(node("nodeFigure"), *row, 1.1f);
	showWeaponSkill(node("nodeSkill"), *row);
	Button::addClickHandler(node("nodeSkillTap"),
							[this, row] { showWeaponSkillTip(*row, nullptr, node("nodeSkillTap")); });
}

void SacredWeaponActivateUI::activate()
{
	// If the requirement isn't met, the tap leads to the sources of the spirit, and no request is
	// sent.
	if(check_weapon_can_upstar(weapon))
		the<SacredWeaponController>().up_star(weapon);
	else
		showSpiritSources(weapon);
}
