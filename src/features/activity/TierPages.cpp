/*
 * Fills event pages with one row per reward tier: a tip, the progress, the claims left and the
 * goods. The three tier functions share fillRow() and one row layout, and differ in which of the
 * event's counters they read as progress. page.showRewardTiers() calls their callbacks for the
 * rows. Draws and stones also pass their own claim function, because their claims need a type
 * besides the level. showPlayerCounter() stands apart and only adds a label at the top of the
 * page.
 */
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
// Kinds missing from this table get the general tip in tierTip(), so a new kind needs a row only
// if it has a text of its own.
constexpr struct {
	int kind;
	const char *tip;
} TIPS[] = {
	{ActivityKind::rechargeSteps, "show_activity.recharge_tip"},
	{ActivityKind::mergedRechargeGifts, "show_activity.recharge_tip"},
	{ActivityKind::powerSteps, "show_activity.reach_power_tip"},
	{ActivityKind::levelSteps, "show_activity.reach_level_tip"},
	{ActivityKind::largeRecharges, "show_activity.complete_recharge_tip"},
	{ActivityKind::guildLevels, "show_activity.union_level_tip"},
	{ActivityKind::dailyTasks, "show_activity.complete_task_tip"},
	{ActivityKind::drawSteps, "show_activity.reach_lucky_times_tip"},
	{ActivityKind::lanterns, "show_activity.submit_tip"},
	{ActivityKind::savedRecharges, "show_activity.acc_recharge_tip"},
	{ActivityKind::todaysRecharge, "show_activity.daily_recharge_tip"},
	{ActivityKind::todaysSpending, "show_activity.daily_consume_tip"},
	{ActivityKind::todaysDraws, "show_activity.daily_draw_box_tip"},
	{ActivityKind::todaysMerchant, "show_activity.daily_secret_shop_tip"},
	{ActivityKind::todaysGlow, "show_activity.daily_shining_weapon_tip"},
	{ActivityKind::mergedRechargeSteps, "show_activity.merge_recharge_tip"},
	{ActivityKind::mergedLoginDays, "show_activity.merge_login_tip"},
};

Markup tierTip(const ActivityPage &page, int level)
{
	for(auto &[kind, tip] : TIPS)
		if(kind == page.act.act_temp_id)
			return markup(tip, level);
	// The general tip names the event and the level, so the title "Quest" with level 3 is inserted
	// as "Quest×3".
	return markup("show_activity.complete_act_tip", fillPlaceholders("%s×%d", {page.about.title, level}));
}

// `progress` is how much of `tier.level` the player has reached.
void fillRow(Layout &row, const ActivityTier &tier, const Markup &tip, int progress)
{
	constexpr int UNLIMITED = -1;
	row.node("nodeTip").addNew<HtmlText>(tip, HtmlTextOptions{.line_size = {400, 24}});
	// A tier of level 0 counts as full, which also avoids a division by zero. The float factor
	// keeps fractions: 3 of 8 gives 37.5.
	row.node<Gauge>("sprProcess").setPercent(tier.level > 0 ? 100.0f * progress / tier.level : 100);
	row.node<Label>("ttfPrg").setText(fillPlaceholders("%d/%d", {progress, tier.level}));

	auto &remainingClaims = row.node<Label>("ttfLeft");
	// An unlimited tier hides this label, because its limit of -1 would give a negative number
	// below. A limit of 5 with 2 claims made shows 3.
	remainingClaims.setVisible(tier.limit != UNLIMITED);
	remainingClaims.setText(text("show_activity.have_get_num", tier.limit - tier.already_num));

	showGoodTips(tier.rewards, row.node("nodeReward"), {.align = Align::start});
}

constexpr const char *TIER_LAYOUT = "ui/showActivities/rewardItem";
constexpr int TIER_HEIGHT = 124;
}

