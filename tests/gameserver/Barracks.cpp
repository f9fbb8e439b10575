/*
 * Runs a player's barracks: visitors arrive and are seen off for rewards and experience, while
 * work, investments and the manager go on over time. The state lies mostly in one Barracks object
 * per player, which barracksOf fills on first use. updateBarracks runs on the player tick and
 * brings that state up to the present through advanceTo, while the message handlers change it at
 * once. Whether the player or the manager sends a visitor away, it happens in seeOffVisitor, which
 * may also raise the level. That can add facilities and visitors, so pointers to a facility or to
 * the removed visitor mustn't be used after it.
 */
#include "gameserver/Barracks.h"
#include "config/tables/CampCfg.h"
#include "core/Enums.h"
#include "features/camp/CampRules.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"

// Visitors come every half hour, or at once for gold. For each visitor that the player sees off, the barracks gets one
// point of experience towards its next level.
namespace {
using namespace FacilityType;
using namespace FacilityState;
using namespace VisitorType;
using Rewards = std::vector<DATA_REWARD_ITEM>;

constexpr int VISIT_INTERVAL_SECONDS = 1800, VISITORS_PER_VISIT = 3;
constexpr int WORK_SECONDS = 600, MANAGER_SECONDS = 86400;
constexpr int CALL_GOLD = 10, UNLOCK_GOLD = 10, MANAGER_GOLD = 30;

struct CallsToday {
	int count = 0; // how often the player paid gold to call visitors at once
};
struct PedlarToday {
	std::vector<uint8_t> boughtGoods; // ids of CampBusinessRows
};

const CampLevelRow &barracksLevelRow(const Barracks &barracks)
{
	return *table<CampCfg>().get_base_camp_by_lv(barracks.level);
}

// A guild skill increases the coins, except a soldier's stake.
Rewards visitorRewards(Player &player, int type, int color)
{
	const CampVisitorRow &row = *table<CampCfg>().get_base_visitor_by_type_and_color(type, color);
	const auto rewards = rewardsForCareer(row.reward, player.role.ga.career);
	return type == VISITOR_TYPE_SOLDIER ? rewards : addGuildSkillBonus(player, rewards);
}

// ---------------------------------------------------------------- facilities

Barracks::Facility *findFacility(Barracks &barracks, int type, int id)
{
	for(auto &facility : barracks.facilities)
		if(facility.info.type == type && facility.info.id == id)
			return &facility;
	return nullptr;
}

// Adds the fields and stables that are new at this level. The first field and the first stable are already unlocked.
std::vector<DATA_CAMP_FACILITY> addNewFacilities(Barracks &barracks)
{
	const auto &row = barracksLevelRow(barracks);
	std::vector<DATA_CAMP_FACILITY> newFacilities;
	for(auto [type, count] :
		{std::pair{FACILITY_TYPE_FIELD, row.facility_field_num}, {FACILITY_TYPE_STABLE, row.facility_stable_num}})
		for(int id = 1; id <= count; id++) {
			// This runs for a new barracks and again at each new level, so facilities that exist
			// keep their state. If the number of fields rises from 2 to 3, only field 3 is added,
			// and it is locked until the player pays.
			if(findFacility(barracks, type, id))
				continue;
			const auto state = id == 1 ? CAMP_FACILITY_STATE_NORMAL : CAMP_FACILITY_STATE_NOT_OPENED;
			const DATA_CAMP_FACILITY info{uint8_t(id), type, state};
			newFacilities.push_back(info);
			barracks.facilities.push_back({info});
		}
	return newFacilities;
}

VisitorType::Value workerType(const Barracks::Facility &facility)
{
	return facility.info.type == FACILITY_TYPE_FIELD ? VISITOR_TYPE_RECRUIT : VISITOR_TYPE_RIDER;
}

bool needsFacility(int visitorType)
{
	return visitorType == VISITOR_TYPE_RECRUIT || visitorType == VISITOR_TYPE_RIDER;
}

// Treats every type except a recruit as a rider, so callers check needsFacility first. Returns
// null if all the matching facilities are locked, busy or waiting to be cleaned.
Barracks::Facility *findFreeFacility(Barracks &barracks, int visitorType)
{
	const auto facilityType = visitorType == VISITOR_TYPE_RECRUIT ? FACILITY_TYPE_FIELD : FACILITY_TYPE_STABLE;
	for(auto &facility : barracks.facilities)
		if(facility.info.type == facilityType && facility.info.state == CAMP_FACILITY_STATE_NORMAL)
			return &facility;
	return nullptr;
}

// Pays the rewards of a recruit or rider, which come only after the work and not on assignment.
// The visitor has been removed by then, so the rewards depend on the color that startWork stored
// in the facility.
BarracksFacilityCleaned cleanFacility(Player &player, const CleanBarracksFacility &request)
{
	enum Refusal : uint8_t { IS_CLEAN = 1, IS_WORKING, IS_LOCKED };
	auto *facility = findFacility(barracksOf(player), request.type, request.id);
	if(!facility || facility->info.state == CAMP_FACILITY_STATE_NOT_OPENED)
		return {IS_LOCKED};
	if(facility->info.state == CAMP_FACILITY_STATE_CD)
		return {IS_WORKING};
	if(facility->info.state != CAMP_FACILITY_STATE_CLEAN_REQUIRED)
		return {IS_CLEAN};

	facility->info.state = CAMP_FACILITY_STATE_NORMAL;
	const auto rewards = visitorRewards(player, workerType(*facility), facility->workerColor);
	giveRewards(player, rewards);
	return {.type = request.type, .id = request.id, .rewards = rewards};
}

BarracksFacilityUnlocked unlockFacility(Player &player, const UnlockBarracksFacility &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, ALREADY_UNLOCKED, LEVEL_TOO_LOW };
	auto *facility = findFacility(barracksOf(player), request.type, request.id);
	if(!facility)
		return {LEVEL_TOO_LOW};
	if(facility->info.state != CAMP_FACILITY_STATE_NOT_OPENED)
		return {ALREADY_UNLOCKED};
	if(!pay(player, RewardType::eGold, UNLOCK_GOLD))
		return {NO_GOLD};
	facility->info.state = CAMP_FACILITY_STATE_NORMAL;
	return {0, facility->info};
}

