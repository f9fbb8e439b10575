#include "features/team3v3/Team3v3Entry.h"
#include "app/update/UpdateController.h"
#include "config/tables/Team3v3Cfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Gauge.h"
#include "features/role/RoleController.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/team3v3/Team3v3MatchingUI.h"
#include "features/team3v3/Team3v3TeamUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Team3v3Badge.h"
#include "ui/widgets/CountDown.h"

namespace {
constexpr Size SMALL_BADGE{80, 80}, ROW_BADGE{100, 100}, RANK_BADGE{56, 56}, LARGE_BADGE{170, 170};

Team3v3Controller &controller()
{
	return the<Team3v3Controller>();
}

// The points required for a rank. They are stored as the limit of the rank below it.
int getPointsForRank(int level)
{
	const Team3v3PositionRow *before = the<Team3v3Cfg>().get_position(level - 1);
	return before ? before->exp_limit : 0;
}

void showBadge(Node &place, int level, Size size)
{
	place.removeChildren();
	place.add(createTeam3v3BadgeSprite(level, size));
}

void renderRank(ListItem &cell, const Team3v3PositionRow &position)
{
	constexpr float GAP = 6;
	Layout &form = cell.load("ui/team_3v3_position_item");
	form.node("nodeOwn").setVisible(position.level == controller().entry_ui_info().position_lv);
	form.node<Label>("ttfName").setText(position.name);
	auto &need = form.node<Label>("ttfNeed"), &points = form.node<Label>("ttfPoints");
	need.setText(text("3v3.need_exp"));
	points.setText(std::to_string(getPointsForRank(position.level)));
	points.setX(need.position().x + need.size().width + GAP);
	showBadge(form.node("nodeBadge"), position.level, ROW_BADGE);
}
}

std::string formatTimeToReward(double seconds)
{
	const TimeParts left = seconds_to_DHMS(seconds);
	if(left.days == 0)
		return format_time(seconds);
	return std::to_string(left.days) + text("common.day") + std::to_string(left.hours) + text("common.hour");
}

// ---------------------------------------------------------------- entry screen

void Team3v3Entry::showDlg()
{
	const std::initializer_list<DialogUI *> joined{Team3v3TeamUI::getBuiltInstance(),
												   Team3v3MatchingUI::getBuiltInstance()};
	for(DialogUI *screen : joined)
		if(screen)
			screen->bringToFront();
	// The player is already in a team or waiting for opponents, so show only that screen.
	if(std::ranges::any_of(joined, std::identity()))
		return;
	if(getInstance())
		return void(Screen::showDlg());
	the<UpdateController>().check_res_by_scene(TEAM_3V3_SCENE_ID, [] { Screen::showDlg(); });
}

std::vector<int> Team3v3Entry::onPullData()
{
	controller().query_entry_ui();
	return replyCommandNumbers<SCMD24150>();
}

void Team3v3Entry::initUI()
{
	controller().resetMatchingState();
	// The server sends SCMD13300 when a new day begins.
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13300>([](auto &) { controller().query_entry_ui(); }));
	onButton("onGoldenMatch", [this] { startGoldenMatch(); });
	onButton("onIniteFriend", [] { controller().createTeam(false); });
	onButton("onShowRankUI", [] { Team3v3RankUI::showDlg(); });
	onButton("onShowIntroductionUI", [] { Team3v3IntroductionUI::showDlg(); });
	onButton("onChangeRandomMatchingStatus", [] {
		if(controller().matching_state() == MatchingStateType::init)
			controller().startRandomMatching();
	});
}

void Team3v3Entry::startGoldenMatch()
{
	if(controller().entry_ui_info().remain_fight_times == 0)
		return showFailMsg(text("3v3.no_fight_times_for_golden_match"));
	controller().createTeam(true);
}

void Team3v3Entry::refresh()
{
	const SCMD24150 &info = controller().entry_ui_info();
	node<Label>("ttfRemainTimes").setText(std::to_string(info.remain_fight_times));
	node<Label>("ttfNeedExp").setText(std::to_string(std::max(0, info.exp_limit - info.exp)));
	node<Label>("ttfProgress").setText(fillPlaceholders("%d/%d", {info.exp, info.exp_limit}));
	node<Gauge>("gaugeExp").setPercent(info.exp_limit > 0 ? 100.f * info.exp / info.exp_limit : 0);
	const TimeLeft toReward(info.next_reward_time - 1); // so that exactly one day is shown as "23:59:59"
	countDown(node<Label>("ttfNextRewardTime"), toReward, formatTimeToReward);
	if(const Team3v3PositionRow *own = the<Team3v3Cfg>().get_position(info.position_lv))
		showRanks(*own);
}

