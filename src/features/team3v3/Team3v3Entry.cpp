/*
 * Shows the way into the three-against-three battle, with the player's rank, the ranking of
 * players and the weekly rewards of a rank. The screens hold hardly any data: onPullData() sends a
 * request and names the reply it belongs to, the controller stores that reply, and refresh() draws
 * from the controller. Names, limits and rewards of ranks come from the Team3v3Cfg table, where a
 * level may have no row, so each lookup is tested for null.
 */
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
	// If rank 2 has a limit of 500, rank 3 requires 500 points. The lowest rank has no row below
	// it and requires 0.
	const Team3v3PositionRow *rankBelow = the<Team3v3Cfg>().get_position(level - 1);
	return rankBelow ? rankBelow->exp_limit : 0;
}

void showBadge(Node &place, int level, Size size)
{
	// The same place is filled again at each refresh, and without this the badges would pile up.
	place.removeChildren();
	place.add(createTeam3v3BadgeSprite(level, size));
}

void renderRank(ListItem &cell, const Team3v3PositionRow &position)
{
	constexpr float GAP = 6;
	Layout &form = cell.load("ui/team_3v3_position_item");
	form.node("nodeOwn").setVisible(position.level == controller().entry_ui_info().position_lv);
	form.node<Label>("ttfName").setText(position.name);

	// The points stand directly behind the caption, whose width depends on the language. So the
	// caption's text must be set before its width is read: at x 20 with a width of 80, the points
	// start at 106.
	auto &caption = form.node<Label>("ttfNeed"), &points = form.node<Label>("ttfPoints");
	caption.setText(text("3v3.need_exp"));
	points.setText(std::to_string(getPointsForRank(position.level)));
	points.setX(caption.position().x + caption.size().width + GAP);

	showBadge(form.node("nodeBadge"), position.level, ROW_BADGE);
}
}

// Below one day this gives a running clock, from one day on just days and hours: 93600 seconds are
// 26 hours and become 1 day and 2 hours. Minutes are dropped there.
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
	// If the player is already in a team or waiting for opponents, show only that screen.
	Team3v3TeamUI *team = Team3v3TeamUI::getBuiltInstance();
	// If both screens exist, the matching screen is raised last and so ends up above the team's.
	Team3v3MatchingUI *matching = Team3v3MatchingUI::getBuiltInstance();
	if(team)
		team->bringToFront();
	if(matching)
		matching->bringToFront();
	if(team || matching)
		return;

	// An entry screen that already exists is shown directly. Otherwise the files of the fight's
	// scene are checked first, and the screen opens from the callback, which needn't happen before
	// this function returns.
	if(getInstance()) {
		Screen::showDlg();
		return;
	}
	the<UpdateController>().check_res_by_scene(TEAM_3V3_SCENE_ID, [] { Screen::showDlg(); });
}

std::vector<int> Team3v3Entry::onPullData()
{
	controller().query_entry_ui();
	return replyCommandNumbers<FlagBattleState>();
}

void Team3v3Entry::initUI()
{
	// Reaching this point means that neither the team's nor the matching screen was open. A
	// leftover state such as waiting or playing would make the button for random matching below do
	// nothing.
	controller().resetMatchingStateSilently();
	// The server sends RemainingModeEntries when a new day begins.
	keepSubscription(
		the<GameSocket>().subscribeTo<RemainingModeEntries>([](auto &) { controller().query_entry_ui(); }));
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
	// Only golden matches are refused here when no fights remain; a normal team can still be
	// created.
	if(controller().entry_ui_info().remain_fight_times == 0)
		return showFailMsg(text("3v3.no_fight_times_for_golden_match"));
	controller().createTeam(true);
}

void Team3v3Entry::refresh()
{
	const FlagBattleState &info = controller().entry_ui_info();
	node<Label>("ttfRemainTimes").setText(std::to_string(info.remain_fight_times));
	// Points beyond the limit would give a negative number, so with 120 of 100 points the label
	// shows 0.
	node<Label>("ttfNeedExp").setText(std::to_string(std::max(0, info.exp_limit - info.exp)));
	node<Label>("ttfProgress").setText(fillPlaceholders("%d/%d", {info.exp, info.exp_limit}));
	// A limit of 0, as before the first reply or without a next goal, must not be divided by.
	// Starting with 100.f makes the division a floating-point one: 1 of 3 points gives about 33.3.
	node<Gauge>("gaugeExp").setPercent(info.exp_limit > 0 ? 100.f * info.exp / info.exp_limit : 0);

	const TimeLeft timeToReward(info.next_reward_time - 1); // so that exactly one day is shown as "23:59:59"
	countDown(node<Label>("ttfNextRewardTime"), timeToReward, formatTimeToReward);

	// For a level that isn't in the table, the rank part of the screen stays as it was.
	if(const Team3v3PositionRow *own = the<Team3v3Cfg>().get_position(info.position_lv))
		showRanks(*own);
}

