#include "gameserver/Barracks.h"
#include "config/tables/CampCfg.h"
#include "core/Enums.h"
#include "features/camp/CampRules.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"

// Guests come every half hour, or at once for gold. For each guest that the player sees off, the barracks gets one
// point of experience towards its next level.
namespace {
using namespace FacilityType;
using namespace FacilityState;
using namespace VisitorType;
using Rewards = std::vector<DATA_REWARD_ITEM>;

// GUEST_INTERVAL and DAY are in seconds.
constexpr int GUEST_INTERVAL = 1800, GUESTS_PER_VISIT = 3, WORK_SECONDS = 600, DAY = 86400;
constexpr int CALL_GOLD = 10, OPEN_GOLD = 10, MANAGER_GOLD = 30;

namespace Assign {
enum { GONE = 1, NO_PLACE, LIMIT = 4, WRONG };
}
namespace Clean {
enum { CLEAN = 1, WORKING, CLOSED };
}
namespace Call {
enum { FULL = 1, NO_GOLD = 3 };
}
namespace Open {
enum { NO_GOLD = 1, OPENED, NO_LEVEL };
}
namespace Gamble {
enum { GONE = 2, NO_SIDE = 4 };
}
namespace Invest {
enum { NO_COINS = 1, DONE, GONE };
}
namespace Income {
enum { NOTHING_YET = 1, NOT_INVESTED = 3 };
}
namespace Employ {
enum { IN_OFFICE = 1, NO_GOLD };
}
namespace Buy {
enum { NO_MONEY = 1, BOUGHT, OTHER_GOODS };
}

struct SeenOffToday {
	int guests = 0, goldCalls = 0; // goldCalls: how often the player paid gold to call guests at once
};
struct PedlarToday {
	std::vector<uint8_t> boughtGoods; // ids of CampBusinessRows
};

const CampLevelRow &barracksLevelRow(const Barracks &barracks)
{
	return *table<CampCfg>().get_base_camp_by_lv(barracks.level);
}

const CampVisitorRow &visitorRow(int type, int color)
{
	return *table<CampCfg>().get_base_visitor_by_type_and_color(type, color);
}

Rewards guestRewards(Player &player, int type, int color)
{
	return rewardsForCareer(visitorRow(type, color).reward, player.role.ga.career);
}

template <class Chances> int drawIndex(Barracks &barracks, const Chances &chances)
{
	std::vector<int> weights;
	for(auto &it : chances)
		weights.push_back(it.chance);
	return std::discrete_distribution<>(weights.begin(), weights.end())(barracks.random);
}

Barracks::Place *findPlace(Barracks &barracks, int type, int id)
{
	const auto it = std::ranges::find_if(
		barracks.places, [=](auto &place) { return place.facility.type == type && place.facility.id == id; });
	return it == barracks.places.end() ? nullptr : &*it;
}

Barracks::Guest *findGuest(Barracks &barracks, int id, VisitorType::Value type)
{
	const auto it = barracks.guests.find(id);
	return it == barracks.guests.end() || it->second.visitor.type != type ? nullptr : &it->second;
}

// Adds the fields and stables that are new at this level. The first field and the first stable are already open.
std::vector<DATA_CAMP_FACILITY> addNewFacilities(Barracks &barracks)
{
	std::vector<DATA_CAMP_FACILITY> built;
	for(auto [type, count] : {std::pair{FACILITY_TYPE_FIELD, barracksLevelRow(barracks).facility_field_num},
							  {FACILITY_TYPE_STABLE, barracksLevelRow(barracks).facility_stable_num}})
		for(int id = 1; id <= count; id++)
			if(!findPlace(barracks, type, id)) {
				built.push_back(
					{uint8_t(id), type, id == 1 ? CAMP_FACILITY_STATE_NORMAL : CAMP_FACILITY_STATE_NOT_OPENED});
				barracks.places.push_back({built.back()});
			}
	return built;
}

DATA_CAMP_VISITOR insertGuest(Barracks &barracks, VisitorType::Value type, int color, bool forGold = false)
{
	int id = 1;
	while(barracks.guests.contains(id))
		id++;
	const DATA_CAMP_VISITOR visitor{uint8_t(id), type, uint8_t(color), forGold};
	barracks.guests[id] = {visitor};
	return visitor;
}

int secondsUntilGuests(const Barracks &barracks)
{
	return std::max(0.0, barracks.nextGuestsAt - now());
}

void raiseBarracksLevel(Player &player, Barracks &barracks)
{
	barracks.level++;
	barracks.exp = 0;
	player.push(BarracksUpgraded{0, addNewFacilities(barracks)});
	addRandomGuests(player, barracksLevelRow(barracks).reward_visitor_num);
}

// Removes the guest and gives the rewards. `place` is the field or stable where the guest will work, 0 for none.
void seeOffGuest(Player &player, int guest, const Rewards &rewards, int place = 0)
{
	auto &barracks = barracksOf(player);
	barracks.guests.erase(guest);
	barracks.exp++;
	countDailyTaskProgress(player, FunctionIDS::Camp);
	giveRewards(player, rewards);
	player.push(BarracksVisitorLeft{.visitor_id = uint8_t(guest),
									.camp_exp = barracks.exp,
									.facility_id = uint8_t(place),
									.visitors_assigned_count = ++player.dailyData<SeenOffToday>().guests,
									.rewards = rewards});
	const CampLevelRow *next = table<CampCfg>().get_base_camp_by_lv(barracks.level + 1);
	if(next && barracks.exp >= next->exp)
		raiseBarracksLevel(player, barracks);
}

bool needsFacility(int type)
{
	return type == VISITOR_TYPE_RECRUIT || type == VISITOR_TYPE_RIDER;
}

Barracks::Place *findFreePlace(Barracks &barracks, int visitorType)
{
	const auto type = visitorType == VISITOR_TYPE_RECRUIT ? FACILITY_TYPE_FIELD : FACILITY_TYPE_STABLE;
	const auto it = std::ranges::find_if(barracks.places, [=](const Barracks::Place &place) {
		return place.facility.type == type && place.facility.state == CAMP_FACILITY_STATE_NORMAL;
	});
	return it == barracks.places.end() ? nullptr : &*it;
}

void startWork(Player &player, const DATA_CAMP_VISITOR &who, Barracks::Place &place, double since = now())
{
	place.facility.state = CAMP_FACILITY_STATE_CD;
	place.workEnd = since + WORK_SECONDS;
	place.workerColor = who.color;
	seeOffGuest(player, who.id, {}, place.facility.id);
}

int assignGuest(Player &player, int id)
{
	auto &barracks = barracksOf(player);
	const auto it = barracks.guests.find(id);
	if(it == barracks.guests.end())
		return Assign::GONE;
	if(player.dailyData<SeenOffToday>().guests >= barracksLevelRow(barracks).visitor_num_limit)
		return Assign::LIMIT;
	const auto guest = it->second;
	if(guest.visitor.type == VISITOR_TYPE_SOLDIER || guest.investedAt)
		return Assign::WRONG;
	if(!needsFacility(guest.visitor.type))
		seeOffGuest(player, id, guestRewards(player, guest.visitor.type, guest.visitor.color));
	else if(auto *place = findFreePlace(barracks, guest.visitor.type))
		startWork(player, guest.visitor, *place);
	else
		return Assign::NO_PLACE;
	return 0;
}

// ---------------------------------------------------------------- fields and stables

VisitorType::Value workerType(const Barracks::Place &place)
{
	return place.facility.type == FACILITY_TYPE_FIELD ? VISITOR_TYPE_RECRUIT : VISITOR_TYPE_RIDER;
}

BarracksFacilityCleaned cleanFacility(Player &player, const CleanBarracksFacility &asked)
{
	auto *place = findPlace(barracksOf(player), asked.type, asked.id);
	if(!place || place->facility.state != CAMP_FACILITY_STATE_CLEAN_REQUIRED)
		return {uint8_t(!place || place->facility.state == CAMP_FACILITY_STATE_NOT_OPENED ? Clean::CLOSED
						: place->facility.state == CAMP_FACILITY_STATE_CD				  ? Clean::WORKING
																						  : Clean::CLEAN)};
	place->facility.state = CAMP_FACILITY_STATE_NORMAL;
	const auto rewards = guestRewards(player, workerType(*place), place->workerColor);
	giveRewards(player, rewards);
	return {.type = asked.type, .id = asked.id, .rewards = rewards};
}

BarracksFacilityUnlocked openFacility(Player &player, const UnlockBarracksFacility &asked)
{
	auto *place = findPlace(barracksOf(player), asked.type, asked.id);
	if(!place || place->facility.state != CAMP_FACILITY_STATE_NOT_OPENED)
		return {uint8_t(place ? Open::OPENED : Open::NO_LEVEL)};
	if(!pay(player, RewardType::eGold, OPEN_GOLD))
		return {Open::NO_GOLD};
	place->facility.state = CAMP_FACILITY_STATE_NORMAL;
	return {0, place->facility};
}

// ---------------------------------------------------------------- soldiers and merchants

// A sum of eleven or more is big. The player wins the soldier's stake by a right guess, and loses nothing by a wrong
// one.
void playDiceWithGuest(Player &player, const PlayBarracksDice &asked)
{
	constexpr int BIG = 1, SMALL = 2, FROM = 11;
	auto &barracks = barracksOf(player);
	const auto *guest = findGuest(barracks, asked.visitor_id, VISITOR_TYPE_SOLDIER);
	if(!guest || (asked.select != BIG && asked.select != SMALL))
		return player.push(BarracksDicePlayed{uint8_t(guest ? Gamble::NO_SIDE : Gamble::GONE)});
	BarracksDicePlayed reply;
	int sum = 0;
	for(uint8_t die = 1; die <= 3; die++) {
		reply.points.push_back({die, uint8_t(1 + barracks.random() % 6)});
		sum += reply.points.back().point;
	}
	if((sum >= FROM ? BIG : SMALL) == asked.select) {
		const auto stake = guestRewards(player, VISITOR_TYPE_SOLDIER, guest->visitor.color);
		reply.result = 1;
		reply.coin = stake.at(0).num;
		giveRewards(player, stake);
	}
	player.push(reply);
	seeOffGuest(player, asked.visitor_id, {});
}

const CampInvestmentRow &investmentTerms(const Barracks::Guest &merchant)
{
	return *table<CampCfg>().get_base_investment_by_color(merchant.visitor.color);
}

// The number of payments that have become due since the investment, including those that the player has taken.
int countPayments(const Barracks::Guest &merchant)
{
	const auto &terms = investmentTerms(merchant);
	return merchant.investedAt
			   ? std::min<int>(terms.income_times, (now() - merchant.investedAt) / terms.income_duration)
			   : 0;
}

BarracksInvestment makeInvestmentState(Player &player, const RequestBarracksInvestment &asked)
{
	const auto *merchant = findGuest(barracksOf(player), asked.visitor_id, VISITOR_TYPE_MERCHANT);
	if(!merchant || !merchant->investedAt)
		return {asked.visitor_id};
	const auto &terms = investmentTerms(*merchant);
	const int payments = countPayments(*merchant);
	const double next = merchant->investedAt + (payments + 1) * terms.income_duration;
	return {asked.visitor_id, 1, payments < terms.income_times ? int(next - now()) : 0,
			(payments - merchant->paymentsTaken) * terms.final_income};
}

BarracksInvestmentMade investInMerchant(Player &player, const MakeBarracksInvestment &asked)
{
	auto *merchant = findGuest(barracksOf(player), asked.visitor_id, VISITOR_TYPE_MERCHANT);
	if(!merchant || merchant->investedAt)
		return {uint8_t(merchant ? Invest::DONE : Invest::GONE)};
	if(!pay(player, RewardType::eCoin, investmentTerms(*merchant).investment))
		return {Invest::NO_COINS};
	merchant->investedAt = now();
	return {};
}

// The merchant leaves after the last payment.
void claimIncome(Player &player, const ClaimBarracksProfit &asked)
{
	auto *merchant = findGuest(barracksOf(player), asked.visitor_id, VISITOR_TYPE_MERCHANT);
	const int due = merchant ? countPayments(*merchant) - merchant->paymentsTaken : 0;
	if(!due)
		return player.push(BarracksProfitClaimed{
			uint8_t(merchant && merchant->investedAt ? Income::NOTHING_YET : Income::NOT_INVESTED)});
	merchant->paymentsTaken += due;
	const Rewards income{{RewardType::eCoin, due * investmentTerms(*merchant).final_income}};
	giveRewards(player, income);
	player.push(BarracksProfitClaimed{0, income});
	if(merchant->paymentsTaken == investmentTerms(*merchant).income_times)
		seeOffGuest(player, asked.visitor_id, {});
}

// ---------------------------------------------------------------- the manager

void addManagerEarning(Barracks &barracks, VisitorType::Value type, int color, const Rewards &rewards)
{
	barracks.managerEarnings.push_back({++barracks.lastEarningId, type, uint8_t(color), rewards});
}

// The rewards of a guest whom the manager sees off. The manager wins about half of the games of dice.
Rewards managerRewards(Player &player, Barracks &barracks, const Barracks::Guest &guest)
{
	if(guest.visitor.type == VISITOR_TYPE_SOLDIER && barracks.random() % 2)
		return {};
	if(guest.visitor.type == VISITOR_TYPE_MERCHANT) {
		const auto &terms = investmentTerms(guest);
		return {{RewardType::eCoin, terms.final_income * terms.income_times - terms.investment}};
	}
	return guestRewards(player, guest.visitor.type, guest.visitor.color);
}

void letManagerWork(Player &player, Barracks &barracks, double time)
{
	for(auto &place : barracks.places)
		if(place.facility.state == CAMP_FACILITY_STATE_CLEAN_REQUIRED) {
			place.facility.state = CAMP_FACILITY_STATE_NORMAL;
			addManagerEarning(barracks, workerType(place), place.workerColor,
							  guestRewards(player, workerType(place), place.workerColor));
			player.push(BarracksFacilityCleaned{.type = place.facility.type, .id = place.facility.id});
		}
	const auto all = barracks.guests;
	for(auto &[id, guest] : all) {
		if(guest.investedAt || player.dailyData<SeenOffToday>().guests >= barracksLevelRow(barracks).visitor_num_limit)
			continue;
		if(!needsFacility(guest.visitor.type)) {
			if(const auto gains = managerRewards(player, barracks, guest); !gains.empty())
				addManagerEarning(barracks, guest.visitor.type, guest.visitor.color, gains);
			seeOffGuest(player, id, {});
		} else if(auto *place = findFreePlace(barracks, guest.visitor.type))
			startWork(player, guest.visitor, *place, time);
	}
}

Rewards mergeEarnings(const std::vector<DATA_CAMP_MANAGEMENT_INFO> &entries, int type = 0) // type 0: all entries
{
	std::map<std::pair<int, int>, int> sums;
	for(auto &entry : entries)
		for(auto &item : entry.rewards)
			if(!type || entry.type == type)
				sums[{item.type, item.goods_id}] += item.num;
	Rewards all;
	for(auto &[what, num] : sums)
		all.push_back({uint8_t(what.first), num, what.second});
	return all;
}

BarracksManagerReport makeManagerState(Player &player)
{
	const auto &barracks = barracksOf(player);
	BarracksManagerReport message{uint8_t(barracks.managerLeavesAt > now()),
								  int(std::max(0.0, barracks.managerLeavesAt - now())), barracks.managerEarnings};
	for(int type = VISITOR_TYPE_VAGRANT; type <= VISITOR_TYPE_MERCHANT; type++)
		if(const auto sum = mergeEarnings(barracks.managerEarnings, type); !sum.empty())
			message.rewards_by_type.push_back({VisitorType::Value(type), sum});
	return message;
}

BarracksManagerEmployed employManager(Player &player)
{
	auto &barracks = barracksOf(player);
	if(barracks.managerLeavesAt > now())
		return {Employ::IN_OFFICE};
	if(!pay(player, RewardType::eGold, MANAGER_GOLD))
		return {Employ::NO_GOLD};
	barracks.managerLeavesAt = now() + DAY;
	return {};
}

BarracksManagerRewardsClaimed claimManagerEarnings(Player &player)
{
	auto &barracks = barracksOf(player);
	const auto rewards = mergeEarnings(barracks.managerEarnings);
	barracks.managerEarnings.clear();
	giveRewards(player, rewards);
	return {uint8_t(rewards.empty()), barracks.exp, rewards};
}

// ---------------------------------------------------------------- the pedlar

std::vector<uint8_t> pedlarGoods()
{
	constexpr int SHOWN = 6;
	const int all = table<CampCfg>().businessCount();
	std::vector<uint8_t> goods(SHOWN);
	for(int i = 0; i < SHOWN; i++)
		goods[i] = 1 + (the<Days>().dayNumber() * SHOWN + i) % all;
	return goods;
}

BarracksGoodsBought buyFromPedlar(Player &player, const BuyBarracksGoods &asked)
{
	auto &bought = player.dailyData<PedlarToday>().boughtGoods;
	const CampBusinessRow *row = table<CampCfg>().get_base_business_by_id(asked.id);
	if(!row || !std::ranges::count(pedlarGoods(), asked.id))
		return {Buy::OTHER_GOODS};
	if(std::ranges::count(bought, asked.id))
		return {Buy::BOUGHT};
	if(!pay(player, row->currency_type, row->currency_num))
		return {Buy::NO_MONEY};
	bought.push_back(asked.id);
	giveRewards(player, {{RewardType::eGoods, row->num, row->goods_id}});
	return {0, asked.id};
}

BarracksState makeBarracksState(Player &player)
{
	const auto &barracks = barracksOf(player);
	const auto &today = player.dailyData<SeenOffToday>();
	BarracksState message{.camp_lv = uint8_t(barracks.level),
						  .camp_exp = barracks.exp,
						  .visitors_assigned_count = today.guests,
						  .gold_refresh_count = uint8_t(today.goldCalls),
						  .next_refresh_time = secondsUntilGuests(barracks),
						  .is_auto = barracks.managerLeavesAt > now()};
	for(auto place : barracks.places) {
		place.facility.cd = std::max(0.0, place.workEnd - now());
		message.facilities.push_back(place.facility);
	}
	for(auto &[id, guest] : barracks.guests)
		message.visitors.push_back(guest.visitor);
	return message;
}

// ---------------------------------------------------------------- changes over time

double nextChangeTime(const Barracks &barracks)
{
	double next = barracks.nextGuestsAt;
	for(auto &place : barracks.places)
		if(place.facility.state == CAMP_FACILITY_STATE_CD)
			next = std::min(next, place.workEnd);
	return next;
}

void advanceTo(Player &player, Barracks &barracks, double time)
{
	for(auto &place : barracks.places)
		if(place.facility.state == CAMP_FACILITY_STATE_CD && place.workEnd <= time) {
			place.facility.state = CAMP_FACILITY_STATE_CLEAN_REQUIRED;
			player.push(BarracksWorkFinished{place.facility.type, place.facility.id});
		}
	if(barracks.nextGuestsAt <= time) {
		barracks.nextGuestsAt = time + GUEST_INTERVAL;
		addRandomGuests(player, GUESTS_PER_VISIT);
	}
	if(barracks.managerLeavesAt > time)
		letManagerWork(player, barracks, time);
}

void updateBarracks(Player &player)
{
	if(table<CampCfg>().all().empty()) // as in tests without the game's tables
		return;
	auto &barracks = barracksOf(player);
	const int entries = barracks.lastEarningId;
	// The manager also works while the player is offline, so handle every change since the last update.
	while(nextChangeTime(barracks) < std::min(barracks.managerLeavesAt, now()))
		advanceTo(player, barracks, nextChangeTime(barracks));
	advanceTo(player, barracks, now());
	if(barracks.managerLeavesAt <= now() && std::exchange(barracks.managerLeavesAt, 0))
		player.push(makeBarracksState(player)); // the manager has left, so the player has to see off the guests again
	if(barracks.lastEarningId != entries)
		player.push(makeManagerState(player)); // for the badge: rewards can be taken from the manager
}

BarracksVisitorsCalled callGuests(Player &player)
{
	const auto &barracks = barracksOf(player);
	const int count =
		countBuyableVisitors(barracksLevelRow(barracks).visitor_num_limit_simultaneously, barracks.guests.size());
	if(!count)
		return {Call::FULL};
	if(!pay(player, RewardType::eGold, CALL_GOLD))
		return {Call::NO_GOLD};
	player.dailyData<SeenOffToday>().goldCalls++;
	addRandomGuests(player, count, true);
	return {0, count};
}

const Kept savedBarracks("barracks", [](Player &player, Archive &archive) {
	auto &barracks = player.data<Barracks>();
	size_t places = barracks.places.size();
	archive(barracks.level, barracks.exp, barracks.nextGuestsAt, barracks.managerLeavesAt, barracks.managerEarnings,
			barracks.lastEarningId, places);
	archive.serializeKeys(barracks.guests);
	barracks.places.resize(places);
	for(auto &place : barracks.places)
		archive(place.facility, place.workEnd, place.workerColor);
	for(auto &[id, guest] : barracks.guests)
		archive(guest.visitor, guest.investedAt, guest.paymentsTaken);
	archive(barracks.random);
});

const Kept guests("guestsToday", serializeToday<SeenOffToday, &SeenOffToday::guests, &SeenOffToday::goldCalls>);

const Kept bought("pedlar", serializeToday<PedlarToday, &PedlarToday::boughtGoods>);

const Feature barracks([](GameServer &server) {
	server.answer<RequestBarracksState>(
		[](Player &player, const RequestBarracksState &) { return makeBarracksState(player); });
	server.answer<AssignBarracksVisitor>([](Player &player, const AssignBarracksVisitor &asked) {
		if(const int no = assignGuest(player, asked.visitor_id))
			player.push(BarracksVisitorLeft{uint8_t(no), asked.visitor_id});
	});
	server.answer<CleanBarracksFacility>(cleanFacility);
	server.answer<CallBarracksVisitors>(
		[](Player &player, const CallBarracksVisitors &) { return callGuests(player); });
	server.answer<EmployBarracksManager>(
		[](Player &player, const EmployBarracksManager &) { return employManager(player); });
	// Always refused, since levels rise automatically.
	server.answer<UpgradeBarracks>([](Player &, const UpgradeBarracks &) { return BarracksUpgraded{1}; });
	server.answer<PlayBarracksDice>(playDiceWithGuest);
	server.answer<MakeBarracksInvestment>(investInMerchant);
	server.answer<ClaimBarracksProfit>(claimIncome);
	server.answer<RequestBarracksInvestment>(makeInvestmentState);
	server.answer<RequestBarracksManagerReport>(
		[](Player &player, const RequestBarracksManagerReport &) { return makeManagerState(player); });
	server.answer<ClaimBarracksManagerRewards>(
		[](Player &player, const ClaimBarracksManagerRewards &) { return claimManagerEarnings(player); });
	answerAndUpdateDaily<RequestBarracksGoods>(server, [](Player &player) {
		return BarracksGoods{pedlarGoods(), player.dailyData<PedlarToday>().boughtGoods};
	});
	server.answer<BuyBarracksGoods>(buyFromPedlar);
	server.answer<UnlockBarracksFacility>(openFacility);
	server.answer<RequestBarracksVisitorCount>([](Player &player, const RequestBarracksVisitorCount &) {
		if(!barracksOf(player).managerEarnings.empty())
			player.push(makeManagerState(player));
		return BarracksVisitorCount{int(barracksOf(player).guests.size())};
	});
	server.callOnPlayerTick(updateBarracks);
});
}

