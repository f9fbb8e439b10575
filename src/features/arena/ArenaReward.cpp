#include "features/arena/ArenaReward.h"
#include "config/tables/ArenaCfg.h"
#include "features/arena/ArenaController.h"
#include "net/GameSocket.h"

ArenaReward::ArenaReward() : Screen("arena", the<ArenaCfg>(), 23) {}

std::vector<int> ArenaReward::onPullData()
{
	the<ArenaController>().requestRankReward();
	return replyCommandNumbers<SCMD23003>();
}

void ArenaReward::initUI()
{
	refreshOnReplies<SCMD23004>();
	keepSubscription(the<GameSocket>().subscribeTo<SCMD23009>([this](const SCMD23009 &news) {
		if(news.reward_flag == 1 && getOwnRank().state != READY)
			the<ArenaController>().requestRankReward();
	}));
	LadderRewards::initUI();
}

LadderRewards::OwnRank ArenaReward::getOwnRank() const
{
	const SCMD23003 &info = the<ArenaController>().getWelfareInfo();
	return {info.rank, info.reward_state};
}

void ArenaReward::claimRewards()
{
	the<ArenaController>().getArenaReward();
}
