/*
 * Shows what each rank of a ladder earns and lets the player claim the reward for their own.
 * initUI builds the list of all rows and starts the countdown to the reward hour. refresh sets
 * what depends on getOwnRank: the button, the state text and the player's own rewards.
 */
#include "features/ladder/LadderRewards.h"
#include "config/tables/RankRewards.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/ladder/DailyHour.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"

namespace {
RewardItems getFirstRewards(const std::vector<RewardEntry> &rewards, size_t maxCount)
{
	RewardItems items = rewardsStrToRewardItems(rewards);
	// The new size is never above the old one, so the RewardItem given here is never added.
	items.resize(std::min(maxCount, items.size()), RewardItem(0, 0));
	return items;
}
}

LadderRewards::LadderRewards(std::string textPrefix, const RankRewards &rewards, int rewardHour)
	: textPrefix(std::move(textPrefix)), rewards(rewards), rewardHour(rewardHour)
{
}

// With the prefix "ring", the key "state_not_get" becomes "ring.state_not_get".
std::string LadderRewards::getLadderText(const char *key) const
{
	return text(textPrefix + "." + key);
}

void LadderRewards::initUI()
{
	onButton("onGetReward", [this] { claimRewards(); });

	auto &list = List<RankRewardRow>::createIn(node("nodeReward"),
											   {.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [this](ListItem &cell, const RankRewardRow &row) { renderRankRewards(cell, row); };
	std::vector<RankRewardRow> rows;
	for(auto &[id, row] : rewards.all())
		rows.push_back(row);
	list.set_data(std::move(rows));

	// With a reward hour of 22, the countdown begins at 2700 seconds when the device's clock shows
	// 21:15:00.
	countDown(node<Label>("ttfRemainTime"), timeUntilHour(rewardHour), format_time);
}

void LadderRewards::refresh()
{
	const int state = getOwnRank().state;
	const bool canClaim = state == READY;
	node<MenuItem>("btnGet").setEnabled(canClaim);
	node("sprWaits").setVisible(canClaim);
	node("sprStill").setVisible(!canClaim);
	node("ttfRemainTime").setVisible(canClaim);

	// This key remains for a state that is neither READY nor TAKEN.
	const char *stateKey = "no_randk";
	if(state == READY)
		stateKey = "state_not_get";
	else if(state == TAKEN)
		stateKey = "state_have_get";
	node<Label>("ttfState").setText(getLadderText(stateKey));
	showOwnRewards();
}

void LadderRewards::showOwnRewards()
{
	constexpr int MAX_REWARDS = 3;
	const int rank = getOwnRank().rank;
	// A rank of 0 or less means that the player has none. Then a text takes the place of the
	// number, at half its size.
	const bool isRanked = rank > 0;
	node<Label>("ttfMyRank").setText(isRanked ? std::to_string(rank) : getLadderText("no_randk"));
	node("ttfMyRank").setScale(isRanked ? 1 : 0.5f);

	// Null means that there are no rewards for this rank, and all three places stay empty.
	const auto *ownRewards = rewards.getRewardByRank(rank);
	const RewardItems items = ownRewards ? getFirstRewards(*ownRewards, MAX_REWARDS) : RewardItems();
	for(int index = 0; index < MAX_REWARDS; index++) {
		Node &iconParent = node("sprReward" + std::to_string(index + 1));
		// refresh can run again, for example with a new rank. Without this, old icons would remain
		// under the new ones or in a place that is now empty.
		iconParent.removeChildren();
		if(index < std::ssize(items))
			showGoodTips({items[index]}, iconParent);
	}
}

// Each of the first three ranks has a row with its own background and medal. A row for several ranks shows their range
// as text.
void LadderRewards::renderRankRewards(ListItem &cell, const RankRewardRow &row) const
{
	constexpr struct {
		int rank;
		const char *background, *medal;
	} BEST_RANKS[] = {{1, "sprFirst", "sprGold"}, {2, "sprSecond", "sprSilver"}, {3, "sprThird", "sprBronze"}};
	Layout &form = cell.load("ui/arena/arenaRewardItem");
	const bool isSingleRank = row.start_rank == row.end_rank;
	for(auto &best : BEST_RANKS) {
		// A row for rank 2 alone matches the second entry. A row from 1 to 3 matches none,
		// although it starts at rank 1.
		const bool isThisRank = isSingleRank && row.start_rank == best.rank;
		form.node(best.background).setVisible(isThisRank);
		form.node(best.medal).setVisible(isThisRank);
	}

	constexpr int FIRST_RANK_WITHOUT_END = 1000; // from this rank on, the text doesn't name the end of the range
	auto &range = form.node<Label>("ttfFourBehind");
	range.setVisible(!isSingleRank);
	// Only the start of the range decides, so a row from 500 to 2000 still names both ends.
	if(row.start_rank < FIRST_RANK_WITHOUT_END)
		range.setText(text(textPrefix + ".rewardRank", row.start_rank, row.end_rank));
	else
		range.setText(getLadderText("rewardRank_after1000"));

	constexpr size_t MAX_REWARDS = 4;
	constexpr float SCALE_OF_FOUR = 0.8f; // the row has room for three icons of the normal size
	const RewardItems items = getFirstRewards(row.rewards, MAX_REWARDS);
	Node &iconParent = form.node("nodeItemReward");
	// Scaling the parent shrinks the gaps together with the icons, from 20 to 16. Rows with fewer
	// rewards keep the normal size.
	if(items.size() == MAX_REWARDS)
		iconParent.setScale(SCALE_OF_FOUR);
	showGoodTips(items, iconParent, {.gap = 20, .align = Align::start});
}
