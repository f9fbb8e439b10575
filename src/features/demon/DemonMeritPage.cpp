/*
 * Fills the merit tab with today's merit and the list of rewards for it. The constructor hands the
 * rows of the table to the list once. Their states aren't stored in the rows but asked from
 * DemonController whenever a cell is drawn, so refresh() redraws the list without new data.
 */
#include "features/demon/DemonMeritPage.h"
#include "config/tables/DemonCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/demon/DemonController.h"
#include "ui/Icons.h"
#include "ui/Screen.h"

namespace {
constexpr int REWARD_COLUMNS = 5, REWARD_ROWS = 2; // on each page

void renderMerit(ListItem &cell, const DemonContributionRow &row)
{
	Layout &form = cell.load("ui/demon/merit_item");
	const int state = the<DemonController>().get_contribution_reward_state(row.id);
	form.node("sprReady").setVisible(state == DemonController::READY);
	form.node("sprTaken").setVisible(state == DemonController::TAKEN);
	form.node<Label>("ttfContribution").setText(text("demon.contribution_reward_name", row.contribution));

	RewardItems rewards = rewardsStrToRewardItems(row.rewards);
	if(rewards.size() > 1) // there is only room for the first one
		rewards.erase(rewards.begin() + 1, rewards.end());
	showGoodTips(rewards, form.node("nodeReward"));
}
}

DemonMeritPage::DemonMeritPage(const DialogUI &screen)
	: screen(screen), rewards(List<DemonContributionRow>::createIn(screen.node("nodeContributionRewardList"),
																   {.repeat_x = REWARD_COLUMNS,
																	.repeat_y = REWARD_ROWS,
																	.direction = DIRECTION_VERTICAL,
																	.enable_click = false}))
{
	rewards.renderItemHandler = renderMerit;

	std::vector<DemonContributionRow> rows;
	for(auto &[id, row] : the<DemonCfg>().get_contribution_rewards())
		rows.push_back(row);
	rewards.set_data(std::move(rows));
}

void DemonMeritPage::refresh()
{
	rewards.refresh();
	const std::string merit = std::to_string(the<DemonController>().get_contribution());
	screen.node<Label>("ttfContribution").setText(merit);
	screen.node<Label>("ttfMerit").setText(merit);

	// One count decides about the number, the mark and the button together, so they can't
	// contradict each other.
	const int claimableRewards = the<DemonController>().countClaimableRewards();
	screen.node("nodeRewardNum").setVisible(claimableRewards > 0);
	screen.node("sprRewardWaits").setVisible(claimableRewards > 0);
	screen.node<Label>("ttfRewardNum").setText(std::to_string(claimableRewards));
	screen.node<MenuItem>("btnGetContributionReward").setEnabled(claimableRewards > 0);
}

void DemonMeritPage::turnToFirstReadyReward()
{
	// The position in the list's own data gives the page, so it has to be these rows and not those
	// of the table.
	const auto rows = rewards.get_data();
	const auto readyRow = std::ranges::find(rows, DemonController::READY, [](const DemonContributionRow &row) {
		return the<DemonController>().get_contribution_reward_state(row.id);
	});
	// Pages count from 1 and hold 5 * 2 = 10 rewards: the row with index 12 is on page 12 / 10 + 1
	// = 2. If no reward is ready, the list stays on its page.
	if(readyRow != rows.end())
		rewards.set_page((readyRow - rows.begin()) / (REWARD_COLUMNS * REWARD_ROWS) + 1);
}
