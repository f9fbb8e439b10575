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
// The time that a player's progress belongs to.
struct EventPeriod {
	int suiteId = 0;
	int day = 0; // only for daily events, else 0

	bool operator==(const EventPeriod &) const = default;
};
// A player's progress in an event. It starts anew in the next period.
struct EventProgress {
	EventPeriod period;
	std::map<int, int> counts; // by type, 0 for events without types; by day for events that count login days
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

enum StepState : uint8_t { STEP_NOT_REACHED, STEP_CLAIMABLE, STEP_CLAIMED };

StepState stepState(bool isReached, bool isClaimed)
{
	if(isClaimed)
		return STEP_CLAIMED;
	return isReached ? STEP_CLAIMABLE : STEP_NOT_REACHED;
}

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

// ---------------------------------------------------------------- a player's progress

// Whether the players' progress continues when the event opens again.
bool keepsProgress(int eventId)
{
	return table<ActivityCfg>().getActivityInstances().at(eventId).param1 < 0;
}

bool isDailyEvent(int kind)
{
	using enum ActivityKind::Value;
	constexpr int DAILY[] = {dailyTasks, todaysRecharge, todaysSpending, todaysDraws, todaysMerchant, todaysGlow};
	return std::ranges::count(DAILY, kind) > 0;
}

void mailRankRewards(GameServer &server, const ActivityInstanceRow &row, int suiteId);

EventProgress &currentProgress(Player &player, const ActivityCalendar::Event &event)
{
	EventProgress &progress = player.data<PlayerActivities>().progressByEvent[event.row->id];

	EventPeriod period{.suiteId = event.suite->id};
	if(keepsProgress(event.row->id) && progress.period.suiteId)
		period.suiteId = progress.period.suiteId;
	if(isDailyEvent(event.row->act_template_id))
		period.day = the<Days>().dayNumber();

	if(progress.period != period) {
		mailRankRewards(player.server, *event.row, progress.period.suiteId); // nobody may have played since then
		progress = {.period = period};
	}
	return progress;
}

int eventScore(Player &player, const ActivityCalendar::Event &event, int type = 0)
{
	auto &counts = currentProgress(player, event).counts;
	switch(event.row->act_template_id) {
	case ActivityKind::powerSteps: return player.role.ba.power;
	case ActivityKind::levelSteps:
	case ActivityKind::fund: return player.role.ga.lv;
	case ActivityKind::guildLevels: {
		const auto guild = Guild::of(player);
		return guild ? guild->level : 0;
	}
	case ActivityKind::loginDays:
	case ActivityKind::mergedLoginDays: counts[the<Days>().dayNumber()] = 1; return counts.size();
	default: return counts[type];
	}
}

// The values of events with several counters, in the order that their page expects.
std::vector<int> eventCounters(Player &player, const ActivityCalendar::Event &event)
{
	std::map<int, int> stepCounts; // by type
	for(auto &step : parseActivitySteps(*event.row, player.role.ga.career))
		stepCounts[step.type]++;

	if(pageKindOf(*event.row) == PageKind::draws)
		return {eventScore(player, event, 1), eventScore(player, event, 2), stepCounts[1]};

	std::vector<int> typesAndScores;
	for(auto &[type, stepCount] : stepCounts) {
		typesAndScores.push_back(type);
		typesAndScores.push_back(eventScore(player, event, type));
	}
	return typesAndScores;
}

// ---------------------------------------------------------------- rankings

// A ranking with only bots, the best first. Scores in the box hunt and in the lamp event are low.
std::vector<DATA_ACT_RANK> makeBotRanking(Player &player, int kind)
{
	constexpr int POINTS_PER_LEVEL = 120;
	constexpr int BEST_LOW_SCORE = 23, LOW_SCORE_STEP = 2; // each further bot has this many points less

	std::vector<DATA_ACT_RANK> ranks;
	for(auto &bot : bots(player.server)) {
		const auto &role = bot->role.ga;
		ranks.push_back({.player_id = bot->id,
						 .player_name = role.name,
						 .player_career = role.career,
						 .player_lv = role.lv,
						 .point = role.lv * POINTS_PER_LEVEL});
	}
	std::ranges::sort(ranks, std::greater(), &DATA_ACT_RANK::point);

	if(kind == ActivityKind::boxHunt || kind == ActivityKind::riverLamps)
		for(int i = 0; i < std::ssize(ranks); i++)
			ranks[i].point = std::max(1, BEST_LOW_SCORE - i * LOW_SCORE_STEP);
	return ranks;
}

// The points of a player in an event that may be over. 0 if the player didn't take part.
int storedPoints(Player &player, int eventId, int suiteId)
{
	auto &progressByEvent = player.data<PlayerActivities>().progressByEvent;
	const auto it = progressByEvent.find(eventId);
	if(it == progressByEvent.end())
		return 0;

	EventProgress &progress = it->second;
	const bool isFromThisSuite = keepsProgress(eventId) || progress.period.suiteId == suiteId;
	return isFromThisSuite ? progress.counts[0] : 0;
}

// Inserts all players into the ranking and numbers the places. Returns the place of `player`, 0 for none.
int addPlayersToRanking(Player &player, int eventId, int suiteId, int score, std::vector<DATA_ACT_RANK> &ranks)
{
	for(auto &competitor : humanPlayers(player.server)) {
		const int points = competitor.get() == &player ? score : storedPoints(*competitor, eventId, suiteId);
		if(points <= 0)
			continue;
		const auto &role = competitor->role.ga;
		const auto firstNotBetter = std::ranges::find_if(ranks, [=](auto &rank) { return rank.point <= points; });
		ranks.insert(firstNotBetter, {.player_id = competitor->id,
									  .player_name = role.name,
									  .player_career = role.career,
									  .player_lv = role.lv,
									  .point = points});
	}

	for(size_t i = 0; i < ranks.size(); i++)
		ranks[i].rank = i + 1;

	const auto ownRank = std::ranges::find(ranks, player.id, &DATA_ACT_RANK::player_id);
	return ownRank == ranks.end() ? 0 : ownRank->rank;
}

// Rewards by rank: the level of each step is the last rank that gets its rewards. Two events, the halberd and the
// finger guess, use steps for something else, and their rankings have no rewards.
std::vector<DATA_RANK_REWARDS_CONF> eventRankRewards(Player &player, const ActivityInstanceRow &row)
{
	if(row.act_template_id == ActivityKind::halberd || row.act_template_id == ActivityKind::fingerGuess)
		return {};

	// The steps of the river lamps event aren't ranks either. Its ranking has the same rewards as that of the box hunt.
	if(row.act_template_id == ActivityKind::riverLamps)
		for(auto &[id, otherRow] : table<ActivityCfg>().getActivityInstances())
			if(otherRow.act_template_id == ActivityKind::boxHunt)
				return eventRankRewards(player, otherRow);

	std::vector<DATA_RANK_REWARDS_CONF> tiers;
	int firstRank = 1;
	for(auto &step : parseActivitySteps(row, player.role.ga.career)) {
		tiers.push_back({firstRank, step.level, step.rewards});
		firstRank = step.level + 1;
	}
	return tiers;
}

bool hasRankRewards(int kind)
{
	using enum ActivityKind::Value;
	constexpr int RANKED[] = {drawRanks,	  rechargeRanks, boxHunt,			riverLamps,
							  mountsAndDraws, mounts,		 rechargeRanksOfAll};
	return std::ranges::count(RANKED, kind) > 0;
}

void mailRankReward(Player &player, const ActivityInstanceRow &row, int place)
{
	for(auto &tier : eventRankRewards(player, row))
		if(tier.start_rank <= place && place <= tier.end_rank)
			putIntoMailBox(player, {.sender_name = "system",
									.title = table<ActivityCfg>().getTemplatesByID(row.act_template_id)->title,
									.content = fillPlaceholders("榜上第%d名。名字留在榜上，这些您带走。", {place}),
									.attachment = tier.rewards});
}

// Sends the rewards of a ranking that has ended to all its players at once, because their points are forgotten when
// the event opens again.
void mailRankRewards(GameServer &server, const ActivityInstanceRow &row, int suiteId)
{
	if(!hasRankRewards(row.act_template_id))
		return;
	for(auto &player : humanPlayers(server)) {
		auto &progressByEvent = player->data<PlayerActivities>().progressByEvent;
		const auto progress = progressByEvent.find(row.id);
		const bool hasTakenPart = progress != progressByEvent.end() && progress->second.period.suiteId == suiteId;
		if(!hasTakenPart || progress->second.rankRewardSent)
			continue;
		progress->second.rankRewardSent = true;

		auto ranks = makeBotRanking(*player, row.act_template_id);
		const int points = progress->second.counts[0];
		mailRankReward(*player, row, addPlayersToRanking(*player, row.id, suiteId, points, ranks));
	}
}

void mailRewardsOfEndedRankings(Player &player)
{
	const auto openEvents = the<ActivityCalendar>().openEvents();
	for(auto &[eventId, progress] : player.data<PlayerActivities>().progressByEvent) {
		const bool isStillOpen = std::ranges::any_of(openEvents, [&](auto &event) {
			return event.row->id == eventId && event.suite->id == progress.period.suiteId;
		});
		if(!isStillOpen)
			mailRankRewards(player.server, table<ActivityCfg>().getActivityInstances().at(eventId),
							progress.period.suiteId);
	}
}

// ---------------------------------------------------------------- what the client shows of an event

bool showsSteps(const ActivityInstanceRow &row)
{
	const int page = pageKindOf(row), kind = row.act_template_id;
	return page == PageKind::progress || page == PageKind::draws || page == PageKind::composing ||
		   kind == ActivityKind::fund || kind == ActivityKind::firstRecharge ||
		   kind == ActivityKind::mergedFirstRecharge || kind == ActivityKind::oneYuan;
}

// The ranking of the box hunt, with the player's score, cooldown and place.
void addBoxHuntState(Player &player, DATA_ACT_INFO &info)
{
	info.act_rank_infos = makeBotRanking(player, ActivityKind::boxHunt);
	const int score = info.value.front();
	const int place = addPlayersToRanking(player, info.act_ins_id, info.act_suite_id, score, info.act_rank_infos);
	const int cooldown = std::ceil(remainingActivityCooldown(player, ActivityKind::boxHunt));
	info.value = {score, cooldown, place};
}

// Fills in `value` and the ranking. Their meaning depends on the kind of event.
void addEventValues(Player &player, const ActivityCalendar::Event &event, DATA_ACT_INFO &info)
{
	const int kind = event.row->act_template_id, page = pageKindOf(*event.row);
	const int score = eventScore(player, event);
	info.value = {score};

	if(kind == ActivityKind::fund) {
		constexpr int EARLIER_BUYERS = 286; // invented: the page shows how many players have bought the fund
		const bool hasFund = player.data<PlayerActivities>().hasFund;
		info.value = {EARLIER_BUYERS + hasFund, hasFund};
	}
	if(page == PageKind::draws || page == PageKind::composing)
		info.value = eventCounters(player, event);
	if(page == PageKind::ranking) {
		info.act_rank_infos = makeBotRanking(player, kind);
		addPlayersToRanking(player, event.row->id, event.suite->id, score, info.act_rank_infos);
	}
	if(kind == ActivityKind::boxHunt)
		addBoxHuntState(player, info);
	if(kind == ActivityKind::riverLamps)
		addRiverLampState(player, info);
	if(kind == ActivityKind::fingerGuess)
		addFingerGuessState(player, info);
}

void addEventSteps(Player &player, const ActivityCalendar::Event &event, DATA_ACT_INFO &info)
{
	const bool canClaim = event.row->act_template_id != ActivityKind::fund || player.data<PlayerActivities>().hasFund;
	for(auto &step : parseActivitySteps(*event.row, player.role.ga.career)) {
		const bool isReached = eventScore(player, event, step.type) >= step.level && canClaim;
		const bool isClaimed = currentProgress(player, event).claimed.contains({step.type, step.level});
		const StepState state = stepState(isReached, isClaimed);
		if(state == STEP_CLAIMABLE)
			info.exist_untakereward = 1;
		info.act_reward_infos.push_back({.type = step.type,
										 .level = step.level,
										 .rewards = step.rewards,
										 .reward_state = state,
										 .limit = -1,
										 .already_num = isClaimed});
	}
}

DATA_ACT_INFO makeEventInfo(Player &player, const ActivityCalendar::Event &event)
{
	DATA_ACT_INFO info{.act_suite_id = event.suite->id,
					   .act_ins_id = int16_t(event.row->id),
					   .act_temp_id = int16_t(event.row->act_template_id),
					   .day_flag = event.row->param1,
					   .start_time = readTime(event.suite->open_time, 0),
					   .end_time = readTime(event.suite->open_time, 6)};
	addEventValues(player, event, info);
	if(showsSteps(*event.row))
		addEventSteps(player, event, info);
	return info;
}

// The event that the request refers to, if it is open.
template <class Request> std::optional<ActivityCalendar::Event> findRequestedEvent(const Request &request)
{
	for(auto &event : the<ActivityCalendar>().openEvents())
		if(event.suite->id == request.act_suite_id && event.row->id == request.act_ins_id)
			return event;
	return {};
}

template <class Request> std::optional<DATA_ACT_INFO> makeRequestedEventInfo(Player &player, const Request &request)
{
	const auto event = findRequestedEvent(request);
	return event ? std::optional(makeEventInfo(player, *event)) : std::nullopt;
}

ActivityList listOpenEvents(Player &player)
{
	ActivityList list;
	for(auto &event : the<ActivityCalendar>().openEvents())
		list.act_infos.push_back(makeEventInfo(player, event));
	return list;
}

StandingOffers listStandingOffers(Player &, const RequestStandingOffers &)
{
	StandingOffers offers;
	for(auto &[id, row] : table<ActivityCfg>().getActivities())
		offers.activity_id.push_back(id);
	return offers;
}

ActivityRank showRanking(Player &player, const RequestActivityRank &request)
{
	// The ranking of the finger guess event shows wins. A bot has one win for this many points.
	constexpr int POINTS_PER_WIN = 600;

	ActivityRank reply{.act_rank_infos = makeBotRanking(player, request.act_temp_id)};
	if(const auto event = findRequestedEvent(request)) {
		reply.my_point = eventScore(player, *event);
		reply.rank_rewards_conf = eventRankRewards(player, *event->row);
		if(event->row->act_template_id == ActivityKind::fingerGuess)
			for(auto &rank : reply.act_rank_infos)
				rank.point /= POINTS_PER_WIN;
	}
	reply.my_rank =
		addPlayersToRanking(player, request.act_ins_id, request.act_suite_id, reply.my_point, reply.act_rank_infos);
	return reply;
}

ActivityRankRewards showRankRewards(Player &player, const RequestActivityRankRewards &request)
{
	ActivityRankRewards reply;
	for(auto &event : the<ActivityCalendar>().openEvents())
		if(event.row->id == request.act_ins_id)
			reply.rank_rewards_conf = eventRankRewards(player, *event.row);
	return reply;
}

// ---------------------------------------------------------------- what players do in events

// Without `type`, the reward belongs to the first step of the requested level.
template <class Reply, class Request>
Reply claimStepReward(Player &player, const Request &request, std::optional<int> type)
{
	enum Refusal : uint8_t { NOT_REACHED = 1, ALREADY_CLAIMED, EVENT_CLOSED = 5 };
	Reply reply{.act_suite_id = request.act_suite_id,
				.act_ins_id = request.act_ins_id,
				.act_temp_id = request.act_temp_id,
				.level = request.level};

	const auto info = makeRequestedEventInfo(player, request);
	if(!info) {
		reply.ret = EVENT_CLOSED;
		return reply;
	}

	const auto &steps = info->act_reward_infos;
	const auto step =
		std::ranges::find_if(steps, [&](auto &it) { return it.level == request.level && (!type || it.type == *type); });
	if(step == steps.end()) {
		reply.ret = NOT_REACHED;
		reply.has_remain_reward = info->exist_untakereward;
		return reply;
	}
	if(step->reward_state != STEP_CLAIMABLE) {
		reply.ret = step->reward_state == STEP_CLAIMED ? ALREADY_CLAIMED : NOT_REACHED;
		return reply;
	}

	reply.rewards = step->rewards;
	currentProgress(player, *findRequestedEvent(request)).claimed.insert({step->type, step->level});
	giveRewards(player, step->rewards);
	sendBadgeCounts(player);
	sendSmallGiftOffers(player);
	reply.has_remain_reward = makeRequestedEventInfo(player, request)->exist_untakereward;
	return reply;
}

ActivityRewardClaimed claimReward(Player &player, const ClaimActivityReward &request)
{
	return claimStepReward<ActivityRewardClaimed>(player, request, {});
}

TypedActivityRewardClaimed claimTypedReward(Player &player, const ClaimTypedActivityReward &request)
{
	auto reply = claimStepReward<TypedActivityRewardClaimed>(player, request, request.type);
	reply.type = request.type;
	return reply;
}

FundBought buyFund(Player &player, const BuyFund &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, VIP_LEVEL_TOO_LOW, EVENT_CLOSED, ALREADY_BOUGHT = 5 };
	constexpr int PRICE = 1000, MIN_VIP_LEVEL = 2;

