/*
 * Shows an event's ranking in a scrolling list, with the player's own place and points beside it.
 * The constructor takes the event's ids into the request, onPullData sends it, and
 * ActivityController stores the reply. refresh() then reads the ranking from there, so it needs
 * the list that initUI has created. Rewards come in tiers of ranks, separate from the players, and
 * are matched to the rows while these are drawn.
 */
#include "features/activity/ActivityRankUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "features/activity/Prizes.h"
#include "features/friend/PlayerRow.h"
#include "net/GameSocket.h"
#include "ui/Formats.h"

namespace {
using Tiers = std::vector<DATA_RANK_REWARDS_CONF>;

int rankGlowQuality(const RewardItem &prize, int)
{
	// Prizes without a goods id, and goods missing from the table, get quality 0.
	const GoodsRow *row = prize.goods_id > 0 ? the<GoodsCfg>().get(prize.goods_id) : nullptr;
	return row ? row->color : 0;
}

// Shows the rewards of a rank. Does nothing if the rank gets none.
void showTier(Node &parent, const Tiers &tiers, int rank)
{
	constexpr int ALL_IN_ONE_ROW = 100;
	// Both ends of a tier belong to it, and the first match wins. With tiers 1 to 1 and 2 to 5,
	// rank 5 gets the rewards of the second.
	for(auto &tier : tiers)
		if(tier.start_rank <= rank && rank <= tier.end_rank)
			return showPrizes(parent, tier.rewards,
							  {.columns = ALL_IN_ONE_ROW,
							   .pitch = {60, 60},
							   .size = 50,
							   .name = PrizeLook::none,
							   .getGlowQuality = rankGlowQuality});
}
}

ActivityRankUI::ActivityRankUI(const ScreenArg &arg)
{
	// Without an event's record in the argument, the request keeps its default ids.
	if(const auto *act = arg.recordAs<Activity>())
		request = {act->act_suite_id, act->act_ins_id, act->act_temp_id};
}

std::vector<int> ActivityRankUI::onPullData()
{
	the<GameSocket>().send(request);
	return replyCommandNumbers<ActivityRank>();
}

void ActivityRankUI::initUI()
{
	constexpr int ROWS = 5;
	// This event ranks players by wins in a row, so the headings for points are replaced.
	if(request.act_temp_id == ActivityKind::fingerGuess) {
		node<Label>("labelPointsTitle").setText(text("show_activity.win_streak_times"));
		node<Label>("labelMyPointsTitle").setText(text("show_activity.my_win_streak_times"));
	}

	players = &List<DATA_ACT_RANK>::createIn(
		node("nodeRankBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	players->renderItemHandler = [](ListItem &cell, const DATA_ACT_RANK &player) {
		// Fetched anew for each row, so that the rewards come from the same reply as the latest
		// list of players.
		const auto &ranks = the<ActivityController>().getRanking();
		Layout &row = cell.load("ui/showActivities/activityRankListItem");
		showPlayerRank(row, player.rank);
		showPortrait(row.node("nodeHead"), player.player_career);
		row.node<Label>("ttfName").setText(player.player_name);
		row.node<Label>("ttfLevel").setText(levelText(player.player_lv));
		row.node<Label>("ttfPoints").setText(std::to_string(player.point));
		// The row's number serves as the rank here, so the players must arrive in order, beginning
		// with the first place.
		showTier(row.node("nodeReward"), ranks.rank_rewards_conf, cell.get_cell_id());
		showTier(row.node("nodeExtReward"), ranks.ext_rank_rewards_conf, cell.get_cell_id());
	};
}

void ActivityRankUI::refresh()
{
	const auto &ranks = the<ActivityController>().getRanking();
	node("labelRewardTitle").setVisible(!ranks.rank_rewards_conf.empty()); // rankings of minigames have no rewards
	auto &extra = node<Label>("labelExtRewardTitle");
	extra.setVisible(!ranks.ext_rank_rewards_conf.empty());
	extra.setText(text("show_activity.ext_rewards", ranks.ext_condition));

	// A rank of 0 means that the player isn't in the ranking.
	node<Label>("ttfMyRank").setText(ranks.my_rank > 0 ? std::to_string(ranks.my_rank) : text("arena.not_on_the_list"));
	node<Label>("ttfMyPoint").setText(std::to_string(ranks.my_point));

	// The rows need their data before they can be prepared for moving in, and the movement starts
	// last.
	players->set_data(ranks.act_rank_infos);
	players->refresh();
	players->prepareMoveIn();
	players->runActionMoveIn();
}
