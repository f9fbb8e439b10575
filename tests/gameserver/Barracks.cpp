#include "gameserver/Barracks.h"
#include "config/tables/CampCfg.h"
#include "core/Enums.h"
#include "features/camp/CampRules.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"

// Guests come every half hour, or at once for gold. The player sees them off, which brings one point of experience each
// and so leads to the next level.
namespace {
using namespace FacilityType;
using namespace FacilityState;
using namespace VisitorType;
using Rewards = std::vector<DATA_REWARD_ITEM>;

// Seconds between two visits, guests per visit, seconds of work, and seconds per day.
constexpr int EVERY = 1800, AT_ONCE = 3, WORK = 600, DAY = 86400;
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

struct SeenOff {
	int guests = 0, called = 0; // guests seen off, and calls for gold, today
};
struct Bought {
	std::vector<uint8_t> goods; // ids of the goods bought today
};

const CampLevelRow &levelOf(const Barracks &his)
{
	return *table<CampCfg>().get_base_camp_by_lv(his.level);
}

const CampVisitorRow &rowOf(int type, int color)
{
	return *table<CampCfg>().get_base_visitor_by_type_and_color(type, color);
}

Rewards leaves(Player &player, int type, int color)
{
	return rewardsOf(rowOf(type, color).reward, player.role.ga.career);
}

template <class Chances> int drawn(Barracks &his, const Chances &chances)
{
	std::vector<int> weights;
	for(auto &it : chances)
		weights.push_back(it.chance);
	return std::discrete_distribution<>(weights.begin(), weights.end())(his.chance);
}

Barracks::Place *placeOf(Barracks &his, int type, int id)
{
	const auto it =
		std::ranges::find_if(his.places, [=](auto &place) { return place.its.type == type && place.its.id == id; });
	return it == his.places.end() ? nullptr : &*it;
}

Barracks::Guest *guestOf(Barracks &his, int id, VisitorType::Value type)
{
	const auto it = his.guests.find(id);
	return it == his.guests.end() || it->second.who.type != type ? nullptr : &it->second;
}

// Adds the fields and stables that are new at this level. The first field and the first stable are already open.
std::vector<DATA_CAMP_FACILITY> build(Barracks &his)
{
	std::vector<DATA_CAMP_FACILITY> built;
	for(auto [type, count] : {std::pair{FACILITY_TYPE_FIELD, levelOf(his).facility_field_num},
							  {FACILITY_TYPE_STABLE, levelOf(his).facility_stable_num}})
		for(int id = 1; id <= count; id++)
			if(!placeOf(his, type, id)) {
				built.push_back(
					{uint8_t(id), type, id == 1 ? CAMP_FACILITY_STATE_NORMAL : CAMP_FACILITY_STATE_NOT_OPENED});
				his.places.push_back({built.back()});
			}
	return built;
}

DATA_CAMP_VISITOR welcome(Barracks &his, VisitorType::Value type, int color, bool forGold = false)
{
	int id = 1;
	while(his.guests.contains(id))
		id++;
	const DATA_CAMP_VISITOR who{uint8_t(id), type, uint8_t(color), forGold};
	his.guests[id] = {who};
	return who;
}

int untilGuests(const Barracks &his)
{
	return std::max(0.0, his.nextGuests - now());
}

void rise(Player &player, Barracks &his)
{
	his.level++;
	his.exp = 0;
	player.push(SCMD45009{0, build(his)});
	bringGuests(player, levelOf(his).reward_visitor_num);
}

// Removes the guest and gives the rewards. `place` is the field or stable where the guest will work, 0 for none.
void seeOff(Player &player, int guest, const Rewards &rewards, int place = 0)
{
	auto &his = barracksOf(player);
	his.guests.erase(guest);
	his.exp++;
	everydayTaskDone(player, FunctionIDS::Camp);
	give(player, rewards);
	player.push(SCMD45002{.visitor_id = uint8_t(guest),
						  .camp_exp = his.exp,
						  .facility_id = uint8_t(place),
						  .visitors_assigned_count = ++player.today<SeenOff>().guests,
						  .rewards = rewards});
	const CampLevelRow *next = table<CampCfg>().get_base_camp_by_lv(his.level + 1);
	if(next && his.exp >= next->exp)
		rise(player, his);
}

bool worksSomewhere(int type)
{
	return type == VISITOR_TYPE_RECRUIT || type == VISITOR_TYPE_RIDER;
}

Barracks::Place *freePlace(Barracks &his, int visitorType)
{
	const auto type = visitorType == VISITOR_TYPE_RECRUIT ? FACILITY_TYPE_FIELD : FACILITY_TYPE_STABLE;
	const auto it = std::ranges::find_if(his.places, [=](const Barracks::Place &place) {
		return place.its.type == type && place.its.state == CAMP_FACILITY_STATE_NORMAL;
	});
	return it == his.places.end() ? nullptr : &*it;
}

void work(Player &player, const DATA_CAMP_VISITOR &who, Barracks::Place &place, double since = now())
{
	place.its.state = CAMP_FACILITY_STATE_CD;
	place.done = since + WORK;
	place.color = who.color;
	seeOff(player, who.id, {}, place.its.id);
}

int assign(Player &player, int id)
{
	auto &his = barracksOf(player);
	const auto it = his.guests.find(id);
	if(it == his.guests.end())
		return Assign::GONE;
	if(player.today<SeenOff>().guests >= levelOf(his).visitor_num_limit)
		return Assign::LIMIT;
	const auto guest = it->second;
	if(guest.who.type == VISITOR_TYPE_SOLDIER || guest.invested)
		return Assign::WRONG;
	if(!worksSomewhere(guest.who.type))
		seeOff(player, id, leaves(player, guest.who.type, guest.who.color));
	else if(auto *place = freePlace(his, guest.who.type))
		work(player, guest.who, *place);
	else
		return Assign::NO_PLACE;
	return 0;
}

// ---------------------------------------------------------------- fields and stables

VisitorType::Value workerOf(const Barracks::Place &place)
{
	return place.its.type == FACILITY_TYPE_FIELD ? VISITOR_TYPE_RECRUIT : VISITOR_TYPE_RIDER;
}

SCMD45004 clean(Player &player, const CCMD45004 &asked)
{
	auto *place = placeOf(barracksOf(player), asked.type, asked.id);
	if(!place || place->its.state != CAMP_FACILITY_STATE_CLEAN_REQUIRED)
		return {uint8_t(!place || place->its.state == CAMP_FACILITY_STATE_NOT_OPENED ? Clean::CLOSED
						: place->its.state == CAMP_FACILITY_STATE_CD				 ? Clean::WORKING
																					 : Clean::CLEAN)};
	place->its.state = CAMP_FACILITY_STATE_NORMAL;
	const auto rewards = leaves(player, workerOf(*place), place->color);
	give(player, rewards);
	return {.type = asked.type, .id = asked.id, .rewards = rewards};
}

SCMD45021 open(Player &player, const CCMD45021 &asked)
{
	auto *place = placeOf(barracksOf(player), asked.type, asked.id);
	if(!place || place->its.state != CAMP_FACILITY_STATE_NOT_OPENED)
		return {uint8_t(place ? Open::OPENED : Open::NO_LEVEL)};
	if(!pay(player, RewardType::eGold, OPEN_GOLD))
		return {Open::NO_GOLD};
	place->its.state = CAMP_FACILITY_STATE_NORMAL;
	return {0, place->its};
}

// ---------------------------------------------------------------- soldiers and merchants

// A sum of eleven or more is big. The player wins the soldier's stake by a right guess, and loses nothing by a wrong
// one.
void gamble(Player &player, const CCMD45010 &asked)
{
	constexpr int BIG = 1, SMALL = 2, FROM = 11;
	auto &his = barracksOf(player);
	const auto *guest = guestOf(his, asked.visitor_id, VISITOR_TYPE_SOLDIER);
	if(!guest || (asked.select != BIG && asked.select != SMALL))
		return player.push(SCMD45010{uint8_t(guest ? Gamble::NO_SIDE : Gamble::GONE)});
	SCMD45010 reply;
	int sum = 0;
	for(uint8_t die = 1; die <= 3; die++) {
		reply.points.push_back({die, uint8_t(1 + his.chance() % 6)});
		sum += reply.points.back().point;
	}
	if((sum >= FROM ? BIG : SMALL) == asked.select) {
		const auto stake = leaves(player, VISITOR_TYPE_SOLDIER, guest->who.color);
		reply.result = 1;
		reply.coin = stake.at(0).num;
		give(player, stake);
	}
	player.push(reply);
	seeOff(player, asked.visitor_id, {});
}

const CampInvestmentRow &termsOf(const Barracks::Guest &merchant)
{
	return *table<CampCfg>().get_base_investment_by_color(merchant.who.color);
}

int paymentsOf(const Barracks::Guest &merchant) // number of payments since the investment
{
	const auto &terms = termsOf(merchant);
	return merchant.invested ? std::min<int>(terms.income_times, (now() - merchant.invested) / terms.income_duration)
							 : 0;
}

SCMD45014 investment(Player &player, const CCMD45014 &asked)
{
	const auto *merchant = guestOf(barracksOf(player), asked.visitor_id, VISITOR_TYPE_MERCHANT);
	if(!merchant || !merchant->invested)
		return {asked.visitor_id};
	const auto &terms = termsOf(*merchant);
	const int payments = paymentsOf(*merchant);
	const double next = merchant->invested + (payments + 1) * terms.income_duration;
	return {asked.visitor_id, 1, payments < terms.income_times ? int(next - now()) : 0,
			(payments - merchant->paid) * terms.final_income};
}

SCMD45012 invest(Player &player, const CCMD45012 &asked)
{
	auto *merchant = guestOf(barracksOf(player), asked.visitor_id, VISITOR_TYPE_MERCHANT);
	if(!merchant || merchant->invested)
		return {uint8_t(merchant ? Invest::DONE : Invest::GONE)};
	if(!pay(player, RewardType::eCoin, termsOf(*merchant).investment))
		return {Invest::NO_COINS};
	merchant->invested = now();
	return {};
}

// The merchant leaves after the last payment.
void takeIncome(Player &player, const CCMD45013 &asked)
{
	auto *merchant = guestOf(barracksOf(player), asked.visitor_id, VISITOR_TYPE_MERCHANT);
	const int due = merchant ? paymentsOf(*merchant) - merchant->paid : 0;
	if(!due)
		return player.push(
			SCMD45013{uint8_t(merchant && merchant->invested ? Income::NOTHING_YET : Income::NOT_INVESTED)});
	merchant->paid += due;
	const Rewards income{{RewardType::eCoin, due * termsOf(*merchant).final_income}};
	give(player, income);
	player.push(SCMD45013{0, income});
	if(merchant->paid == termsOf(*merchant).income_times)
		seeOff(player, asked.visitor_id, {});
}

// ---------------------------------------------------------------- the manager

void note(Barracks &his, VisitorType::Value type, int color, const Rewards &rewards)
{
	his.managed.push_back({++his.lastEntry, type, uint8_t(color), rewards});
}

// The rewards of a guest whom the manager sees off. The manager wins about half of the games of dice.
Rewards managerGains(Player &player, Barracks &his, const Barracks::Guest &guest)
{
	if(guest.who.type == VISITOR_TYPE_SOLDIER && his.chance() % 2)
		return {};
	if(guest.who.type == VISITOR_TYPE_MERCHANT) {
		const auto &terms = termsOf(guest);
		return {{RewardType::eCoin, terms.final_income * terms.income_times - terms.investment}};
	}
	return leaves(player, guest.who.type, guest.who.color);
}

void manage(Player &player, Barracks &his, double time)
{
	for(auto &place : his.places)
		if(place.its.state == CAMP_FACILITY_STATE_CLEAN_REQUIRED) {
			place.its.state = CAMP_FACILITY_STATE_NORMAL;
			note(his, workerOf(place), place.color, leaves(player, workerOf(place), place.color));
			player.push(SCMD45004{.type = place.its.type, .id = place.its.id});
		}
	const auto all = his.guests;
	for(auto &[id, guest] : all) {
		if(guest.invested || player.today<SeenOff>().guests >= levelOf(his).visitor_num_limit)
			continue;
		if(!worksSomewhere(guest.who.type)) {
			if(const auto gains = managerGains(player, his, guest); !gains.empty())
				note(his, guest.who.type, guest.who.color, gains);
			seeOff(player, id, {});
		} else if(auto *place = freePlace(his, guest.who.type))
			work(player, guest.who, *place, time);
	}
}

Rewards merged(const std::vector<DATA_CAMP_MANAGEMENT_INFO> &entries, int type = 0) // type 0: all entries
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

SCMD45015 managerRecord(Player &player)
{
	const auto &his = barracksOf(player);
	SCMD45015 told{uint8_t(his.managerLeaves > now()), int(std::max(0.0, his.managerLeaves - now())), his.managed};
	for(int type = VISITOR_TYPE_VAGRANT; type <= VISITOR_TYPE_MERCHANT; type++)
		if(const auto sum = merged(his.managed, type); !sum.empty())
			told.rewards_by_type.push_back({VisitorType::Value(type), sum});
	return told;
}

SCMD45008 employ(Player &player)
{
	auto &his = barracksOf(player);
	if(his.managerLeaves > now())
		return {Employ::IN_OFFICE};
	if(!pay(player, RewardType::eGold, MANAGER_GOLD))
		return {Employ::NO_GOLD};
	his.managerLeaves = now() + DAY;
	return {};
}

SCMD45016 takeManaged(Player &player)
{
	auto &his = barracksOf(player);
	const auto rewards = merged(his.managed);
	his.managed.clear();
	give(player, rewards);
	return {uint8_t(rewards.empty()), his.exp, rewards};
}

// ---------------------------------------------------------------- the pedlar

std::vector<uint8_t> goodsToday()
{
	constexpr int SHOWN = 6;
	const int all = table<CampCfg>().businessCount();
	std::vector<uint8_t> goods(SHOWN);
	for(int i = 0; i < SHOWN; i++)
		goods[i] = 1 + (the<Days>().today() * SHOWN + i) % all;
	return goods;
}

SCMD45018 buy(Player &player, const CCMD45018 &asked)
{
	auto &bought = player.today<Bought>().goods;
	const CampBusinessRow *row = table<CampCfg>().get_base_business_by_id(asked.id);
	if(!row || !std::ranges::count(goodsToday(), asked.id))
		return {Buy::OTHER_GOODS};
	if(std::ranges::count(bought, asked.id))
		return {Buy::BOUGHT};
	if(!pay(player, row->currency_type, row->currency_num))
		return {Buy::NO_MONEY};
	bought.push_back(asked.id);
	give(player, {{RewardType::eGoods, row->num, row->goods_id}});
	return {0, asked.id};
}

SCMD45001 record(Player &player)
{
	const auto &his = barracksOf(player);
	const auto &today = player.today<SeenOff>();
	SCMD45001 told{.camp_lv = uint8_t(his.level),
				   .camp_exp = his.exp,
				   .visitors_assigned_count = today.guests,
				   .gold_refresh_count = uint8_t(today.called),
				   .next_refresh_time = untilGuests(his),
				   .is_auto = his.managerLeaves > now()};
	for(auto place : his.places) {
		place.its.cd = std::max(0.0, place.done - now());
		told.facilities.push_back(place.its);
	}
	for(auto &[id, guest] : his.guests)
		told.visitors.push_back(guest.who);
	return told;
}

// ---------------------------------------------------------------- changes over time

double nextChange(const Barracks &his)
{
	double next = his.nextGuests;
	for(auto &place : his.places)
		if(place.its.state == CAMP_FACILITY_STATE_CD)
			next = std::min(next, place.done);
	return next;
}

void goOn(Player &player, Barracks &his, double time)
{
	for(auto &place : his.places)
		if(place.its.state == CAMP_FACILITY_STATE_CD && place.done <= time) {
			place.its.state = CAMP_FACILITY_STATE_CLEAN_REQUIRED;
			player.push(SCMD45003{place.its.type, place.its.id});
		}
	if(his.nextGuests <= time) {
		his.nextGuests = time + EVERY;
		bringGuests(player, AT_ONCE);
	}
	if(his.managerLeaves > time)
		manage(player, his, time);
}

void pass(Player &player)
{
	if(table<CampCfg>().all().empty()) // as in tests without the game's tables
		return;
	auto &his = barracksOf(player);
	const int entries = his.lastEntry;
	while(nextChange(his) < std::min(his.managerLeaves, now())) // the manager also works while the player is offline
		goOn(player, his, nextChange(his));
	goOn(player, his, now());
	if(his.managerLeaves <= now() && std::exchange(his.managerLeaves, 0))
		player.push(record(player)); // the manager has left, so the player has to see off the guests again
	if(his.lastEntry != entries)
		player.push(managerRecord(player)); // for the badge: rewards can be taken from the manager
}

SCMD45007 call(Player &player)
{
	const auto &his = barracksOf(player);
	const int count = countBuyableVisitors(levelOf(his).visitor_num_limit_simultaneously, his.guests.size());
	if(!count)
		return {Call::FULL};
	if(!pay(player, RewardType::eGold, CALL_GOLD))
		return {Call::NO_GOLD};
	player.today<SeenOff>().called++;
	bringGuests(player, count, true);
	return {0, count};
}

const Kept savedBarracks("barracks", [](Player &player, Chest &archive) {
	auto &barracks = player.its<Barracks>();
	size_t places = barracks.places.size();
	archive(barracks.level, barracks.exp, barracks.nextGuests, barracks.managerLeaves, barracks.managed,
			barracks.lastEntry, places);
	archive.keys(barracks.guests);
	barracks.places.resize(places);
	for(auto &place : barracks.places)
		archive(place.its, place.done, place.color);
	for(auto &[id, guest] : barracks.guests)
		archive(guest.who, guest.invested, guest.paid);
	archive(barracks.chance);
});

const Kept guests("guestsToday", keepToday<SeenOff, &SeenOff::guests, &SeenOff::called>);

const Kept bought("pedlar", keepToday<Bought, &Bought::goods>);

const Feature barracks([](GameServer &server) {
	server.answer<CCMD45001>([](Player &player, const CCMD45001 &) { return record(player); });
	server.answer<CCMD45002>([](Player &player, const CCMD45002 &asked) {
		if(const int no = assign(player, asked.visitor_id))
			player.push(SCMD45002{uint8_t(no), asked.visitor_id});
	});
	server.answer<CCMD45004>(clean);
	server.answer<CCMD45007>([](Player &player, const CCMD45007 &) { return call(player); });
	server.answer<CCMD45008>([](Player &player, const CCMD45008 &) { return employ(player); });
	server.answer<CCMD45009>([](Player &, const CCMD45009 &) { return SCMD45009{1}; }); // levels rise automatically
	server.answer<CCMD45010>(gamble);
	server.answer<CCMD45012>(invest);
	server.answer<CCMD45013>(takeIncome);
	server.answer<CCMD45014>(investment);
	server.answer<CCMD45015>([](Player &player, const CCMD45015 &) { return managerRecord(player); });
	server.answer<CCMD45016>([](Player &player, const CCMD45016 &) { return takeManaged(player); });
	answerByDay<CCMD45017>(server, [](Player &player) {
		return SCMD45017{goodsToday(), player.today<Bought>().goods};
	});
	server.answer<CCMD45018>(buy);
	server.answer<CCMD45021>(open);
	server.answer<CCMD45022>([](Player &player, const CCMD45022 &) {
		if(!barracksOf(player).managed.empty())
			player.push(managerRecord(player));
		return SCMD45022{int(barracksOf(player).guests.size())};
	});
	server.go(pass);
});
}

Barracks &barracksOf(Player &player)
{
	auto &his = player.its<Barracks>();
	if(his.places.empty()) {
		build(his);
		his.nextGuests = now() + EVERY;
		for(auto type : {VISITOR_TYPE_RECRUIT, VISITOR_TYPE_RIDER, VISITOR_TYPE_VAGRANT})
			welcome(his, type, 0);
	}
	return his;
}

void bringGuests(Player &player, int count, bool forGold)
{
	auto &his = barracksOf(player);
	const auto &row = levelOf(his);
	std::vector<DATA_CAMP_VISITOR> come;
	const int room = row.visitor_num_limit_simultaneously - int(his.guests.size());
	for(int i = 0; i < std::min(count, room); i++) {
		const int type = row.visitor_type_possibility[drawn(his, row.visitor_type_possibility)].type;
		const int color = row.visitor_color_possibility[drawn(his, row.visitor_color_possibility)].color;
		come.push_back(welcome(his, VisitorType::Value(type), color, forGold));
	}
	player.push(SCMD45005{come, untilGuests(his)});
}

void bringGuest(Player &player, VisitorType::Value type, int color)
{
	auto &his = barracksOf(player);
	player.push(SCMD45005{{welcome(his, type, color)}, untilGuests(his)});
}
