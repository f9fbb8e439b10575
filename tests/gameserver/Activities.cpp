#include "gameserver/Activities.h"
#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "core/Texts.h"
#include "gameserver/Bag.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/NewDay.h"
#include "gameserver/Offers.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"
#include "gameserver/RiverLamps.h"
#include "gameserver/Welfare.h"
#include <set>

namespace {
enum Refusal : uint8_t { NONE, NOT_REACHED, CLAIMED, OVER = 5 };
enum TradeRefusal : uint8_t { NO_OLD_GOODS = 1, TRADE_OVER };
enum RestRefusal : uint8_t { REST_TOO_DEAR = 1, NO_REST, REST_OVER };
enum FundRefusal : uint8_t { NO_GOLD = 1, NO_VIP, FUND_OVER, BOUGHT = 5 };
// The ranking of the finger guess event shows wins. A bot has one win for this many points.
constexpr int POINTS_PER_WIN = 600;
constexpr int FUND_PRICE = 1000, FUND_VIP = 2;

// A player's progress in an event. Daily events only keep the progress of the current day.
struct EventProgress {
	std::pair<int, int> period; // suite id of the event; for daily events also the day, else 0
	std::map<int, int> counts; // by type; the key is 0 for events without types
	std::set<std::pair<int, int>> claimed; // type and level of the claimed steps
	bool rankRewardSent = false;
};
struct PlayerActivities {
	std::map<int, EventProgress> progressByEvent;
	// The calendar's version() and the day when the client last received the open events.
	std::pair<int, int> reportedState;
	bool hasFund = false;
	std::map<int, double> cooldownEnds; // on the wall clock, by ActivityKind
};

DATA_TIME_ITEM readTime(const std::vector<int> &numbers, size_t offset)
{
	if(numbers.size() < offset + 6)
		return {};
	return {.year = int16_t(numbers[offset]),
			.month = uint8_t(numbers[offset + 1]),
			.day = uint8_t(numbers[offset + 2]),
			.hour = uint8_t(numbers[offset + 3]),
			.minute = uint8_t(numbers[offset + 4]),
			.sec = uint8_t(numbers[offset + 5])};
}

int pageKindOf(const ActivityInstanceRow &row)
{
	const auto *activityTemplate = table<ActivityCfg>().getTemplatesByID(row.act_template_id);
	return activityTemplate ? activityTemplate->act_type : 0;
}

// Whether the players' progress continues when the event opens again.
bool keepsProgress(int eventId)
{
	return table<ActivityCfg>().getActivityInstances().at(eventId).param1 < 0;
}

EventProgress &currentProgress(Player &player, const ActivityCalendar::Event &event)
{
	using enum ActivityKind::Value;
	constexpr int DAILY[] = {dailyTasks, todaysRecharge, todaysSpending, todaysDraws, todaysMerchant, todaysGlow};
	const bool daily = std::ranges::count(DAILY, event.row->act_template_id) > 0;
	EventProgress &progress = player.data<PlayerActivities>().progressByEvent[event.row->id];
	const bool continues = keepsProgress(event.row->id) && progress.period.first;
	const std::pair since{continues ? progress.period.first : event.suite->id, daily ? the<Days>().dayNumber() : 0};
	if(progress.period != since)
		progress = {since};
	return progress;
}

int eventScore(Player &player, const ActivityCalendar::Event &event, int type = 0)
{
	auto &counts = currentProgress(player, event).counts;
	switch(event.row->act_template_id) {
	case ActivityKind::powerSteps: return player.role.ba.power;
	case ActivityKind::levelSteps:
	case ActivityKind::fund: return player.role.ga.lv;
	case ActivityKind::guildLevels: return Guild::of(player) ? Guild::of(player)->level : 0;
	case ActivityKind::loginDays:
	case ActivityKind::mergedLoginDays: counts[the<Days>().dayNumber()] = 1; return counts.size();
	default: return counts[type];
	}
}

// The values of events with several counters, in the order that their page expects.
std::vector<int> eventCounters(Player &player, const ActivityCalendar::Event &event)
{
	const auto steps = parseActivitySteps(*event.row, player.role.ga.career);
	std::map<int, int> rows; // number of steps by type
	for(auto &step : steps)
		rows[step.type]++;
	if(pageKindOf(*event.row) == PageKind::draws)
		return {eventScore(player, event, 1), eventScore(player, event, 2), rows[1]};
	std::vector<int> pairs;
	for(auto &[type, count] : rows)
		pairs.insert(pairs.end(), {type, eventScore(player, event, type)});
	return pairs;
}

bool showsSteps(const ActivityInstanceRow &row)
{
	const int page = pageKindOf(row), kind = row.act_template_id;
	return page == PageKind::progress || page == PageKind::draws || page == PageKind::composing ||
		   kind == ActivityKind::fund || kind == ActivityKind::firstRecharge ||
		   kind == ActivityKind::mergedFirstRecharge || kind == ActivityKind::oneYuan;
}

// A ranking with only bots, the best first. Scores in the box hunt and in the lamp event are low.
std::vector<DATA_ACT_RANK> makeBotRanking(Player &player, int kind)
{
	// For events with low scores: the first bot has BEST points, and each further bot has WORSE points less.
	constexpr int BEST = 23, WORSE = 2;
	const bool few = kind == ActivityKind::boxHunt || kind == ActivityKind::riverLamps;
	std::vector<DATA_ACT_RANK> ranks;
	for(auto &bot : bots(player.server)) {
		const auto &role = bot->role.ga;
		ranks.push_back({.player_id = bot->id,
						 .player_name = role.name,
						 .player_career = role.career,
						 .player_lv = role.lv,
						 .point = role.lv * 120});
	}
	std::ranges::sort(ranks, std::greater(), &DATA_ACT_RANK::point);
	for(size_t i = 0; few && i < ranks.size(); i++)
		ranks[i].point = std::max<int>(1, BEST - i * WORSE);
	return ranks;
}

int storedPoints(Player &player, int event, int suite)
{
	auto &progressByEvent = player.data<PlayerActivities>().progressByEvent;
	const auto it = progressByEvent.find(event);
	return it != progressByEvent.end() && (keepsProgress(event) || it->second.period.first == suite)
			   ? it->second.counts[0]
			   : 0;
}

// Inserts all players into the ranking and numbers the places. Returns the place of `player`, 0 for none.
int addPlayersToRanking(Player &player, int event, int suite, int score, std::vector<DATA_ACT_RANK> &ranks)
{
	for(auto &competitor : humanPlayers(player.server)) {
		const int points = competitor.get() == &player ? score : storedPoints(*competitor, event, suite);
		const auto &role = competitor->role.ga;
		if(points > 0)
			ranks.insert(std::ranges::find_if(ranks, [=](auto &other) { return other.point <= points; }),
						 {.player_id = competitor->id,
						  .player_name = role.name,
						  .player_career = role.career,
						  .player_lv = role.lv,
						  .point = points});
	}
	for(size_t i = 0; i < ranks.size(); i++)
		ranks[i].rank = i + 1;
	const auto own = std::ranges::find(ranks, player.id, &DATA_ACT_RANK::player_id);
	return own == ranks.end() ? 0 : own->rank;
}

// The ranking of the box hunt, with the player's score, cooldown and place.
void addBoxHuntState(Player &player, DATA_ACT_INFO &record)
{
	record.act_rank_infos = makeBotRanking(player, ActivityKind::boxHunt);
	const int score = record.value.front(),
			  place = addPlayersToRanking(player, record.act_ins_id, record.act_suite_id, score, record.act_rank_infos);
	record.value = {score, int(std::ceil(remainingActivityCooldown(player, ActivityKind::boxHunt))), place};
}

DATA_ACT_INFO makeEventInfo(Player &player, const ActivityCalendar::Event &event)
{
	const auto &row = *event.row;
	auto &activities = player.data<PlayerActivities>();
	const int score = eventScore(player, event);
	DATA_ACT_INFO record{.act_suite_id = event.suite->id,
						 .act_ins_id = int16_t(row.id),
						 .act_temp_id = int16_t(row.act_template_id),
						 .value = {score},
						 .day_flag = row.param1,
						 .start_time = readTime(event.suite->open_time, 0),
						 .end_time = readTime(event.suite->open_time, 6)};
	if(row.act_template_id == ActivityKind::fund)
		record.value = {286 + activities.hasFund, activities.hasFund};
	if(pageKindOf(row) == PageKind::draws || pageKindOf(row) == PageKind::composing)
		record.value = eventCounters(player, event);
	if(pageKindOf(row) == PageKind::ranking)
		addPlayersToRanking(player, row.id, event.suite->id, score,
							record.act_rank_infos = makeBotRanking(player, row.act_template_id));
	if(row.act_template_id == ActivityKind::boxHunt)
		addBoxHuntState(player, record);
	if(row.act_template_id == ActivityKind::riverLamps)
		addRiverLampState(player, record);
	if(row.act_template_id == ActivityKind::fingerGuess)
		addFingerGuessState(player, record);
	if(!showsSteps(row))
		return record;
	for(auto &step : parseActivitySteps(row, player.role.ga.career)) {
		const bool reached = eventScore(player, event, step.type) >= step.level &&
							 (row.act_template_id != ActivityKind::fund || activities.hasFund);
		const bool claimed = currentProgress(player, event).claimed.contains({step.type, step.level});
		record.act_reward_infos.push_back({.type = step.type,
										   .level = step.level,
										   .rewards = step.rewards,
										   .reward_state = uint8_t(claimed ? 2 : reached),
										   .limit = -1,
										   .already_num = claimed});
		record.exist_untakereward |= reached && !claimed;
	}
	return record;
}

// The event that the request refers to, if it is open.
template <class Asked> std::optional<ActivityCalendar::Event> findRequestedEvent(const Asked &asked)
{
	for(auto &event : the<ActivityCalendar>().openEvents())
		if(event.suite->id == asked.act_suite_id && event.row->id == asked.act_ins_id)
			return event;
	return {};
}

template <class Asked> std::optional<DATA_ACT_INFO> makeRequestedEventInfo(Player &player, const Asked &asked)
{
	const auto event = findRequestedEvent(asked);
	return event ? std::optional(makeEventInfo(player, *event)) : std::nullopt;
}

template <class Reply, class Asked> Reply claimStepReward(Player &player, const Asked &asked, std::optional<int> type)
{
	Reply reply{.act_suite_id = asked.act_suite_id,
				.act_ins_id = asked.act_ins_id,
				.act_temp_id = asked.act_temp_id,
				.level = asked.level,
				.ret = OVER};
	const auto record = makeRequestedEventInfo(player, asked);
	if(!record)
		return reply;
	reply.ret = NOT_REACHED;
	for(auto &tier : record->act_reward_infos) {
		if(tier.level != asked.level || type.value_or(tier.type) != tier.type)
			continue;
		if(tier.reward_state != 1) {
			reply.ret = tier.reward_state == 2 ? CLAIMED : NOT_REACHED;
			return reply;
		}
		reply.ret = NONE;
		reply.rewards = tier.rewards;
		currentProgress(player, *findRequestedEvent(asked)).claimed.insert({tier.type, tier.level});
		giveRewards(player, tier.rewards);
		sendBadgeCounts(player);
		sendSmallGiftOffers(player);
		break;
	}
	reply.has_remain_reward = makeRequestedEventInfo(player, asked)->exist_untakereward;
	return reply;
}

// Rewards by rank: the level of each step is the last rank that gets its rewards. Two events, the halberd and the
// finger guess, use steps for something else, and their rankings have no rewards.
std::vector<DATA_RANK_REWARDS_CONF> eventRankRewards(Player &player, const ActivityInstanceRow &row)
{
	if(row.act_template_id == ActivityKind::halberd || row.act_template_id == ActivityKind::fingerGuess)
		return {};
	// The steps of the river lamps event aren't ranks either. Its ranking has the same rewards as that of the box hunt.
	if(row.act_template_id == ActivityKind::riverLamps)
		for(auto &[id, other] : table<ActivityCfg>().getActivityInstances())
			if(other.act_template_id == ActivityKind::boxHunt)
				return eventRankRewards(player, other);
	std::vector<DATA_RANK_REWARDS_CONF> tiers;
	int first = 1;
	for(auto &step : parseActivitySteps(row, player.role.ga.career))
		tiers.push_back({std::exchange(first, step.level + 1), step.level, step.rewards});
	return tiers;
}

// Sends the rewards for the player's places in rankings that have ended.
void mailRankRewards(Player &player)
{
	using enum ActivityKind::Value;
	constexpr int RANKED[] = {drawRanks,	  rechargeRanks, boxHunt,			riverLamps,
							  mountsAndDraws, mounts,		 rechargeRanksOfAll};
	const auto open = the<ActivityCalendar>().openEvents();
	for(auto &[event, deeds] : player.data<PlayerActivities>().progressByEvent) {
		const ActivityInstanceRow &row = table<ActivityCfg>().getActivityInstances().at(event);
		const bool isStillOpen = std::ranges::any_of(
			open, [&](auto &it) { return it.row->id == row.id && it.suite->id == deeds.period.first; });
		if(isStillOpen || !std::ranges::count(RANKED, row.act_template_id) || std::exchange(deeds.rankRewardSent, true))
			continue;
		auto ranks = makeBotRanking(player, row.act_template_id);
		const int place = addPlayersToRanking(player, event, deeds.period.first, deeds.counts[0], ranks);
		for(auto &tier : eventRankRewards(player, row))
			if(tier.start_rank <= place && place <= tier.end_rank)
				putIntoMailBox(player, {.sender_name = "system",
										.title = table<ActivityCfg>().getTemplatesByID(row.act_template_id)->title,
										.content = fillPlaceholders("榜上第%d名。名字留在榜上，这些您带走。", {place}),
										.attachment = tier.rewards});
	}
}

int cooldownPrice(Player &player, int kind)
{
	constexpr double LAMPS = 200.0 / (6 * 3600), BOXES = 1.0 / 60; // gold per second
	return std::ceil(remainingActivityCooldown(player, kind) * (kind == ActivityKind::riverLamps ? LAMPS : BOXES));
}

OldGoodsTraded tradeOldGoods(Player &player)
{
	OldGoodsTraded reply;
	if(const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::oldGoods))
		for(auto &step : parseActivitySteps(*event->row, player.role.ga.career)) {
			const int num = player.data<Bag>().count(step.level);
			if(!num)
				continue;
			takeFromBag(player, step.level, num);
			reply.del_rewards.push_back({RewardType::eGoods, num, step.level});
			for(auto gain : step.rewards) {
				gain.num *= num;
				mergeRewards(reply.add_rewards, {gain});
			}
		}
	else
		return {.ret = TRADE_OVER};
	giveRewards(player, reply.add_rewards);
	reply.ret = reply.add_rewards.empty() ? NO_OLD_GOODS : 0;
	return reply;
}

