/*
 * Keeps each player's standing in flag battles and turns it into a ranking, weekly mail and the
 * numbers on the entry screen. A finished fight enters through recordFlagBattle(), which updates
 * the stored FlagStanding, and addPoints() derives the position from the points. Ticks compare the
 * game's clock with what was last noted for the player, so that a new week or a change of the
 * opening hours is acted on once.
 */
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/Team3v3Cfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/FlagBattle.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Rooms.h"

// The military positions that players reach in flag battles, with their ranking and weekly rewards, and the hours in
// which the battles are open.
namespace {
struct FlagStanding {
	int position = 1, points = 0, fights = 0, victories = 0;
	// Stays 0 until the first tick. It also advances in weeks when no mail is sent because the
	// player's level is too low.
	long rewardedWeek = 0; // the week of the latest weekly reward
};

const Team3v3PositionRow &positionRow(const FlagStanding &standing)
{
	// The row is dereferenced without a check, so a standing must hold a position that exists in
	// the table. addPoints() keeps to this by looking up the next row before it moves up.
	return *table<Team3v3Cfg>().get_position(standing.position);
}

void addPoints(FlagStanding &standing, int points)
{
	// Points aren't reset on promotion, so each exp_limit is compared with the total. One call can
	// raise several positions, and the position never falls. The cap below matters only at the
	// last position, where the loop ends although the limit is reached.
	standing.points += points;
	while(standing.points >= positionRow(standing).exp_limit && table<Team3v3Cfg>().get_position(standing.position + 1))
		standing.position++;
	standing.points = std::min(standing.points, positionRow(standing).exp_limit);
}

// ---------------------------------------------------------------- weekly rewards

constexpr int DAYS_PER_WEEK = 7;

double secondsUntilMonday()
{
	constexpr int HOURS_PER_DAY = 24;
	// tm_wday counts from Sunday as 0. On a Wednesday (3) four full days follow today, and on a
	// Sunday 7 % 7 gives none, so that only the time until midnight remains.
	const int daysAfterToday = (DAYS_PER_WEEK - the<Days>().date().tm_wday) % DAYS_PER_WEEK;
	return the<Days>().realSecondsUntil(0) + daysAfterToday * HOURS_PER_DAY * the<Days>().hourInRealSeconds();
}

long currentWeek() // from Monday to Sunday
{
	constexpr int FIRST_MONDAY = 25564; // the last Monday before 1970, as a dayNumber()
	// The division drops the rest, so the number changes on Mondays: days 25564 to 25570 give week
	// 0, and 25571 gives week 1.
	return (the<Days>().dayNumber() - FIRST_MONDAY) / DAYS_PER_WEEK;
}

// Each Monday the reward for the player's position comes by mail. Players who have never fought have the lowest one.
void mailWeeklyReward(Player &player)
{
	auto &standing = player.data<FlagStanding>();
	const long lastWeek = standing.rewardedWeek;
	// The week is noted before the checks. A new player therefore waits for the next Monday, a
	// player below the required level forfeits the week, and several missed weeks bring one mail.
	standing.rewardedWeek = currentWeek();
	if(!lastWeek || lastWeek == standing.rewardedWeek)
		return;
	const OpenFunctionRow *function = table<OpenFunctionCfg>().get(FunctionIDS::Team3v3);
	if(!function || player.role.ga.lv < function->open_lv)
		return;

	const auto &position = positionRow(standing);
	putIntoMailBox(player, {.sender_name = "双旗原",
							.title = "军阶俸禄",
							.content = "上周军阶：" + position.name,
							.attachment = rewardsForCareer(position.weekly_rewards, player.role.ga.career)});
}

// ---------------------------------------------------------------- the ranking

// Bots have a standing that fits their level.
FlagStanding makeBotStanding(int level)
{
	// A bot of level 40 gets 120 fights, 80 victories and 90 * 10 = 900 points. Up to level 30 it
	// has no points and stays at position 1.
	constexpr int FIGHTS_PER_LEVEL = 3, VICTORIES_PER_LEVEL = 2, FIRST_LEVEL = 30, POINTS_PER_LEVEL = 90;
	FlagStanding standing{.fights = FIGHTS_PER_LEVEL * level, .victories = VICTORIES_PER_LEVEL * level};
	addPoints(standing, POINTS_PER_LEVEL * std::max(0, level - FIRST_LEVEL));
	return standing;
}

DATA_TEAM_3V3_RANK_ITEM makeRankingRow(const Player &player, const FlagStanding &standing)
{
	return {.player_id = player.id,
			.name = player.role.ga.name,
			.career = uint8_t(player.role.ga.career),
			.gender = uint8_t(player.role.ga.gender),
			.position_lv = uint8_t(standing.position),
			.exp = standing.points,
			.total_fight_times = standing.fights,
			.total_win_times = standing.victories};
}

FlagBattleRanking makePositionRanking(Player &player, const RequestFlagBattleRanking &)
{
	constexpr size_t MAX_ROWS = 20;
	FlagBattleRanking reply;
	for(auto &bot : bots(player.server))
		reply.rank_items.push_back(makeRankingRow(*bot, makeBotStanding(bot->role.ga.lv)));
	for(auto &human : humanPlayers(player.server))
		reply.rank_items.push_back(makeRankingRow(*human, human->data<FlagStanding>()));

	// Equal points keep the order of insertion, which puts bots before humans.
	std::ranges::stable_sort(reply.rank_items, std::greater(), &DATA_TEAM_3V3_RANK_ITEM::exp);
	// The minimum prevents resize() from filling a short list up with empty rows.
	reply.rank_items.resize(std::min(reply.rank_items.size(), MAX_ROWS));
	return reply;
}

// ---------------------------------------------------------------- the entry screen

FlagBattleState makeFlagBattleState(Player &player, const RequestFlagBattleState &)
{
	const auto &standing = player.data<FlagStanding>();
	scheduleBotInvitation(player, TeamSysType::team_3v3);
	return {.position_lv = uint8_t(standing.position),
			.exp = standing.points,
			.exp_limit = positionRow(standing).exp_limit,
			.remain_fight_times = player.dailyData<ModeTimes>().remaining[FunctionIDS::Team3v3],
			.next_reward_time = int(secondsUntilMonday())};
}

struct ReportedOpening {
	std::optional<bool> isOpen; // as last sent to the client; empty after each login
};

void sendOpeningAndClosing(Player &player)
{
	// An empty optional equals neither true nor false, so the first tick after login sends the
	// state in either case. Later ticks send only changes.
	auto &reportedOpen = player.data<ReportedOpening>().isOpen;
	if(reportedOpen == isFlagBattleOpen())
		return;
	reportedOpen = isFlagBattleOpen();
	player.push(FlagBattleOpen{*reportedOpen});
}

const Kept keptStanding("flagBattle", [](Player &player, Archive &archive) {
	auto &standing = player.data<FlagStanding>();
	archive(standing.position, standing.points, standing.fights, standing.victories, standing.rewardedWeek);
});

const Feature flagRanks([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.data<ReportedOpening>() = {}; });
	server.callOnPlayerTick(sendOpeningAndClosing);
	server.callOnPlayerTick(mailWeeklyReward);
	server.answer<RequestFlagBattleState>(makeFlagBattleState);
	server.answer<RequestFlagBattleRanking>(makePositionRanking);
});
}

bool isFlagBattleOpen()
{
	constexpr int CLOSING_HOUR = 4, OPENING_HOUR = 6; // closed between these hours
	// With whole hours, 3:59 is still open, 4:00 to 5:59 is closed, and 6:00 is open again.
	const int hour = the<Days>().date().tm_hour;
	return hour < CLOSING_HOUR || hour >= OPENING_HOUR;
}

void recordFlagBattle(Player &player, bool hasWon, int points)
{
	auto &standing = player.data<FlagStanding>();
	standing.fights++;
	if(hasWon)
		standing.victories++;
	// Points count after a defeat too; the caller decides how many.
	addPoints(standing, points);
}
