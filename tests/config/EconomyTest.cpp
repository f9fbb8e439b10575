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
		const auto known = coinsByGoods.try_emplace(goodsId, 0);
		const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
		if(!known.second || !goods)
			return known.first->second;
		double apart = 0;
		for(const RewardEntry &part : goods->decompose_items)
			apart += part.type == RewardType::eCoin ? part.num : part.num * maxCoinsFor(part.goods_id);
		double better = 0;
		if(const ComposeRow *rule = the<ComposeCfg>().get(goodsId))
			better = (maxCoinsFor(rule->target_id) - rule->currency_num) / rule->required_num;
		return coinsByGoods[goodsId] = std::max({double(goods->can_sell ? goods->sell_price : 0), apart, better});
	}

	std::map<int, double> coinsByGoods;
};

TEST_F(Economy, BoughtGoodsCantBeSoldAtAProfit)
{
	constexpr double COINS_FOR_GOLD = 700; // exchange rate of the bank in the first chapter
	loadTable<GoodsCfg>();
	loadTable<ComposeCfg>();
	const auto look = [&](int goodsId, int number, int currency, int price) {
		if(currency == CurrencyType::eCoin || currency == CurrencyType::eGold) {
			EXPECT_LT(number * maxCoinsFor(goodsId), price * (currency == CurrencyType::eGold ? COINS_FOR_GOLD : 1))
				<< goodsId;
		}
	};
	for(auto &[id, offer] : loadTable<MallCfg>().all())
		look(offer.goods_id, offer.sell_param.pack, offer.currency_type, offer.price);
	const auto &camp = loadTable<CampCfg>();
	for(int id = 1; const CampBusinessRow *offer = camp.get_base_business_by_id(id); id++)
		look(offer->goods_id, offer->num, offer->currency_type, offer->currency_num);
	for(auto &[id, goods] : the<GoodsCfg>().all()) {
		if(const GoodsPriceRow *price = loadTable<MountCfg>().getLucky(id))
			look(id, 1, price->currency_type, price->currency_value);
		for(const RewardEntry &part : goods.decompose_items)
			EXPECT_NE(part.type, RewardType::eGold) << id;
	}
}

TEST_F(Economy, GoodsCostTheSameGoldInAllShops)
{
	std::map<int, double> prices;
	const auto look = [&](int goodsId, double price) {
		EXPECT_NEAR(prices.try_emplace(goodsId, price).first->second, price, price / 10) << goodsId;
	};
	for(auto &[id, offer] : loadTable<MallCfg>().all())
		if(offer.currency_type == CurrencyType::eGold)
			look(offer.goods_id, double(offer.price) / offer.sell_param.pack);
	const auto &mounts = loadTable<MountCfg>();
	for(auto &[id, goods] : loadTable<GoodsCfg>().all()) {
		if(const GoodsPriceRow *price = mounts.getLucky(id))
			look(id, price->currency_value);
		if(id == 91250001) // a tool that the wishing pool sells, too
			look(id, goods.other_data.at(0));
	}
}

// Tips name shops, draws and team dungeons as sources of goods. The secret draw isn't checked, as only the server knows
// its prizes.
TEST_F(Economy, GoodsAreAvailableWhereTheirTipsSay)
{
	const auto &goods = loadTable<GoodsCfg>();
	const auto arena = loadTable<MallCfg>().getType(4);
	const auto &draws = loadTable<DrawCfg>();
	const auto &teams = loadTable<MultiCopyCfg>();
	const std::map<std::string, std::function<bool(int)>> places{
		{"arenashop",
		 [&](int id) { return std::ranges::any_of(arena, [&](auto &offer) { return offer.second->goods_id == id; }); }},
		{"draw",
		 [&](int id) {
			 return draws.getCoinPrizes().contains(id) || draws.getGuaranteedCoinPrizes().contains(id) ||
					draws.getGoldPrizes().contains(id) || draws.getGuaranteedGoldPrizes().contains(id);
		 }},
		{"multicopy",
		 [&](int id) {
			 return std::ranges::any_of(teams.getAllBarrier(), [&](const TeamBarrierRow *barrier) {
				 return std::ranges::any_of(barrier->reward, [&](const RewardEntry &item) {
					 return goodsIdForCareer(item.goods_id, id / 10000 % 10) == id;
				 });
			 });
		 }},
		{"drawspec", [](int) { return true; }}};
	for(auto &[id, row] : goods.all())
		for(const std::string &word : row.output)
			EXPECT_TRUE(places.at(word)(id)) << row.goods_name << " " << id << " " << word;
}

static int estimateValue(const std::vector<RewardEntry> &rewards) // a rough value, only for comparisons
{
	int sum = 0;
	for(const RewardEntry &item : rewards)
		sum += item.num * (item.type == RewardType::eGold ? 1000 : item.type == RewardType::eCoin ? 1 : 100);
	return sum;
}

