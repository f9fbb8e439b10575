/*
 * Shows the player's ladder record beside the opponent and starts or stops the matchmaking.
 * refresh() fills the player's side from the controller's selfInfo(), while showMatchingState()
 * fills the opponent's side whenever the matching state changes. Buttons only send requests
 * through the controller, so most of what they cause appears when the server replies. Closing the
 * screen stops the matchmaking. Two small dialogs show the rules and the rewards of the next
 * position.
 */
#include "features/pvp/PvpEntry.h"
#include "app/update/UpdateController.h"
#include "config/tables/PvpCfg.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/duel/Matching.h"
#include "features/main/PlayingMethodController.h"
#include "features/pvp/PvpController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/List.h"

namespace {
PvpController &ladder()
{
	return the<PvpController>();
}

std::string getPositionName(int level)
{
	// An unknown level gives an empty name, which refresh() uses to clear the line about the next
	// reward.
	const PvpPositionRow *row = the<PvpCfg>().get_position(level);
	return row ? row->name : "";
}

void renderReport(ListItem &cell, const DATA_PVP_REPORT &report)
{
	const char *textKey = report.fight_result == 1 ? "pvp.report_win_msg" : "pvp.report_lost_msg";
	// The age is measured against the server's time from the last state, so the device's clock
	// doesn't matter.
	const std::string age = formatReportAge(report, ladder().selfInfo().system_time);
	Layout &layout = cell.load("ui/pvp_report");
	layout.node<Label>("ttfReport").setText(text(textKey, age, report.defender_name));
}
}

int getWinRate(int wonFights, int allFights)
{
	// One win in three fights gives (100 + 2) / 3 = 34. Without any fights the rate is 0, which
	// also avoids a division by zero.
	return allFights > 0 ? (100 * wonFights + allFights - 1) / allFights : 0;
}

std::string formatReportAge(const DATA_PVP_REPORT &report, int now)
{
	constexpr int MINUTE = 60, HOUR = 3600, DAY = 86400;
	// A report newer than the last known server time counts as 0 seconds old.
	const int seconds = std::max(0, now - report.time);
	const auto format = [seconds](int secondsPerUnit, const char *unitName) {
		// 61 seconds give (61 + 59) / 60 = 2 minutes.
		const int count = (seconds + secondsPerUnit - 1) / secondsPerUnit; // rounded up
		return std::to_string(count) + text(unitName);
	};
	// The unit depends on the seconds before rounding, so 3599 seconds are 60 minutes, 3600 are 1
	// hour and 3601 already 2 hours.
	if(seconds < HOUR)
		return format(MINUTE, "common.minute");
	if(seconds < DAY)
		return format(HOUR, "common.hour");
	return format(DAY, "common.day");
}

std::vector<int> PvpEntry::onPullData()
{
	ladder().query_ui();
	// Names the reply that fills selfInfo(), on which the rest of the screen depends.
	return replyCommandNumbers<MatchedDuelState>();
}

void PvpEntry::initUI()
{
	// A purchase changes the price and the number of fights on display.
	refreshOnReplies<MatchedDuelBought>();
	setUpButtons();
	createReportList();

	const auto &role = the<RoleController>();
	node("nodeMyHalf").add(createHalfPortrait(role.get_career(), role.get_gender()));
	opponent = &node("nodeOpponentHalf").addNew<Matching>(node<Label>("ttfMatch"), "pvp.");
	keepSubscription(the<Event>().Register(ON_PVP_MATCHING_STATE_CHANGED, [this] { showMatchingState(); }));
	keepSubscription(the<GameSocket>().subscribeTo<RemainingModeEntries>([](auto &) {
		const int newFights = the<PlayingMethodController>().getTimesLeft(FunctionIDS::Pvp);
		if(newFights != ladder().selfInfo().remain_fight_times)
			ladder().query_ui(); // a new day has begun, so the server counts the fights anew
	}));

	setStatsVisible(false);
	selectRewardFactor(rewardFactor);
	// The event only reports changes, so the state that exists when the screen opens has to be
	// drawn here.
	showMatchingState();
}

void PvpEntry::setUpButtons()
{
	onButton("onChangeMatchingStatus", [this] { toggleMatching(); });
	// The order of the handlers sets the factor: "Normal" is 1, "Five" is 2 and "Ten" is 3. Each
	// lambda keeps its own copy of the number.
	int factor = 1;
	for(const char *handler :
		{"onMenuItemFactorNormalClick", "onMenuItemFactorFiveClick", "onMenuItemFactorTenClick"}) {
		onButton(handler, [this, factor] {
			// The factor is sent when the matchmaking starts, so it can't be changed until the
			// state is back at init.
			if(ladder().matching_state() == MatchingStateType::init)
				selectRewardFactor(factor);
		});
		factor++;
	}
	onButton("onChangePanelStatus", [this] { setStatsVisible(!node("nodePanel").visible()); });
	onButton("onShowPositionReward", [this] { showNextPositionReward(); });
	onButton("onBuyFightTimes", [this] { askToBuyFights(); });
	onButton("onShowMysticMall", [] { the<Screens>().show("MallUI"); });
	onButton("onShowIntroduction", [] { PvpIntroductionUI::showDlg(); });
}