FundBought buyFund(Player &player, const BuyFund &asked)
{
	auto &activities = player.data<PlayerActivities>();
	if(!makeRequestedEventInfo(player, asked))
		return {.ret = FUND_OVER};
	if(activities.hasFund)
		return {.ret = BOUGHT};
	if(player.role.ga.vip < FUND_VIP)
		return {.ret = NO_VIP};
	if(!pay(player, RewardType::eGold, FUND_PRICE))
		return {.ret = NO_GOLD};
	activities.hasFund = true;
	return {.act_info = *makeRequestedEventInfo(player, asked)};
}

void sendOpenEvents(Player &player)
{
	const auto open = [](int kind) { return uint8_t(the<ActivityCalendar>().findOpenEvent(kind) != nullptr); };
	player.push(SmallRechargeOpen{open(ActivityKind::smallRecharges)});
	player.push(LimitedSaleOpen{open(ActivityKind::limitedSale)});
	player.push(DoubleSevenOpen{open(ActivityKind::magpieBridge)});
	player.push(FingerGuessOpen{open(ActivityKind::fingerGuess)});
	sendHalberdState(player);
	sendWishingPoolState(player);
	sendRouletteState(player);
	sendSmallGiftOffers(player);
}

const Kept scores("events", [](Player &player, Archive &archive) {
	auto &activities = player.data<PlayerActivities>();
	archive(activities.hasFund, activities.cooldownEnds);
	archive.serializeKeys(activities.progressByEvent);
	for(auto &[event, progress] : activities.progressByEvent)
		archive(progress.period, progress.counts, progress.claimed, progress.rankRewardSent);
	// Forget events that have been removed from the tables since the last run.
	const auto &known = table<ActivityCfg>().getActivityInstances();
	std::erase_if(activities.progressByEvent, [&](auto &entry) { return !known.contains(entry.first); });
});

