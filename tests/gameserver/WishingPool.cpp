#include "config/tables/ActivityCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"

// The wishing pool holds eight of the event's treasures. Each wish wins one that is left. The player can also replace
// all eight. Both cost lamps.
namespace {
constexpr int LAMP = 91250001; // goods id
constexpr int LAMPS_PER_WISH = 1, LAMPS_PER_CHANGE = 2;
constexpr int WISHES_PER_DAY = 20, CHANGES_PER_DAY = 3;
constexpr size_t TREASURES = 8, MAX_WISHES_STORED = 20;

struct Pool {
	std::vector<DATA_WISHING_INFO> treasures;
	std::vector<DATA_WISHING_RECORD_ITEM> won; // the newest first
	int suite = 0; // id of the event suite for which the pool was filled
};
struct WishesToday {
	int wishes = 0, changes = 0;
};

// The open event, or nothing. A copy, because the calendar may drop the event while the player pays.
std::optional<ActivityCalendar::Event> findWishingEvent()
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::wishingPool);
	return event ? std::optional(*event) : std::nullopt;
}

// ---------------------------------------------------------------- lamps

int countLamps(Player &player)
{
	return player.data<Bag>().count(LAMP);
}

int lampPrice() // in gold
{
	const auto *lamp = table<GoodsCfg>().get(LAMP);
	return lamp && !lamp->other_data.empty() ? lamp->other_data.front() : 0;
}

// Takes lamps from the bag. If `buysMissing` is set, missing ones are bought for gold.
bool takeLamps(Player &player, int number, bool buysMissing)
{
	const int lampsFromBag = std::min(number, countLamps(player));
	const int missingLamps = number - lampsFromBag;
	if(missingLamps > 0) {
		if(!buysMissing || !pay(player, RewardType::eGold, missingLamps * lampPrice()))
			return false;
	}
	return lampsFromBag == 0 || takeFromBag(player, LAMP, lampsFromBag);
}

WishingToolsBought buyLamps(Player &player, const BuyWishingTools &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, INVALID_NUMBER, EVENT_CLOSED = 4 };
	constexpr int MAX_LAMPS = 999; // in one purchase
	if(!findWishingEvent())
		return {EVENT_CLOSED};
	if(request.buy_num < 1 || request.buy_num > MAX_LAMPS)
		return {INVALID_NUMBER};
	if(!pay(player, RewardType::eGold, request.buy_num * lampPrice()))
		return {NO_GOLD};
	putIntoBag(player, LAMP, request.buy_num);
	sendWishingPoolAvailability(player);
	return {0, countLamps(player)};
}

// ---------------------------------------------------------------- filling the pool

// Replaces all treasures in the pool by those of the event.
void fillPool(Player &player, const ActivityCalendar::Event &event)
{
	auto &pool = player.data<Pool>();
	pool.suite = event.suite->id;

	auto steps = parseActivitySteps(*event.row, player.role.ga.career);
	auto &treasures = pool.treasures;
	treasures.clear();
	while(treasures.size() < std::min(TREASURES, steps.size())) {
		const size_t index = drawStepIndex(steps);
		treasures.push_back({.goods_index = int(index + 1), .goods_info = steps[index].rewards.front()});
		steps[index].level = 0; // the weight: this treasure isn't drawn again
	}
}

// Fills the pool if it still has the treasures of an earlier event.
Pool &updateAndGetPool(Player &player, const ActivityCalendar::Event &event)
{
	auto &pool = player.data<Pool>();
	if(pool.suite != event.suite->id)
		fillPool(player, event);
	return pool;
}

WishingPoolState makePoolState(Player &player)
{
	constexpr uint8_t EVENT_CLOSED = 1;
	const auto event = findWishingEvent();
	const auto info = makeActivityInfo(player, ActivityKind::wishingPool);
	if(!event || !info)
		return {EVENT_CLOSED};

	const auto &pool = updateAndGetPool(player, *event);
	const auto &today = player.dailyData<WishesToday>();
	return {.start_time = info->start_time,
			.end_time = info->end_time,
			.tools_num = countLamps(player),
			.wishing_req = LAMPS_PER_WISH,
			.fresh_req = LAMPS_PER_CHANGE,
			.wishing_remain_times = WISHES_PER_DAY - today.wishes,
			.fresh_remain_times = CHANGES_PER_DAY - today.changes,
			.cur_wishing = pool.treasures,
			.wishing_record = pool.won};
}