	bool &hasFund = player.data<PlayerActivities>().hasFund;
	if(!makeRequestedEventInfo(player, request))
		return {.ret = EVENT_CLOSED};
	if(hasFund)
		return {.ret = ALREADY_BOUGHT};
	if(player.role.ga.vip < MIN_VIP_LEVEL)
		return {.ret = VIP_LEVEL_TOO_LOW};
	if(!pay(player, RewardType::eGold, PRICE))
		return {.ret = NO_GOLD};
	hasFund = true;
	return {.act_info = *makeRequestedEventInfo(player, request)};
}

int priceToEndCooldown(Player &player, int kind)
{
	constexpr double LAMP_GOLD_PER_SECOND = 200.0 / (6 * 3600), BOX_HUNT_GOLD_PER_SECOND = 1.0 / 60;
	const double goldPerSecond = kind == ActivityKind::riverLamps ? LAMP_GOLD_PER_SECOND : BOX_HUNT_GOLD_PER_SECOND;
	return std::ceil(remainingActivityCooldown(player, kind) * goldPerSecond);
}

ActivityRestEnded endCooldown(Player &player, const EndActivityRest &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_COOLDOWN, EVENT_CLOSED };
	ActivityRestEnded reply{0, request.act_suite_id, request.act_ins_id, request.act_temp_id};
	const int price = priceToEndCooldown(player, request.act_temp_id);
	if(!makeRequestedEventInfo(player, request))
		reply.ret = EVENT_CLOSED;
	else if(price == 0)
		reply.ret = NO_COOLDOWN;
	else if(!pay(player, RewardType::eGold, price))
		reply.ret = NO_GOLD;
	else
		startActivityCooldown(player, request.act_temp_id, 0);
	return reply;
}

