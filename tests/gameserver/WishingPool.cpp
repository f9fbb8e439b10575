#include "config/tables/ActivityCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"

// The pool holds eight of the event's treasures. Each wish wins one that is left. The player can also replace all
// eight. Both cost lamps.
namespace {
// Goods id of a lamp; lamps per wish; lamps for new treasures; wishes per day; replacements per day; the most lamps in
// one purchase.
constexpr int LAMP = 91250001, WISH = 1, FRESH = 2, WISHES = 20, CHANGES = 3, MOST = 999;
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

int lampsOf(Player &player)
{
	return player.its<Bag>().count(LAMP);
}

int priceOfLamp()
{
	const auto *lamp = table<GoodsCfg>().get(LAMP);
	return lamp && !lamp->other_data.empty() ? lamp->other_data.front() : 0;
}

// Takes lamps from the bag. If `buys` is set, missing ones are bought for gold.
bool takeLamps(Player &player, int number, bool buys)
{
	const int owned = std::min(number, lampsOf(player)), lacking = number - owned;
	if(lacking && (!buys || !pay(player, RewardType::eGold, lacking * priceOfLamp())))
		return false;
	return !owned || takeFromBag(player, LAMP, owned);
}

void deal(Player &player)
{
	auto &treasures = player.its<Pool>().treasures;
	treasures.clear();
	auto steps = stepsOf(*the<ActivityCalendar>().find(ActivityKind::wishingPool)->row, player.role.ga.career);
	std::vector<int> numbers(steps.size());
	for(size_t i = 0; i < steps.size(); i++)
		numbers[i] = i + 1;
	while(!steps.empty() && treasures.size() < TREASURES) {
		const size_t drawn = drawStep(steps);
		treasures.push_back({numbers[drawn], steps[drawn].rewards.front()});
		steps.erase(steps.begin() + drawn);
		numbers.erase(numbers.begin() + drawn);
	}
}

std::vector<ActivityStep> left(const std::vector<DATA_WISHING_INFO> &treasures, const ActivityInstanceRow &row)
{
	auto weights = stepsOf(row);
	std::vector<ActivityStep> steps;
	for(auto &it : treasures)
		steps.push_back(
			{.level = it.state || it.goods_index > std::ssize(weights) ? 0 : weights[it.goods_index - 1].level});
	return steps;
}

uint8_t wish(Player &player, const CCMD13418 &asked, SCMD13418 &reply)
{
	const auto *event = the<ActivityCalendar>().find(ActivityKind::wishingPool);
	if(!event)
		return OVER;
	auto &pool = player.its<Pool>();
	const int waiting = std::ranges::count(pool.treasures, 0, &DATA_WISHING_INFO::state);
	const int wishes = asked.type == ALL ? waiting : 1;
	auto &today = player.today<WishesToday>();
	if(!waiting)
		return EMPTY;
	if(today.wishes + wishes > WISHES)
		return TOO_OFTEN;
	if(!takeLamps(player, wishes * WISH, asked.auto_buy))
		return NO_LAMP;
	today.wishes += wishes;
	for(int i = 0; i < wishes; i++) {
		auto &won = pool.treasures[drawStep(left(pool.treasures, *event->row))];
		won.state = 1;
		reply.get_goods_index.push_back(won.goods_index);
		reply.get_goods.push_back(won.goods_info);
	}
	give(player, reply.get_goods);
	pool.won.insert(pool.won.begin(), {the<Days>().today(), reply.get_goods});
	pool.won.resize(std::min(pool.won.size(), REMEMBERED));
	return NONE;
}

const Kept pools("wishingPool", [](Player &player, Chest &chest) {
	auto &pool = player.its<Pool>();
	chest(pool.treasures, pool.won, pool.suite);
});

const Kept today("wishesToday", keepToday<WishesToday, &WishesToday::wishes, &WishesToday::changes>);

const Feature wishingPool([](GameServer &server) {
	answerByDay<CCMD13417>(server, [](Player &player) {
		const auto record = activityRecord(player, ActivityKind::wishingPool);
		if(!record)
			return SCMD13417{1};
		auto &pool = player.its<Pool>();
		if(std::exchange(pool.suite, record->act_suite_id) != record->act_suite_id)
			deal(player);
		const auto &today = player.today<WishesToday>();
		return SCMD13417{.start_time = record->start_time,
						 .end_time = record->end_time,
						 .tools_num = lampsOf(player),
						 .wishing_req = WISH,
						 .fresh_req = FRESH,
						 .wishing_remain_times = WISHES - today.wishes,
						 .fresh_remain_times = CHANGES - today.changes,
						 .cur_wishing = pool.treasures,
						 .wishing_record = pool.won};
	});
	server.answer<CCMD13418>([](Player &player, const CCMD13418 &asked) {
		SCMD13418 reply{.type = asked.type};
		reply.ret = wish(player, asked, reply);
		reply.tools_num = lampsOf(player);
		reply.wishing_remain_times = WISHES - player.today<WishesToday>().wishes;
		reply.cur_wishing = player.its<Pool>().treasures;
		reply.wishing_record = player.its<Pool>().won;
		tellWishingPool(player);
		return reply;
	});
	server.answer<CCMD13419>([](Player &player, const CCMD13419 &asked) {
		auto &today = player.today<WishesToday>();
		if(!the<ActivityCalendar>().find(ActivityKind::wishingPool))
			return SCMD13419{CHANGES_OVER};
		if(today.changes >= CHANGES)
			return SCMD13419{NO_CHANGE_LEFT};
		if(!takeLamps(player, FRESH, asked.auto_buy))
			return SCMD13419{CHANGE_TOO_DEAR};
		today.changes++;
		deal(player);
		tellWishingPool(player);
		return SCMD13419{0, lampsOf(player), CHANGES - today.changes, player.its<Pool>().treasures};
	});
	server.answer<CCMD13421>([](Player &player, const CCMD13421 &asked) {
		if(!the<ActivityCalendar>().find(ActivityKind::wishingPool))
			return SCMD13421{SHOP_OVER};
		if(asked.buy_num < 1 || asked.buy_num > MOST)
			return SCMD13421{WRONG_NUMBER};
		if(!pay(player, RewardType::eGold, asked.buy_num * priceOfLamp()))
			return SCMD13421{BUY_TOO_DEAR};
		putIntoBag(player, LAMP, asked.buy_num);
		tellWishingPool(player);
		return SCMD13421{0, lampsOf(player)};
	});
});
}

void tellWishingPool(Player &player)
{
	const bool open = the<ActivityCalendar>().find(ActivityKind::wishingPool);
	player.push(SCMD13420{open, open && lampsOf(player) >= WISH && player.today<WishesToday>().wishes < WISHES});
}
