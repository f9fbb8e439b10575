/*
 * Fills the ladder's reward screen with the ring's reward table and with the rank and reward state
 * that RingController holds. Queries and claims go through the controller too.
 */
#include "features/ring/RingRewardUI.h"
#include "config/tables/RingCfg.h"
#include "features/ring/RingController.h"
#include "net/GameSocket.h"

RingRewardUI::RingRewardUI() : Screen("ring", the<RingCfg>(), RingController::REWARD_HOUR) {}

std::vector<int> RingRewardUI::onPullData()
{
	the<RingController>().queryRankReward();
	return replyCommandNumbers<RingRankReward>();
}

void RingRewardUI::initUI()
{
	refreshOnReplies<RingRankRewardClaimed>();
	keepSubscription(the<GameSocket>().subscribeTo<RingNews>([this](const RingNews &news) {
		// News of a reward means that a stored state other than READY is outdated, so it is
		// queried again. Once it is READY, more news causes no query.
		if(news.reward_flag == 1 && getOwnRank().state != READY)
			the<RingController>().queryRankReward();
	}));
	LadderRewards::initUI();
}

LadderRewards::OwnRank RingRewardUI::getOwnRank() const
{
	const RingRankReward &info = the<RingController>().getRankRewardInfo();
	return {info.rank, info.reward_state};
}

void RingRewardUI::claimRewards()
{
	the<RingController>().takeRankReward();
}