// ---------------------------------------------------------------- visitors come and leave

template <class Chances> int drawIndex(Barracks &barracks, const Chances &chances)
{
	std::vector<int> weights;
	for(auto &row : chances)
		weights.push_back(row.chance);
	// Returns an index into the list, not the type or color itself. The chances are relative
	// weights: 50, 30 and 20 pick index 0 in half of the draws, and so do 5, 3 and 2.
	return std::discrete_distribution<>(weights.begin(), weights.end())(barracks.random);
}

// May be called while updateBarracks replays past times, when the next visit can already lie
// behind now(). The countdown then stays at 0 instead of turning negative.
int secondsUntilVisitors(const Barracks &barracks)
{
	return std::max(0.0, barracks.nextVisitorsAt - now());
}

DATA_CAMP_VISITOR insertVisitor(Barracks &barracks, VisitorType::Value type, int color, bool paidWithGold = false)
{
	// Takes the lowest free id, so ids are reused and stay small for the uint8_t in the messages.
	// With visitors 1 and 3 present, the new one gets 2.
	int freeId = 1;
	while(barracks.visitors.contains(freeId))
		freeId++;
	const DATA_CAMP_VISITOR info{uint8_t(freeId), type, uint8_t(color), paidWithGold};
	barracks.visitors[freeId] = {info};
	return info;
}

Barracks::Visitor *findVisitor(Barracks &barracks, int id, VisitorType::Value type)
{
	const auto it = barracks.visitors.find(id);
	const bool isFound = it != barracks.visitors.end() && it->second.info.type == type;
	return isFound ? &it->second : nullptr;
}

// Experience counts from 0 again at each level. The level has to rise first, as addNewFacilities
// and the limits for new visitors read the row of the new level.
void raiseBarracksLevel(Player &player, Barracks &barracks)
{
	barracks.level++;
	barracks.exp = 0;
	player.push(BarracksUpgraded{0, addNewFacilities(barracks)});
	addRandomVisitors(player, barracksLevelRow(barracks).reward_visitor_num);
}

