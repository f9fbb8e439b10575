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

using ClaimedIds = std::set<int>;
struct ClaimedGifts { // the claimed gifts of one kind
	ClaimedIds usual, forVip;
};
struct Gifts {
	ClaimedGifts days, levels, firstDays;
	ClaimedIds vipLevels;
	int lastDay = -1, loginDays = 0; // day of the latest login; number of days with a login
	bool codeUsed = false;
};
struct TodaysGifts {
	// Start of the player's time online today, on the wall clock. It is moved forward by the time spent offline. 0
	// before the first login.
	double onlineSince = 0;
	double lastOnline = 0; // when the player was last online
	int earlierMinutes = 0; // today's minutes online before the server was restarted
	ClaimedGifts minutes;
	// The number of gifts for time online that the client was last told. The -1 causes an update on each new day.
	int reportedGifts = -1;
};
struct SignInWeek {
	int monday = -1;
	std::vector<uint8_t> days = std::vector<uint8_t>(WEEK); // 1 for signed in
	int tools = 2; // items for signing in on missed days
};

Gifts &updateAndGetGifts(Player &player)
{
	auto &gifts = player.data<Gifts>();
	if(const int today = the<Days>().dayNumber(); std::exchange(gifts.lastDay, today) != today)
		gifts.loginDays++;
	return gifts;
}

double timeOnline(Player &player)
{
	const auto &today = player.dailyData<TodaysGifts>();
	const double until = player.line ? the<WallClock>().now() : today.lastOnline;
	return today.onlineSince ? until - today.onlineSince : today.earlierMinutes * MINUTE;
}

uint8_t giftState(const ClaimedIds &claimed, int giftId, bool earned)
{
	return claimed.contains(giftId) ? TAKEN : earned ? CLAIMABLE : EARLY;
}

template <class Row>
std::vector<Row> makeGiftRows(Player &player, const std::map<int, RewardRow> &gifts, const ClaimedGifts &shelf,
							  int reached)
{
	std::vector<Row> rows;
	for(auto &[which, gift] : gifts) {
		Row &row = rows.emplace_back();
		if constexpr(requires { row.day; })
			row.day = which;
		else
			row.lv = which;
		row.state = giftState(shelf.usual, which, reached >= which);
		row.vip3_state = giftState(shelf.forVip, which, reached >= which && player.role.ga.vip >= VIP3);
	}
	return rows;
}

WelfareGifts makeWelfareInfo(Player &player)
{
	const auto &cfg = table<RewardCfg>();
	const auto &claimed = updateAndGetGifts(player);
	const auto &todays = player.dailyData<TodaysGifts>();
	const double online = timeOnline(player);
	WelfareGifts all{.acc_day = int16_t(claimed.loginDays),
					 .login_rewards = makeGiftRows<DATA_LOGIN_REWARD>(player, cfg.getTotalRewards(), claimed.days,
																	  claimed.loginDays),
					 .seven_acc_day = int16_t(claimed.loginDays),
					 .seven_login_rewards = makeGiftRows<DATA_LOGIN_REWARD>(player, cfg.getSevenLoginReward(),
																			claimed.firstDays, claimed.loginDays),
					 .level_rewards = makeGiftRows<DATA_LEVEL_REWARD>(player, cfg.getLevelRewards(), claimed.levels,
																	  player.role.ga.lv)};
	for(auto &[minute, gift] : cfg.getOnlineRewards()) {
		const ClaimedIds &had = todays.minutes.usual;
		all.online_rewards.push_back({int16_t(minute), giftState(had, minute, online >= minute * MINUTE)});
		if(had.contains(minute) || all.minute_id)
			continue;
		all.minute_id = minute;
		all.remain_time = std::max(0.0, minute * MINUTE - online);
	}
	return all;
}

std::vector<DATA_REWARD_ITEM> giveGift(Player &player, const std::vector<RewardEntry> &gift)
{
	const auto rewards = rewardsForCareer(gift, player.role.ga.career);
	giveRewards(player, rewards);
	sendBadgeCounts(player);
	return rewards;
}

// Gives the usual gift, or the extra one for VIPs if the usual one was already taken.
template <class Reply>
Reply claimGift(Player &player, const std::map<int, RewardRow> &gifts, ClaimedGifts &shelf, int which, int reached)
{
	Reply reply{.ret = HAD_IT};
	const auto gift = gifts.find(which);
	if(gift == gifts.end() || reached < which)
		reply.ret = NOT_EARNED;
	else if(shelf.usual.insert(which).second)
		reply = {.rewards = giveGift(player, gift->second.rewards)};
	else if(player.role.ga.vip >= VIP3 && !gift->second.vip3_rewards.empty() && shelf.forVip.insert(which).second)
		reply = {.rewards = giveGift(player, gift->second.vip3_rewards)};
	return reply;
}

