/*
 * Shows what RingController knows about the ring, and passes the player's wishes back to it.
 * Opening the screen queries the ring's state. From then on refresh() draws the player's own
 * numbers, the last report and the reward effect, while showDefenders() rebuilds the opponents and
 * resets the selection when a RingState arrives. Buying fights, clearing the cooldown and
 * refreshing the defenders go through an alert first, and a challenge through a check of the
 * player's equipment.
 */
#include "features/ring/RingUI.h"
#include "app/update/UpdateController.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/ladder/DailyHour.h"
#include "features/main/PlayingMethodController.h"
#include "features/rank/RankUI.h"
#include "features/ring/RingController.h"
#include "features/ring/RingReportUI.h"
#include "features/ring/RingRewardUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "net/GameSocket.h"
#include "scene/Dress.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Growth.h"

namespace {
// Slots count from 1, as in the names of the layout's nodes, so slot 1 shows the defender at index
// 0.
constexpr int SLOTS = 3;

RingController &ring()
{
	return the<RingController>();
}

// The layout contains the parts of each slot with the slot's number after their names.
std::string getPartName(const char *part, int slot)
{
	return part + std::to_string(slot);
}

// Replaces the digits of an earlier call, because refresh() draws the same parent again and again.
void showSmallPower(Node &parent, int64_t power)
{
	parent.removeChildren();
	const auto digits = createCentredDigitImages("common_zhandouli", power);
	digits->setScale(0.6f);
	parent.add(digits);
}
}

std::vector<int> RingUI::onPullData()
{
	ring().query_info();
	return replyCommandNumbers<RingState>();
}

void RingUI::initUI()
{
	onButton("menuItemChallenge", [this] { challengeSelected(); });
	for(int slot = 1; slot <= SLOTS; slot++)
		on(getPartName("btnChallenge", slot), [=, this] { selectDefender(slot); });
	onButton("menuItemBuyChallengeTimes", [this] { askToBuyFights(); });
	onButton("menuItemClearCD", [this] { askToClearCooldown(); });
	onButton("menuItemRefreshDefenders", [this] { askToRefreshDefenders(); });

	onButton("menuItemShowRankReward", [] { RingRewardUI::showDlg(); });
	onButton("menuItemShowReports", [] { RingReportUI::showDlg(); });
	onButton("menuItemShowRank", [] { RankUI::showDlg(ScreenArg{.number = RankUI::RING}); });
	onButton("menuItemShowGold", [] { the<Screens>().show("RechargeUI"); });
	onButton("menuItemShowCoin", [] { showLackOfResCfgAlert(LackOfResType::eCoin); });
	onButton("menuItemShowArenaPoint", [] { showLackOfResCfgAlert(LackOfResType::eArenaPoint); });

	// The player's power is a role attribute, so refresh() has to run when the attributes change,
	// even if the ring's state stays the same.
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refresh(); }));
	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeArenaPoint"), CurrencyType::eArenaPoint);
	countDown(node<Label>("ttfRewardRemainTime"), timeUntilHour(RingController::REWARD_HOUR), format_time);

	// Draws the defenders already stored, before the subscription below takes care of later ones.
	showDefenders();
	keepSubscription(the<GameSocket>().subscribeTo<RingState>([this](auto &) { showDefenders(); }));
	keepSubscription(the<GameSocket>().subscribeTo<RemainingModeEntries>([](auto &) {
		// Equal counts need no query. If the general list says 5 and the ring's state still says
		// 2, the state is stale and is fetched again.
		if(the<PlayingMethodController>().getTimesLeft(FunctionIDS::Ring) != ring().getRingInfo().remain_fight_times)
			ring().query_info(); // a new day has begun, so the server counts the fights anew
	}));
}

void RingUI::refresh()
{
	const RingState &info = ring().getRingInfo();
	showSmallPower(node("nodeMyPower"), the<RoleController>().get_power());
	node<Label>("ttfArenaPoint").setText(std::to_string(info.arena_point));
	node<Label>("ttfMyRank").setText(std::to_string(info.rank));
	node<Label>("ttfLeftTimes").setText(std::to_string(info.remain_fight_times));
	countDown(node<Label>("ttfCD"), ring().getCooldown(), format_time);

	const bool hasReport = !info.ring_reports.empty();
	node("nodeLastReport").removeChildren();
	node("bgLastReport").setVisible(hasReport);
	if(hasReport) {
		const auto line = createReportLine(info.ring_reports.front(), "ring");
		line->setX(-line->size().width / 2);
		node("nodeLastReport").add(line);
	}

	constexpr int REWARD_EFFECT = 35;
	Node &rewardEffect = node("nodeRewardEff");
	// The effect is added only to an empty node, so that repeated refreshes neither stack copies
	// nor restart it.
	if(!ring().hasClaimableReward())
		rewardEffect.removeChildren();
	else if(rewardEffect.children().empty())
		rewardEffect.add(SceneEffect::create(REWARD_EFFECT, {.removes = false}));
}