void PvpEntry::createReportList()
{
	constexpr int ROWS = 3;
	auto &reports = List<DATA_PVP_REPORT>::createIn(
		node("nodeReports"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_scroll = false});
	reports.renderItemHandler = renderReport;
	// Filled here only; refresh() doesn't set the reports again.
	reports.set_data(ladder().selfInfo().pvp_reports);
}

void PvpEntry::setLabel(const char *name, const std::string &labelText) const
{
	node<Label>(name).setText(labelText);
}

void PvpEntry::refresh()
{
	const MatchedDuelState &info = ladder().selfInfo();
	const auto &role = the<RoleController>();
	const std::string position = getPositionName(info.position_lv);
	for(const char *label : {"ttfPlayerName", "ttfPanelPlayerName"})
		setLabel(label, role.get_name());
	for(const char *label : {"ttfPositionName", "ttfPanelPositionName"})
		setLabel(label, position);
	setLabel("ttfLv", "Lv." + std::to_string(role.get_lv()));
	setLabel("ttfServer", info.server_name);

	const int winRate = getWinRate(info.win_times, info.total_fight_times);
	setLabel("ttfFights", text("pvp.total_fight_times", info.total_fight_times));
	setLabel("ttfRecord", text("pvp.fight_stat_info", info.win_times, winRate));
	showPower(node("nodePower"), role.get_power());
	setLabel("ttfWinStreak", std::to_string(info.win_streak));
	setLabel("ttfExp", std::to_string(info.exp) + "/" + std::to_string(info.exp_limit));
	// 50 of 200 points fill 25 percent. A limit of 0 gives an empty gauge instead of a division by
	// zero.
	node<Gauge>("gaugeExp").setPercent(info.exp_limit > 0 ? 100.f * info.exp / info.exp_limit : 0);
	setLabel("ttfRemainTimes", std::to_string(info.remain_fight_times));

	const std::string rewardedPosition = getPositionName(info.next_reward_position_lv);
	setLabel("ttfPositionReward", rewardedPosition.empty() ? "" : text("pvp.position_reward", rewardedPosition));
	setLabel("ttfFactorFive", text("pvp.factor_cost_msg", info.factor_five_gold));
	setLabel("ttfFactorTen", text("pvp.factor_cost_msg", info.factor_ten_gold));
}

bool PvpEntry::blocksInterruptions() const
{
	return ladder().matching_state() != MatchingStateType::init;
}

void PvpEntry::destroy(bool)
{
	// Sent in any matching state. The state itself isn't changed here, but by the controller when
	// the server confirms the stop.
	ladder().stop_matching();
}

void PvpEntry::showPower(Node &parent, int64_t power)
{
	// This runs again with each refresh, so the old digits have to go first.
	parent.removeChildren();
	const auto digits = getArtNum("common_zhandouli", power);
	// For a parent anchored to the right, the number has to end at the parent's position: digits
	// 120 wide start at -120.
	if(parent.anchor().x > 0)
		digits->setX(-digits->size().width);
	parent.add(digits);
}

void PvpEntry::showMatchingState()
{
	// Before a new opponent is found, this may still be the previous one. So his data is shown
	// only in the playing state, and placeholders replace it otherwise.
	const DATA_PVP_DEFENDER &defender = ladder().defenderInfo();
	const bool isFound = ladder().matching_state() == MatchingStateType::playing;
	opponent->show(ladder().matching_state(), defender.career);
	if(isFound) {
		const int winRate = getWinRate(defender.win_times, defender.total_fight_times);
		setLabel("ttfOpponentLv", "Lv." + std::to_string(defender.level));
		setLabel("ttfOpponentName", defender.name);
		setLabel("ttfOpponentServer", defender.server_name);
		setLabel("ttfOpponentPosition", getPositionName(defender.position_lv));
		setLabel("ttfOpponentFights", text("pvp.total_fight_times", defender.total_fight_times));
		setLabel("ttfOpponentRecord", text("pvp.fight_stat_info", defender.win_times, winRate));
		showPower(node("nodeOpponentPower"), defender.battle_attr.power);
	} else {
		setLabel("ttfOpponentLv", "Lv. ?");
		for(const char *label :
			{"ttfOpponentName", "ttfOpponentServer", "ttfOpponentPosition", "ttfOpponentFights", "ttfOpponentRecord"})
			setLabel(label, "?");
	}
	node("ttfOpponentPower").setVisible(!isFound);
	node("nodeOpponentPower").setVisible(isFound);

	// Once an opponent is found, the matchmaking can no longer be stopped with this button.
	node<MenuItem>("btnMatch").setEnabled(!isFound);
	ignoreImpatientTap(node("btnMatch")); // a late second tap would stop the matchmaking, or start it again
}

