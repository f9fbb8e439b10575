/*
 * Keeps track of what each player has earned and claimed, and answers the requests to show and
 * claim gifts. Most gifts are keyed by the number that has to be reached, and a claim compares
 * that key with the player's days, level or minutes and with a set of claimed keys. Progress is
 * brought up to date when it is read: updateAndGetGifts() counts today's login, and currentWeek()
 * starts a new week. A claim is recorded before giveGift(), because that sends new badge counts,
 * which would otherwise still include the gift.
 */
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
constexpr int SECONDS_PER_MINUTE = 60, DAYS_PER_WEEK = 7;
constexpr int MIN_VIP_FOR_EXTRA_GIFTS = 3;
// These numbers go to the client as the state of each gift. They start at 1.
enum State : uint8_t { NOT_REACHED = 1, CLAIMABLE, CLAIMED };
enum Refusal : uint8_t { NOT_EARNED = 1, ALREADY_CLAIMED };

using ClaimedIds = std::set<int>;
struct ClaimedGifts { // the claimed gifts of one kind
	ClaimedIds usual, forVip;
};
struct Gifts {
	// `firstDays` is separate from `days`, so the same login day can earn a gift from both tables.
	ClaimedGifts days, levels, firstDays;
	ClaimedIds vipLevels;
	int lastLoginDay = -1, loginDays = 0; // day of the latest login; number of days with a login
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
	// The -1 differs from any real week, so the first use starts a new one.
	int monday = -1;
	std::vector<uint8_t> days = std::vector<uint8_t>(DAYS_PER_WEEK); // 1 for signed in
	int tools = 2; // items for signing in on missed days
};

// The day is counted at most once, however often this is called, and a player who stays online
// past midnight gets the new day too. The days needn't be consecutive: logins on days 10, 11 and
// 15 make 3.
Gifts &updateAndGetGifts(Player &player)
{
	auto &gifts = player.data<Gifts>();
	const int today = the<Days>().dayNumber();
	if(gifts.lastLoginDay != today) {
		gifts.lastLoginDay = today;
		gifts.loginDays++;
	}
	return gifts;
}

// Record the claim before calling this, since the badge counts are computed from the records.
std::vector<DATA_REWARD_ITEM> giveGift(Player &player, const std::vector<RewardEntry> &gift)
{
	const auto rewards = rewardsForCareer(gift, player.role.ga.career);
	giveRewards(player, rewards);
	sendBadgeCounts(player);
	return rewards;
}

// ---------------------------------------------------------------- time online

double secondsOnlineToday(Player &player)
{
	const auto &today = player.dailyData<TodaysGifts>();
	// Until the first tick of the day, only the minutes stored before a restart are known.
	if(!today.onlineSince)
		return today.earlierMinutes * SECONDS_PER_MINUTE;
	// For a player without a connection the time stands still at the moment last seen online.
	const double until = player.line ? the<WallClock>().now() : today.lastOnline;
	return until - today.onlineSince;
}

int minutesOnlineToday(Player &player)
{
	// The fraction is cut off: 119 seconds are 1 minute.
	return secondsOnlineToday(player) / SECONDS_PER_MINUTE;
}

// Called when the player enters the game: time offline doesn't count.
void skipTimeOffline(Player &player)
{
	auto &today = player.dailyData<TodaysGifts>();
	// If the start was 1000, the player left at 1600 and returns at 2000, the start becomes 1400,
	// and the time online is still 600 seconds.
	if(today.onlineSince)
		today.onlineSince += the<WallClock>().now() - today.lastOnline;
}

void updateTimeOnline(Player &player)
{
	auto &today = player.dailyData<TodaysGifts>();
	// Has to be set first, because the start of the day is computed from it. With 5 earlier
	// minutes the start lies 300 seconds back.
	today.lastOnline = the<WallClock>().now();
	if(!today.onlineSince)
		today.onlineSince = today.lastOnline - today.earlierMinutes * SECONDS_PER_MINUTE;

	const int minutes = minutesOnlineToday(player);
	// Counts earned gifts whether they are claimed or not. The number only changes when the next
	// gift is reached, so the badges aren't sent on each tick.
	const int earnedGifts = std::ranges::count_if(table<RewardCfg>().getOnlineRewards(),
												  [minutes](auto &gift) { return gift.first <= minutes; });
	if(today.reportedGifts == earnedGifts)
		return;
	today.reportedGifts = earnedGifts;
	sendBadgeCounts(player);
}

