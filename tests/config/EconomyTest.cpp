/*
 * Cross-checks the shipped tables against one another, so that a change in one table that no
 * longer fits the others makes a test fail. A test first loads its tables with loadTable and then
 * walks their rows. The helpers maxCoinsFor and estimateGold fetch tables with the<...>() and load
 * nothing, so the calling test has to load those tables beforehand. Offers, rewards and
 * requirements are reduced to comparable numbers in coins, gold or a rough score, and the failure
 * messages carry IDs to find the row.
 */
#include "config/ShippedTables.h"
#include "config/tables/AbyssCfg.h"
#include "config/tables/ActivityCfg.h"
#include "config/tables/ArenaCfg.h"
#include "config/tables/CampCfg.h"
#include "config/tables/ComposeCfg.h"
#include "config/tables/DailyTaskCfg.h"
#include "config/tables/DemonCfg.h"
#include "config/tables/DrawCfg.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/GuardBarrierCfg.h"
#include "config/tables/GuildCfg.h"
#include "config/tables/HuntCfg.h"
#include "config/tables/MallCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/ParkourCfg.h"
#include "config/tables/PvpCfg.h"
#include "config/tables/RingCfg.h"
#include "config/tables/Team3v3Cfg.h"
#include "config/tables/TowerCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "core/Texts.h"
#include "features/activity/ActivityKind.h"
#include <chrono>
#include <climits>
#include <functional>
#include <set>

// Checks that prices, costs and rewards in the tables fit together.
class Economy : public ShippedTables {
protected:
	// The most coins that a player can get for one piece: by selling it, by decomposing it, or by composing something
	// better from it first.
	double maxCoinsFor(int goodsId)
	{
		// Storing 0 before the recursion stops loops: if A decomposes into B and B can be composed
		// into A again, the inner request for A finds this entry and returns. Goods that aren't in
		// the table keep the 0.
		const auto [entry, isNew] = coinsByGoods.try_emplace(goodsId, 0);
		const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
		if(!isNew || !goods)
			return entry->second;

		// Goods that can't be sold may still have a sale price in the table, and it must not
		// count.
		const double salePrice = goods->can_sell ? goods->sell_price : 0;

		// Coins among the parts count at face value, other parts at the most that they can bring
		// in themselves.
		double valueOfParts = 0;
		for(const RewardEntry &part : goods->decompose_items)
			valueOfParts += part.type == RewardType::eCoin ? part.num : part.num * maxCoinsFor(part.goods_id);

		// It takes required_num pieces and a fee to make one target, so the gain is spread over
		// the pieces. With a target worth 1000 coins, a fee of 100 and 3 pieces needed, one piece
		// brings (1000 - 100) / 3 = 300. A fee above the target's value makes this negative, and
		// the maximum below then drops it.
		double composedValue = 0;
		if(const ComposeRow *rule = the<ComposeCfg>().get(goodsId))
			composedValue = (maxCoinsFor(rule->target_id) - rule->currency_num) / rule->required_num;

		// Replaces the provisional 0, so later requests for these goods end at the early return.
		return coinsByGoods[goodsId] = std::max({salePrice, valueOfParts, composedValue});
	}

	// Results by goods ID, including the provisional zeros of goods still being worked out.
	// Googletest creates a new fixture for each test, so values never carry over to another test.
	std::map<int, double> coinsByGoods;
};

// Runs the offers of the mall, the barracks and the lucky goods of the mounts through one check:
// what the bought pieces can bring in must stay below their price.
TEST_F(Economy, BoughtGoodsCantBeSoldAtAProfit)
{
	constexpr double COINS_FOR_GOLD = 700; // exchange rate of the bank in the first chapter
	// Both tables must be loaded before the first checkOffer, because maxCoinsFor reads them.
	loadTable<GoodsCfg>();
	loadTable<ComposeCfg>();

	const auto checkOffer = [&](int goodsId, int number, int currency, int price) {
		// Other currencies have no rate to coins here, so their offers can't be compared.
		if(currency != CurrencyType::eCoin && currency != CurrencyType::eGold)
			return;
		// An offer for 2 gold counts as 1400 coins, and its whole pack must bring in less than
		// that. Breaking even fails too, as the comparison is strict.
		const double priceInCoins = currency == CurrencyType::eGold ? price * COINS_FOR_GOLD : price;
		EXPECT_LT(number * maxCoinsFor(goodsId), priceInCoins) << goodsId;
	};
	for(auto &[id, offer] : loadTable<MallCfg>().all())
		checkOffer(offer.goods_id, offer.sell_param.pack, offer.currency_type, offer.price);

	const auto &camp = loadTable<CampCfg>();
	// The IDs are expected to run from 1 without a gap, since the first missing one ends the loop.
	for(int id = 1; const CampBusinessRow *offer = camp.get_base_business_by_id(id); id++)
		checkOffer(offer->goods_id, offer->num, offer->currency_type, offer->currency_num);

	for(auto &[id, goods] : the<GoodsCfg>().all()) {
		if(const GoodsPriceRow *price = loadTable<MountCfg>().getLucky(id))
			checkOffer(id, 1, price->currency_type, price->currency_value);
		// maxCoinsFor has no rate for gold and would treat such a part as goods, so gold from
		// decomposing would escape the profit check.
		for(const RewardEntry &part : goods.decompose_items)
			EXPECT_NE(part.type, RewardType::eGold) << id;
	}
}