const Feature activities([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		auto &reported = player.data<PlayerActivities>().reportedState;
		if(const std::pair now(the<ActivityCalendar>().version(), the<Days>().dayNumber());
		   std::exchange(reported, now) != now) {
			sendOpenEvents(player);
			mailRankRewards(player);
		}
	});
	server.callOnPlayerEntered([](Player &player) { player.data<PlayerActivities>().reportedState = {}; });
	server.answer<RequestStandingOffers>([](Player &, const RequestStandingOffers &) {
		StandingOffers standing;
		for(auto &[id, row] : table<ActivityCfg>().getActivities())
			standing.activity_id.push_back(id);
		return standing;
	});
	answerAndUpdateDaily<RequestActivities>(server, [](Player &player) {
		ActivityList list;
		for(auto &event : the<ActivityCalendar>().openEvents())
			list.act_infos.push_back(makeEventInfo(player, event));
		return list;
	});
	server.answer<ClaimActivityReward>([](Player &player, const ClaimActivityReward &asked) {
		return claimStepReward<ActivityRewardClaimed>(player, asked, {});
	});
	server.answer<ClaimTypedActivityReward>([](Player &player, const ClaimTypedActivityReward &asked) {
		auto reply = claimStepReward<TypedActivityRewardClaimed>(player, asked, asked.type);
		reply.type = asked.type;
		return reply;
	});
	server.answer<BuyFund>(buyFund);
	server.answer<EndActivityRest>([](Player &player, const EndActivityRest &asked) {
		ActivityRestEnded reply{0, asked.act_suite_id, asked.act_ins_id, asked.act_temp_id};
		const int price = cooldownPrice(player, asked.act_temp_id);
		if(!makeRequestedEventInfo(player, asked))
			reply.ret = REST_OVER;
		else if(!price)
			reply.ret = NO_REST;
		else if(!pay(player, RewardType::eGold, price))
			reply.ret = REST_TOO_DEAR;
		else
			startActivityCooldown(player, asked.act_temp_id, 0);
		return reply;
	});
	server.answer<TradeOldGoods>([](Player &player, const TradeOldGoods &) { return tradeOldGoods(player); });
	server.answer<RequestActivityDrops>(
		[](Player &, const RequestActivityDrops &) { return ActivityDrops{lampsDroppedInBarriers()}; });
	server.answer<RequestActivityRank>([](Player &player, const RequestActivityRank &asked) {
		ActivityRank ranking{.act_rank_infos = makeBotRanking(player, asked.act_temp_id)};
		if(const auto event = findRequestedEvent(asked)) {
			ranking.my_point = eventScore(player, *event);
			ranking.rank_rewards_conf = eventRankRewards(player, *event->row);
			if(event->row->act_template_id == ActivityKind::fingerGuess)
				for(auto &other : ranking.act_rank_infos)
					other.point /= POINTS_PER_WIN;
		}
		ranking.my_rank =
			addPlayersToRanking(player, asked.act_ins_id, asked.act_suite_id, ranking.my_point, ranking.act_rank_infos);
		return ranking;
	});
	server.answer<RequestActivityRankRewards>([](Player &player, const RequestActivityRankRewards &asked) {
		ActivityRankRewards table;
		for(auto &event : the<ActivityCalendar>().openEvents())
			if(event.row->id == asked.act_ins_id)
				table.rank_rewards_conf = eventRankRewards(player, *event.row);
		return table;
	});
});
}