void showProgressRewardTiers(ActivityPage &page)
{
	// Being static, the array can be used in the row callback without a capture, and it stays
	// valid if rows are rendered after this function has returned.
	static constexpr int KINDS_WITHOUT_PROGRESS[] = {ActivityKind::loginDays, ActivityKind::guildLevels};
	page.showRewardTiers(
		page.contentArea(), {TIER_LAYOUT, TIER_HEIGHT}, [&page](Layout &row, const ActivityTier &tier, int) {
			fillRow(row, tier, tierTip(page, tier.level), eventCounter(page.act, 1));
			// fillRow() has already written the progress, so kinds without a meaningful one only
			// hide the node.
			const bool hasProgress = std::ranges::count(KINDS_WITHOUT_PROGRESS, page.act.act_temp_id) == 0;
			row.node("nodePrg").setVisible(hasProgress);

			// The rewards for daily tasks are paid out automatically. So show the state in place of the button.
			if(page.act.act_temp_id != ActivityKind::dailyTasks)
				return;
			// Must come after fillRow(), which shows ttfLeft again for a tier with a limit.
			for(const char *name : {"btnGet", "sprGot", "ttfLeft"})
				row.node(name).setVisible(false);
			// A reached tier is paid at once and so counts as claimed. Any other state is shown as
			// not reached.
			const bool isReached = tierState(tier) == TierState::claimed;
			auto &state = row.node<Label>("ttfState");
			state.setText(text(isReached ? "show_activity.rank_reach" : "show_activity.rank_not_reach"));
			state.setColor(colorOnDarkBackground(isReached ? Color::GREEN : Color::RED));
		});
}

// The first rows count draws for coins, the others draws for gold. Counter 3 is the number of rows for coins.
void showDrawRewardTiers(ActivityPage &page)
{
	// The values serve twice: as the counter to read in renderRow, and as the reward type sent
	// with a claim. Changing them would break both.
	enum Currency { COINS = 1, GOLD }; // also the numbers of the counters that contain the player's draws
	// Positions count from 1. If counter 3 is 4, rows 1 to 4 are for coins and row 5 onwards is
	// for gold.
	const auto getCurrency = [&page](int position) { return position <= eventCounter(page.act, 3) ? COINS : GOLD; };
	const auto claim = [&page, getCurrency](const ActivityTier &tier, int position) {
		the<ActivityController>().claimTypedReward(page.act, getCurrency(position), tier.level);
	};
	const auto renderRow = [&page, getCurrency](Layout &row, const ActivityTier &tier, int position) {
		const Currency currency = getCurrency(position);
		const char *tip = currency == COINS ? "show_activity.draw_coin_tip" : "show_activity.draw_gold_tip";
		fillRow(row, tier, markup(tip, tier.level), eventCounter(page.act, currency));
	};
	page.showRewardTiers(page.contentArea(),
						 {.layout = TIER_LAYOUT, .height = TIER_HEIGHT, .claim = claim, .scrollsToNext = false},
						 renderRow);
}

// The event's counters come in pairs: the level of a stone, and how many the player has composed.
void showStoneComposingRewardTiers(ActivityPage &page)
{
	// The type is the stone's level and the tier's level is the number of stones to compose. Both
	// are sent, since tiers for different stones may ask for the same number.
	const auto claim = [&page](const ActivityTier &tier, int) {
		the<ActivityController>().claimTypedReward(page.act, tier.type, tier.level);
	};
	const auto renderRow = [&page](Layout &row, const ActivityTier &tier, int) {
		// If counters 1 to 4 hold 3, 10, 4 and 2, a tier of type 4 finds its pair at counter 3 and
		// shows 2 stones. A stone without a pair shows 0. The loop condition also leaves out a
		// last counter that has no partner.
		int composedStones = 0;
		for(size_t counter = 1; counter < page.act.value.size(); counter += 2)
			if(eventCounter(page.act, counter) == tier.type)
				composedStones = eventCounter(page.act, counter + 1);
		fillRow(row, tier, markup("show_activity.compose_stone_tip", tier.type, tier.level), composedStones);
	};
	page.showRewardTiers(page.contentArea(),
						 {.layout = TIER_LAYOUT, .height = TIER_HEIGHT, .claim = claim, .scrollsToNext = false},
						 renderRow);
}

void showPlayerCounter(ActivityPage &page)
{
	const int number = eventCounter(page.act, 1);
	// Stays empty for kinds other than the two below, so their label shows nothing.
	std::string labelText;
	if(page.act.act_temp_id == ActivityKind::rebate)
		labelText = text("show_activity.my_recharge_yuanbao", number);
	else if(page.act.act_temp_id == ActivityKind::fingerGuess)
		labelText = text("show_activity.my_remain_times", number);

	auto &label = page.contentArea().addNew<Label>(labelText, TextStyle{.size = 24});
	// The anchor is the label's top left corner, so the height of the area as y places it at the
	// top edge.
	label.setAnchor({0, 1});
	label.setY(page.contentArea().size().height);
	label.setColor(colorOnLightBackground(Color::GREEN));
}
