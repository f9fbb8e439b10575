/*
 * Three dialogs about the box hunt: its rules, its ranking and its rewards. The rules dialog
 * passes its own argument on to the rewards, and the ranking and the rewards take an Activity from
 * theirs if it holds one. The ranking lists the players that came with this record and sends no
 * request. The rewards dialog takes the box prizes from the config, but asks the server for the
 * prizes by rank.
 */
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
	// The argument is passed on unchanged, since the rewards dialog needs the Activity in it for
	// the event id.
	onButton("onShow", [this] { BeatBadBoyRewardUI::showDlg(arg); });
}

// ---------------------------------------------------------------- the ranking

BeatBadBoyRankUI::BeatBadBoyRankUI(const ScreenArg &arg)
{
	// Keeps a copy, so the dialog doesn't depend on the caller's record. With any other argument
	// `act` keeps its default values.
	if(const auto *event = arg.recordAs<Activity>())
		act = *event;
}

void BeatBadBoyRankUI::initUI()
{
	constexpr int LAST_LISTED_RANK = 99;
	const int ownRank = eventCounter(act, BOX_HUNT_RANK);
	// Rank 99 is still shown as a number, while 100, 0 and negative values give the text for
	// players who aren't on the list.
	const bool isListed = ownRank >= 1 && ownRank <= LAST_LISTED_RANK;
	node<Label>("ttfMyRank").setText(isListed ? std::to_string(ownRank) : text("arena.not_on_the_list"));

	constexpr int ROWS = 5;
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
	// The rows move in after the data is set, since there would be nothing to animate before.
	players.prepareMoveIn();
	players.runActionMoveIn();
}

// ---------------------------------------------------------------- the rewards

BeatBadBoyRewardUI::BeatBadBoyRewardUI(const ScreenArg &arg)
{
	if(const auto *event = arg.recordAs<Activity>())
		eventId = event->act_ins_id;
}

std::vector<int> BeatBadBoyRewardUI::onPullData()
{
	// The request carries the event id taken in the constructor. Its reply supplies the tiers that
	// refresh() shows.
	the<GameSocket>().send(RequestActivityRankRewards{eventId});
	return replyCommandNumbers<ActivityRankRewards>();
}

void BeatBadBoyRewardUI::initUI()
{
	// The three lists belong together by position: btnTab1 and ttfTab1 go with nodeBoxRewardView,
	// the second ones with nodeRankRewardView.
	Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2"}),
		 .views = nodes({"nodeBoxRewardView", "nodeRankRewardView"})});

	auto &boxes = List<RewardItem>::createIn(
		node("nodeBoxRewardBg"),
		{.repeat_x = 5, .repeat_y = 3, .direction = DIRECTION_VERTICAL, .enable_click = false});
	boxes.renderItemHandler = [](ListItem &cell, const RewardItem &prize) {
		constexpr float ICON_SIZE = 80, ICON_Y = 20; // the name stands below the icon
		auto &place = cell.addNew<Node>();
		place.setY(ICON_Y);
		showPrizes(place, {prize}, {.size = ICON_SIZE});
	};
	// These prizes don't depend on the server's reply, so they are filled in here. Without a
	// config row the list stays empty.
	if(const ChildRewardRow *row = the<ActivityCfg>().getRewards())
		boxes.set_data(rewardsStrToRewardItems(row->rewards));

	constexpr int TIER_ROWS = 4;
	// Only the empty list is built here and kept for refresh(), which must not run before this.
	tiers = &List<DATA_RANK_REWARDS_CONF>::createIn(
		node("nodeRankRewardBg"), {.repeat_y = TIER_ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	tiers->renderItemHandler = [](ListItem &cell, const DATA_RANK_REWARDS_CONF &tier) {
		showRankTier(cell, createRankTier(tier.start_rank, tier.end_rank, tier.rewards));
	};
}

void BeatBadBoyRewardUI::refresh()
{
	// Hands over the whole set of tiers on each call, so nothing has to be merged with what the
	// list showed before.
	tiers->set_data(the<ActivityController>().getRankRewards().rank_rewards_conf);
}
