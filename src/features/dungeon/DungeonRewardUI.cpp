/*
 * Lets the player claim one reward, for a series or for a chapter's star box. A non-null `serie`
 * picks the series branch in the check, the claim and the contents; otherwise `chapter` and `star`
 * apply. claim() doesn't close the screen, the two subscribed events do.
 */
#include "features/dungeon/DungeonRewardUI.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "ui/Icons.h"

void DungeonRewardUI::initUI()
{
	node<MenuItem>("btnTakeReward").setEnabled(canClaim());
	onButton("menuItemTakeReward", [this] { claim(); });
	showGoodTips(getRewards(), node("nodeRewards"), {.gap = 20});
	keepSubscription(the<Event>().Register(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, [this](int) { hideDlg(); }));
	keepSubscription(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { hideDlg(); }));
}

bool DungeonRewardUI::canClaim() const
{
	const auto &campaign = the<Campaign>();
	if(serie)
		return campaign.is_serie_firstgrade(serie->id) && !campaign.is_serie_reward_token(serie->id);
	// A box for 10 stars needs at least 10 in the chapter; with 9 the button stays disabled.
	return star <= campaign.get_chapter_star_num(chapter) && !campaign.is_chapter_star_reward_token(chapter, star);
}

void DungeonRewardUI::claim() const
{
	if(serie)
		the<Campaign>().takeSerieReward(serie->id);
	else
		the<Campaign>().takeChapterStarReward(chapter, star);
}

RewardItems DungeonRewardUI::getRewards() const
{
	return serie ? rewardsStrToRewardItems(serie->reward) : the<Campaign>().getBoxRewards(chapter, star);
}
