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
RewardItems firstRewards(size_t most, const std::vector<RewardEntry> &rewards)
{
	RewardItems items = rewardsStrToRewardItems(rewards);
	items.resize(std::min(most, items.size()), RewardItem(0, 0));
	return items;
}
}

LadderRewards::LadderRewards(std::string textPrefix, const RankRewards &rewards, int rewardHour)
	: textPrefix(std::move(textPrefix)), rewards(rewards), rewardHour(rewardHour)
{
}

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
	countDown(node<Label>("ttfRemainTime"), timeUntilHour(rewardHour), format_time);
}

void LadderRewards::refresh()
{
	const int state = getOwnRank().state;
	node<MenuItem>("btnGet").setEnabled(state == READY);
	node("sprWaits").setVisible(state == READY);
	node("sprStill").setVisible(state != READY);
	node("ttfRemainTime").setVisible(state == READY);
	node<Label>("ttfState")
		.setText(getLadderText(state == READY	? "state_not_get"
							   : state == TAKEN ? "state_have_get"
												: "no_randk"));
	showOwnRewards();
}

void LadderRewards::showOwnRewards()
{
	constexpr int SHOWN = 3;
	const int rank = getOwnRank().rank;
	node<Label>("ttfMyRank").setText(rank > 0 ? std::to_string(rank) : getLadderText("no_randk"));
	node("ttfMyRank").setScale(rank > 0 ? 1 : 0.5f);
	const auto *mine = rewards.getRewardByRank(rank);
	const RewardItems items = mine ? firstRewards(SHOWN, *mine) : RewardItems();
	for(int i = 0; i < SHOWN; i++) {
		Node &place = node("sprReward" + std::to_string(i + 1));
		place.removeChildren();
		if(i < std::ssize(items))
			showGoodTips({items[i]}, place);
	}
}

// Each of the first three ranks has a row with its own background and medal. A row for several ranks shows their range
// as text.
void LadderRewards::renderRankRewards(ListItem &cell, const RankRewardRow &row) const
{
	// SHOWN: the most rewards in a row. UNCOUNTED: from this rank on, the text doesn't name the end of the range.
	constexpr int SHOWN = 4, UNCOUNTED = 1000;
	constexpr const char *MEDALS[][2] = {
		{"sprFirst", "sprGold"}, {"sprSecond", "sprSilver"}, {"sprThird", "sprBronze"}};
	Layout &form = cell.load("ui/arena/arenaRewardItem");
	const bool single = row.start_rank == row.end_rank;
	for(int place = 1; place <= int(std::size(MEDALS)); place++)
		for(const char *part : MEDALS[place - 1])
			form.node(part).setVisible(single && row.start_rank == place);
	auto &range = form.node<Label>("ttfFourBehind");
	range.setVisible(!single);
	range.setText(row.start_rank < UNCOUNTED ? text(textPrefix + ".rewardRank", row.start_rank, row.end_rank)
											 : getLadderText("rewardRank_after1000"));
	showGoodTips(firstRewards(SHOWN, row.rewards), form.node("nodeItemReward"), {20, Align::start});
}