// Removes the visitor and gives the rewards. `facilityId` is the field or stable where the visitor will work, 0 for
// none.
void seeOffVisitor(Player &player, int visitorId, const Rewards &rewards, int facilityId = 0)
{
	auto &barracks = barracksOf(player);
	barracks.visitors.erase(visitorId);
	barracks.exp++;
	countDailyTaskProgress(player, FunctionIDS::Camp);
	giveRewards(player, rewards);

	barracks.seenOffOnDay++;
	// Sent before the level is checked, so it carries the experience that was reached. If the next
	// level needs 10, the client sees 10 here and then gets BarracksUpgraded.
	player.push(BarracksVisitorLeft{.visitor_id = uint8_t(visitorId),
									.camp_exp = barracks.exp,
									.facility_id = uint8_t(facilityId),
									.visitors_assigned_count = barracks.seenOffOnDay,
									.rewards = rewards});

	// Null at the highest level, where experience goes on growing without effect. It rises by one
	// per visitor and is checked each time, so one step up is enough.
	const CampLevelRow *nextLevel = table<CampCfg>().get_base_camp_by_lv(barracks.level + 1);
	if(nextLevel && barracks.exp >= nextLevel->exp)
		raiseBarracksLevel(player, barracks);
}

// Refers to the day that advanceTo reached last. assignVisitor and the manager stop at the limit,
// while a game of dice or a merchant's last payment adds to the count without asking for it.
bool isDailyLimitReached(const Barracks &barracks)
{
	return barracks.seenOffOnDay >= barracksLevelRow(barracks).visitor_num_limit;
}

void startWork(Player &player, const DATA_CAMP_VISITOR &visitor, Barracks::Facility &facility, double startTime)
{
	// Fill in the facility before the visitor is seen off: a new level may add to the vector and
	// move its elements, which leaves `facility` dangling. Its id is passed by value, so it is
	// read in time.
	facility.info.state = CAMP_FACILITY_STATE_CD;
	facility.workEnd = startTime + WORK_SECONDS;
	facility.workerColor = visitor.color;
	seeOffVisitor(player, visitor.id, {}, facility.info.id);
}

// Returns the code of the refusal, or 0.
uint8_t assignVisitor(Player &player, int visitorId)
{
	enum Refusal : uint8_t { VISITOR_GONE = 1, NO_FREE_FACILITY, DAILY_LIMIT_REACHED = 4, CANNOT_BE_ASSIGNED };
	auto &barracks = barracksOf(player);
	const auto it = barracks.visitors.find(visitorId);
	if(it == barracks.visitors.end())
		return VISITOR_GONE;
	if(isDailyLimitReached(barracks))
		return DAILY_LIMIT_REACHED;
	const Barracks::Visitor visitor = it->second; // a copy, since the visitor will be removed
	// The player sends a soldier away by playing dice, and a merchant with an investment by
	// claiming the last payment. A merchant without one can leave here for the usual visitor
	// rewards.
	if(visitor.info.type == VISITOR_TYPE_SOLDIER || visitor.investedAt)
		return CANNOT_BE_ASSIGNED;

	if(!needsFacility(visitor.info.type)) {
		seeOffVisitor(player, visitorId, visitorRewards(player, visitor.info.type, visitor.info.color));
		return 0;
	}
	auto *facility = findFreeFacility(barracks, visitor.info.type);
	if(!facility)
		return NO_FREE_FACILITY;
	startWork(player, visitor.info, *facility, now());
	return 0;
}

BarracksVisitorsCalled callVisitors(Player &player, const CallBarracksVisitors &)
{
	enum Refusal : uint8_t { NO_ROOM = 1, NO_GOLD = 3 };
	const auto &barracks = barracksOf(player);
	const int limit = barracksLevelRow(barracks).visitor_num_limit_simultaneously;
	const int count = countBuyableVisitors(limit, barracks.visitors.size());
	if(count == 0)
		return {NO_ROOM};
	if(!pay(player, RewardType::eGold, CALL_GOLD))
		return {NO_GOLD};
	player.dailyData<CallsToday>().count++;
	// This pushes the visitors themselves, so the reply needs only their number. Room was checked
	// before the payment, so a call without room costs no gold.
	addRandomVisitors(player, count, true);
	return {0, count};
}

// ---------------------------------------------------------------- soldiers and merchants

