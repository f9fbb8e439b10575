/*
 * Lists the rewards for each range of ranks in an event. onPullData requests them,
 * ActivityController keeps the reply, and refresh() passes its tiers to the list that initUI has
 * set up.
 */
#include "features/activity/ActivityRechargeRankRewardUI.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "net/GameSocket.h"
#include "ui/widgets/List.h"
#include "ui/widgets/RankTier.h"

namespace {
std::string rankRangeText(const DATA_RANK_REWARDS_CONF &tier)
{
	constexpr int FIRST_OPEN_RANK = 1000; // the last tier starts at this rank and has no end
	// Must be checked first, because the last tier has no end to show. Of the others, a tier from
	// 4 to 4 is shown as a single rank and one from 4 to 10 as a range.
	if(tier.start_rank >= FIRST_OPEN_RANK)
		return text("arena.rewardRank_after1000");
	if(tier.start_rank == tier.end_rank)
		return text("ring.defender_rank", tier.start_rank);
	return text("show_activity.act_rank_title", tier.start_rank, tier.end_rank);
}
}

ActivityRechargeRankRewardUI::ActivityRechargeRankRewardUI(const ScreenArg &arg)
{
	if(const auto *act = arg.recordAs<Activity>()) {
		event = act->act_ins_id;
		kind = act->act_temp_id;
	}
}

std::vector<int> ActivityRechargeRankRewardUI::onPullData()
{
	// The request identifies the event by one id of 16 bits, so a larger id would be cut off.
	the<GameSocket>().send(RequestActivityRankRewards{int16_t(event)});
	return replyCommandNumbers<ActivityRankRewards>();
}

void ActivityRechargeRankRewardUI::initUI()
{
	constexpr int ROWS = 4, MEDALS = 3;
	const bool ranksRecharges = kind == ActivityKind::rechargeRanks;
	node<Label>("ttfTitle").setText(text(ranksRecharges ? "show_activity.act_title1" : "show_activity.act_title2"));

	tiers = &List<DATA_RANK_REWARDS_CONF>::createIn(
		node("nodeRewardBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	tiers->renderItemHandler = [](ListItem &cell, const DATA_RANK_REWARDS_CONF &tier) {
		// The medal follows the tier's first rank: a tier from 2 to 3 gets medal 2, and one from 4
		// to 10 gets none.
		showRankTier(cell, {.medal = tier.start_rank <= MEDALS ? tier.start_rank : 0,
							.rankText = rankRangeText(tier),
							.rewards = tier.rewards});
	};
}

void ActivityRechargeRankRewardUI::refresh()
{
	tiers->set_data(the<ActivityController>().getRankRewards().rank_rewards_conf);
	tiers->refresh();
}