std::vector<ActivityCalendar::Event> ActivityCalendar::openEvents() const
{
	std::vector<Event> found;
	std::set<int> known;
	const auto &cfg = table<ActivityCfg>();
	for(auto &[id, suite] : cfg.getActivitySuites())
		if(allOpen || suite.isOpen(the<Days>().date()))
			for(const int event : suite.act_list)
				if(const auto it = cfg.getActivityInstances().find(event);
				   it != cfg.getActivityInstances().end() && known.insert(event).second)
					found.push_back({&suite, &it->second});
	std::ranges::stable_sort(found, std::greater(), [](auto &it) { return it.row->is_hot; });
	return found;
}

const ActivityCalendar::Event *ActivityCalendar::findOpenEvent(int kind)
{
	version();
	const auto it = std::ranges::find(currentEvents, kind, [](auto &event) { return event.row->act_template_id; });
	return it == currentEvents.end() ? nullptr : &*it;
}

int ActivityCalendar::version()
{
	const std::tm date = the<Days>().date();
	if(const int at = (date.tm_yday * 24 + date.tm_hour) * 60 + date.tm_min + allOpen * 1000000;
	   std::exchange(checkedMinute, at) != at) {
		auto others = openEvents();
		if(!std::ranges::equal(currentEvents, others, {}, &Event::row, &Event::row))
			versionNumber++;
		currentEvents = std::move(others);
	}
	return versionNumber;
}

