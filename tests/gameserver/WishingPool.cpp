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
// LAMP is a goods id. The prices are in lamps. MAX_PURCHASE is the most lamps that can be bought at once.
constexpr int LAMP = 91250001, WISH_PRICE = 1, CHANGE_PRICE = 2, WISHES_PER_DAY = 20, CHANGES_PER_DAY = 3,
			  MAX_PURCHASE = 999;
constexpr size_t TREASURES = 8, REMEMBERED = 20;
enum WishKind { ONE = 1, ALL };
enum WishRefusal : uint8_t { NONE, NO_LAMP, EMPTY, OVER = 4, TOO_OFTEN };
enum ChangeRefusal : uint8_t { NO_CHANGE_LEFT = 1, CHANGE_TOO_DEAR, CHANGES_OVER };
enum BuyRefusal : uint8_t { BUY_TOO_DEAR = 1, WRONG_NUMBER, SHOP_OVER = 4 };

struct Pool {
	std::vector<DATA_WISHING_INFO> treasures;
	std::vector<DATA_WISHING_RECORD_ITEM> won; // the newest first
	int suite = 0; // id of the event suite for which the pool was filled
};
struct WishesToday {
	int wishes = 0, changes = 0;
};

int countLamps(Player &player)
{
	return player.data<Bag>().count(LAMP);
}

int lampPrice()
{
	const auto *lamp = table<GoodsCfg>().get(LAMP);
	return lamp && !lamp->other_data.empty() ? lamp->other_data.front() : 0;
}

// Takes lamps from the bag. If `buysMissing` is set, missing ones are bought for gold.
bool takeLamps(Player &player, int number, bool buysMissing)
{
	const int owned = std::min(number, countLamps(player)), lacking = number - owned;
	if(lacking && (!buysMissing || !pay(player, RewardType::eGold, lacking * lampPrice())))
		return false;
	return !owned || takeFromBag(player, LAMP, owned);
}

void drawTreasures(Player &player)
{
	auto &treasures = player.data<Pool>().treasures;
	treasures.clear();
	auto steps = parseActivitySteps(*the<ActivityCalendar>().findOpenEvent(ActivityKind::wishingPool)->row,
									player.role.ga.career);
	std::vector<int> numbers(steps.size());
	for(size_t i = 0; i < steps.size(); i++)
		numbers[i] = i + 1;
	while(!steps.empty() && treasures.size() < TREASURES) {
		const size_t drawn = drawStepIndex(steps);
		treasures.push_back({numbers[drawn], steps[drawn].rewards.front()});
		steps.erase(steps.begin() + drawn);
		numbers.erase(numbers.begin() + drawn);
	}
}

std::vector<ActivityStep> weightsOfRemaining(const std::vector<DATA_WISHING_INFO> &treasures,
											 const ActivityInstanceRow &row)
{
	auto weights = parseActivitySteps(row);
	std::vector<ActivityStep> steps;
	for(auto &it : treasures)
		steps.push_back(
			{.level = it.state || it.goods_index > std::ssize(weights) ? 0 : weights[it.goods_index - 1].level});
	return steps;
}

uint8_t makeWish(Player &player, const MakeWish &asked, WishMade &reply)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::wishingPool);
	if(!event)
		return OVER;
	auto &pool = player.data<Pool>();
	const int waiting = std::ranges::count(pool.treasures, 0, &DATA_WISHING_INFO::state);
	const int wishes = asked.type == ALL ? waiting : 1;
	auto &today = player.dailyData<WishesToday>();
	if(!waiting)
		return EMPTY;
	if(today.wishes + wishes > WISHES_PER_DAY)
		return TOO_OFTEN;
	if(!takeLamps(player, wishes * WISH_PRICE, asked.auto_buy))
		return NO_LAMP;
	today.wishes += wishes;
	for(int i = 0; i < wishes; i++) {
		auto &won = pool.treasures[drawStepIndex(weightsOfRemaining(pool.treasures, *event->row))];
		won.state = 1;
		reply.get_goods_index.push_back(won.goods_index);
		reply.get_goods.push_back(won.goods_info);
	}
	giveRewards(player, reply.get_goods);
	pool.won.insert(pool.won.begin(), {the<Days>().dayNumber(), reply.get_goods});
	pool.won.resize(std::min(pool.won.size(), REMEMBERED));
	return NONE;
}

