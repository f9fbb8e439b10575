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
#include "ui/NodeTools.h"
#include "ui/widgets/List.h"

namespace {
constexpr int FACTORS = 3, REPORTS = 3, TRAY = 3;
constexpr float GAP = 32;

PvpController &ladder()
{
	return the<PvpController>();
}

std::string positionName(int level)
{
	const PvpPositionRow *row = the<PvpCfg>().get_position(level);
	return row ? row->name : "";
}
}

int getWinRate(int wonFights, int allFights)
{
	constexpr int ALL = 100;
	return allFights > 0 ? (ALL * wonFights + allFights - 1) / allFights : 0;
}

std::string formatReportAge(const DATA_PVP_REPORT &report, int now)
{
	constexpr struct {
		int seconds;
		const char *name;
	} UNITS[] = {{60, "common.minute"}, {3600, "common.hour"}, {86400, "common.day"}};
	const int age = std::max(0, now - report.time);
	const auto &unit = UNITS[age < UNITS[1].seconds ? 0 : age < UNITS[2].seconds ? 1 : 2];
	return std::to_string((age + unit.seconds - 1) / unit.seconds) + text(unit.name);
}

std::vector<int> PvpEntry::onPullData()
{
	ladder().query_ui();
	return replyCommandNumbers<SCMD23100>();
}

void PvpEntry::initUI()
{
	refreshOnReplies<SCMD23106>();
	onButton("onChangeMatchingStatus", [this] { toggleMatching(); });
	int chosen = 0;
	for(const char *handler : {"onMenuItemFactorNormalClick", "onMenuItemFactorFiveClick", "onMenuItemFactorTenClick"})
		onButton(handler, [this, number = ++chosen] {
			if(ladder().matching_state() == MatchingStateType::init)
				selectRewardFactor(number);
		});
	onButton("onChangePanelStatus", [this] { setStatsVisible(!node("nodePanel").visible()); });
	onButton("onShowPositionReward", [this] { showNextPositionReward(); });
	onButton("onBuyFightTimes", [this] { askToBuyFights(); });
	onButton("onShowMysticMall", [] { the<Screens>().show("MallUI"); });
	onButton("onShowIntroduction", [] { PvpIntroductionUI::showDlg(); });
	auto &reports = List<DATA_PVP_REPORT>::createIn(
		node("nodeReports"), {.repeat_y = REPORTS, .direction = DIRECTION_VERTICAL, .enable_scroll = false});
	reports.renderItemHandler = [](ListItem &cell, const DATA_PVP_REPORT &report) {
		const char *key = report.fight_result == 1 ? "pvp.report_win_msg" : "pvp.report_lost_msg";
		cell.load("ui/pvp_report")
			.node<Label>("ttfReport")
			.setText(text(key, formatReportAge(report, ladder().selfInfo().system_time), report.defender_name));
	};
	reports.set_data(ladder().selfInfo().pvp_reports);
	node("nodeMyHalf").add(createHalfPortrait(the<RoleController>().get_career(), the<RoleController>().get_gender()));
	opponent = &node("nodeOpponentHalf").addNew<Matching>(node<Label>("ttfMatch"), "pvp.");
	keepSubscription(the<Event>().Register(ON_PVP_MATCHING_STATE_CHANGED, [this] { showMatchingState(); }));
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13300>([](auto &) {
		if(the<PlayingMethodController>().getTimesLeft(FunctionIDS::Pvp) != ladder().selfInfo().remain_fight_times)
			ladder().query_ui(); // a new day has begun, so the server counts the fights anew
	}));
	setStatsVisible(false);
	selectRewardFactor(rewardFactor);
	showMatchingState();
}

void PvpEntry::refresh()
{
	const SCMD23100 &info = ladder().selfInfo();
	const auto &role = the<RoleController>();
	const auto write = [this](const char *label, const std::string &words) { node<Label>(label).setText(words); };
	const std::string position = positionName(info.position_lv);
	for(const char *label : {"ttfPlayerName", "ttfPanelPlayerName"})
		write(label, role.get_name());
	for(const char *label : {"ttfPositionName", "ttfPanelPositionName"})
		write(label, position);
	write("ttfLv", "Lv." + std::to_string(role.get_lv()));
	write("ttfServer", info.server_name);
	write("ttfFights", text("pvp.total_fight_times", info.total_fight_times));
	write("ttfRecord", text("pvp.fight_stat_info", info.win_times, getWinRate(info.win_times, info.total_fight_times)));
	showPower(node("nodePower"), role.get_power());
	write("ttfWinStreak", std::to_string(info.win_streak));
	write("ttfExp", std::to_string(info.exp) + "/" + std::to_string(info.exp_limit));
	node<Gauge>("gaugeExp").setPercent(info.exp_limit > 0 ? 100.f * info.exp / info.exp_limit : 0);
	write("ttfRemainTimes", std::to_string(info.remain_fight_times));
	const std::string next = positionName(info.next_reward_position_lv);
	write("ttfPositionReward", next.empty() ? "" : text("pvp.position_reward", next));
	write("ttfFactorFive", text("pvp.factor_cost_msg", info.factor_five_gold));
	write("ttfFactorTen", text("pvp.factor_cost_msg", info.factor_ten_gold));
}

