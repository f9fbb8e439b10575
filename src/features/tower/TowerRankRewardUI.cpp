/*
 * Fills the rank reward screen once, from the tower state that the client already holds, without a
 * request of its own.
 */
#include "features/tower/TowerRankRewardUI.h"
#include "config/tables/TowerCfg.h"
#include "engine/Label.h"
#include "features/tower/TowerController.h"
#include "ui/widgets/RankTier.h"

void TowerRankRewardUI::initUI()
{
	node<Label>("ttfMyRank").setText(tower().getRankText());
	listRankTiers(node("nodeRewardBg"), the<TowerCfg>().getAllRankReward(), tower().getTowerInfo().my_rank);
}