// The player bets on a high or a low sum of three dice. A right guess wins the soldier's stake, and a wrong one costs
// nothing.
void playDiceWithSoldier(Player &player, const PlayBarracksDice &request)
{
	enum Refusal : uint8_t { SOLDIER_GONE = 2, INVALID_BET = 4 };
	constexpr int HIGH = 1, LOW = 2, LOWEST_HIGH_SUM = 11;
	auto &barracks = barracksOf(player);
	const auto *soldier = findVisitor(barracks, request.visitor_id, VISITOR_TYPE_SOLDIER);
	if(!soldier)
		return player.push(BarracksDicePlayed{SOLDIER_GONE});
	if(request.select != HIGH && request.select != LOW)
		return player.push(BarracksDicePlayed{INVALID_BET});

	BarracksDicePlayed reply;
	int sum = 0;
	for(uint8_t die = 1; die <= 3; die++) {
		const uint8_t points = 1 + barracks.random() % 6;
		reply.points.push_back({die, points});
		sum += points;
	}
	// Three dice give 3 to 18, and 11 or more is high, so either bet wins in 108 of 216 throws.
	// For example, 4, 5 and 2 make 11: HIGH wins and LOW loses.
	const int result = sum >= LOWEST_HIGH_SUM ? HIGH : LOW;
	if(result == request.select) {
		const auto stake = visitorRewards(player, VISITOR_TYPE_SOLDIER, soldier->info.color);
		reply.result = 1;
		reply.coin = stake.at(0).num;
		giveRewards(player, stake);
	}
	player.push(reply);
	// The soldier is removed last, because `soldier` points into the map and its color is needed
	// for the stake. The client also gets the result before the soldier leaves.
	seeOffVisitor(player, request.visitor_id, {});
}

const CampInvestmentRow &investmentTerms(const Barracks::Visitor &merchant)
{
	return *table<CampCfg>().get_base_investment_by_color(merchant.info.color);
}

// The number of payments that have become due since the investment, including those that the player has taken.
int countPayments(const Barracks::Visitor &merchant)
{
	if(!merchant.investedAt)
		return 0;
	const auto &terms = investmentTerms(merchant);
	// The fraction is cut off and the number is capped. With 3 payments, one every 600 seconds,
	// 1500 seconds after the investment give 2, and an hour gives 3.
	return std::min<int>(terms.income_times, (now() - merchant.investedAt) / terms.income_duration);
}

BarracksInvestment makeInvestmentState(Player &player, const RequestBarracksInvestment &request)
{
	const auto *merchant = findVisitor(barracksOf(player), request.visitor_id, VISITOR_TYPE_MERCHANT);
	if(!merchant || !merchant->investedAt)
		return {request.visitor_id};

	const auto &terms = investmentTerms(*merchant);
	const int payments = countPayments(*merchant);
	// With a payment every 600 seconds and 1500 seconds gone, 2 have come due, so the next one is
	// at 3 * 600 = 1800 and 300 seconds remain. After the last payment there is no next one, and
	// the time sent is 0.
	const double nextPaymentAt = merchant->investedAt + (payments + 1) * terms.income_duration;
	return {.visitor_id = request.visitor_id,
			.has_invest = 1,
			.remain_time = payments < terms.income_times ? int(nextPaymentAt - now()) : 0,
			.due_income = (payments - merchant->paymentsTaken) * terms.final_income};
}

BarracksInvestmentMade investInMerchant(Player &player, const MakeBarracksInvestment &request)
{
	enum Refusal : uint8_t { NO_COINS = 1, ALREADY_INVESTED, MERCHANT_GONE };
	auto *merchant = findVisitor(barracksOf(player), request.visitor_id, VISITOR_TYPE_MERCHANT);
	if(!merchant)
		return {MERCHANT_GONE};
	if(merchant->investedAt)
		return {ALREADY_INVESTED};
	if(!pay(player, RewardType::eCoin, investmentTerms(*merchant).investment))
		return {NO_COINS};
	merchant->investedAt = now();
	return {};
}

