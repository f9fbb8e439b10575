#include "features/ring/RingRewardUI.h"
#include "config/tables/RingCfg.h"
#include "features/ring/RingController.h"
#include "net/GameSocket.h"

RingRewardUI::RingRewardUI() : Screen("ring", the<RingCfg>(), 24) {}

std::vector<int> RingRewardUI::onPullData()
{
	the<RingController>().queryRankReward();
	return replyCommandNumbers<SCMD23203>();
}

void RingRewardUI::initUI()
{
	refreshOnReplies<SCMD23204>();
	keepSubscription(the<GameSocket>().subscribeTo<SCMD23206>([this](const SCMD23206 &news) {
		if(news.reward_flag == 1 && getOwnRank().state != READY)
			the<RingController>().queryRankReward();
	}));
	LadderRewards::initUI();
}

LadderRewards::OwnRank RingRewardUI::getOwnRank() const
{
	const SCMD23203 &info = the<RingController>().getRankRewardInfo();
	return {info.rank, info.reward_state};
}

void RingRewardUI::claimRewards()
{
	the<RingController>().takeRankReward();
}
