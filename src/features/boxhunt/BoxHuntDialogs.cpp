#include "features/boxhunt/BoxHuntDialogs.h"
#include "config/tables/ActivityCfg.h"
#include "core/MultiLang.h"
#include "features/activity/ActivityController.h"
#include "features/activity/Prizes.h"
#include "features/boxhunt/BoxHunt.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "net/GameSocket.h"
#include "ui/ArtNum.h"
#include "ui/Icons.h"
#include "ui/widgets/RankTier.h"
#include "ui/widgets/Tab.h"

// ---------------------------------------------------------------- the rules

void BeatBadBoyAboutUI::initUI()
{
	node("nodeBox").add(createGood(FoundBoxes::BIG));
	onButton("onShow", [this] { BeatBadBoyRewardUI::showDlg(arg); });
}

// ---------------------------------------------------------------- the ranking

BeatBadBoyRankUI::BeatBadBoyRankUI(const ScreenArg &arg)
{
	if(const auto *told = arg.recordAs<Activity>())
		act = *told;
}

void BeatBadBoyRankUI::initUI()
{
	constexpr int ROWS = 5, LAST_LISTED = 99, RANK_PLACE = 3;
	const int own = eventCounter(act, RANK_PLACE);
	node<Label>("ttfMyRank")
		.setText(own >= 1 && own <= LAST_LISTED ? std::to_string(own) : text("arena.not_on_the_list"));
	auto &players = List<DATA_ACT_RANK>::createIn(
		node("nodeRankBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	players.renderItemHandler = [](ListItem &cell, const DATA_ACT_RANK &player) {
		Layout &row = cell.load("ui/arena/arenaRankItem");
		showPlayerRank(row, player.rank);
		PlayerCard card;
		card.name = player.player_name;
		card.career = player.player_career;
		card.gender = GenderType::Male; // the ranking doesn't contain the gender
		showPlayer(row, card);
		row.node<Label>("ttfLevel").setText(std::to_string(player.player_lv));
		row.node("nodeValue").add(createCentredDigitImages("common_num_yellow_", player.point));
	};
	players.set_data(act.act_rank_infos);
	players.prepareMoveIn();
	players.runActionMoveIn();
}

// ---------------------------------------------------------------- the rewards

BeatBadBoyRewardUI::BeatBadBoyRewardUI(const ScreenArg &arg)
{
	if(const auto *act = arg.recordAs<Activity>())
		event = act->act_ins_id;
}

std::vector<int> BeatBadBoyRewardUI::onPullData()
{
	the<GameSocket>().send(AskRankRewards{event});
	return replyCommandNumbers<RankRewards>();
}

void BeatBadBoyRewardUI::initUI()
{
	constexpr int ACROSS = 5, DOWN = 3, TIERS = 4;
	constexpr float ICON = 80, RAISED = 20;
	Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2"}),
		 .views = nodes({"nodeBoxRewardView", "nodeRankRewardView"})});
	auto &boxes = List<RewardItem>::createIn(
		node("nodeBoxRewardBg"),
		{.repeat_x = ACROSS, .repeat_y = DOWN, .direction = DIRECTION_VERTICAL, .enable_click = false});
	boxes.renderItemHandler = [](ListItem &cell, const RewardItem &prize) {
		auto &place = cell.addNew<Node>();
		place.setY(RAISED);
		showPrizes(place, {prize}, {.size = ICON});
	};
	if(const ChildRewardRow *row = the<ActivityCfg>().getRewards())
		boxes.set_data(rewardsStrToRewardItems(row->rewards));
	tiers = &List<DATA_RANK_REWARDS_CONF>::createIn(
		node("nodeRankRewardBg"), {.repeat_y = TIERS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	tiers->renderItemHandler = [](ListItem &cell, const DATA_RANK_REWARDS_CONF &tier) {
		showRankTier(cell, createRankTier(tier.start_rank, tier.end_rank, tier.rewards));
	};
}

void BeatBadBoyRewardUI::refresh()
{
	tiers->set_data(the<ActivityController>().latestReply<RankRewards>().rank_rewards_conf);
}
