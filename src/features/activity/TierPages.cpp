#include "core/Enums.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "ui/Icons.h"
#include "ui/widgets/HtmlText.h"
#include "ui/widgets/Palette.h"

// Events that reward the player's progress, with a row for each step.
namespace {
constexpr struct {
	int kind;
	const char *tip;
} TIPS[] = {
	{ActivityKind::rechargeSteps, "recharge_tip"},
	{ActivityKind::mergedRechargeGifts, "recharge_tip"},
	{ActivityKind::powerSteps, "reach_power_tip"},
	{ActivityKind::levelSteps, "reach_level_tip"},
	{ActivityKind::largeRecharges, "complete_recharge_tip"},
	{ActivityKind::guildLevels, "union_level_tip"},
	{ActivityKind::dailyTasks, "complete_task_tip"},
	{ActivityKind::drawSteps, "reach_lucky_times_tip"},
	{ActivityKind::lanterns, "submit_tip"},
	{ActivityKind::savedRecharges, "acc_recharge_tip"},
	{ActivityKind::todaysRecharge, "daily_recharge_tip"},
	{ActivityKind::todaysSpending, "daily_consume_tip"},
	{ActivityKind::todaysDraws, "daily_draw_box_tip"},
	{ActivityKind::todaysMerchant, "daily_secret_shop_tip"},
	{ActivityKind::todaysGlow, "daily_shining_weapon_tip"},
	{ActivityKind::mergedRechargeSteps, "merge_recharge_tip"},
	{ActivityKind::mergedLoginDays, "merge_login_tip"},
};

Markup tierTip(const ActivityPage &page, int level)
{
	const auto it = std::ranges::find(TIPS, page.act.act_temp_id, [](auto &row) { return row.kind; });
	return it == std::end(TIPS)
			   ? markup("show_activity.complete_act_tip", fillPlaceholders("%s×%d", {page.about.title, level}))
			   : markup(std::string("show_activity.") + it->tip, level);
}

void fillRow(Layout &row, const ActivityTier &tier, const Markup &tip, int have)
{
	row.node("nodeTip").addNew<HtmlText>(tip, HtmlTextOptions{.line_size = {400, 24}});
	row.node<Gauge>("sprProcess").setPercent(tier.level > 0 ? 100.0f * have / tier.level : 100);
	row.node<Label>("ttfPrg").setText(fillPlaceholders("%d/%d", {have, tier.level}));
	auto &left = row.node<Label>("ttfLeft");
	left.setVisible(tier.limit != -1);
	left.setText(text("show_activity.have_get_num", tier.limit - tier.already_num));
	showGoodTips(tier.rewards, row.node("nodeReward"), {.align = Align::start});
}

constexpr const char *ROW = "ui/showActivities/rewardItem";
constexpr int HEIGHT = 124;
}

void showProgressRewardTiers(ActivityPage &page)
{
	static constexpr int UNCOUNTED[] = {ActivityKind::loginDays, ActivityKind::guildLevels};
	page.showRewardTiers(page.contentArea(), {ROW, HEIGHT}, [&page](Layout &row, const ActivityTier &tier, int) {
		fillRow(row, tier, tierTip(page, tier.level), eventCounter(page.act, 1));
		row.node("nodePrg").setVisible(std::ranges::count(UNCOUNTED, page.act.act_temp_id) == 0);
		if(page.act.act_temp_id != ActivityKind::dailyTasks)
			return;
		for(const char *name : {"btnGet", "sprGot", "ttfLeft"}) // these rewards are paid out automatically
			row.node(name).setVisible(false);
		const bool reached = tierState(tier) == TierState::claimed;
		auto &state = row.node<Label>("ttfState");
		state.setText(text(reached ? "show_activity.rank_reach" : "show_activity.rank_not_reach"));
		state.setColor(colorOnDarkBackground(reached ? Color::GREEN : Color::RED));
	});
}

// The first rows count draws for coins, the others draws for gold. Counter 3 is the number of rows for coins.
void showDrawRewardTiers(ActivityPage &page)
{
	enum Pool { COINS = 1, GOLD };
	const auto poolOf = [&page](int place) { return place <= eventCounter(page.act, 3) ? COINS : GOLD; };
	const auto claim = [&page, poolOf](const ActivityTier &tier, int place) {
		the<ActivityController>().claimReward(page.act, poolOf(place), tier.level);
	};
	page.showRewardTiers(page.contentArea(), {ROW, HEIGHT, claim, false},
						 [&page, poolOf](Layout &row, const ActivityTier &tier, int place) {
							 const int pool = poolOf(place);
							 const char *tip =
								 pool == COINS ? "show_activity.draw_coin_tip" : "show_activity.draw_gold_tip";
							 fillRow(row, tier, markup(tip, tier.level), eventCounter(page.act, pool));
						 });
}

// The event's counters come in pairs: the level of a stone, and how many the player has composed.
void showStoneComposingRewardTiers(ActivityPage &page)
{
	const auto claim = [&page](const ActivityTier &tier, int) {
		the<ActivityController>().claimReward(page.act, tier.type, tier.level);
	};
	page.showRewardTiers(page.contentArea(), {ROW, HEIGHT, claim, false},
						 [&page](Layout &row, const ActivityTier &tier, int) {
							 int have = 0;
							 for(size_t place = 1; place < page.act.value.size(); place += 2)
								 if(eventCounter(page.act, place) == tier.type)
									 have = eventCounter(page.act, place + 1);
							 fillRow(row, tier, markup("show_activity.compose_stone_tip", tier.type, tier.level), have);
						 });
}

void showPlayerCounter(ActivityPage &page)
{
	const int number = eventCounter(page.act, 1);
	const std::string words =
		page.act.act_temp_id == ActivityKind::rebate		? text("show_activity.my_recharge_yuanbao", number)
		: page.act.act_temp_id == ActivityKind::fingerGuess ? text("show_activity.my_remain_times", number)
															: "";
	auto &label = page.contentArea().addNew<Label>(words, TextStyle{.size = 24});
	label.setAnchor({0, 1});
	label.setY(page.contentArea().size().height);
	label.setColor(colorOnLightBackground(Color::GREEN));
}