// Compares prices per piece, so that packs of different sizes can be set against each other.
TEST_F(Economy, GoodsCostTheSameGoldInAllShops)
{
	std::map<int, double> prices;
	const auto checkPrice = [&](int goodsId, double price) {
		// The first price seen stays in the map and later ones are measured against it, with a
		// tolerance of a tenth of the later price. After a first price of 100, 110 passes (10 is
		// within 11), but 90 fails (10 exceeds 9).
		const double firstPrice = prices.try_emplace(goodsId, price).first->second;
		EXPECT_NEAR(firstPrice, price, price / 10) << goodsId;
	};

	// The conversion to double keeps fractions: a pack of 2 for 5 gold costs 2.5 per piece, not 2.
	for(auto &[id, offer] : loadTable<MallCfg>().all())
		if(offer.currency_type == CurrencyType::eGold)
			checkPrice(offer.goods_id, double(offer.price) / offer.sell_param.pack);

	const auto &mounts = loadTable<MountCfg>();
	for(auto &[id, goods] : loadTable<GoodsCfg>().all()) {
		if(const GoodsPriceRow *price = mounts.getLucky(id))
			checkPrice(id, price->currency_value);
		// The price in the pool is the first number of other_data; if that list is empty, at()
		// throws and the test fails.
		constexpr int TOOL = 91250001; // the wishing pool sells it, too
		if(id == TOOL)
			checkPrice(id, goods.other_data.at(0));
	}
}

// Tips name shops, draws and team dungeons as sources of goods. The secret draw isn't checked, as only the server knows
// its prizes.
TEST_F(Economy, GoodsAreAvailableWhereTheirTipsSay)
{
	const auto &goods = loadTable<GoodsCfg>();
	const auto arenaOffers = loadTable<MallCfg>().getType(4);
	const auto &draws = loadTable<DrawCfg>();
	const auto &teams = loadTable<MultiCopyCfg>();

	const auto isInArenaShop = [&](int id) {
		return std::ranges::any_of(arenaOffers, [&](auto &offer) { return offer.second->goods_id == id; });
	};
	const auto isInDraw = [&](int id) {
		return draws.getCoinPrizes().contains(id) || draws.getGuaranteedCoinPrizes().contains(id) ||
			   draws.getGoldPrizes().contains(id) || draws.getGuaranteedGoldPrizes().contains(id);
	};
	const auto isInTeamDungeon = [&](int id) {
		// The career is the fifth digit from the right: 82010101 / 10000 = 8201, and 8201 % 10 =
		// 1. Rewards are converted for this career before the comparison, so a dungeon counts as a
		// source even if its table names the goods of another career.
		const int career = id / 10000 % 10;
		for(const TeamBarrierRow *barrier : teams.getAllBarrier())
			for(const RewardEntry &item : barrier->reward)
				if(goodsIdForCareer(item.goods_id, career) == id)
					return true;
		return false;
	};
	// The keys are the words used in the output column. A word that is missing here makes at()
	// throw, so a new kind of source can't pass unnoticed.
	const std::map<std::string, std::function<bool(int)>> sources{{"arenashop", isInArenaShop},
																  {"draw", isInDraw},
																  {"multicopy", isInTeamDungeon},
																  {"drawspec", [](int) { return true; }}};
	for(auto &[id, row] : goods.all())
		for(const std::string &source : row.output)
			EXPECT_TRUE(sources.at(source)(id)) << row.goods_name << " " << id << " " << source;
}

// One gold counts 1000, one coin 1, and a piece of anything else 100, whatever it is. The sum is
// an int, so amounts must stay moderate: about 2.1 million gold would already reach its limit.
static int estimateValue(const std::vector<RewardEntry> &rewards) // a rough value, only for comparisons
{
	int sum = 0;
	for(const RewardEntry &item : rewards) {
		int valueOfOne = 100;
		if(item.type == RewardType::eGold)
			valueOfOne = 1000;
		else if(item.type == RewardType::eCoin)
			valueOfOne = 1;
		sum += item.num * valueOfOne;
	}
	return sum;
}