// The merchant leaves after the last payment.
void claimProfit(Player &player, const ClaimBarracksProfit &request)
{
	enum Refusal : uint8_t { NO_PROFIT_YET = 1, NOT_INVESTED = 3 };
	auto *merchant = findVisitor(barracksOf(player), request.visitor_id, VISITOR_TYPE_MERCHANT);
	if(!merchant || !merchant->investedAt)
		return player.push(BarracksProfitClaimed{NOT_INVESTED});
	const int duePayments = countPayments(*merchant) - merchant->paymentsTaken;
	if(duePayments == 0)
		return player.push(BarracksProfitClaimed{NO_PROFIT_YET});

	const auto &terms = investmentTerms(*merchant);
	// Takes all the due payments at once. If 2 of 3 have come due and 1 was taken, this pays 1.
	// The third later makes paymentsTaken equal to income_times, which countPayments can't exceed,
	// and the merchant leaves.
	merchant->paymentsTaken += duePayments;
	const Rewards profit{{RewardType::eCoin, duePayments * terms.final_income}};
	giveRewards(player, profit);
	player.push(BarracksProfitClaimed{0, profit});
	if(merchant->paymentsTaken == terms.income_times)
		seeOffVisitor(player, request.visitor_id, {});
}

// ---------------------------------------------------------------- the manager

void addManagerEarning(Barracks &barracks, VisitorType::Value visitorType, int color, const Rewards &rewards)
{
	// The id keeps rising even after the list is cleared, so updateBarracks can compare it with an
	// earlier value to see whether anything was added.
	barracks.lastEarningId++;
	barracks.managerEarnings.push_back({barracks.lastEarningId, visitorType, uint8_t(color), rewards});
}

// The rewards of a visitor whom the manager sees off. The manager wins about half of the games of dice.
Rewards managerRewards(Player &player, Barracks &barracks, const Barracks::Visitor &visitor)
{
	if(visitor.info.type == VISITOR_TYPE_SOLDIER && barracks.random() % 2 != 0)
		return {};
	if(visitor.info.type == VISITOR_TYPE_MERCHANT) {
		// The player isn't charged for an investment of the manager, so its price is deducted
		// here: 3 payments of 500 for 1000 coins leave 500.
		const auto &terms = investmentTerms(visitor);
		return {{RewardType::eCoin, terms.final_income * terms.income_times - terms.investment}};
	}
	return visitorRewards(player, visitor.info.type, visitor.info.color);
}

void letManagerClean(Player &player, Barracks &barracks)
{
	for(auto &facility : barracks.facilities) {
		if(facility.info.state != CAMP_FACILITY_STATE_CLEAN_REQUIRED)
			continue;
		// The facility is free again in the same step, so letManagerSeeOffVisitors, which runs
		// next, can put a waiting visitor there. The rewards go to the manager's earnings, so the
		// message to the client has none.
		facility.info.state = CAMP_FACILITY_STATE_NORMAL;
		const auto visitorType = workerType(facility);
		addManagerEarning(barracks, visitorType, facility.workerColor,
						  visitorRewards(player, visitorType, facility.workerColor));
		player.push(BarracksFacilityCleaned{.type = facility.info.type, .id = facility.info.id});
	}
}

void letManagerSeeOffVisitors(Player &player, Barracks &barracks, double time)
{
	const auto visitors = barracks.visitors; // a copy, since visitors are removed and new ones may arrive
	for(auto &[visitorId, visitor] : visitors) {
		// A merchant with the player's own investment stays for claimProfit. The limit is checked
		// again for each visitor, since each one seen off raises the count and may raise the
		// level, and with it the limit.
		if(visitor.investedAt || isDailyLimitReached(barracks))
			continue;
		if(!needsFacility(visitor.info.type)) {
			const auto rewards = managerRewards(player, barracks, visitor);
			if(!rewards.empty())
				addManagerEarning(barracks, visitor.info.type, visitor.info.color, rewards);
			seeOffVisitor(player, visitorId, {});
		} else if(auto *facility = findFreeFacility(barracks, visitor.info.type)) {
			startWork(player, visitor.info, *facility, time);
		}
	}
}

// Adds up the rewards from one type of visitor, or from all visitors if `visitorType` is 0.
Rewards sumManagerEarnings(const Barracks &barracks, int visitorType = 0)
{
	// Merges equal rewards: 100 and 50 coins from two visitors become one entry of 150, while
	// different goods keep separate entries.
	std::map<std::pair<int, int>, int> sums; // by type of reward and id of the goods
	for(auto &earning : barracks.managerEarnings)
		for(auto &item : earning.rewards)
			if(visitorType == 0 || earning.type == visitorType)
				sums[{item.type, item.goods_id}] += item.num;

	Rewards rewards;
	for(auto &[typeAndGoods, num] : sums)
		rewards.push_back({uint8_t(typeAndGoods.first), num, typeAndGoods.second});
	return rewards;
}

