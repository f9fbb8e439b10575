/*
 * Decides which buttons a page of the activity centre gets and what they do. Events with special
 * conditions are handled in a switch, and the others take their buttons from a table, where one
 * event may have several rows. Events with a ranking also get a button for its rewards. Offers
 * have a single button, chosen by the name in their table row. The actions run long after the
 * lists are built, so they hold copies of the records they need.
 */
#include "features/activity/ActivityWays.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/activity/ActivityKind.h"
#include "features/activity/ActivityRules.h"
#include "features/mall/Offer.h"
#include "features/offers/OffersController.h"
#include "features/rank/RankUI.h"
#include "features/revels/RevelsController.h"
#include "features/reward/RewardController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Navigation.h"
#include "ui/Screens.h"

namespace {
constexpr const char *GO = "show_activity.gogo";

// The buttons of events. If an event has several, they appear in this order.
constexpr struct {
	// An ActivityKind. It may occur in several rows, as mountsAndDraws does, and the first of them
	// becomes the page's main button.
	int kind;
	// `label` is the key of a text, and `screen` the name under which the screen is registered.
	const char *label, *screen;
	std::optional<int> number = {}; // tells the screen which of its pages to show, if not the usual one
	// Needed by screens that read the event's ids from their argument, such as ActivityRankUI.
	bool passesEvent = false; // whether the screen gets the event's record
} EVENT_BUTTONS[] = {
	{ActivityKind::lampsWithDraws, GO, "DrawUI"},
	{ActivityKind::drawRanks, GO, "DrawUI"},
	{ActivityKind::cheapDraws, GO, "DrawUI"},
	{ActivityKind::mergedDraws, GO, "DrawUI"},
	{ActivityKind::smallRecharges, GO, "SmallRechargeRewardUI"},
	{ActivityKind::wishingPool, GO, "WishingPoolUI"},
	{ActivityKind::oneYuan, GO, "OneRmbActUI", {}, true},
	{ActivityKind::tenYuan, GO, "TenYuanActivityUI", {}, true},
	{ActivityKind::halberd, GO, "ShootHalberdUI", {}, true},
	{ActivityKind::rebate, "show_activity.goto_recharge", "RechargeUI"},
	{ActivityKind::mergedRebate, "show_activity.goto_recharge", "RechargeUI"},
	{ActivityKind::mountsAndDraws, "show_activity.goto_rank", "ActivityRankUI", {}, true},
	{ActivityKind::mountsAndDraws, "show_activity.goto_draw", "DrawUI"},
	{ActivityKind::mountsAndDraws, "show_activity.goto_mount", "ZuoqiUI"},
	{ActivityKind::mounts, "show_activity.goto_mount", "ZuoqiUI"},
	{ActivityKind::roulette, GO, "DrawRouletteUI"},
	{ActivityKind::sale, "show_activity.goto_shop", "MallUI", MallType::TypeMall},
	{ActivityKind::mergedSale, "show_activity.goto_shop", "MallUI", MallType::TypeMall},
	{ActivityKind::magpieBridge, GO, "DoubleSevenActUI"},
	{ActivityKind::sevenDays, GO, "LoginRewardUI"},
	{ActivityKind::powerRanks, "show_activity.power_rank", "RankUI", RankUI::POWER},
	{ActivityKind::merchant, GO, "MallUI", MallType::TypeMysticMall},
	{ActivityKind::multiplier, GO, "DrawRouletteUI", ActivityKind::multiplier},
	{ActivityKind::rechargePoints, "common.exchange", "MallUI2", MallType::TypeRechargePointMall, true},
};

void showFingerGuess(const Activity &act)
{
	// The closed event is reported before the used-up games. The first counter holds the games
	// that remain, and a missing one counts as none.
	if(!the<RevelsController>().isFingerGuessOpen())
		showFailMsg(text("alert.activity_not_open"));
	else if(eventCounter(act, 1) <= 0)
		showFailMsg(text("show_activity.no_remain_time"));
	else
		the<Screens>().show("FingerGuessUI");
}

// Returns what the button of an offer does. Empty for an unknown offer.
std::function<void()> getOfferAction(const ActivityRow &offer)
{
	// The online and level offers open the same screen, and the number selects its page.
	if(offer.open_ui_name == "online")
		return [] { the<Screens>().show("WelfareUI", {.number = RewardController::ONLINE}); };
	if(offer.open_ui_name == "level")
		return [] { the<Screens>().show("WelfareUI", {.number = RewardController::LEVEL}); };
	if(offer.open_ui_name == "daily")
		return [] { the<Screens>().show("LoginRewardUI"); };
	if(offer.open_ui_name == "arena")
		return [] { goToFunction(FunctionIDS::Arena); };
	// The whole row is copied into the action, because ActShowUI takes its title and description
	// from this record.
	if(offer.open_ui_name == "na")
		return [=] { the<Screens>().show("ActShowUI", {.record = offer}); };
	return {};
}
}

std::vector<PageButton> listPageButtons(const Activity &act)
{
	// The inner function copies the event, since `act` may be gone when the button is tapped. The
	// screen's name is copied only as a pointer, so it must be a literal.
	const auto show = [&](const char *screen) { return [=] { the<Screens>().show(screen, {.record = act}); }; };

	// These events return at once. A row for them in EVENT_BUTTONS would have no effect, and they
	// get no button for ranking rewards.
	switch(act.act_temp_id) {
	case ActivityKind::limitedSale:
		// When the sale is over, the button remains as a notice and has no action.
		if(!the<OffersController>().isLimitedSaleOpen())
			return {{text("show_activity.snapped_up")}};
		return {{text(GO), [] { the<Screens>().show("LimitedTimePurchaseUI"); }}};
	case ActivityKind::oldGoods:
		// The reply arrives in ActivityController as OldGoodsTraded, which shows what was
		// exchanged.
		return {{text("show_activity.onekey_takeback"), [] { the<GameSocket>().sendUnlessRepeated(TradeOldGoods{}); }}};
	case ActivityKind::fingerGuess:
		return {{text(GO), [=] { showFingerGuess(act); }},
				{text("show_activity.win_streak_list"), show("ActivityRankUI")}};
	}

	std::vector<PageButton> buttons;
	for(auto &button : EVENT_BUTTONS) {
		if(button.kind != act.act_temp_id)
			continue;
		// Copies the event and the table's row, so each button keeps its own screen and number.
		const auto openScreen = [=] {
			// Screens that don't need the event get an empty record.
			const std::any record = button.passesEvent ? std::any(act) : std::any();
			the<Screens>().show(button.screen, {.number = button.number, .record = record});
		};
		buttons.push_back({text(button.label), openScreen});
	}

	// Null if the table has no such template. The event then gets no ranking button.
	const auto *eventTexts = the<ActivityCfg>().getTemplatesByID(act.act_temp_id);
	const bool hasRanking = eventTexts && eventTexts->act_type == PageKind::ranking;
	// Being secondary, this button never takes the place of the large one. An event with a ranking
	// but no row in the table shows only this small button.
	if(hasRanking)
		buttons.push_back({.label = text("show_activity.goto_recharge_rank_reward"),
						   .onTap = show("ActivityRechargeRankRewardUI"),
						   .isSecondary = true});
	return buttons;
}

std::vector<PageButton> listPageButtons(const ActivityRow &offer)
{
	// These offers have nothing but text, so the button invites the player to read instead of to
	// go somewhere.
	const bool isOnlyText = offer.open_ui_name == "na";
	// The button appears even for an unknown name. Its action is then empty.
	return {{text(isOnlyText ? "show_activity.goto_read" : GO), getOfferAction(offer)}};
}