void Team3v3Entry::showRanks(const Team3v3PositionRow &ownRank)
{
	constexpr int VISIBLE_RANKS = 5;
	// At the highest rank the player's own rank takes the place of the next one, so both badges
	// and names are the same.
	const Team3v3PositionRow *rankAbove = the<Team3v3Cfg>().get_position(ownRank.level + 1);
	const Team3v3PositionRow &nextRank = rankAbove ? *rankAbove : ownRank; // the highest rank has no next one

	node<Label>("ttfPositionName").setText(ownRank.name);
	node<Label>("ttfCurLevel").setText(ownRank.name);
	node<Label>("ttfNextLevel").setText(nextRank.name);
	showBadge(node("nodeBigBadge"), ownRank.level, LARGE_BADGE);
	showBadge(node("nodeCurrentBadge"), ownRank.level, SMALL_BADGE);
	showBadge(node("nodeNextBadge"), nextRank.level, SMALL_BADGE);

	// Each call builds a new list, so the one from the previous refresh has to go first.
	node("nodeListBg").removeChildren();
	auto &rankList = List<Team3v3PositionRow>::createIn(node("nodeListBg"),
														{.repeat_y = VISIBLE_RANKS, .direction = DIRECTION_VERTICAL});
	rankList.renderItemHandler = renderRank;
	rankList.clickItemHandler = [](const Team3v3PositionRow &position, ListTap) {
		the<SoundManager>().playButtonClickEffect();
		Team3v3PositionRewardUI::showDlg(position.level);
	};

	// Ranks below the player's own are left out. The table is ordered by level, so lower_bound()
	// starts at his rank: with levels 1 to 6 and own level 4, the list shows 4, 5 and 6.
	std::vector<Team3v3PositionRow> ranksFromOwn;
	const auto &allRanks = the<Team3v3Cfg>().getAllPositions();
	for(auto it = allRanks.lower_bound(ownRank.level); it != allRanks.end(); ++it)
		ranksFromOwn.push_back(it->second);
	rankList.set_data(ranksFromOwn);
}

// ---------------------------------------------------------------- ranking

struct Team3v3RankUI::Row : DATA_TEAM_3V3_RANK_ITEM {
	// Counted from 1; refresh() sets it from the player's place in the server's list.
	int rank = 0;
};

std::vector<int> Team3v3RankUI::onPullData()
{
	controller().requestRankInfo();
	return replyCommandNumbers<FlagBattleRanking>();
}

void Team3v3RankUI::initUI()
{
	constexpr int VISIBLE_ROWS = 6;
	// Created once here and kept in `rows`, which refresh() fills, so initUI() must come first.
	rows = &List<Row>::createIn(node("nodeLIstBg"), {.repeat_y = VISIBLE_ROWS, .direction = DIRECTION_VERTICAL});
	rows->renderItemHandler = [](ListItem &cell, const Row &player) {
		constexpr int MEDALS = 3;
		Layout &form = cell.load("ui/team_3v3_rank_item");

		// The first three ranks have a medal, which contains the number. Others show the number as text.
		bool hasMedal = false;
		if(player.rank <= MEDALS) {
			// Rank 2 asks for "lianmeng_di2ming.png". If that picture is missing, the number
			// appears as text instead, which is why labelRank gets its text below in every row.
			const std::string medal = fillPlaceholders("lianmeng_di%dming.png", {player.rank});
			hasMedal = form.node<Sprite>("sprRank").setFrame(medal); // false if the picture is missing
		}
		form.node("sprRank").setVisible(hasMedal);
		form.node("labelRank").setVisible(!hasMedal);

		// Rank 2 uses plate 2, while ranks 4 and 50 both use plate 4.
		const int rankPlate = std::min(player.rank, MEDALS + 1); // all ranks without a medal have the same plate
		form.node<Sprite>("sprPlace").setFrame(fillPlaceholders("flag_place_%d.png", {rankPlate}));
		form.node("nodeOwn").setVisible(player.player_id == the<RoleController>().getRoleID());

		const Team3v3PositionRow *position = the<Team3v3Cfg>().get_position(player.position_lv);
		int winPercent = 0;
		// A player without fights gets 0 percent instead of a division by zero. The product is
		// computed in 64 bits, so large counts can't overflow, and fractions are cut off: 2 wins
		// in 3 fights give 66.
		if(player.total_fight_times > 0)
			winPercent = 100 * int64_t(player.total_win_times) / player.total_fight_times;
		const auto setLabel = [&](const char *name, const std::string &text) { form.node<Label>(name).setText(text); };
		setLabel("labelRank", std::to_string(player.rank));
		setLabel("labelName", player.name);
		setLabel("labelGrade", position ? position->name : "");
		setLabel("labelPoints", std::to_string(player.exp));
		setLabel("labelNum", std::to_string(player.total_fight_times));
		setLabel("labelRate", std::to_string(winPercent) + "%");
		showBadge(form.node("nodeBadge"), player.position_lv, RANK_BADGE);
	};
}

void Team3v3RankUI::refresh()
{
	std::vector<Row> rankedPlayers;
	int rank = 1;
	// The order of the reply decides the rank. Players with equal points still get different,
	// consecutive numbers.
	for(auto &player : controller().getRankInfo()) {
		rankedPlayers.push_back({player, rank});
		rank++;
	}
	rows->set_data(rankedPlayers);
	rows->refresh();
}

// ---------------------------------------------------------------- rewards of a rank

void Team3v3PositionRewardUI::initUI()
{
	// For a level without a table row the screen stays without badge, name and rewards.
	const Team3v3PositionRow *position = the<Team3v3Cfg>().get_position(level);
	if(!position)
		return;
	showBadge(node("nodeBadge"), level, LARGE_BADGE);
	node<Label>("labelName").setText(position->name);

	const RewardItems rewards = rewardsStrToRewardItems(position->weekly_rewards);
	// With n rewards the gap is the icon's width times (n - 1) / (n + 1). For a width of 100, one
	// reward gives 0, two give about 33, three give 50 and five about 67, so it stays below one
	// icon's width. The 1.f keeps the calculation in floating point.
	const float gapCount = rewards.size() - 1.f;
	const float gap = IconLook().size.width * gapCount / (gapCount + 2); // grows with the number of rewards
	showGoodTips(rewards, node("nodeReward"), {.gap = gap});
}