// ---------------------------------------------------------------- gifts for days, levels and minutes
// The key of these gifts is what the player has to reach: a number of days or minutes, or a level.

State giftState(const ClaimedIds &claimed, int giftId, bool isEarned)
{
	// Tested first, so a claimed gift stays claimed even if the player no longer meets its
	// condition, as after losing a VIP level.
	if(claimed.contains(giftId))
		return CLAIMED;
	return isEarned ? CLAIMABLE : NOT_REACHED;
}

template <class Row>
std::vector<Row> makeGiftRows(Player &player, const std::map<int, RewardRow> &gifts, const ClaimedGifts &claimed,
							  int reached)
{
	const bool getsExtraGifts = player.role.ga.vip >= MIN_VIP_FOR_EXTRA_GIFTS;
	std::vector<Row> rows;
	for(auto &[required, gift] : gifts) {
		Row row;
		// The two row types differ in the name of the key, `day` or `lv`, and this picks the one
		// that exists.
		if constexpr(requires { row.day; })
			row.day = required;
		else
			row.lv = required;
		row.state = giftState(claimed.usual, required, reached >= required);
		// For players below the VIP level the extra gift counts as not reached, even if the day or
		// level is.
		row.vip3_state = giftState(claimed.forVip, required, reached >= required && getsExtraGifts);
		rows.push_back(row);
	}
	return rows;
}

WelfareGifts makeWelfareInfo(Player &player)
{
	const auto &cfg = table<RewardCfg>();
	// Counts today's login first, so the day numbers below include it.
	const auto &gifts = updateAndGetGifts(player);
	WelfareGifts info{
		.acc_day = int16_t(gifts.loginDays),
		.login_rewards = makeGiftRows<DATA_LOGIN_REWARD>(player, cfg.getTotalRewards(), gifts.days, gifts.loginDays),
		.seven_acc_day = int16_t(gifts.loginDays),
		.seven_login_rewards =
			makeGiftRows<DATA_LOGIN_REWARD>(player, cfg.getSevenLoginReward(), gifts.firstDays, gifts.loginDays),
		.level_rewards =
			makeGiftRows<DATA_LEVEL_REWARD>(player, cfg.getLevelRewards(), gifts.levels, player.role.ga.lv)};

	const ClaimedIds &claimedMinutes = player.dailyData<TodaysGifts>().minutes.usual;
	// Seconds are needed for the remaining time, as whole minutes would be too coarse.
	const double secondsOnline = secondsOnlineToday(player);
	for(auto &[minute, gift] : cfg.getOnlineRewards()) {
		const int requiredSeconds = minute * SECONDS_PER_MINUTE;
		const State state = giftState(claimedMinutes, minute, secondsOnline >= requiredSeconds);
		info.online_rewards.push_back({int16_t(minute), state});

		// The gifts ascend by minute, so the first unclaimed one is the next. `minute_id` is still
		// 0 until it is found.
		const bool isNextGift = state != CLAIMED && !info.minute_id;
		if(isNextGift) {
			info.minute_id = minute;
			// For a gift at 5 minutes and 200 seconds online, 300 - 200 = 100 seconds remain. It
			// is 0 if the gift can already be claimed.
			info.remain_time = std::max(0.0, requiredSeconds - secondsOnline);
		}
	}
	return info;
}

// Gives the usual gift, or the extra one for VIPs if the usual one was already taken.
template <class Reply>
Reply claimGift(Player &player, const std::map<int, RewardRow> &gifts, ClaimedGifts &claimed, int required, int reached)
{
	// The client can send any number, so it has to be a key of the table as well as reached.
	const auto gift = gifts.find(required);
	if(gift == gifts.end() || reached < required)
		return {.ret = NOT_EARNED};

	// One call gives one gift. A VIP has to ask twice for the same key to get both.
	if(!claimed.usual.contains(required)) {
		claimed.usual.insert(required);
		return {.rewards = giveGift(player, gift->second.rewards)};
	}

	const auto &extraGift = gift->second.vip3_rewards;
	const bool getsExtraGift = player.role.ga.vip >= MIN_VIP_FOR_EXTRA_GIFTS && !extraGift.empty();
	if(!getsExtraGift || claimed.forVip.contains(required))
		return {.ret = ALREADY_CLAIMED};
	claimed.forVip.insert(required);
	return {.rewards = giveGift(player, extraGift)};
}