TEST_F(Economy, EveryRankHasARewardAndHigherRanksABetterOne)
{
	const struct {
		const char *name;
		const std::map<int, RankRewardRow> &rows;
	} ladders[] = {{"arena", loadTable<ArenaCfg>().all()},
				   {"ring", loadTable<RingCfg>().all()},
				   {"tower", loadTable<TowerCfg>().getAllRankReward()},
				   {"mirror", loadTable<DailyTaskCfg>().getRankReward()}};
	for(auto &ladder : ladders) {
		// The first row must start at rank 1, and INT_MAX lets its reward pass. After a row for
		// ranks 2 to 3 the next must start at 4, so neither gaps nor overlaps are accepted, and
		// equal rewards in neighbouring rows fail as well.
		int nextRank = 1, valueOfBetterRank = INT_MAX;
		for(auto &[id, row] : ladder.rows) {
			EXPECT_EQ(row.start_rank, nextRank) << ladder.name << " " << id;
			EXPECT_LT(estimateValue(row.rewards), valueOfBetterRank) << ladder.name << " " << id;
			nextRank = row.end_rank + 1;
			valueOfBetterRank = estimateValue(row.rewards);
		}
	}
}

TEST_F(Economy, RequirementsRiseWithEveryLevel)
{
	// The column is a pointer to a member, which lets one lambda serve tables with different row
	// types. Starting at -1 allows a first requirement of 0; after that, equal neighbours fail.
	const auto expectRise = [](const char *name, const auto &rows, auto column) {
		int previous = -1;
		for(auto &[id, row] : rows) {
			EXPECT_GT(row.*column, previous) << name << " " << id;
			previous = row.*column;
		}
	};

	expectRise("level", loadTable<ExpCfg>().all(), &ExpRow::exp);
	expectRise("VIP", loadTable<VipCfg>().all(), &VipRow::vip_value);
	expectRise("barracks", loadTable<CampCfg>().all(), &CampLevelRow::exp);
	expectRise("guild", loadTable<GuildCfg>().all(), &GuildLevelRow::upgrade_wealth);
	expectRise("duels", loadTable<PvpCfg>().all(), &PvpPositionRow::exp_limit);
	expectRise("flags", loadTable<Team3v3Cfg>().all(), &Team3v3PositionRow::exp_limit);
	expectRise("demons", loadTable<DemonCfg>().get_contribution_rewards(), &DemonContributionRow::contribution);

	// Unlike the columns above, the points of a hunting ground may stay equal from one step to the
	// next.
	for(auto &[ground, row] : loadTable<HuntCfg>().get_grounds())
		EXPECT_TRUE(std::ranges::is_sorted(the<HuntCfg>().getRequirePoint(ground))) << ground;
}

// When a mode opens, the player's level must be high enough for its first barrier.
TEST_F(Economy, ModesArePlayableAsSoonAsTheyOpen)
{
	const auto &functions = loadTable<OpenFunctionCfg>();
	const auto expectPlayable = [&](int function, int firstLevel) {
		EXPECT_LE(firstLevel, functions.get(function)->open_lv) << functions.get(function)->name;
	};

	// The maps are ordered by key, so begin() is the entry with the lowest key. For guard barriers
	// and parkour that key itself is compared as the level.
	expectPlayable(FunctionIDS::Hunt, loadTable<HuntCfg>().get_grounds().begin()->second.lv);
	expectPlayable(FunctionIDS::TeamDungeon, loadTable<MultiCopyCfg>().getAllBarrier().front()->lv);
	expectPlayable(FunctionIDS::GuardBarrier, loadTable<GuardBarrierCfg>().all().begin()->first);
	expectPlayable(FunctionIDS::Parkour, loadTable<ParkourCfg>().get_barriers().begin()->first);
	expectPlayable(FunctionIDS::Abyss, loadTable<AbyssCfg>().getBarriersFromSeriesID(1).front()->open_lv);

	for(auto &[id, trial] : loadTable<TrialBarrierCfg>().get_all_barriers()) {
		// The trial's ID minus 1 is the index, so the order here must match the IDs, which have to
		// lie between 1 and 4.
		constexpr int TRIAL_FUNCTIONS[] = {FunctionIDS::TrialBarrier, FunctionIDS::TrialBarrier_QILIN,
										   FunctionIDS::TrialBarrier_PIXIE, FunctionIDS::TrialBarrier_WUSHEN};
		expectPlayable(TRIAL_FUNCTIONS[id - 1], trial.open_lv);
		expectPlayable(TRIAL_FUNCTIONS[id - 1], trial.dungeons.begin()->second->open_lv);
	}
}