Barracks &barracksOf(Player &player)
{
	auto &barracks = player.data<Barracks>();
	if(barracks.places.empty()) {
		addNewFacilities(barracks);
		barracks.nextGuestsAt = now() + GUEST_INTERVAL;
		for(auto type : {VISITOR_TYPE_RECRUIT, VISITOR_TYPE_RIDER, VISITOR_TYPE_VAGRANT})
			insertGuest(barracks, type, 0);
	}
	return barracks;
}

void addRandomGuests(Player &player, int count, bool paidWithGold)
{
	auto &barracks = barracksOf(player);
	const auto &row = barracksLevelRow(barracks);
	std::vector<DATA_CAMP_VISITOR> guests;
	const int freePlaces = row.visitor_num_limit_simultaneously - int(barracks.guests.size());
	for(int i = 0; i < std::min(count, freePlaces); i++) {
		const int type = row.visitor_type_possibility[drawIndex(barracks, row.visitor_type_possibility)].type;
		const int color = row.visitor_color_possibility[drawIndex(barracks, row.visitor_color_possibility)].color;
		guests.push_back(insertGuest(barracks, VisitorType::Value(type), color, paidWithGold));
	}
	player.push(BarracksVisitorsArrived{guests, secondsUntilGuests(barracks)});
}

void addGuest(Player &player, VisitorType::Value type, int color)
{
	auto &barracks = barracksOf(player);
	player.push(BarracksVisitorsArrived{{insertGuest(barracks, type, color)}, secondsUntilGuests(barracks)});
}