// Shows a null defender in each slot beyond the end of the list: with two defenders, slot 3 is
// emptied.
void RingUI::showDefenders()
{
	const auto &defenders = ring().getRingInfo().ring_defenders;
	for(int slot = 1; slot <= SLOTS; slot++)
		showDefender(slot, slot <= std::ssize(defenders) ? &defenders[slot - 1] : nullptr);
	// Cleared first, because selectDefender(1) does nothing when the list is empty, and the id of
	// a defender who is gone would stay selected.
	selected = {};
	selectDefender(1);
}

void RingUI::showDefender(int slot, const DATA_RING_DEFENDER *defender)
{
	Node &figureParent = node(getPartName("nodeRole", slot)), &powerParent = node(getPartName("nodePower", slot));
	auto &rankLabel = node<Label>(getPartName("ttfRank", slot)), &nameLabel = node<Label>(getPartName("ttfName", slot));
	// The old pictures and the selection mark go before the check for null, so that an empty slot
	// keeps nothing of its previous defender.
	figureParent.removeChildren();
	powerParent.removeChildren();
	node(getPartName("nodeSelected", slot)).setVisible(false);
	if(!defender) {
		rankLabel.setText("");
		nameLabel.setText("");
		return;
	}

	rankLabel.setText(text("ring.defender_rank", defender->rank));
	nameLabel.setText(defender->name + " LV." + std::to_string(defender->level));
	showSmallPower(powerParent, defender->power);

	const auto &look = the<RoleTpltCfg>().getByCareerGender(defender->career, defender->gender);
	const auto figure = RoleGraph::create(look.res_id);
	dress(*figure,
		  {.wing = defender->wing_id, .jadeStones = defender->jade_stone_suite_id, .weapon = defender->shining_weapon});
	figureParent.add(figure);
}

// Locks the screen, because a second challenge would make the first one invalid.
void RingUI::challengeSelected()
{
	constexpr double TIMEOUT_SECONDS = 5;
	if(!selected)
		return;
	// The id is copied, so a change of the selection before the callback runs doesn't change whom
	// the player challenges. The screen is locked only in the callback, when the challenge is
	// really sent.
	the<UpdateController>().check_sacred_weapon_skill_armature([id = selected] {
		the<ScreenLock>().showLoadingEffect(TIMEOUT_SECONDS);
		ring().challenge(id);
	});
}

// Keeps the defender's id rather than his slot. A tap on an empty slot returns early, and the
// previous selection and its mark stay.
void RingUI::selectDefender(int slot)
{
	const auto &defenders = ring().getRingInfo().ring_defenders;
	if(slot > std::ssize(defenders))
		return;
	selected = defenders[slot - 1].player_id;
	for(int i = 1; i <= SLOTS; i++)
		node(getPartName("nodeSelected", i)).setVisible(i == slot);
}

void RingUI::askToBuyFights()
{
	// The previous purchase is still pending, and may change the price.
	if(the<GameSocket>().isReplyPending(RingChallengeBought::command))
		return;
	const RingState &info = ring().getRingInfo();
	const std::string question =
		text("ring.buy_fight_times_tip_2", info.buy_gold) + "\n" +
		text("ring.buy_fight_times_tip_1", the<RoleController>().get_vip(), info.remain_buy_times);
	// notPrompt points to a flag in the controller, not in this screen, so the player's choice
	// outlasts the screen.
	showUseGoldAlert({.goldNum = info.buy_gold,
					  .content = question,
					  .buy = [] { ring().buyChallengeTimes(); },
					  .notPrompt = &ring().buysFightsUnasked});
}

// Asks whether the player pays to clear the cooldown. The alert shows the time left in minutes, rounded up. The last
// second of the cooldown doesn't count.
void RingUI::askToClearCooldown()
{
	constexpr int MINUTE = 60;
	// With 1.4 seconds left, rounding gives 1 and the subtraction 0, so the player is told there
	// is nothing to clear.
	const int seconds = std::round(ring().getCooldown().seconds()) - 1;
	if(seconds <= 0)
		return showMsg(text("ring.clear_cd_ret_1"));
	// Adding 59 before the whole-number division rounds up: 60 seconds give 119 / 60 = 1 minute,
	// and 61 give 120 / 60 = 2.
	const int minutes = (seconds + MINUTE - 1) / MINUTE;
	showAlert(AlertOKCancel{.content = text("ring.clear_cd", minutes), .okCallback = [] { ring().clearCD(); }});
}

void RingUI::askToRefreshDefenders()
{
	// The previous refresh is still pending, and raises the price.
	if(the<GameSocket>().isReplyPending(RingOpponentsRefreshed::command))
		return;
	// The cost is read when the question is built, so the check above must come first, or the
	// alert could name the price from before the pending refresh.
	showAlert(AlertOKCancel{.content = text("ring.refresh_defenders", ring().getRefreshDefenderCost()),
							.okCallback = [] { ring().refreshDefenders(); }});
}