int weekday() // 1 for Monday, 7 for Sunday
{
	return (the<Days>().date().tm_wday + WEEK - 1) % WEEK + 1;
}

SignInWeek &currentWeek(Player &player)
{
	auto &week = player.data<SignInWeek>();
	if(const int monday = the<Days>().dayNumber() - weekday(); std::exchange(week.monday, monday) != monday)
		week = {.monday = monday};
	return week;
}

// Signs in for this day. Gives its gift, and an extra one for the number of days signed in this week.
std::vector<DATA_REWARD_ITEM> signIn(Player &player, int day)
{
	auto &days = currentWeek(player).days;
	days[day - 1] = 1;
	const auto giftOf = [](const std::string &what) {
		return parseRewards(table<Registry>().get("sign_in." + what, std::string()));
	};
	auto gifts = giftOf("day" + std::to_string(day));
	for(auto &more : giftOf("days_" + std::to_string(std::ranges::count(days, 1))))
		gifts.push_back(more);
	return giveGift(player, gifts);
}

int onlineMinutes(Player &player)
{
	return timeOnline(player) / MINUTE;
}

void updateTimeOnline(Player &player)
{
	auto &today = player.dailyData<TodaysGifts>();
	today.lastOnline = the<WallClock>().now();
	if(!today.onlineSince)
		today.onlineSince = today.lastOnline - today.earlierMinutes * MINUTE;
	const int minutes = onlineMinutes(player);
	const int due = std::ranges::count_if(table<RewardCfg>().getOnlineRewards(),
										  [minutes](auto &gift) { return gift.first <= minutes; });
	if(std::exchange(today.reportedGifts, due) != due)
		sendBadgeCounts(player);
}

const Kept gifts("welfare", [](Player &player, Archive &chest) {
	auto &his = player.data<Gifts>();
	auto &week = player.data<SignInWeek>();
	for(ClaimedGifts *shelf : {&his.days, &his.levels, &his.firstDays})
		chest(shelf->usual, shelf->forVip);
	chest(his.vipLevels, his.lastDay, his.loginDays, his.codeUsed, week.monday, week.days, week.tools);
});

// Stores whole minutes. With seconds, the file of the roles would change, and be written, every second.
const Kept timeToday("timeToday", [](Player &player, Archive &chest) {
	int day = the<Days>().dayNumber(), minutes = onlineMinutes(player);
	chest(day, minutes);
	TodaysGifts past, &its = day == the<Days>().dayNumber() ? player.dailyData<TodaysGifts>() : past;
	chest(its.minutes.usual);
	if(!its.onlineSince)
		its.earlierMinutes = minutes;
});