void PvpEntry::toggleMatching()
{
	// One button does both: it stops while waiting and starts in the init state. In the playing
	// state it does nothing.
	if(ladder().matching_state() == MatchingStateType::waiting)
		return ladder().stop_matching();
	if(ladder().matching_state() != MatchingStateType::init)
		return;
	// The single factor costs no gold, so neither the gold nor the remaining fights are checked.
	if(rewardFactor == 1)
		return startMatching(1);

	const MatchedDuelState &info = ladder().selfInfo();
	// The fields are named after "five" and "ten", but belong to the factors 2 and 3.
	const int price = rewardFactor == 2 ? info.factor_five_gold : info.factor_ten_gold;
	if(the<RoleController>().get_gold() < price)
		return showLackOfResAlert(LackOfResType::eGold);
	if(info.remain_fight_times > 0)
		return startMatching(rewardFactor);
	// Without fights left there is no reward to multiply, so after a confirmation the fight starts
	// with factor 1, whatever was selected.
	showAlert(AlertOKCancel{.content = text("pvp.confirm_no_reward_fight"), .okCallback = [] { startMatching(1); }});
}

void PvpEntry::startMatching(int newRewardFactor)
{
	// The matchmaking starts from the callback. It holds a copy of the factor and doesn't use the
	// screen, so a later selection or a closed screen doesn't affect it.
	the<UpdateController>().check_sacred_weapon_skill_armature([=] { ladder().start_matching(newRewardFactor); });
}

void PvpEntry::selectRewardFactor(int newRewardFactor)
{
	constexpr int MAX_FACTOR = 3;
	rewardFactor = newRewardFactor;
	for(int factor = 1; factor <= MAX_FACTOR; factor++)
		node("nodeFactor" + std::to_string(factor)).setVisible(factor == rewardFactor);
}

void PvpEntry::setStatsVisible(bool visible)
{
	// The panel and the reports take turns: exactly one of them is visible.
	node("nodePanel").setVisible(visible);
	node("nodeReports").setVisible(!visible);
	node<Label>("ttfPanel").setText(text(visible ? "common.hide_panel" : "common.show_panel"));
}

void PvpEntry::showNextPositionReward()
{
	const PvpPositionRow *position = the<PvpCfg>().get_position(ladder().selfInfo().next_reward_position_lv);
	if(!position)
		return;
	// The same reward text can yield different items for different careers.
	const int career = the<RoleController>().get_career();
	PvpPositionRewardUI::showDlg(rewardsStrToRewardItems(position->upgrade_rewards, career));
}

void PvpEntry::askToBuyFights()
{
	// The previous purchase is still pending, and may change the price.
	if(the<GameSocket>().isReplyPending(MatchedDuelBought::command))
		return;
	// The callback uses only the controller, so it doesn't depend on this screen still being open.
	showAlert(AlertOKCancel{.content = text("pvp.confirm_buy_times", ladder().selfInfo().buy_gold),
							.okCallback = [] { ladder().buy_fight_times(); }});
}

void PvpIntroductionUI::initUI()
{
	// The layout has five places. With three rules, places 4 and 5 are hidden and emptied; a sixth
	// rule wouldn't be shown.
	constexpr size_t MAX_RULES = 5;
	const auto rules = split(text("pvp.about"), "\n");
	for(size_t i = 0; i < MAX_RULES; i++) {
		const std::string number = std::to_string(i + 1);
		const bool exists = i < rules.size();
		node("nodeRule" + number).setVisible(exists);
		node<Label>("ttfRule" + number).setText(exists ? rules[i] : "");
	}
}

void PvpPositionRewardUI::initUI()
{
	constexpr size_t MAX_REWARDS = 3;
	constexpr float GAP = 32;
	// Copies the first three rewards at most. The smaller of the two numbers keeps the end within
	// the list: two rewards give two, five give three.
	const RewardItems shownRewards(rewards.begin(), rewards.begin() + std::min(rewards.size(), MAX_REWARDS));
	showGoodTips(shownRewards, node("nodeRewards"), {.gap = GAP});
}