// Trades all goods in the bag that the event accepts. The level of each step is the goods id of the old goods.
OldGoodsTraded tradeOldGoods(Player &player, const TradeOldGoods &)
{
	enum Refusal : uint8_t { NO_OLD_GOODS = 1, EVENT_CLOSED };
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::oldGoods);
	if(!event)
		return {.ret = EVENT_CLOSED};

	OldGoodsTraded reply;
	for(auto &step : parseActivitySteps(*event->row, player.role.ga.career)) {
		const int oldGoodsId = step.level, count = player.data<Bag>().count(oldGoodsId);
		if(count == 0)
			continue;
		takeFromBag(player, oldGoodsId, count);
		reply.del_rewards.push_back({RewardType::eGoods, count, oldGoodsId});
		for(auto reward : step.rewards) {
			reward.num *= count;
			mergeRewards(reply.add_rewards, {reward});
		}
	}
	giveRewards(player, reply.add_rewards);
	if(reply.add_rewards.empty())
		reply.ret = NO_OLD_GOODS;
	return reply;
}

// ---------------------------------------------------------------- opening and closing of events

void sendOpenEvents(Player &player)
{
	const auto isOpen = [](int kind) { return uint8_t(the<ActivityCalendar>().findOpenEvent(kind) != nullptr); };
	player.push(SmallRechargeOpen{isOpen(ActivityKind::smallRecharges)});
	player.push(LimitedSaleOpen{isOpen(ActivityKind::limitedSale)});
	player.push(DoubleSevenOpen{isOpen(ActivityKind::magpieBridge)});
	player.push(FingerGuessOpen{isOpen(ActivityKind::fingerGuess)});
	sendHalberdAvailability(player);
	sendWishingPoolAvailability(player);
	sendRouletteAvailability(player);
	sendSmallGiftOffers(player);
}