const Feature welfare([](GameServer &server) {
	server.callOnPlayerTick(updateTimeOnline);
	server.callOnPlayerEntered([](Player &player) {
		if(auto &his = player.dailyData<TodaysGifts>(); his.onlineSince)
			his.onlineSince += the<WallClock>().now() - his.lastOnline; // time offline doesn't count
		sendBadgeCounts(player);
	});
	server.answer<RequestWelfareGifts>(
		[](Player &player, const RequestWelfareGifts &) { return makeWelfareInfo(player); });
	server.answer<ClaimOnlineGift>([](Player &player, const ClaimOnlineGift &asked) {
		return claimGift<OnlineGiftClaimed>(player, table<RewardCfg>().getOnlineRewards(),
											player.dailyData<TodaysGifts>().minutes, asked.minute,
											onlineMinutes(player));
	});
	server.answer<ClaimLoginGift>([](Player &player, const ClaimLoginGift &asked) {
		auto &his = updateAndGetGifts(player);
		return claimGift<LoginGiftClaimed>(player, table<RewardCfg>().getTotalRewards(), his.days, asked.day,
										   his.loginDays);
	});
	server.answer<ClaimLevelGift>([](Player &player, const ClaimLevelGift &asked) {
		return claimGift<LevelGiftClaimed>(player, table<RewardCfg>().getLevelRewards(),
										   updateAndGetGifts(player).levels, asked.level, player.role.ga.lv);
	});
	server.answer<ClaimAllLoginGifts>([](Player &player, const ClaimAllLoginGifts &) {
		AllLoginGiftsClaimed reply{.ret = HAD_IT};
		auto &his = updateAndGetGifts(player);
		for(auto &[day, gift] : table<RewardCfg>().getTotalRewards())
			for(LoginGiftClaimed one; (one = claimGift<LoginGiftClaimed>(player, table<RewardCfg>().getTotalRewards(),
																		 his.days, day, his.loginDays))
										  .ret == 0;) {
				reply.ret = 0;
				reply.rewards.insert(reply.rewards.end(), one.rewards.begin(), one.rewards.end());
			}
		return reply;
	});
	server.answer<RequestSevenDayOffer>([](Player &, const RequestSevenDayOffer &) { return SevenDayOffer{1}; });
	server.answer<ClaimSevenDayGift>([](Player &player, const ClaimSevenDayGift &asked) {
		auto &his = updateAndGetGifts(player);
		const auto &gifts = table<RewardCfg>().getSevenLoginReward();
		const auto gift = gifts.find(asked.day);
		if(gift == gifts.end() || his.loginDays < asked.day || !his.firstDays.usual.insert(asked.day).second)
			return SevenDayGiftClaimed{NOT_EARNED, asked.day};
		giveGift(player, gift->second.rewards);
		if(asked.day == WEEK)
			giveTitle(player, SEVEN_DAYS);
		return SevenDayGiftClaimed{0, asked.day};
	});
	server.answer<RequestVipState>([](Player &player, const RequestVipState &) {
		const uint8_t level = player.role.ga.vip;
		const auto &had = updateAndGetGifts(player).vipLevels;
		return VipState{.effective_vip_lv = level, .vip_lv = level, .take_reward_list = {had.begin(), had.end()}};
	});
	server.answer<ClaimVipGift>([](Player &player, const ClaimVipGift &asked) {
		const VipRow *row = table<VipCfg>().get(asked.vip_lv);
		if(!row || asked.vip_lv > player.role.ga.vip)
			return VipGiftClaimed{NOT_EARNED};
		if(!updateAndGetGifts(player).vipLevels.insert(asked.vip_lv).second)
			return VipGiftClaimed{HAD_IT};
		return VipGiftClaimed{0, giveGift(player, row->rewards)};
	});
	server.answer<RedeemGiftCode>([](Player &player, const RedeemGiftCode &asked) {
		if(asked.cdkey != CODE)
			return GiftCodeRedeemed{NOT_EARNED};
		if(std::exchange(updateAndGetGifts(player).codeUsed, true))
			return GiftCodeRedeemed{HAD_IT};
		return GiftCodeRedeemed{0, giveGift(player, {{RewardType::eGold, 100}})};
	});
	server.answer<RequestWeeklySignIns>([](Player &player, const RequestWeeklySignIns &) {
		const auto &week = currentWeek(player);
		return WeeklySignIns{
			.sign_in_info = week.days, .day_of_week = uint8_t(weekday()), .resign_in_tools_num = int16_t(week.tools)};
	});
	server.answer<SignInToday>([](Player &player, const SignInToday &) {
		if(currentWeek(player).days[weekday() - 1])
			return SignedInToday{1};
		return SignedInToday{0, signIn(player, weekday())};
	});
	server.answer<SignInMissedDay>([](Player &player, const SignInMissedDay &asked) {
		enum : uint8_t { NO_TOOLS = 1, SIGNED, NOT_MISSED };
		auto &week = currentWeek(player);
		const int day = asked.day_of_week;
		const uint8_t why = day < 1 || day >= weekday() ? NOT_MISSED
							: week.days[day - 1]		? SIGNED
							: week.tools <= 0			? NO_TOOLS
														: 0;
		if(why)
			return MissedDaySignedIn{.day_of_week = asked.day_of_week, .ret = why};
		week.tools--;
		return MissedDaySignedIn{.day_of_week = asked.day_of_week, .rewards = signIn(player, day)};
	});
});
}

void sendBadgeCounts(Player &player)
{
	const int vip = player.role.ga.vip;
	// The gifts above the present VIP level don't count. The player may have claimed one with a guest card that has
	// expired since.
	const ClaimedIds &claimed = updateAndGetGifts(player).vipLevels;
	const auto all = makeWelfareInfo(player);
	const auto waiting = [](auto &rows) {
		return std::ranges::count_if(rows,
									 [](auto &row) { return row.state == CLAIMABLE || row.vip3_state == CLAIMABLE; });
	};
	player.push(ClaimableRewardCounts{
		.online_reward_num = uint8_t(std::ranges::count(all.online_rewards, CLAIMABLE, &DATA_ONLINE_REWARD::state)),
		.login_reward_num = int16_t(waiting(all.login_rewards)),
		.login_draw_num = int16_t(remainingPrizeDraws(player)),
		.level_reward_num = int16_t(waiting(all.level_rewards)),
		.vip_reward_num = uint8_t(vip - std::distance(claimed.begin(), claimed.upper_bound(vip))),
		.target_reward_num = int16_t(countClaimableTargets(player)),
		.free_draw_breeze_box_num = uint8_t(availableFreeBreezeDraws(player)),
		.free_draw_golden_box_num = uint8_t(availableFreeGoldenDraws(player)),
		.off_act_num = int16_t(countClaimableActivities(player)),
		.sign_in_num = !currentWeek(player).days[weekday() - 1]});
}

int countLoginDays(Player &player)
{
	return updateAndGetGifts(player).loginDays;
}
