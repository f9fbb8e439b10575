#include "gameserver/Welfare.h"
#include "config/Registry.h"
#include "config/tables/RewardCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/DailyDraws.h"
#include "gameserver/Finery.h"
#include "gameserver/Kept.h"
#include "gameserver/Lottery.h"
#include "gameserver/Progress.h"
#include "gameserver/Targets.h"
#include <set>

// Gifts for time online, login days, hero levels, VIP levels, signing in, and for a code.
namespace {
enum State : uint8_t { EARLY = 1, CLAIMABLE, TAKEN };
enum Refusal : uint8_t { NOT_EARNED = 1, HAD_IT };
constexpr int VIP3 = 3, MINUTE = 60, WEEK = 7;
constexpr const char *CODE = "YINGXI";

using Had = std::set<int>;
struct Shelf { // the claimed gifts of one kind
	Had usual, forVip;
};
struct Gifts {
	Shelf days, levels, firstDays;
	Had vips;
	int lastDay = -1, visits = 0; // day of the latest login; number of days with a login
	bool code = false;
};
struct TodaysGifts {
	// Start of the player's time online today, on the wall clock. It is moved forward by the time spent offline. 0
	// before the first login.
	double since = 0;
	double seen = 0; // when the player was last online
	int before = 0; // today's minutes online before the server was restarted
	Shelf minutes;
	// The number of gifts for time online that the client was last told. The -1 causes an update on each new day.
	int due = -1;
};
struct SignedWeek {
	int monday = -1;
	std::vector<uint8_t> days = std::vector<uint8_t>(WEEK); // 1 for signed in
	int tools = 2; // items for signing in on missed days
};

Gifts &giftsOf(Player &player)
{
	auto &his = player.its<Gifts>();
	if(const int today = the<Days>().today(); std::exchange(his.lastDay, today) != today)
		his.visits++;
	return his;
}

double timeOnline(Player &player)
{
	const auto &his = player.today<TodaysGifts>();
	const double until = player.line ? the<WallClock>().now() : his.seen;
	return his.since ? until - his.since : his.before * MINUTE;
}

uint8_t stateOf(const Had &had, int which, bool earned)
{
	return had.contains(which) ? TAKEN : earned ? CLAIMABLE : EARLY;
}

template <class Row>
std::vector<Row> rowsOf(Player &player, const std::map<int, RewardRow> &gifts, const Shelf &shelf, int reached)
{
	std::vector<Row> rows;
	for(auto &[which, gift] : gifts) {
		Row &row = rows.emplace_back();
		if constexpr(requires { row.day; })
			row.day = which;
		else
			row.lv = which;
		row.state = stateOf(shelf.usual, which, reached >= which);
		row.vip3_state = stateOf(shelf.forVip, which, reached >= which && player.role.ga.vip >= VIP3);
	}
	return rows;
}

SCMD13029 welfareOf(Player &player)
{
	const auto &cfg = table<RewardCfg>();
	const auto &his = giftsOf(player);
	const auto &todays = player.today<TodaysGifts>();
	const double online = timeOnline(player);
	SCMD13029 all{
		.acc_day = int16_t(his.visits),
		.login_rewards = rowsOf<DATA_LOGIN_REWARD>(player, cfg.getTotalRewards(), his.days, his.visits),
		.seven_acc_day = int16_t(his.visits),
		.seven_login_rewards = rowsOf<DATA_LOGIN_REWARD>(player, cfg.getSevenLoginReward(), his.firstDays, his.visits),
		.level_rewards = rowsOf<DATA_LEVEL_REWARD>(player, cfg.getLevelRewards(), his.levels, player.role.ga.lv)};
	for(auto &[minute, gift] : cfg.getOnlineRewards()) {
		const Had &had = todays.minutes.usual;
		all.online_rewards.push_back({int16_t(minute), stateOf(had, minute, online >= minute * MINUTE)});
		if(had.contains(minute) || all.minute_id)
			continue;
		all.minute_id = minute;
		all.remain_time = std::max(0.0, minute * MINUTE - online);
	}
	return all;
}

std::vector<DATA_REWARD_ITEM> hand(Player &player, const std::vector<RewardEntry> &gift)
{
	const auto rewards = rewardsOf(gift, player.role.ga.career);
	give(player, rewards);
	tellCounts(player);
	return rewards;
}

// Gives the usual gift, or the extra one for VIPs if the usual one was already taken.
template <class Reply>
Reply take(Player &player, const std::map<int, RewardRow> &gifts, Shelf &shelf, int which, int reached)
{
	Reply reply{.ret = HAD_IT};
	const auto gift = gifts.find(which);
	if(gift == gifts.end() || reached < which)
		reply.ret = NOT_EARNED;
	else if(shelf.usual.insert(which).second)
		reply = {.rewards = hand(player, gift->second.rewards)};
	else if(player.role.ga.vip >= VIP3 && !gift->second.vip3_rewards.empty() && shelf.forVip.insert(which).second)
		reply = {.rewards = hand(player, gift->second.vip3_rewards)};
	return reply;
}

int weekday() // 1 for Monday, 7 for Sunday
{
	return (the<Days>().date().tm_wday + WEEK - 1) % WEEK + 1;
}

SignedWeek &weekOf(Player &player)
{
	auto &week = player.its<SignedWeek>();
	if(const int monday = the<Days>().today() - weekday(); std::exchange(week.monday, monday) != monday)
		week = {.monday = monday};
	return week;
}

// Signs in for this day. Gives its gift, and an extra one for the number of days signed in this week.
std::vector<DATA_REWARD_ITEM> signIn(Player &player, int day)
{
	auto &days = weekOf(player).days;
	days[day - 1] = 1;
	const auto giftOf = [](const std::string &what) {
		return parseRewards(table<Registry>().get("sign_in." + what, std::string()));
	};
	auto gifts = giftOf("day" + std::to_string(day));
	for(auto &more : giftOf("days_" + std::to_string(std::ranges::count(days, 1))))
		gifts.push_back(more);
	return hand(player, gifts);
}

int onlineMinutes(Player &player)
{
	return timeOnline(player) / MINUTE;
}

void tellOfTime(Player &player)
{
	auto &his = player.today<TodaysGifts>();
	his.seen = the<WallClock>().now();
	if(!his.since)
		his.since = his.seen - his.before * MINUTE;
	const int minutes = onlineMinutes(player);
	const int due = std::ranges::count_if(table<RewardCfg>().getOnlineRewards(),
										  [minutes](auto &gift) { return gift.first <= minutes; });
	if(std::exchange(his.due, due) != due)
		tellCounts(player);
}

const Kept gifts("welfare", [](Player &player, Chest &chest) {
	auto &his = player.its<Gifts>();
	auto &week = player.its<SignedWeek>();
	for(Shelf *shelf : {&his.days, &his.levels, &his.firstDays})
		chest(shelf->usual, shelf->forVip);
	chest(his.vips, his.lastDay, his.visits, his.code, week.monday, week.days, week.tools);
});

// Stores whole minutes. With seconds, the file of the roles would change, and be written, every second.
const Kept timeToday("timeToday", [](Player &player, Chest &chest) {
	int day = the<Days>().today(), minutes = onlineMinutes(player);
	chest(day, minutes);
	TodaysGifts past, &its = day == the<Days>().today() ? player.today<TodaysGifts>() : past;
	chest(its.minutes.usual);
	if(!its.since)
		its.before = minutes;
});

const Feature welfare([](GameServer &server) {
	server.go(tellOfTime);
	server.greet([](Player &player) {
		if(auto &his = player.today<TodaysGifts>(); his.since)
			his.since += the<WallClock>().now() - his.seen; // time offline doesn't count
		tellCounts(player);
	});
	server.answer<CCMD13029>([](Player &player, const CCMD13029 &) { return welfareOf(player); });
	server.answer<CCMD13030>([](Player &player, const CCMD13030 &asked) {
		return take<SCMD13030>(player, table<RewardCfg>().getOnlineRewards(), player.today<TodaysGifts>().minutes,
							   asked.minute, onlineMinutes(player));
	});
	server.answer<CCMD13031>([](Player &player, const CCMD13031 &asked) {
		auto &his = giftsOf(player);
		return take<SCMD13031>(player, table<RewardCfg>().getTotalRewards(), his.days, asked.day, his.visits);
	});
	server.answer<CCMD13032>([](Player &player, const CCMD13032 &asked) {
		return take<SCMD13032>(player, table<RewardCfg>().getLevelRewards(), giftsOf(player).levels, asked.level,
							   player.role.ga.lv);
	});
	server.answer<CCMD13034>([](Player &player, const CCMD13034 &) {
		SCMD13034 reply{.ret = HAD_IT};
		auto &his = giftsOf(player);
		for(auto &[day, gift] : table<RewardCfg>().getTotalRewards())
			for(SCMD13031 one;
				(one = take<SCMD13031>(player, table<RewardCfg>().getTotalRewards(), his.days, day, his.visits)).ret ==
				0;) {
				reply.ret = 0;
				reply.rewards.insert(reply.rewards.end(), one.rewards.begin(), one.rewards.end());
			}
		return reply;
	});
	server.answer<CCMD13035>([](Player &, const CCMD13035 &) { return SCMD13035{1}; });
	server.answer<CCMD13037>([](Player &player, const CCMD13037 &asked) {
		auto &his = giftsOf(player);
		const auto &gifts = table<RewardCfg>().getSevenLoginReward();
		const auto gift = gifts.find(asked.day);
		if(gift == gifts.end() || his.visits < asked.day || !his.firstDays.usual.insert(asked.day).second)
			return SCMD13037{NOT_EARNED, asked.day};
		hand(player, gift->second.rewards);
		if(asked.day == WEEK)
			giveTitle(player, SEVEN_DAYS);
		return SCMD13037{0, asked.day};
	});
	server.answer<CCMD13020>([](Player &player, const CCMD13020 &) {
		const uint8_t level = player.role.ga.vip;
		const auto &had = giftsOf(player).vips;
		return SCMD13020{.effective_vip_lv = level, .vip_lv = level, .take_reward_list = {had.begin(), had.end()}};
	});
	server.answer<CCMD13021>([](Player &player, const CCMD13021 &asked) {
		const VipRow *row = table<VipCfg>().get(asked.vip_lv);
		if(!row || asked.vip_lv > player.role.ga.vip)
			return SCMD13021{NOT_EARNED};
		if(!giftsOf(player).vips.insert(asked.vip_lv).second)
			return SCMD13021{HAD_IT};
		return SCMD13021{0, hand(player, row->rewards)};
	});
	server.answer<CCMD13033>([](Player &player, const CCMD13033 &asked) {
		if(asked.cdkey != CODE)
			return SCMD13033{NOT_EARNED};
		if(std::exchange(giftsOf(player).code, true))
			return SCMD13033{HAD_IT};
		return SCMD13033{0, hand(player, {{RewardType::eGold, 100}})};
	});
	server.answer<CCMD13260>([](Player &player, const CCMD13260 &) {
		const auto &week = weekOf(player);
		return SCMD13260{
			.sign_in_info = week.days, .day_of_week = uint8_t(weekday()), .resign_in_tools_num = int16_t(week.tools)};
	});
	server.answer<CCMD13261>([](Player &player, const CCMD13261 &) {
		if(weekOf(player).days[weekday() - 1])
			return SCMD13261{1};
		return SCMD13261{0, signIn(player, weekday())};
	});
	server.answer<CCMD13262>([](Player &player, const CCMD13262 &asked) {
		enum : uint8_t { NO_TOOLS = 1, SIGNED, NOT_MISSED };
		auto &week = weekOf(player);
		const int day = asked.day_of_week;
		const uint8_t why = day < 1 || day >= weekday() ? NOT_MISSED
							: week.days[day - 1]		? SIGNED
							: week.tools <= 0			? NO_TOOLS
														: 0;
		if(why)
			return SCMD13262{.day_of_week = asked.day_of_week, .ret = why};
		week.tools--;
		return SCMD13262{.day_of_week = asked.day_of_week, .rewards = signIn(player, day)};
	});
});
}