WishesChanged changeTreasures(Player &player, const ChangeWishes &request)
{
	enum Refusal : uint8_t { NO_CHANGE_LEFT = 1, NO_LAMPS, EVENT_CLOSED };
	int &changes = player.dailyData<WishesToday>().changes;
	const auto event = findWishingEvent();
	if(!event)
		return {EVENT_CLOSED};
	if(changes >= CHANGES_PER_DAY)
		return {NO_CHANGE_LEFT};
	if(!takeLamps(player, LAMPS_PER_CHANGE, request.auto_buy))
		return {NO_LAMPS};
	changes++;
	fillPool(player, *event);
	sendWishingPoolAvailability(player);
	return {0, countLamps(player), CHANGES_PER_DAY - changes, player.data<Pool>().treasures};
}

// ---------------------------------------------------------------- wishes

// Draws one of the treasures that are left in the pool. As in fillPool, the `level` of a step is its weight, and
// `goods_index` is the position of the treasure's step, from 1.
DATA_WISHING_INFO &drawTreasure(std::vector<DATA_WISHING_INFO> &treasures, const std::vector<ActivityStep> &eventSteps)
{
	std::vector<ActivityStep> weights;
	for(auto &treasure : treasures) {
		const bool canBeDrawn = !treasure.state && treasure.goods_index <= std::ssize(eventSteps);
		weights.push_back({.level = canBeDrawn ? eventSteps[treasure.goods_index - 1].level : 0});
	}
	return treasures[drawStepIndex(weights)];
}

enum WishRefusal : uint8_t { NONE, NO_LAMPS, POOL_EMPTY, EVENT_CLOSED = 4, NO_WISH_LEFT };

// Pays for the wishes and draws their treasures, which are added to `reply`.
WishRefusal fulfilWishes(Player &player, const MakeWish &request, WishMade &reply)
{
	constexpr int ALL_TREASURES = 2; // type of a request
	const auto event = findWishingEvent();
	if(!event)
		return EVENT_CLOSED;

	auto &pool = updateAndGetPool(player, *event);
	const int treasuresLeft = std::ranges::count(pool.treasures, 0, &DATA_WISHING_INFO::state);
	if(treasuresLeft == 0)
		return POOL_EMPTY;

	int &wishesToday = player.dailyData<WishesToday>().wishes;
	const int wishes = request.type == ALL_TREASURES ? treasuresLeft : 1;
	if(wishesToday + wishes > WISHES_PER_DAY)
		return NO_WISH_LEFT;
	if(!takeLamps(player, wishes * LAMPS_PER_WISH, request.auto_buy))
		return NO_LAMPS;
	wishesToday += wishes;

	const auto eventSteps = parseActivitySteps(*event->row, player.role.ga.career);
	for(int i = 0; i < wishes; i++) {
		DATA_WISHING_INFO &treasure = drawTreasure(pool.treasures, eventSteps);
		treasure.state = 1;
		reply.get_goods_index.push_back(treasure.goods_index);
		reply.get_goods.push_back(treasure.goods_info);
	}
	giveRewards(player, reply.get_goods);

	pool.won.insert(pool.won.begin(), {the<Days>().dayNumber(), reply.get_goods});
	pool.won.resize(std::min(pool.won.size(), MAX_WISHES_STORED));
	return NONE;
}

WishMade makeWish(Player &player, const MakeWish &request)
{
	WishMade reply{.type = request.type};
	reply.ret = fulfilWishes(player, request, reply);
	reply.tools_num = countLamps(player);
	reply.wishing_remain_times = WISHES_PER_DAY - player.dailyData<WishesToday>().wishes;
	reply.cur_wishing = player.data<Pool>().treasures;
	reply.wishing_record = player.data<Pool>().won;
	sendWishingPoolAvailability(player);
	return reply;
}

const Kept keptPool("wishingPool", [](Player &player, Archive &archive) {
	auto &pool = player.data<Pool>();
	archive(pool.treasures, pool.won, pool.suite);
});

const Kept keptWishesToday("wishesToday", serializeToday<WishesToday, &WishesToday::wishes, &WishesToday::changes>);

const Feature wishingPool([](GameServer &server) {
	answerAndUpdateDaily<RequestWishingPoolState>(server, makePoolState);
	server.answer<MakeWish>(makeWish);
	server.answer<ChangeWishes>(changeTreasures);
	server.answer<BuyWishingTools>(buyLamps);
});
}

void sendWishingPoolAvailability(Player &player)
{
	const bool isOpen = findWishingEvent().has_value();
	const bool canWish =
		countLamps(player) >= LAMPS_PER_WISH && player.dailyData<WishesToday>().wishes < WISHES_PER_DAY;
	player.push(WishingPoolOpen{isOpen, isOpen && canWish});
}