BarracksManagerReport makeManagerReport(Player &player)
{
	const auto &barracks = barracksOf(player);
	const double remainingSeconds = std::max(0.0, barracks.managerLeavesAt - now());
	const bool isEmployed = remainingSeconds > 0;
	BarracksManagerReport report{uint8_t(isEmployed), int(remainingSeconds), barracks.managerEarnings};
	for(int type = VISITOR_TYPE_VAGRANT; type <= VISITOR_TYPE_MERCHANT; type++) {
		const auto rewards = sumManagerEarnings(barracks, type);
		if(!rewards.empty())
			report.rewards_by_type.push_back({VisitorType::Value(type), rewards});
	}
	return report;
}

BarracksManagerEmployed employManager(Player &player, const EmployBarracksManager &)
{
	enum Refusal : uint8_t { ALREADY_EMPLOYED = 1, NO_GOLD };
	auto &barracks = barracksOf(player);
	if(barracks.managerLeavesAt > now())
		return {ALREADY_EMPLOYED};
	if(!pay(player, RewardType::eGold, MANAGER_GOLD))
		return {NO_GOLD};
	barracks.managerLeavesAt = now() + MANAGER_SECONDS;
	return {};
}

BarracksManagerRewardsClaimed claimManagerRewards(Player &player, const ClaimBarracksManagerRewards &)
{
	auto &barracks = barracksOf(player);
	const auto rewards = sumManagerEarnings(barracks);
	const bool isRefused = rewards.empty();
	barracks.managerEarnings.clear();
	giveRewards(player, rewards);
	return {isRefused, barracks.exp, rewards};
}

// ---------------------------------------------------------------- the pedlar

// Each day the pedlar offers the next goods of the table.
std::vector<uint8_t> pedlarGoods()
{
	constexpr int GOODS_PER_DAY = 6;
	const int goodsCount = table<CampCfg>().businessCount();
	std::vector<uint8_t> goods(GOODS_PER_DAY);
	// The ids start at 1 and wrap around. With 20 goods, day 3 has the offset 18 and offers 19,
	// 20, 1, 2, 3 and 4.
	for(int i = 0; i < GOODS_PER_DAY; i++)
		goods[i] = 1 + (the<Days>().dayNumber() * GOODS_PER_DAY + i) % goodsCount;
	return goods;
}

BarracksGoodsBought buyFromPedlar(Player &player, const BuyBarracksGoods &request)
{
	enum Refusal : uint8_t { NO_MONEY = 1, ALREADY_BOUGHT, NOT_FOR_SALE };
	auto &boughtGoods = player.dailyData<PedlarToday>().boughtGoods;
	const CampBusinessRow *row = table<CampCfg>().get_base_business_by_id(request.id);
	if(!row || !std::ranges::count(pedlarGoods(), request.id))
		return {NOT_FOR_SALE};
	if(std::ranges::count(boughtGoods, request.id))
		return {ALREADY_BOUGHT};
	if(!pay(player, row->currency_type, row->currency_num))
		return {NO_MONEY};
	boughtGoods.push_back(request.id);
	giveRewards(player, {{RewardType::eGoods, row->num, row->goods_id}});
	return {0, request.id};
}

// ---------------------------------------------------------------- changes over time

BarracksState makeBarracksState(Player &player)
{
	const auto &barracks = barracksOf(player);
	BarracksState message{.camp_lv = uint8_t(barracks.level),
						  .camp_exp = barracks.exp,
						  .visitors_assigned_count = barracks.seenOffOnDay,
						  .gold_refresh_count = uint8_t(player.dailyData<CallsToday>().count),
						  .next_refresh_time = secondsUntilVisitors(barracks),
						  .is_auto = barracks.managerLeavesAt > now()};
	for(auto &facility : barracks.facilities) {
		message.facilities.push_back(facility.info);
		message.facilities.back().cd = std::max(0.0, facility.workEnd - now());
	}
	for(auto &[visitorId, visitor] : barracks.visitors)
		message.visitors.push_back(visitor.info);
	return message;
}

