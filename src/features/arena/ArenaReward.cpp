/*
 * Connects the ladder's reward screen to the arena: opening it requests the rank reward, and both
 * the displayed state and the claim go through ArenaController.
 */
#include "features/arena/ArenaReward.h"
#include "config/tables/ArenaCfg.h"
#include "features/arena/ArenaController.h"
#include "net/GameSocket.h"

ArenaReward::ArenaReward() : Screen("arena", the<ArenaCfg>(), ArenaController::REWARD_HOUR) {}

std::vector<int> ArenaReward::onPullData()
{
	the<ArenaController>().requestRankReward();
	return replyCommandNumbers<ArenaRankReward>();
}

void ArenaReward::initUI()
{
	refreshOnReplies<ArenaRankRewardClaimed>();
	// If a reward becomes claimable while the screen is open, its data is requested again, unless
	// the state is READY already.
	keepSubscription(the<GameSocket>().subscribeTo<ArenaNews>([this](const ArenaNews &news) {
		if(news.reward_flag == 1 && getOwnRank().state != READY)
			the<ArenaController>().requestRankReward();
	}));
	LadderRewards::initUI();
}

LadderRewards::OwnRank ArenaReward::getOwnRank() const
{
	const ArenaRankReward &info = the<ArenaController>().getWelfareInfo();
	return {info.rank, info.reward_state};
}

void ArenaReward::claimRewards()
{
	the<ArenaController>().getArenaReward();
}
