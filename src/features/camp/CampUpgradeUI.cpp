#include "features/camp/CampUpgradeUI.h"
#include "engine/Label.h"
#include "features/camp/CampController.h"
#include "features/camp/CampEvents.h"
#include "features/camp/CampRules.h"

void CampUpgradeUI::initUI()
{
	const auto &camp = the<CampController>();
	const auto show = [this](const std::string &column, const CampLevelRow *row) {
		if(!row)
			return;
		const auto write = [&](const char *name, const std::string &words) {
			node<Label>(column + name).setText(words);
		};
		write("Lv", "Lv " + std::to_string(row->lv));
		write("FieldNum", std::to_string(row->facility_field_num));
		write("StableNum", std::to_string(row->facility_stable_num));
		write("VisitorNum", std::to_string(row->visitor_num_limit_simultaneously));
		write("VisitorQuality", format_visitor_quality(row->visitor_color_possibility));
	};
	show("ttfCur", camp.getLevelRow());
	show("ttfNext", camp.getLevelRow(1));
	if(const CampLevelRow *next = camp.getLevelRow(1))
		node<Label>("ttfRewardVisitorNum").setText(std::to_string(next->reward_visitor_num));
	onButton("menuItemUpgrade", [] { the<CampController>().upgrade_camp(); });
	keepSubscription(the<Event>().Register(ON_CAMP_UPGRADE_SUCCESS, [this] { hideDlg(); }));
}