// Looks only at facilities that are still working. workEnd keeps its old value after the work, and
// would otherwise hold the loop in updateBarracks at the same moment.
double nextChangeTime(const Barracks &barracks)
{
	double changeTime = barracks.nextVisitorsAt;
	for(auto &facility : barracks.facilities)
		if(facility.info.state == CAMP_FACILITY_STATE_CD)
			changeTime = std::min(changeTime, facility.workEnd);
	return changeTime;
}

// Handles everything that is due at `time`, which may lie in the past. The order matters: a new
// day resets the count for the limit, then work ends and visitors arrive, and the manager comes
// last to act on all of this in the same step.
void advanceTo(Player &player, Barracks &barracks, double time)
{
	const int day = the<Days>().dayNumber(time);
	if(barracks.countedDay != day) {
		barracks.countedDay = day;
		barracks.seenOffOnDay = 0;
	}

	for(auto &facility : barracks.facilities) {
		const bool isWorking = facility.info.state == CAMP_FACILITY_STATE_CD;
		if(isWorking && facility.workEnd <= time) {
			facility.info.state = CAMP_FACILITY_STATE_CLEAN_REQUIRED;
			player.push(BarracksWorkFinished{facility.info.type, facility.info.id});
		}
	}
	if(barracks.nextVisitorsAt <= time) {
		// Set before the visitors are added, since their message contains the time until the next
		// visit. During a replay, `time` is the moment of the visit itself, so the half-hour
		// rhythm is kept.
		barracks.nextVisitorsAt = time + VISIT_INTERVAL_SECONDS;
		addRandomVisitors(player, VISITORS_PER_VISIT);
	}
	if(barracks.managerLeavesAt > time) {
		letManagerClean(player, barracks);
		letManagerSeeOffVisitors(player, barracks, time);
	}
}

void updateBarracks(Player &player)
{
	if(table<CampCfg>().all().empty()) // as in tests without the game's tables
		return;
	auto &barracks = barracksOf(player);
	const int oldEarningId = barracks.lastEarningId;

	// The manager also works while the player is offline, so handle every change since the last update.
	while(nextChangeTime(barracks) < std::min(barracks.managerLeavesAt, now()))
		advanceTo(player, barracks, nextChangeTime(barracks));
	// Without a manager, managerLeavesAt is 0 and the loop above doesn't run, so even after three
	// hours offline only one visit is handled, here. With a manager, the loop goes from change to
	// change. Each pass ends some work or moves the next visit, so it can't get stuck.
	advanceTo(player, barracks, now());

	const bool hasManagerLeft = barracks.managerLeavesAt != 0 && barracks.managerLeavesAt <= now();
	if(hasManagerLeft) {
		barracks.managerLeavesAt = 0;
		player.push(makeBarracksState(player)); // from now on, the player has to see off the visitors again
	}
	if(barracks.lastEarningId != oldEarningId)
		player.push(makeManagerReport(player)); // for the badge: rewards can be taken from the manager
}

const Kept keptBarracks("barracks", [](Player &player, Archive &archive) {
	auto &barracks = player.data<Barracks>();
	// The count has to be archived before the facilities: on loading, resize makes room for as
	// many as were saved, and on saving it changes nothing. The order of the values is the format,
	// so both directions share this one function.
	size_t facilityCount = barracks.facilities.size();
	archive(barracks.level, barracks.exp, barracks.nextVisitorsAt, barracks.managerLeavesAt, barracks.managerEarnings,
			barracks.lastEarningId, facilityCount);
	archive.serializeKeys(barracks.visitors);
	barracks.facilities.resize(facilityCount);
	for(auto &facility : barracks.facilities)
		archive(facility.info, facility.workEnd, facility.workerColor);
	for(auto &[visitorId, visitor] : barracks.visitors)
		archive(visitor.info, visitor.investedAt, visitor.paymentsTaken);
	archive(barracks.random, barracks.countedDay, barracks.seenOffOnDay);
});
const Kept keptCalls("visitorCallsToday", serializeToday<CallsToday, &CallsToday::count>);
const Kept keptPurchases("pedlar", serializeToday<PedlarToday, &PedlarToday::boughtGoods>);

