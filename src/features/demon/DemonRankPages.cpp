/*
 * Shows the ranking of the hunters and the rewards for its places in two lists. refresh() takes
 * the data from DemonController each time; the class itself remembers just the chosen day, so an
 * update from the server doesn't switch the player back to the other day.
 */
#include "features/demon/DemonRankPages.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/demon/DemonController.h"
#include "features/friend/PlayerRow.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Portraits.h"
#include "ui/Screen.h"
#include "ui/widgets/RankTier.h"

namespace {
void showRankNumber(Node &parent, int rank)
{
	// Removed first, so that a second call replaces the number. If there is no picture for the
	// rank, the node stays empty.
	parent.removeChildren();
	if(const auto number = getRankArtNum(rank))
		parent.add(number);
}

void renderHunter(ListItem &cell, const DATA_RANK_PLAYER &hunter)
{
	constexpr int FIRST_RANK_WITHOUT_MEDAL = 4;
	Layout &form = cell.load("ui/demon/rank_item");
	// Shows the one background whose tag fits: rank 2 shows tag 2, while ranks 4 and 57 both show
	// tag 4.
	for(Node *background : form.node("nodeBg").children()) // their tags are the ranks
		background->setVisible(background->tag == std::min(hunter.rank, FIRST_RANK_WITHOUT_MEDAL));
	form.node("sprOwn").setVisible(hunter.player_id == the<RoleController>().getRoleID());
	showRankNumber(form.node("nodeRank"), hunter.rank);

	Node &head = form.node("nodeHead");
	head.removeChildren();
	if(const auto picture = createRoleHeadSprite(hunter.career, hunter.gender))
		head.add(picture);

	form.node<Label>("ttfName").setText(hunter.name);
	form.node<Label>("ttfLevel").setText(levelText(hunter.level));
	form.node("nodePower").removeChildren();
	form.node("nodePower").add(createCentredDigitImages("common_num_yellow_", hunter.contribution));
}

void renderReward(ListItem &cell, const DATA_DEMON_RANK_REWARD &row)
{
	Layout &form = cell.load("ui/demon/reward_item");
	// Visible for a tier of a single place, such as 2 to 2. For 4 to 10 it is hidden, together
	// with the number drawn into it below.
	form.node("nodeOtherReward").setVisible(row.start_rank == row.end_rank);
	showRankNumber(form.node("nodeOtherReward"), row.start_rank);
	form.node("sprCandles").setVisible(row.start_rank == 1);
	form.node<Label>("ttfFourBehind").setText(createRankTier(row.start_rank, row.end_rank).rankText);

	// A copy, because the row is const and the extra rewards are appended, so that both kinds
	// appear in one line-up with the extra ones last.
	RewardItems rewards = row.rewards;
	for(auto &extraReward : row.ext_rewards)
		rewards.push_back(extraReward);
	showGoodTips(rewards, form.node("nodeItemReward"), {.gap = 14, .align = Align::start});
}
}

DemonRankPages::DemonRankPages(const DialogUI &screen)
	: screen(screen),
	  ranking(List<DATA_RANK_PLAYER>::createIn(
		  screen.node("nodeRankList"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL, .enable_click = false})),
	  rewards(List<DATA_DEMON_RANK_REWARD>::createIn(
		  screen.node("nodeRankRewardList"), {.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_click = false}))
{
	ranking.renderItemHandler = renderHunter;
	rewards.renderItemHandler = renderReward;
}

void DemonRankPages::selectDay(Day day)
{
	// Stored first, because refresh() chooses the list by it. The page is turned last, when the
	// list has the data of the new day.
	shownDay = day;
	refresh();
	turnRankingToStart();
}

void DemonRankPages::refresh()
{
	const auto &hunt = the<DemonController>();
	// This rank belongs to the same record as today's list, so it stays the same while yesterday's
	// list is shown.
	const int ownRank = hunt.get_my_rank(); // 0 for none
	screen.node<Label>("ttfMyRank").setText(ownRank ? std::to_string(ownRank) : text("demon.not_in_rank"));

	const bool isToday = shownDay == Day::today;
	screen.node<MenuItem>("btnToday").setSelected(isToday);
	screen.node<MenuItem>("btnYesterday").setSelected(!isToday);
	ranking.set_data(isToday ? hunt.get_rank_list() : hunt.get_rank_list_yesterday());
	rewards.set_data(hunt.get_rank_rewards());
}