OnlineGiftClaimed claimOnlineGift(Player &player, const ClaimOnlineGift &request)
{
	return claimGift<OnlineGiftClaimed>(player, table<RewardCfg>().getOnlineRewards(),
										player.dailyData<TodaysGifts>().minutes, request.minute,
										minutesOnlineToday(player));
}

LoginGiftClaimed claimLoginGift(Player &player, int day)
{
	Gifts &gifts = updateAndGetGifts(player);
	return claimGift<LoginGiftClaimed>(player, table<RewardCfg>().getTotalRewards(), gifts.days, day, gifts.loginDays);
}

LevelGiftClaimed claimLevelGift(Player &player, const ClaimLevelGift &request)
{
	return claimGift<LevelGiftClaimed>(player, table<RewardCfg>().getLevelRewards(), updateAndGetGifts(player).levels,
									   request.level, player.role.ga.lv);
}

AllLoginGiftsClaimed claimAllLoginGifts(Player &player, const ClaimAllLoginGifts &)
{
	// This result stays if no gift was given, also when none has been earned yet.
	AllLoginGiftsClaimed reply{.ret = ALREADY_CLAIMED};
	for(auto &[day, gift] : table<RewardCfg>().getTotalRewards()) {
		// A day can have two gifts: the usual one, and the extra one for VIPs.
		while(true) {
			// The loop ends because each success records a claim, so a day succeeds at most twice.
			const LoginGiftClaimed claimed = claimLoginGift(player, day);
			if(claimed.ret != 0)
				break;
			reply.ret = 0;
			reply.rewards.insert(reply.rewards.end(), claimed.rewards.begin(), claimed.rewards.end());
		}
	}
	return reply;
}

// The gifts for a new player's first seven days are always offered.
SevenDayOffer makeSevenDayOffer(Player &, const RequestSevenDayOffer &)
{
	constexpr uint8_t STILL_OFFERED = 1;
	return {STILL_OFFERED};
}

SevenDayGiftClaimed claimSevenDayGift(Player &player, const ClaimSevenDayGift &request)
{
	Gifts &gifts = updateAndGetGifts(player);
	const auto &sevenGifts = table<RewardCfg>().getSevenLoginReward();
	const auto gift = sevenGifts.find(request.day);
	// The client gets the same refusal for an unknown day, one not reached, and one already
	// claimed.
	if(gift == sevenGifts.end() || gifts.loginDays < request.day || gifts.firstDays.usual.contains(request.day))
		return {NOT_EARNED, request.day};

	gifts.firstDays.usual.insert(request.day);
	giveGift(player, gift->second.rewards);
	// The title only depends on the gift for day 7, which needs seven login days. The earlier
	// gifts may still be unclaimed.
	if(request.day == DAYS_PER_WEEK)
		giveTitle(player, SEVEN_DAYS);
	return {0, request.day};
}

// ---------------------------------------------------------------- VIP gifts and the gift code

VipState makeVipState(Player &player, const RequestVipState &)
{
	const uint8_t level = player.role.ga.vip;
	const ClaimedIds &claimed = updateAndGetGifts(player).vipLevels;
	return {.effective_vip_lv = level, .vip_lv = level, .take_reward_list = {claimed.begin(), claimed.end()}};
}

VipGiftClaimed claimVipGift(Player &player, const ClaimVipGift &request)
{
	const VipRow *row = table<VipCfg>().get(request.vip_lv);
	// Each level has its own gift, so a player of VIP level 3 can claim those of levels 1 to 3 in
	// any order.
	if(!row || request.vip_lv > player.role.ga.vip)
		return {NOT_EARNED};
	ClaimedIds &claimed = updateAndGetGifts(player).vipLevels;
	if(claimed.contains(request.vip_lv))
		return {ALREADY_CLAIMED};
	claimed.insert(request.vip_lv);
	return {0, giveGift(player, row->rewards)};
}

