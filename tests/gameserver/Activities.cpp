/*
 * Answers requests about server events and tells each client when the set of open events changes.
 * A claim or purchase looks up the open event by its ids and builds its page with makeEventInfo,
 * which combines the event's table row with the player's progress. Claims read a step's state from
 * that page, so they follow the same rules as the display. On each tick, a small record per player
 * is compared with the calendar to decide whether there is news to send.
 */
#include "gameserver/Activities.h"
#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "gameserver/ActivityProgress.h"
#include "gameserver/ActivityRanks.h"
#include "gameserver/Bag.h"
#include "gameserver/NewDay.h"
#include "gameserver/Offers.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"
#include "gameserver/RiverLamps.h"
#include "gameserver/Welfare.h"
#include <cmath>

// The pages of server events: what they show, and what players can claim or buy there.
namespace {
using Event = ActivityCalendar::Event;

int pageKindOf(const ActivityInstanceRow &row)
{
	const auto *activityTemplate = table<ActivityCfg>().getTemplatesByID(row.act_template_id);
	return activityTemplate ? activityTemplate->act_type : 0;
}

// The event that the request refers to, if it is open.
template <class Request> std::optional<Event> findRequestedEvent(const Request &request)
{
	// Both ids have to match. openEvents() lists an event once, under the first open suite that
	// contains it, so a request that names another suite finds nothing. The result is a copy
	// because the list is temporary.
	for(auto &event : the<ActivityCalendar>().openEvents())
		if(event.suite->id == request.act_suite_id && event.row->id == request.act_ins_id)
			return event;
	return {};
}

// ---------------------------------------------------------------- steps with rewards

enum StepState : uint8_t { STEP_NOT_REACHED, STEP_CLAIMABLE, STEP_CLAIMED };

// An event that isn't named here gets no steps from addSteps, and claimStepReward looks for steps
// only in the finished page.
bool showsSteps(const ActivityInstanceRow &row)
{
	const int page = pageKindOf(row), kind = row.act_template_id;
	return page == PageKind::progress || page == PageKind::draws || page == PageKind::composing ||
		   kind == ActivityKind::fund || kind == ActivityKind::firstRecharge ||
		   kind == ActivityKind::mergedFirstRecharge || kind == ActivityKind::oneYuan;
}

// A claimed step stays claimed even if the score later falls below its level, because that check
// comes first. In the fund, reaching the level isn't enough: until the player buys the fund, the
// step counts as not reached.
StepState stepState(Player &player, const Event &event, const ActivityStep &step)
{
	const bool isClaimed = readActivityProgress(player, event).claimedSteps.contains({step.type, step.level});
	if(isClaimed)
		return STEP_CLAIMED;
	const bool lacksFund = event.row->act_template_id == ActivityKind::fund && !player.data<PlayerActivities>().hasFund;
	const bool isReached = activityScore(player, event, step.type) >= step.level;
	return isReached && !lacksFund ? STEP_CLAIMABLE : STEP_NOT_REACHED;
}

// Raises exist_untakereward if at least one step is claimable, but never clears it, so a value set
// earlier survives.
void addSteps(Player &player, const Event &event, DATA_ACT_INFO &info)
{
	for(auto &step : parseActivitySteps(*event.row, player.role.ga.career)) {
		const StepState state = stepState(player, event, step);
		if(state == STEP_CLAIMABLE)
			info.exist_untakereward = 1;
		info.act_reward_infos.push_back({.type = step.type,
										 .level = step.level,
										 .rewards = step.rewards,
										 .reward_state = state,
										 .limit = -1,
										 .already_num = state == STEP_CLAIMED});
	}
}

// ---------------------------------------------------------------- the numbers on a page

// How many players have bought the fund, and whether this one has.
std::vector<int> fundValues(Player &player)
{
	constexpr int EARLIER_BUYERS = 286; // invented
	const bool hasFund = player.data<PlayerActivities>().hasFund;
	// hasFund counts as 0 or 1: an owner of the fund gets {287, 1}, another player {286, 0}.
	return {EARLIER_BUYERS + hasFund, hasFund};
}

// The map sorts the types, so composingValues lists them in ascending order. In drawValues, its
// operator[] yields 0 if no step has the type for coins.
std::map<int, int> countStepsByType(const Player &player, const Event &event)
{
	std::map<int, int> stepCounts;
	for(auto &step : parseActivitySteps(*event.row, player.role.ga.career))
		stepCounts[step.type]++;
	return stepCounts;
}

// The draws with coins and with gold, and how many steps there are for draws with coins.
std::vector<int> drawValues(Player &player, const Event &event)
{
	constexpr int COIN_DRAWS = 1, GOLD_DRAWS = 2;
	return {activityScore(player, event, COIN_DRAWS), activityScore(player, event, GOLD_DRAWS),
			countStepsByType(player, event)[COIN_DRAWS]};
}

// Each level of jade, followed by the number of stones that the player has composed.
std::vector<int> composingValues(Player &player, const Event &event)
{
	// For jade, the type of a step is the level of the stones. Steps of types 3, 3 and 5 yield {3,
	// score for 3, 5, score for 5}, so each level appears once.
	std::vector<int> levelsAndCounts;
	for(auto &[level, stepCount] : countStepsByType(player, event)) {
		levelsAndCounts.push_back(level);
		levelsAndCounts.push_back(activityScore(player, event, level));
	}
	return levelsAndCounts;
}

// Fills in `value` and the ranking. Their meaning depends on the kind of event.
void addValues(Player &player, const Event &event, DATA_ACT_INFO &info)
{
	const int kind = event.row->act_template_id, page = pageKindOf(*event.row);
	const int score = activityScore(player, event);
	info.value = {score};

	// Kinds are tested before pages, so these three keep their own values whatever page their
	// template names. Without a match, the value stays the plain score.
	if(kind == ActivityKind::fund)
		info.value = fundValues(player);
	else if(kind == ActivityKind::riverLamps)
		addRiverLampState(player, info);
	else if(kind == ActivityKind::fingerGuess)
		addFingerGuessState(player, info);
	else if(page == PageKind::draws)
		info.value = drawValues(player, event);
	else if(page == PageKind::composing)
		info.value = composingValues(player, event);

	// Separate from the branches above, because a box hunt needs the ranking too. Its value is
	// then replaced by the score, the seconds of cooldown left and the player's own rank. Rounding
	// up keeps the seconds above 0 until the cooldown is over.
	if(page == PageKind::ranking || kind == ActivityKind::boxHunt) {
		const auto ranking = makeActivityRanking(player, *event.row, event.suite->id);
		info.act_rank_infos = ranking.ranks;
		if(kind == ActivityKind::boxHunt)
			info.value = {score, int(std::ceil(remainingActivityCooldown(player, kind))), ranking.ownRank};
	}
}

// ---------------------------------------------------------------- the pages

DATA_TIME_ITEM readTime(const std::vector<int> &numbers, size_t offset)
{
	// open_time is read as six numbers for the start and six for the end. If it holds only six,
	// offset 0 works, while offset 6 would need twelve and yields an empty time.
	if(numbers.size() < offset + 6)
		return {};
	return {.year = int16_t(numbers[offset]),
			.month = uint8_t(numbers[offset + 1]),
			.day = uint8_t(numbers[offset + 2]),
			.hour = uint8_t(numbers[offset + 3]),
			.minute = uint8_t(numbers[offset + 4]),
			.sec = uint8_t(numbers[offset + 5])};
}

// Built anew from the tables and the player's progress at each call, so a caller that has changed
// something has to call it again to see the new state.
DATA_ACT_INFO makeEventInfo(Player &player, const Event &event)
{
	DATA_ACT_INFO info{.act_suite_id = event.suite->id,
					   .act_ins_id = int16_t(event.row->id),
					   .act_temp_id = int16_t(event.row->act_template_id),
					   .day_flag = event.row->param1,
					   .start_time = readTime(event.suite->open_time, 0),
					   .end_time = readTime(event.suite->open_time, 6)};
	addValues(player, event, info);
	if(showsSteps(*event.row))
		addSteps(player, event, info);
	return info;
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

// The ranking needs only the table row, so it can still be shown after the event has closed. The
// points and the list of rewards are filled in only while the event is open.
ActivityRank showRanking(Player &player, const RequestActivityRank &request)
{
	const auto &events = table<ActivityCfg>().getActivityInstances();
	const auto row = events.find(request.act_ins_id);
	if(row == events.end())
		return {};

	const auto ranking = makeActivityRanking(player, row->second, request.act_suite_id);
	ActivityRank reply{.my_rank = ranking.ownRank, .act_rank_infos = ranking.ranks};
	if(const auto event = findRequestedEvent(request)) {
		reply.my_point = activityScore(player, *event);
		reply.rank_rewards_conf = listRankRewards(player, *event->row);
	}
	return reply;
}

// Compares the event's id without its suite. openEvents() never lists an event twice, so at most
// one matches; otherwise the list stays empty.
ActivityRankRewards showRankRewards(Player &player, const RequestActivityRankRewards &request)
{
	ActivityRankRewards reply;
	for(auto &event : the<ActivityCalendar>().openEvents())
		if(event.row->id == request.act_ins_id)
			reply.rank_rewards_conf = listRankRewards(player, *event.row);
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

	const auto event = findRequestedEvent(request);
	if(!event) {
		reply.ret = EVENT_CLOSED;
		return reply;
	}

	const DATA_ACT_INFO info = makeEventInfo(player, *event);
	const auto &steps = info.act_reward_infos;
	// Steps of different types can share a level. If types 1 and 2 both have level 10, in this
	// order, a request for type 2 gets the second step and a request without a type gets the
	// first.
	const auto step =
		std::ranges::find_if(steps, [&](auto &it) { return it.level == request.level && (!type || it.type == *type); });
	if(step == steps.end()) {
		reply.ret = NOT_REACHED;
		reply.has_remain_reward = info.exist_untakereward;
		return reply;
	}
	if(step->reward_state != STEP_CLAIMABLE) {
		reply.ret = step->reward_state == STEP_CLAIMED ? ALREADY_CLAIMED : NOT_REACHED;
		return reply;
	}

	reply.rewards = step->rewards;
	// The claim is recorded before the rewards, badges and offers go out, so whatever reads the
	// progress from here on sees the step as claimed.
	changeActivityProgress(player, *event).claimedSteps.insert({step->type, step->level});
	giveRewards(player, step->rewards);
	sendBadgeCounts(player);
	sendSmallGiftOffers(player);
	// `info` still holds the state from before the claim, so a new page is needed to tell whether
	// other rewards remain.
	reply.has_remain_reward = makeEventInfo(player, *event).exist_untakereward;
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
	const auto event = findRequestedEvent(request);
	if(!event)
		return {.ret = EVENT_CLOSED};
	if(hasFund)
		return {.ret = ALREADY_BOUGHT};
	if(player.role.ga.vip < MIN_VIP_LEVEL)
		return {.ret = VIP_LEVEL_TOO_LOW};
	// Paying comes after the other checks, so that a refusal for one of those reasons costs no
	// gold.
	if(!pay(player, RewardType::eGold, PRICE))
		return {.ret = NO_GOLD};
	// Set before the page is built, so that the fund's page in the reply already counts this buyer
	// and shows the reached steps as claimable.
	hasFund = true;
	return {.act_info = makeEventInfo(player, *event)};
}

// Rounded up, so any remaining time costs at least 1 gold, and 0 means that no cooldown is
// running. One hour for the river lamps costs 200 / 6 = 33.3, so 34 gold; 90 seconds for a box
// hunt cost 1.5, so 2 gold.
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
	// The order matters: gold is taken only if the event is open and a cooldown is running. A new
	// cooldown of 0 seconds then replaces the current one.
	if(!findRequestedEvent(request))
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
		// `reward` is a copy, multiplied by the number of goods traded: 3 old goods whose step
		// gives 2 of something yield 6. The rewards of all steps collect in the reply and are
		// given out once, after the loop.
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

struct ReportedEvents { // what the client last received
	int calendarVersion = 0, day = 0;

	bool operator==(const ReportedEvents &) const = default;
};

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

// Called in each tick. Tells the client when an event has opened or closed, or a new day has begun.
void reportEventChanges(Player &player)
{
	auto &reported = player.data<ReportedEvents>();
	const ReportedEvents current{the<ActivityCalendar>().version(), the<Days>().dayNumber()};
	if(reported == current)
		return;
	// What follows runs after each entry and each change of events, not just once a day.
	// recordLoginDay and mailRewardsOfEndedRankings therefore have to cope with repeated calls on
	// the same day.
	reported = current;
	recordLoginDay(player);
	sendOpenEvents(player);
	mailRewardsOfEndedRankings(player);
}

const Feature activities([](GameServer &server) {
	server.callOnPlayerTick(reportEventChanges);
	// Clearing the record makes the next tick report everything again, provided that the
	// calendar's version or the day number isn't 0.
	server.callOnPlayerEntered([](Player &player) { player.data<ReportedEvents>() = {}; });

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

std::optional<DATA_ACT_INFO> makeActivityInfo(Player &player, int kind)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	return event ? std::optional(makeEventInfo(player, *event)) : std::nullopt;
}

// Counts events, not steps: an event with three claimable steps adds 1. This builds the full page
// of each open event.
int countClaimableActivities(Player &player)
{
	return std::ranges::count_if(the<ActivityCalendar>().openEvents(),
								 [&](auto &event) { return makeEventInfo(player, event).exist_untakereward == 1; });
}
