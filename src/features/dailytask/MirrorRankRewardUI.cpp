/*
 * Shows the player's rank in the mirror's ranking above the reward tiers from the config.
 */
#include "features/dailytask/MirrorRankRewardUI.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/dailytask/DailyTaskController.h"
#include "ui/widgets/RankTier.h"

void MirrorRankRewardUI::initUI()
{
	constexpr int LAST_SHOWN_RANK = 99;
	const int myRank = the<DailyTaskController>().getMirrorInfo().my_rank;
	// Ranks 1 to 99 appear as numbers; 0 or 100 gives the "not on the list" text.
	const bool isRanked = myRank >= 1 && myRank <= LAST_SHOWN_RANK;
	node<Label>("ttfMyRank").setText(isRanked ? std::to_string(myRank) : text("arena.not_on_the_list"));
	listRankTiers(node("nodeList"), the<DailyTaskCfg>().getRankReward(), myRank);
	onButton("onBtnClose", [this] { hideDlg(); });
}