GiftCodeRedeemed redeemGiftCode(Player &player, const RedeemGiftCode &request)
{
	enum CodeRefusal : uint8_t { UNKNOWN_CODE = 1, CODE_ALREADY_USED };
	constexpr const char *CODE = "YINGXI";
	if(request.cdkey != CODE)
		return {UNKNOWN_CODE};
	// One flag per player, so the code works once for each of them.
	bool &codeUsed = updateAndGetGifts(player).codeUsed;
	if(codeUsed)
		return {CODE_ALREADY_USED};
	codeUsed = true;
	return {0, giveGift(player, {{RewardType::eGold, 100}})};
}

// ---------------------------------------------------------------- signing in

int weekday() // 1 for Monday, 7 for Sunday
{
	// `tm_wday` starts with 0 for Sunday: (0 + 6) % 7 + 1 = 7. Monday gives (1 + 6) % 7 + 1 = 1.
	return (the<Days>().date().tm_wday + DAYS_PER_WEEK - 1) % DAYS_PER_WEEK + 1;
}

SignInWeek &currentWeek(Player &player)
{
	auto &week = player.data<SignInWeek>();
	// The number is the same on all days of a week, and it is only used for comparing. If Monday
	// is day 100, it is 100 - 1 = 99, and on Sunday 106 - 7 = 99.
	const int monday = the<Days>().dayNumber() - weekday();
	// A new week clears all days and sets the tools back to 2, so unused ones aren't carried over.
	if(week.monday != monday)
		week = {.monday = monday};
	return week;
}

// Signs in for this weekday. Gives its gift, and an extra one for the number of days signed in this week.
std::vector<DATA_REWARD_ITEM> signIn(Player &player, int day)
{
	auto &days = currentWeek(player).days;
	// Marked before counting, so that the extra gift includes this day, and before giveGift()
	// sends the badges.
	days[day - 1] = 1;
	const int signedDays = std::ranges::count(days, 1);

	const auto readGift = [](const std::string &key) {
		return parseRewards(table<Registry>().get("sign_in." + key, std::string()));
	};
	// If the player signs in on Wednesday for the second time this week, the keys are
	// "sign_in.day3" and "sign_in.days_2".
	auto gift = readGift("day" + std::to_string(day));
	const auto extraGift = readGift("days_" + std::to_string(signedDays));
	gift.insert(gift.end(), extraGift.begin(), extraGift.end());
	return giveGift(player, gift);
}

WeeklySignIns makeSignInState(Player &player, const RequestWeeklySignIns &)
{
	const auto &week = currentWeek(player);
	return {.sign_in_info = week.days, .day_of_week = uint8_t(weekday()), .resign_in_tools_num = int16_t(week.tools)};
}

SignedInToday signInToday(Player &player, const SignInToday &)
{
	constexpr uint8_t ALREADY_SIGNED_IN = 1;
	if(currentWeek(player).days[weekday() - 1])
		return {ALREADY_SIGNED_IN};
	return {0, signIn(player, weekday())};
}

MissedDaySignedIn signInMissedDay(Player &player, const SignInMissedDay &request)
{
	enum SignInRefusal : uint8_t { NO_TOOLS = 1, ALREADY_SIGNED_IN, DAY_NOT_MISSED };
	auto &week = currentWeek(player);
	const int day = request.day_of_week;
	MissedDaySignedIn reply{.day_of_week = request.day_of_week};
	// On a Wednesday only days 1 and 2 can be made up for. This test also keeps the index of the
	// next one in range.
	if(day < 1 || day >= weekday())
		reply.ret = DAY_NOT_MISSED;
	else if(week.days[day - 1])
		reply.ret = ALREADY_SIGNED_IN;
	else if(week.tools <= 0)
		reply.ret = NO_TOOLS;
	else {
		// A tool is only used up after all checks have passed.
		week.tools--;
		reply.rewards = signIn(player, day);
	}
	return reply;
}

// ---------------------------------------------------------------- badges

template <class Rows> int countClaimable(const Rows &rows)
{
	// A row counts once, even if both its usual and its extra gift can be claimed.
	return std::ranges::count_if(rows, [](auto &row) { return row.state == CLAIMABLE || row.vip3_state == CLAIMABLE; });
}

// The gifts above the present VIP level don't count. The player may have claimed one with a guest card that has expired
// since.
int countClaimableVipGifts(Player &player)
{
	const int vipLevel = player.role.ga.vip;
	const ClaimedIds &claimed = updateAndGetGifts(player).vipLevels;
	// Subtracts the claimed levels up to the present one. At VIP level 5 with 1, 2 and 7 claimed,
	// upper_bound() stops at the 7, so 5 - 2 = 3 remain.
	return vipLevel - std::distance(claimed.begin(), claimed.upper_bound(vipLevel));
}