void tellCounts(Player &player)
{
	const int vip = player.role.ga.vip;
	// With a guest card the player may have claimed a gift above the present VIP level.
	const Had &had = giftsOf(player).vips;
	const auto all = welfareOf(player);
	const auto waiting = [](auto &rows) {
		return std::ranges::count_if(rows,
									 [](auto &row) { return row.state == CLAIMABLE || row.vip3_state == CLAIMABLE; });
	};
	player.push(SCMD13028{.online_reward_num =
							  uint8_t(std::ranges::count(all.online_rewards, CLAIMABLE, &DATA_ONLINE_REWARD::state)),
						  .login_reward_num = int16_t(waiting(all.login_rewards)),
						  .login_draw_num = int16_t(prizesToDraw(player)),
						  .level_reward_num = int16_t(waiting(all.level_rewards)),
						  .vip_reward_num = uint8_t(vip - std::distance(had.begin(), had.upper_bound(vip))),
						  .target_reward_num = int16_t(targetsWaiting(player)),
						  .free_draw_breeze_box_num = uint8_t(freeBreezes(player)),
						  .free_draw_golden_box_num = uint8_t(freeGoldens(player)),
						  .off_act_num = int16_t(activitiesWaiting(player)),
						  .sign_in_num = !weekOf(player).days[weekday() - 1]});
}

int visitsOf(Player &player)
{
	return giftsOf(player).visits;
}