void reportEventChanges(Player &player)
{
	auto &reportedState = player.data<PlayerActivities>().reportedState;
	const std::pair currentState(the<ActivityCalendar>().version(), the<Days>().dayNumber());
	if(reportedState == currentState)
		return;
	reportedState = currentState;
	sendOpenEvents(player);
	mailRewardsOfEndedRankings(player);
}

const Kept keptEvents("events", [](Player &player, Archive &archive) {
	auto &activities = player.data<PlayerActivities>();
	archive(activities.hasFund, activities.cooldownEnds);
	archive.serializeKeys(activities.progressByEvent);
	for(auto &[eventId, progress] : activities.progressByEvent)
		archive(progress.period.suiteId, progress.period.day, progress.counts, progress.claimed,
				progress.rankRewardSent);

	// Forget events that have been removed from the tables since the last run.
	const auto &knownEvents = table<ActivityCfg>().getActivityInstances();
	std::erase_if(activities.progressByEvent, [&](auto &entry) { return !knownEvents.contains(entry.first); });
});

const Feature activities([](GameServer &server) {
	server.callOnPlayerTick(reportEventChanges);
	server.callOnPlayerEntered([](Player &player) { player.data<PlayerActivities>().reportedState = {}; });

	server.answer<RequestStandingOffers>(listStandingOffers);
	answerAndUpdateDaily<RequestActivities>(server, listOpenEvents);
	server.answer<RequestActivityDrops>(
		[](Player &, const RequestActivityDrops &) { return ActivityDrops{lampsDroppedInBarriers()}; });
	server.answer<RequestActivityRank>(showRanking);
	server.answer<RequestActivityRankRewards>(showRankRewards);

	server.answer<ClaimActivityReward>(claimReward);
	server.answer<ClaimTypedActivityReward>(claimTypedReward);
	server.answer<BuyFund>(buyFund);
	server.answer<EndActivityRest>(endCooldown);
	server.answer<TradeOldGoods>(tradeOldGoods);
});
}