// ---------------------------------------------------------------- the feature

const Kept keptGifts("welfare", [](Player &player, Archive &archive) {
	auto &gifts = player.data<Gifts>();
	auto &week = player.data<SignInWeek>();
	for(ClaimedGifts *claimed : {&gifts.days, &gifts.levels, &gifts.firstDays})
		archive(claimed->usual, claimed->forVip);
	archive(gifts.vipLevels, gifts.lastLoginDay, gifts.loginDays, gifts.codeUsed, week.monday, week.days, week.tools);
});

// Stores whole minutes. With seconds, the file of the roles would change, and be written, every second.
const Kept keptTimeOnline("timeToday", [](Player &player, Archive &archive) {
	// These are the values to store. When stored data is read, the archive replaces them, so `day`
	// can differ from today afterwards.
	int day = the<Days>().dayNumber(), minutes = minutesOnlineToday(player);
	archive(day, minutes);
	TodaysGifts outdated;
	// Claims from another day still have to pass through the archive, but they go into an object
	// that is thrown away, so today starts without claims.
	TodaysGifts &today = day == the<Days>().dayNumber() ? player.dailyData<TodaysGifts>() : outdated;
	archive(today.minutes.usual);
	// Once `onlineSince` is set it already includes the earlier minutes.
	if(!today.onlineSince)
		today.earlierMinutes = minutes;
});

const Feature welfare([](GameServer &server) {
	server.callOnPlayerTick(updateTimeOnline);
	// The time offline has to be skipped before the badges are counted, because these include the
	// gifts for time online.
	server.callOnPlayerEntered(skipTimeOffline);
	server.callOnPlayerEntered(sendBadgeCounts);

	server.answer<RequestWelfareGifts>(
		[](Player &player, const RequestWelfareGifts &) { return makeWelfareInfo(player); });
	server.answer<ClaimOnlineGift>(claimOnlineGift);
	server.answer<ClaimLevelGift>(claimLevelGift);
	server.answer<ClaimLoginGift>(
		[](Player &player, const ClaimLoginGift &request) { return claimLoginGift(player, request.day); });
	server.answer<ClaimAllLoginGifts>(claimAllLoginGifts);
	server.answer<RequestSevenDayOffer>(makeSevenDayOffer);
	server.answer<ClaimSevenDayGift>(claimSevenDayGift);

	server.answer<RequestVipState>(makeVipState);
	server.answer<ClaimVipGift>(claimVipGift);
	server.answer<RedeemGiftCode>(redeemGiftCode);

	server.answer<RequestWeeklySignIns>(makeSignInState);
	server.answer<SignInToday>(signInToday);
	server.answer<SignInMissedDay>(signInMissedDay);
});
}

// Builds the same overview that the client can request and counts what can be claimed in it, so
// badges and lists agree. Like every use of updateAndGetGifts(), this also counts today's login.
void sendBadgeCounts(Player &player)
{
	const auto welfare = makeWelfareInfo(player);
	const int onlineGifts = std::ranges::count(welfare.online_rewards, CLAIMABLE, &DATA_ONLINE_REWARD::state);
	player.push(ClaimableRewardCounts{.online_reward_num = uint8_t(onlineGifts),
									  .login_reward_num = int16_t(countClaimable(welfare.login_rewards)),
									  .login_draw_num = int16_t(remainingPrizeDraws(player)),
									  .level_reward_num = int16_t(countClaimable(welfare.level_rewards)),
									  .vip_reward_num = uint8_t(countClaimableVipGifts(player)),
									  .target_reward_num = int16_t(countClaimableTargets(player)),
									  .free_draw_breeze_box_num = uint8_t(availableFreeBreezeDraws(player)),
									  .free_draw_golden_box_num = uint8_t(availableFreeGoldenDraws(player)),
									  .off_act_num = int16_t(countClaimableActivities(player)),
									  .sign_in_num = !currentWeek(player).days[weekday() - 1]});
}

// Today counts as well, even if nothing has asked for the gifts yet.
int countLoginDays(Player &player)
{
	return updateAndGetGifts(player).loginDays;
}