// The barracks name all of these qualities as possible.
TEST_F(Economy, VisitorsOfEveryListedQualityCome)
{
	for(auto &[level, row] : loadTable<CampCfg>().all())
		for(const VisitorChance &quality : row.visitor_color_possibility)
			EXPECT_GT(quality.chance, 0) << "level " << level << ", quality " << quality.color;
}

// Counts both the first and the last day: from 30 April to 2 May gives 3. The start date is read
// from index 0 and the end date from index 6, so open_time needs at least nine numbers; those at 3
// to 5 play no part.
static int countDays(const ActivitySuiteRow &suite)
{
	const auto dayAt = [&](int index) { // year, month and day from this index on
		const auto &time = suite.open_time;
		return std::chrono::sys_days(std::chrono::year(time[index]) / time[index + 1] / time[index + 2]);
	};
	return (dayAt(6) - dayAt(0)).count() + 1;
}

TEST_F(Economy, EveryEventHasAPageEnoughDaysAndRewards)
{
	const auto &activities = loadTable<ActivityCfg>();
	std::set<int> scheduledEvents;
	// This loop must run first, as it collects the scheduled events that the second loop looks up.
	// It also requires a suite to last at least param1 days for each of its events.
	for(auto &[id, suite] : activities.getActivitySuites()) {
		scheduledEvents.insert(suite.act_list.begin(), suite.act_list.end());
		for(const int event : suite.act_list)
			EXPECT_GE(countDays(suite), activities.getActivityInstances().at(event).param1) << id << " " << event;
	}

	for(auto &[id, event] : activities.getActivityInstances()) {
		const ActivityTemplateRow *page = activities.getTemplatesByID(event.act_template_id);
		// An assertion rather than an expectation, because the page is dereferenced from here on.
		ASSERT_TRUE(page) << id;
		EXPECT_TRUE(scheduledEvents.contains(id)) << page->title << " " << id;

		constexpr int PROGRESS = 2, RANKING = 3, DRAWS = 5, COMPOSING = 6;
		const bool hasRewards = page->act_type == PROGRESS || page->act_type == RANKING || page->act_type == DRAWS ||
								page->act_type == COMPOSING;
		if(!hasRewards)
			continue;
		EXPECT_FALSE(event.param2.empty()) << id;
		// Steps are separated by # and have their rewards behind a colon. In a step without a
		// colon, find returns npos and substr throws, which fails the test as well.
		for(const std::string &step : split(event.param2, "#"))
			EXPECT_FALSE(parseRewards(step.substr(step.find(':'))).empty()) << id << " " << step;
	}
}

// The value of a reward by the gold prices in the shops. Goods that no shop sells for gold count nothing.
static double estimateGold(const std::vector<RewardEntry> &rewards)
{
	constexpr double COINS_PER_GOLD = 1000;
	double sum = 0;
	for(const RewardEntry &item : rewards) {
		if(item.type == RewardType::eGold)
			sum += item.num;
		if(item.type == RewardType::eCoin)
			sum += item.num / COINS_PER_GOLD;
		if(item.type != RewardType::eGoods)
			continue;
		// The first gold offer for the goods decides and the rest are skipped. Three pieces from a
		// pack of 2 for 5 gold are worth 3 * 5 / 2 = 7.5.
		for(auto &[id, offer] : the<MallCfg>().all())
			if(offer.goods_id == item.goods_id && offer.currency_type == CurrencyType::eGold) {
				sum += item.num * double(offer.price) / offer.sell_param.pack;
				break;
			}
	}
	return sum;
}

TEST_F(Economy, LastStepOfAnEventHasTheBestReward)
{
	constexpr int PROGRESS = 2;
	// Needed by estimateGold, although the test itself doesn't use the result.
	loadTable<MallCfg>();
	const auto &activities = loadTable<ActivityCfg>();
	for(auto &[id, event] : activities.getActivityInstances()) {
		const bool isSale = event.act_template_id == ActivityKind::limitedSale;
		if(!isSale && activities.getTemplatesByID(event.act_template_id)->act_type != PROGRESS)
			continue;

		// previousBest lags one step behind, so after the loop it covers all steps but the last.
		// Values of 5, 8 and 20 leave 8 and 20. With a single step it stays 0, so that step must
		// be worth something.
		double previousBest = 0, lastValue = 0;
		for(const std::string &step : split(event.param2, "#")) {
			const size_t colon = step.find(':');
			previousBest = std::max(previousBest, lastValue);
			lastValue = estimateGold(parseRewards(step.substr(colon + 1)));
			// In a limited sale the number before the colon is the price, and the goods must be
			// worth at least that much. Other events have no price, and 0 lets them pass.
			const int price = isSale ? std::stoi(step.substr(0, colon)) : 0;
			EXPECT_GE(lastValue, price) << id;
		}
		EXPECT_GT(lastValue, previousBest) << id;
	}
}