void Team3v3Entry::showRanks(const Team3v3PositionRow &ownRank)
{
	constexpr int ROWS = 5;
	const auto &all = the<Team3v3Cfg>().getAllPositions();
	const Team3v3PositionRow *above = the<Team3v3Cfg>().get_position(ownRank.level + 1);
	const Team3v3PositionRow &next = above ? *above : ownRank;
	node<Label>("ttfPositionName").setText(ownRank.name);
	node<Label>("ttfCurLevel").setText(ownRank.name);
	node<Label>("ttfNextLevel").setText(next.name);
	showBadge(node("nodeBigBadge"), ownRank.level, LARGE_BADGE);
	showBadge(node("nodeCurrentBadge"), ownRank.level, SMALL_BADGE);
	showBadge(node("nodeNextBadge"), next.level, SMALL_BADGE);
	node("nodeListBg").removeChildren();
	auto &ahead =
		List<Team3v3PositionRow>::createIn(node("nodeListBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	ahead.renderItemHandler = renderRank;
	ahead.clickItemHandler = [](const Team3v3PositionRow &position, ListTap) {
		the<SoundManager>().playButtonClickEffect();
		Team3v3PositionRewardUI::showDlg(position.level);
	};
	std::vector<Team3v3PositionRow> rows;
	for(auto it = all.lower_bound(ownRank.level); it != all.end(); ++it)
		rows.push_back(it->second);
	ahead.set_data(rows);
}

// ---------------------------------------------------------------- ranking

struct Team3v3RankUI::Row : DATA_TEAM_3V3_RANK_ITEM {
	int rank = 0;
};

std::vector<int> Team3v3RankUI::onPullData()
{
	controller().requestRankInfo();
	return replyCommandNumbers<SCMD24163>();
}

void Team3v3RankUI::initUI()
{
	constexpr int ROWS = 6;
	rows = &List<Row>::createIn(node("nodeLIstBg"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	rows->renderItemHandler = [](ListItem &cell, const Row &who) {
		constexpr int MEDALS = 3, ALL = 100;
		Layout &form = cell.load("ui/team_3v3_rank_item");
		const auto write = [&](const char *label, const std::string &words) { form.node<Label>(label).setText(words); };
		const Team3v3PositionRow *position = the<Team3v3Cfg>().get_position(who.position_lv);
		const bool medal = who.rank <= MEDALS &&
						   form.node<Sprite>("sprRank").setFrame(fillPlaceholders("lianmeng_di%dming.png", {who.rank}));
		form.node("sprRank").setVisible(medal);
		form.node("labelRank").setVisible(!medal);
		form.node<Sprite>("sprPlace").setFrame(fillPlaceholders("flag_place_%d.png", {std::min(who.rank, MEDALS + 1)}));
		form.node("nodeOwn").setVisible(who.player_id == the<RoleController>().getRoleID());
		write("labelRank", std::to_string(who.rank));
		write("labelName", who.name);
		write("labelGrade", position ? position->name : "");
		write("labelPoints", std::to_string(who.exp));
		write("labelNum", std::to_string(who.total_fight_times));
		const int rate = who.total_fight_times > 0 ? ALL * int64_t(who.total_win_times) / who.total_fight_times : 0;
		write("labelRate", std::to_string(rate) + "%");
		showBadge(form.node("nodeBadge"), who.position_lv, RANK_BADGE);
	};
}

void Team3v3RankUI::refresh()
{
	std::vector<Row> all;
	for(auto &who : controller().getRankInfo())
		all.push_back({who, int(all.size()) + 1});
	rows->set_data(all);
	rows->refresh();
}

// ---------------------------------------------------------------- rewards of a rank

void Team3v3PositionRewardUI::initUI()
{
	const Team3v3PositionRow *position = the<Team3v3Cfg>().get_position(level);
	if(!position)
		return;
	const RewardItems rewards = rewardsStrToRewardItems(position->weekly_rewards);
	const float more = rewards.size() - 1.f; // The gap grows with the number of rewards.
	showBadge(node("nodeBadge"), level, LARGE_BADGE);
	node<Label>("labelName").setText(position->name);
	showGoodTips(rewards, node("nodeReward"), {.gap = IconLook().size.width * more / (more + 2)});
}