// ---------------------------------------------------------------- messages

const Feature barracks([](GameServer &server) {
	server.answer<RequestBarracksState>(
		[](Player &player, const RequestBarracksState &) { return makeBarracksState(player); });
	server.answer<RequestBarracksVisitorCount>([](Player &player, const RequestBarracksVisitorCount &) {
		if(!barracksOf(player).managerEarnings.empty())
			player.push(makeManagerReport(player));
		return BarracksVisitorCount{int(barracksOf(player).visitors.size())};
	});
	server.answer<AssignBarracksVisitor>([](Player &player, const AssignBarracksVisitor &request) {
		const uint8_t refusal = assignVisitor(player, request.visitor_id);
		if(refusal) // otherwise the player has got this message already
			player.push(BarracksVisitorLeft{refusal, request.visitor_id});
	});
	server.answer<CallBarracksVisitors>(callVisitors);
	server.answer<CleanBarracksFacility>(cleanFacility);
	server.answer<UnlockBarracksFacility>(unlockFacility);
	// Always refused, since levels rise automatically.
	server.answer<UpgradeBarracks>([](Player &, const UpgradeBarracks &) { return BarracksUpgraded{1}; });

	server.answer<PlayBarracksDice>(playDiceWithSoldier);
	server.answer<RequestBarracksInvestment>(makeInvestmentState);
	server.answer<MakeBarracksInvestment>(investInMerchant);
	server.answer<ClaimBarracksProfit>(claimProfit);

	server.answer<EmployBarracksManager>(employManager);
	server.answer<RequestBarracksManagerReport>(
		[](Player &player, const RequestBarracksManagerReport &) { return makeManagerReport(player); });
	server.answer<ClaimBarracksManagerRewards>(claimManagerRewards);

	answerAndUpdateDaily<RequestBarracksGoods>(server, [](Player &player) {
		return BarracksGoods{pedlarGoods(), player.dailyData<PedlarToday>().boughtGoods};
	});
	server.answer<BuyBarracksGoods>(buyFromPedlar);
	server.callOnPlayerTick(updateBarracks);
});
}

Barracks &barracksOf(Player &player)
{
	auto &barracks = player.data<Barracks>();
	const bool isNew = barracks.facilities.empty();
	// A barracks without facilities has never been used. addNewFacilities ends that state, so the
	// three first visitors are added once; with the list still empty, each call would add three
	// more.
	if(isNew) {
		addNewFacilities(barracks);
		barracks.nextVisitorsAt = now() + VISIT_INTERVAL_SECONDS;
		for(auto type : {VISITOR_TYPE_RECRUIT, VISITOR_TYPE_RIDER, VISITOR_TYPE_VAGRANT})
			insertVisitor(barracks, type, 0);
	}
	return barracks;
}

void addRandomVisitors(Player &player, int count, bool paidWithGold)
{
	auto &barracks = barracksOf(player);
	const auto &row = barracksLevelRow(barracks);
	// addVisitor ignores the limit, so this can be negative, and then the loop adds nobody. The
	// size is cast to int because an unsigned subtraction would give a huge number instead.
	const int freePlaces = row.visitor_num_limit_simultaneously - int(barracks.visitors.size());
	std::vector<DATA_CAMP_VISITOR> newVisitors;
	for(int i = 0; i < std::min(count, freePlaces); i++) {
		const int type = row.visitor_type_possibility[drawIndex(barracks, row.visitor_type_possibility)].type;
		const int color = row.visitor_color_possibility[drawIndex(barracks, row.visitor_color_possibility)].color;
		newVisitors.push_back(insertVisitor(barracks, VisitorType::Value(type), color, paidWithGold));
	}
	// Sent even if nobody found room, as it also carries the time until the next visit.
	player.push(BarracksVisitorsArrived{newVisitors, secondsUntilVisitors(barracks)});
}

// Adds the given visitor even if the barracks is full. It draws nothing from barracks.random, so
// the sequence of later random visitors and dice stays the same.
void addVisitor(Player &player, VisitorType::Value type, int color)
{
	auto &barracks = barracksOf(player);
	const auto visitor = insertVisitor(barracks, type, color);
	player.push(BarracksVisitorsArrived{{visitor}, secondsUntilVisitors(barracks)});
}