std::vector<ActivityStep> parseActivitySteps(const ActivityInstanceRow &row, int career)
{
	std::vector<ActivityStep> steps;
	for(auto &part : split(row.param2, "#")) {
		const size_t colon = part.find(':');
		const auto asks = parseIntegers(part.substr(0, colon));
		if(asks.empty() || colon == std::string::npos)
			continue;
		steps.push_back({.type = asks.size() > 1 ? asks[0] : 0,
						 .level = asks.back(),
						 .rewards = rewardsForCareer(parseRewards(part.substr(colon + 1)), career)});
	}
	return steps;
}

std::optional<DATA_ACT_INFO> makeActivityInfo(Player &player, int kind)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	return event ? std::optional(makeEventInfo(player, *event)) : std::nullopt;
}

int countClaimableActivities(Player &player)
{
	return std::ranges::count_if(the<ActivityCalendar>().openEvents(),
								 [&](auto &event) { return makeEventInfo(player, event).exist_untakereward == 1; });
}

void countActivityProgress(Player &player, int kind, int count, int type)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	if(!event)
		return;
	EventProgress &progress = currentProgress(player, *event);
	const int total = progress.counts[type] += count;
	const auto steps = parseActivitySteps(*event->row, player.role.ga.career);
	const auto reached = [&](auto &it) { return it.type == type && it.level > total - count && it.level <= total; };
	constexpr int BY_MAIL[] = {ActivityKind::firstRecharge, ActivityKind::mergedFirstRecharge};
	const bool byMail = std::ranges::count(BY_MAIL, kind) > 0;
	// Only daily tasks and first recharges give their rewards automatically. In other events, players claim them.
	if(!byMail && kind != ActivityKind::dailyTasks) {
		if(std::ranges::any_of(steps, reached))
			sendBadgeCounts(player);
		return;
	}
	const ActivityTemplateRow &about = *table<ActivityCfg>().getTemplatesByID(kind);
	for(auto &step : steps) {
		if(total < step.level || !progress.claimed.insert({step.type, step.level}).second)
			continue;
		if(byMail)
			putIntoMailBox(
				player,
				{.sender_name = "system", .title = about.title, .content = about.desc, .attachment = step.rewards});
		else
			giveRewards(player, step.rewards);
	}
}

void startActivityCooldown(Player &player, int kind, double seconds)
{
	player.data<PlayerActivities>().cooldownEnds[kind] = the<WallClock>().now() + seconds;
}

double remainingActivityCooldown(Player &player, int kind)
{
	return std::max(0.0, player.data<PlayerActivities>().cooldownEnds[kind] - the<WallClock>().now());
}

void recordBestActivityResult(Player &player, int kind, int result)
{
	if(const auto *event = the<ActivityCalendar>().findOpenEvent(kind)) {
		int &best = currentProgress(player, *event).counts[0];
		best = std::max(best, result);
	}
}

std::vector<int> lampsDroppedInBarriers()
{
	constexpr int LAMPS[] = {91410001, 91410002, 91410003}, MAGPIE_LAMP = 91410004;
	std::vector<int> found;
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps))
		found.assign(std::begin(LAMPS), std::end(LAMPS));
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge))
		found.push_back(MAGPIE_LAMP);
	return found;
}