std::vector<ActivityCalendar::Event> ActivityCalendar::openEvents() const
{
	const auto &knownEvents = table<ActivityCfg>().getActivityInstances();
	std::vector<Event> events;
	std::set<int> addedIds;
	for(auto &[suiteId, suite] : table<ActivityCfg>().getActivitySuites()) {
		if(!allOpen && !suite.isOpen(the<Days>().date()))
			continue;
		for(const int eventId : suite.act_list) {
			const auto row = knownEvents.find(eventId);
			if(row != knownEvents.end() && addedIds.insert(eventId).second)
				events.push_back({&suite, &row->second});
		}
	}
	std::ranges::stable_sort(events, std::greater(), [](auto &event) { return event.row->is_hot; });
	return events;
}

const ActivityCalendar::Event *ActivityCalendar::findOpenEvent(int kind)
{
	version(); // updates currentEvents
	const auto it = std::ranges::find(currentEvents, kind, [](auto &event) { return event.row->act_template_id; });
	return it == currentEvents.end() ? nullptr : &*it;
}

int ActivityCalendar::version()
{
	constexpr int ALL_OPEN = 1000000; // more than the minutes of a year, so that a change of `allOpen` has an effect
	const std::tm date = the<Days>().date();
	const int minute = (date.tm_yday * 24 + date.tm_hour) * 60 + date.tm_min + (allOpen ? ALL_OPEN : 0);
	if(checkedMinute == minute)
		return versionNumber;
	checkedMinute = minute;

	auto newEvents = openEvents();
	if(!std::ranges::equal(currentEvents, newEvents, {}, &Event::row, &Event::row))
		versionNumber++;
	currentEvents = std::move(newEvents);
	return versionNumber;
}

