#include "features/dungeon/DungeonRewardUI.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "ui/Icons.h"

void DungeonRewardUI::initUI()
{
	const auto &campaign = the<Campaign>();
	const bool earned =
		serie ? campaign.is_serie_firstgrade(serie->id) && !campaign.is_serie_reward_token(serie->id)
			  : star <= campaign.get_chapter_star_num(chapter) && !campaign.is_chapter_star_reward_token(chapter, star);
	node<MenuItem>("btnTakeReward").setEnabled(earned);
	onButton("menuItemTakeReward", [this] {
		serie ? the<Campaign>().takeSerieReward(serie->id) : the<Campaign>().takeChapterStarReward(chapter, star);
	});
	showGoodTips(serie ? rewardsStrToRewardItems(serie->reward) : campaign.getBoxRewards(chapter, star),
				 node("nodeRewards"), {.gap = 20});
	keepSubscription(the<Event>().Register(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, [this](int) { hideDlg(); }));
	keepSubscription(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { hideDlg(); }));
}
