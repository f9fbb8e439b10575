#include "features/dailytask/MirrorRankRewardUI.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/dailytask/DailyTaskController.h"
#include "ui/widgets/RankTier.h"

void MirrorRankRewardUI::initUI()
{
	constexpr int SHOWN = 99;
	const int mine = the<DailyTaskController>().getMirrorInfo().my_rank;
	node<Label>("ttfMyRank").setText(mine >= 1 && mine <= SHOWN ? std::to_string(mine) : text("arena.not_on_the_list"));
	listRankTiers(node("nodeList"), the<DailyTaskCfg>().getRankReward(), mine);
	onButton("onBtnClose", [this] { hideDlg(); });
}
