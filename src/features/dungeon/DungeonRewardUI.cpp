#include "features/dungeon/DungeonRewardUI.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "ui/Icons.h"

void DungeonRewardUI::initUI()
{
	const auto &campaign = the<Campaign>();
	onButton("menuItemTakeReward", [this] { the<Campaign>().takeSerieReward(serie.id); });
	node<MenuItem>("btnTakeReward")
		.setEnabled(campaign.is_serie_firstgrade(serie.id) && !campaign.is_serie_reward_token(serie.id));
	showGoodTips(rewardsStrToRewardItems(serie.reward), node("nodeRewards"), {.gap = 20});
	keep(the<Event>().Register(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, [this](int) { hideDlg(); }));
	keep(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { hideDlg(); }));
}