bool PvpEntry::blocksInterruptions() const
{
	return ladder().matching_state() != MatchingStateType::init;
}

void PvpEntry::destroy(bool)
{
	ladder().stop_matching();
}

void PvpEntry::showPower(Node &parent, int64_t power)
{
	parent.removeChildren();
	const auto digits = getArtNum("common_zhandouli", power);
	if(parent.anchor().x > 0)
		digits->setX(-digits->size().width);
	parent.add(digits);
}

void PvpEntry::showMatchingState()
{
	const DATA_PVP_DEFENDER &found = ladder().defenderInfo();
	const bool known = ladder().matching_state() == MatchingStateType::playing;
	const auto write = [=, this](const char *label, const std::string &words) {
		node<Label>(label).setText(known ? words : "?");
	};
	opponent->show(ladder().matching_state(), found.career);
	node<Label>("ttfOpponentLv").setText(known ? "Lv." + std::to_string(found.level) : "Lv. ?");
	write("ttfOpponentName", found.name);
	write("ttfOpponentServer", found.server_name);
	write("ttfOpponentPosition", positionName(found.position_lv));
	write("ttfOpponentFights", text("pvp.total_fight_times", found.total_fight_times));
	write("ttfOpponentRecord",
		  text("pvp.fight_stat_info", found.win_times, getWinRate(found.win_times, found.total_fight_times)));
	node("ttfOpponentPower").setVisible(!known);
	node("nodeOpponentPower").setVisible(known);
	if(known)
		showPower(node("nodeOpponentPower"), found.battle_attr.power);
	node<MenuItem>("btnMatch").setEnabled(!known);
	ignoreTapAfterReply(node("btnMatch")); // a late second tap would stop the matchmaking, or start it again
}

void PvpEntry::toggleMatching()
{
	const SCMD23100 &info = ladder().selfInfo();
	if(ladder().matching_state() == MatchingStateType::waiting)
		return ladder().stop_matching();
	if(ladder().matching_state() != MatchingStateType::init)
		return;
	if(rewardFactor == 1)
		return startMatching(1);
	if(the<RoleController>().get_gold() < (rewardFactor == 2 ? info.factor_five_gold : info.factor_ten_gold))
		return showLackOfResAlert(LackOfResType::eGold);
	if(info.remain_fight_times > 0)
		return startMatching(rewardFactor);
	showAlert(AlertOKCancel{.content = text("pvp.confirm_no_reward_fight"), .okCallback = [] { startMatching(1); }});
}

void PvpEntry::startMatching(int reward_factor)
{
	the<UpdateController>().check_sacred_weapon_skill_armature([=] { ladder().start_matching(reward_factor); });
}

void PvpEntry::selectRewardFactor(int reward_factor)
{
	rewardFactor = reward_factor;
	for(int i = 1; i <= FACTORS; i++)
		node("nodeFactor" + std::to_string(i)).setVisible(i == rewardFactor);
}

void PvpEntry::setStatsVisible(bool visible)
{
	node("nodePanel").setVisible(visible);
	node("nodeReports").setVisible(!visible);
	node<Label>("ttfPanel").setText(text(visible ? "common.hide_panel" : "common.show_panel"));
}

void PvpEntry::showNextPositionReward()
{
	if(const PvpPositionRow *next = the<PvpCfg>().get_position(ladder().selfInfo().next_reward_position_lv))
		PvpPositionRewardUI::showDlg(
			rewardsStrToRewardItems(next->upgrade_rewards, the<RoleController>().get_career()));
}

void PvpEntry::askToBuyFights()
{
	// The previous purchase is still pending, and may change the price.
	if(the<GameSocket>().isReplyPending(SCMD23106::command))
		return;
	showAlert(AlertOKCancel{.content = text("pvp.confirm_buy_times", ladder().selfInfo().buy_gold),
							.okCallback = [] { ladder().buy_fight_times(); }});
}

void PvpIntroductionUI::initUI()
{
	constexpr size_t ROOM = 5;
	const auto rules = split(text("pvp.about"), "\n");
	for(size_t i = 0; i < ROOM; i++) {
		const std::string number = std::to_string(i + 1);
		node("nodeRule" + number).setVisible(i < rules.size());
		node<Label>("ttfRule" + number).setText(i < rules.size() ? rules[i] : "");
	}
}

void PvpPositionRewardUI::initUI()
{
	showGoodTips({rewards.begin(), rewards.begin() + std::min<size_t>(rewards.size(), TRAY)}, node("nodeRewards"),
				 {.gap = GAP});
}