std::vector<ActivityStep> parseActivitySteps(const ActivityInstanceRow &row, int career)
{
	std::vector<ActivityStep> steps;
	for(auto &part : split(row.param2, "#")) { // "level:rewards" or "type,level:rewards"
		const size_t colon = part.find(':');
		const auto typeAndLevel = parseIntegers(part.substr(0, colon));
		if(typeAndLevel.empty() || colon == std::string::npos)
			continue;
		steps.push_back({.type = typeAndLevel.size() > 1 ? typeAndLevel[0] : 0,
						 .level = typeAndLevel.back(),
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
	const int oldTotal = progress.counts[type], newTotal = oldTotal + count;
	progress.counts[type] = newTotal;
	const auto steps = parseActivitySteps(*event->row, player.role.ga.career);

	// Only daily tasks and first recharges give their rewards automatically. In other events, players claim them.
	const bool isFirstRecharge = kind == ActivityKind::firstRecharge || kind == ActivityKind::mergedFirstRecharge;
	if(!isFirstRecharge && kind != ActivityKind::dailyTasks) {
		const bool reachesStep = std::ranges::any_of(
			steps, [&](auto &step) { return step.type == type && oldTotal < step.level && step.level <= newTotal; });
		if(reachesStep)
			sendBadgeCounts(player);
		return;
	}

	const ActivityTemplateRow &eventTexts = *table<ActivityCfg>().getTemplatesByID(kind);
	for(auto &step : steps) {
		if(newTotal < step.level || !progress.claimed.insert({step.type, step.level}).second)
			continue;
		if(isFirstRecharge)
			putIntoMailBox(player, {.sender_name = "system",
									.title = eventTexts.title,
									.content = eventTexts.desc,
									.attachment = step.rewards});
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
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	if(!event)
		return;
	int &best = currentProgress(player, *event).counts[0];
	best = std::max(best, result);
}

std::vector<int> lampsDroppedInBarriers()
{
	constexpr int RIVER_LAMPS[] = {91410001, 91410002, 91410003}, MAGPIE_LAMP = 91410004;
	std::vector<int> lamps;
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps))
		lamps.assign(std::begin(RIVER_LAMPS), std::end(RIVER_LAMPS));
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge))
		lamps.push_back(MAGPIE_LAMP);
	return lamps;
}
