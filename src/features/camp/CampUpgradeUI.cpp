/*
 * Fills one column of labels from the row of the current level and another from the row of the
 * next, and passes a tap on the button to the controller. The dialog closes on the success event
 * and not on the tap, so it stays open if the upgrade fails.
 */
#include "features/camp/CampUpgradeUI.h"
#include "engine/Label.h"
#include "features/camp/CampController.h"
#include "features/camp/CampEvents.h"
#include "features/camp/CampRules.h"

void CampUpgradeUI::initUI()
{
	const auto &camp = the<CampController>();
	const CampLevelRow *nextLevel = camp.getLevelRow(1);
	showLevel("ttfCur", camp.getLevelRow());
	showLevel("ttfNext", nextLevel);
	if(nextLevel)
		node<Label>("ttfRewardVisitorNum").setText(std::to_string(nextLevel->reward_visitor_num));
	onButton("menuItemUpgrade", [] { the<CampController>().upgrade_camp(); });
	keepSubscription(the<Event>().Register(ON_CAMP_UPGRADE_SUCCESS, [this] { hideDlg(); }));
}

// Fills the column of labels whose names begin with `column`.
void CampUpgradeUI::showLevel(const std::string &column, const CampLevelRow *level)
{
	// At the highest level there is no next row, and that column keeps the layout's texts.
	if(!level)
		return;
	const auto setLabel = [&](const char *name, const std::string &value) {
		// "ttfCur" and "Lv" make "ttfCurLv".
		node<Label>(column + name).setText(value);
	};
	setLabel("Lv", "Lv " + std::to_string(level->lv));
	setLabel("FieldNum", std::to_string(level->facility_field_num));
	setLabel("StableNum", std::to_string(level->facility_stable_num));
	setLabel("VisitorNum", std::to_string(level->visitor_num_limit_simultaneously));
	setLabel("VisitorQuality", format_visitor_quality(level->visitor_color_possibility));
}