TEST_F(Economy, EveryRankHasARewardAndHigherRanksABetterOne)
{
	const std::pair<const char *, const std::map<int, RankRewardRow> &> ladders[] = {
		{"arena", loadTable<ArenaCfg>().all()},
		{"ring", loadTable<RingCfg>().all()},
		{"tower", loadTable<TowerCfg>().getAllRankReward()},
		{"mirror", loadTable<DailyTaskCfg>().getRankReward()}};
	for(auto &[name, rows] : ladders) {
		int rank = 1, above = INT_MAX;
		for(auto &[id, row] : rows) {
			EXPECT_EQ(row.start_rank, std::exchange(rank, row.end_rank + 1)) << name << " " << id;
			EXPECT_LT(estimateValue(row.rewards), std::exchange(above, estimateValue(row.rewards)))
				<< name << " " << id;
		}
	}
}

TEST_F(Economy, RequirementsRiseWithEveryLevel)
{
	const auto rises = [](const char *name, const auto &rows, auto member) {
		int before = -1;
		for(auto &[id, row] : rows)
			EXPECT_GT(row.*member, std::exchange(before, row.*member)) << name << " " << id;
	};
	rises("level", loadTable<ExpCfg>().all(), &ExpRow::exp);
	rises("VIP", loadTable<VipCfg>().all(), &VipRow::vip_value);
	rises("barracks", loadTable<CampCfg>().all(), &CampLevelRow::exp);
	rises("guild", loadTable<GuildCfg>().all(), &GuildLevelRow::upgrade_wealth);
	rises("duels", loadTable<PvpCfg>().all(), &PvpPositionRow::exp_limit);
	rises("flags", loadTable<Team3v3Cfg>().all(), &Team3v3PositionRow::exp_limit);
	rises("demons", loadTable<DemonCfg>().get_contribution_rewards(), &DemonContributionRow::contribution);
	for(auto &[ground, row] : loadTable<HuntCfg>().get_grounds())
		EXPECT_TRUE(std::ranges::is_sorted(the<HuntCfg>().getRequirePoint(ground))) << ground;
}

// When a mode opens, the player's level must be high enough for its first barrier.
TEST_F(Economy, ModesArePlayableAsSoonAsTheyOpen)
{
	const auto &functions = loadTable<OpenFunctionCfg>();
	const auto begins = [&](int function, int level) {
		EXPECT_LE(level, functions.get(function)->open_lv) << functions.get(function)->name;
	};
	begins(FunctionIDS::Hunt, loadTable<HuntCfg>().get_grounds().begin()->second.lv);
	begins(FunctionIDS::TeamDungeon, loadTable<MultiCopyCfg>().getAllBarrier().front()->lv);
	begins(FunctionIDS::GuardBarrier, loadTable<GuardBarrierCfg>().all().begin()->first);
	begins(FunctionIDS::Parkour, loadTable<ParkourCfg>().get_barriers().begin()->first);
	begins(FunctionIDS::Abyss, loadTable<AbyssCfg>().getBarriersFromSeriesID(1).front()->open_lv);
	for(auto &[id, trial] : loadTable<TrialBarrierCfg>().get_all_barriers()) {
		constexpr int doors[] = {FunctionIDS::TrialBarrier, FunctionIDS::TrialBarrier_QILIN,
								 FunctionIDS::TrialBarrier_PIXIE, FunctionIDS::TrialBarrier_WUSHEN};
		begins(doors[id - 1], trial.open_lv);
		begins(doors[id - 1], trial.dungeons.begin()->second->open_lv);
	}
}

static int countDays(const ActivitySuiteRow &suite)
{
	const auto day = [&](int place) {
		const auto &all = suite.open_time;
		return std::chrono::sys_days(std::chrono::year(all[place]) / all[place + 1] / all[place + 2]);
	};
	return (day(6) - day(0)).count() + 1;
}

TEST_F(Economy, EveryEventHasAPageEnoughDaysAndRewards)
{
	const auto &activities = loadTable<ActivityCfg>();
	std::set<int> planned, pages;
	for(auto &[id, suite] : activities.getActivitySuites()) {
		planned.insert(suite.act_list.begin(), suite.act_list.end());
		for(const int event : suite.act_list)
			EXPECT_GE(countDays(suite), activities.getActivityInstances().at(event).param1) << id << " " << event;
	}
	for(auto &[id, event] : activities.getActivityInstances()) {
		const ActivityTemplateRow *page = activities.getTemplatesByID(event.act_template_id);
		ASSERT_TRUE(page) << id;
		EXPECT_TRUE(planned.contains(id)) << page->title << " " << id;
		constexpr int PROGRESS = 2, RANKING = 3, DRAWS = 5, COMPOSING = 6;
		const bool pays = page->act_type == PROGRESS || page->act_type == RANKING || page->act_type == DRAWS ||
						  page->act_type == COMPOSING;
		EXPECT_TRUE(!pays || !event.param2.empty()) << id;
		for(const std::string &step : split(event.param2, "#"))
			EXPECT_TRUE(!pays || !parseRewards(step.substr(step.find(':'))).empty()) << id << " " << step;
	}
}
