/*
 * Shows the hourly coins and the mining time of three veins, and sends the player's choice to the
 * controller. The click doesn't close the dialog. It closes when the event for a started mining
 * arrives, so without that event the player can choose again.
 */
#include "features/campwar/CampWarResUI.h"
#include "config/tables/CampWarCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Label.h"
#include "features/campwar/CampWarController.h"
#include "features/campwar/CampWarEvents.h"

void CampWarResUI::initUI()
{
	constexpr int VEINS = 3, HOUR = 3600;
	for(int vein = 1; vein <= VEINS; vein++) {
		const CampWarResourceRow *row = the<CampWarCfg>().get(vein);
		// A vein without a row keeps the layout's texts.
		if(!row)
			continue;
		const std::string number = std::to_string(vein);
		const int coinsPerHour = sumRewardsOfType(rewardsStrToRewardItems(row->basic_rewards), RewardType::eCoin);
		node<Label>("ttfYield" + number).setText(text("campwar.yield_an_hour", coinsPerHour));
		node<Label>("ttfTime" + number).setText(text("campwar.takes_hours", row->required_time / HOUR));
	}

	on("menuItemExploit", [](int vein) {
		the<SoundManager>().playButtonClickEffect();
		the<CampWarController>().exploit(vein);
	});
	keepSubscription(the<Event>().Register(ON_CAMPWAR_START_EXPLOIT, [this](int) { hideDlg(); }));
}