const Kept pools("wishingPool", [](Player &player, Archive &chest) {
	auto &pool = player.data<Pool>();
	chest(pool.treasures, pool.won, pool.suite);
});

const Kept today("wishesToday", serializeToday<WishesToday, &WishesToday::wishes, &WishesToday::changes>);

const Feature wishingPool([](GameServer &server) {
	answerAndUpdateDaily<RequestWishingPoolState>(server, [](Player &player) {
		const auto record = makeActivityInfo(player, ActivityKind::wishingPool);
		if(!record)
			return WishingPoolState{1};
		auto &pool = player.data<Pool>();
		if(std::exchange(pool.suite, record->act_suite_id) != record->act_suite_id)
			drawTreasures(player);
		const auto &today = player.dailyData<WishesToday>();
		return WishingPoolState{.start_time = record->start_time,
								.end_time = record->end_time,
								.tools_num = countLamps(player),
								.wishing_req = WISH_PRICE,
								.fresh_req = CHANGE_PRICE,
								.wishing_remain_times = WISHES_PER_DAY - today.wishes,
								.fresh_remain_times = CHANGES_PER_DAY - today.changes,
								.cur_wishing = pool.treasures,
								.wishing_record = pool.won};
	});
	server.answer<MakeWish>([](Player &player, const MakeWish &asked) {
		WishMade reply{.type = asked.type};
		reply.ret = makeWish(player, asked, reply);
		reply.tools_num = countLamps(player);
		reply.wishing_remain_times = WISHES_PER_DAY - player.dailyData<WishesToday>().wishes;
		reply.cur_wishing = player.data<Pool>().treasures;
		reply.wishing_record = player.data<Pool>().won;
		sendWishingPoolState(player);
		return reply;
	});
	server.answer<ChangeWishes>([](Player &player, const ChangeWishes &asked) {
		auto &today = player.dailyData<WishesToday>();
		if(!the<ActivityCalendar>().findOpenEvent(ActivityKind::wishingPool))
			return WishesChanged{CHANGES_OVER};
		if(today.changes >= CHANGES_PER_DAY)
			return WishesChanged{NO_CHANGE_LEFT};
		if(!takeLamps(player, CHANGE_PRICE, asked.auto_buy))
			return WishesChanged{CHANGE_TOO_DEAR};
		today.changes++;
		drawTreasures(player);
		sendWishingPoolState(player);
		return WishesChanged{0, countLamps(player), CHANGES_PER_DAY - today.changes, player.data<Pool>().treasures};
	});
	server.answer<BuyWishingTools>([](Player &player, const BuyWishingTools &asked) {
		if(!the<ActivityCalendar>().findOpenEvent(ActivityKind::wishingPool))
			return WishingToolsBought{SHOP_OVER};
		if(asked.buy_num < 1 || asked.buy_num > MAX_PURCHASE)
			return WishingToolsBought{WRONG_NUMBER};
		if(!pay(player, RewardType::eGold, asked.buy_num * lampPrice()))
			return WishingToolsBought{BUY_TOO_DEAR};
		putIntoBag(player, LAMP, asked.buy_num);
		sendWishingPoolState(player);
		return WishingToolsBought{0, countLamps(player)};
	});
});
}

void sendWishingPoolState(Player &player)
{
	const bool open = the<ActivityCalendar>().findOpenEvent(ActivityKind::wishingPool);
	player.push(WishingPoolOpen{open, open && countLamps(player) >= WISH_PRICE &&
										  player.dailyData<WishesToday>().wishes < WISHES_PER_DAY});
}
