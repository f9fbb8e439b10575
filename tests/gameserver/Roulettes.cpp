#include "config/tables/ActivityCfg.h"
#include "core/Random.h"
#include "core/Texts.h"
#include "gameserver/Activities.h"
#include "gameserver/Company.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"
#include <cmath>
#include <numeric>

// Two wheels of eight fields. One gives prizes, the other a bonus on all gold that the player buys until midnight.
// Everybody can turn each wheel once a day, VIPs more often, and once more for each 60 yuan paid during the event.
namespace {
constexpr int VIPS_A_TURN = 4, GOLD_A_TURN = 600;
constexpr size_t REMEMBERED = 20;
enum Refusal : uint8_t { NONE, NO_CHANCE, OVER };

struct Turns {
	// How many of the turns earned by recharging were used, by wheel and id of the event suite.
	std::map<std::pair<int, int>, int> paid;
};
struct TurnsToday {
	std::map<int, int> done; // how many of the daily turns were used, by wheel
};
struct Multiplied { // the multiplier that a player has won, valid until midnight
	int day = 0, multi = 0;
};

// What all players have won, the newest first. The list begins with invented prizes of bots.
template <class Record> struct Winners {
	std::vector<Record> records;
};

struct Chances {
	int16_t vip, recharge;
	int all() const { return vip + recharge; }
};

int &paidTurns(Player &player, int wheel) // may only be called while the wheel's event is open
{
	return player.its<Turns>().paid[{wheel, the<ActivityCalendar>().find(wheel)->suite->id}];
}

Chances chancesOf(Player &player, int wheel)
{
	const auto event = activityRecord(player, wheel);
	if(!event)
		return {};
	const int daily = 1 + player.role.ga.vip / VIPS_A_TURN, bought = event->value.front() / GOLD_A_TURN;
	return {int16_t(daily - player.today<TurnsToday>().done[wheel]), int16_t(bought - paidTurns(player, wheel))};
}

uint8_t takeChance(Player &player, int wheel)
{
	if(!the<ActivityCalendar>().find(wheel))
		return OVER;
	const Chances left = chancesOf(player, wheel);
	if(left.all() <= 0)
		return NO_CHANCE;
	(left.vip > 0 ? player.today<TurnsToday>().done[wheel] : paidTurns(player, wheel))++;
	return NONE;
}

std::vector<DATA_ACT_DRAW_MULTI_ITEM> multipliersOf(const ActivityInstanceRow &row)
{
	std::vector<DATA_ACT_DRAW_MULTI_ITEM> fields;
	for(auto &part : split(row.param2, "#")) {
		const double times = std::atof(part.substr(part.find(':') + 1).c_str());
		fields.push_back({int(fields.size() + 1), times > 1 ? int(std::lround(times * 100)) : 0});
	}
	return fields;
}

std::vector<DATA_ACT_DRAW_ITEM> prizesOf(const ActivityInstanceRow &row, int career)
{
	std::vector<DATA_ACT_DRAW_ITEM> fields;
	for(auto &step : stepsOf(row, career))
		if(!step.rewards.empty())
			fields.push_back({int(fields.size() + 1), step.rewards.front()});
	return fields;
}

DATA_ACT_DRAW_RECORD_ITEM recordOf(const std::string &name, const DATA_ACT_DRAW_ITEM &won)
{
	return {name, won.reward};
}

DATA_ACT_DRAW_MULTI_RECORD_ITEM recordOf(const std::string &name, const DATA_ACT_DRAW_MULTI_ITEM &won)
{
	return {name, won.multi};
}

template <class Field> auto &winners(Player &player, const ActivityInstanceRow &row, const std::vector<Field> &fields)
{
	auto &all = the<Winners<decltype(recordOf("", Field()))>>().records;
	if(all.empty())
		for(auto &it : company(player.server))
			if(all.size() < REMEMBERED / 2)
				all.push_back(recordOf(it->role.ga.name, fields[drawStep(stepsOf(row))]));
	return all;
}

template <class Told, class Fields> Told tell(Player &player, int wheel, const Fields &fieldsOf)
{
	Told told;
	const auto *event = the<ActivityCalendar>().find(wheel);
	if(!event)
		return told;
	const Chances left = chancesOf(player, wheel);
	told.vip_draw_chance = left.vip;
	told.recharge_draw_chance = left.recharge;
	told.act_draw_conf = fieldsOf(*event->row);
	told.act_draw_record = winners(player, *event->row, told.act_draw_conf);
	return told;
}

template <class Turned, class Fields> Turned turn(Player &player, int wheel, const Fields &fieldsOf)
{
	Turned turned{.ret = takeChance(player, wheel)};
	const Chances left = chancesOf(player, wheel);
	turned.vip_draw_chance = left.vip;
	turned.recharge_draw_chance = left.recharge;
	if(turned.ret != NONE)
		return turned;
	const auto &row = *the<ActivityCalendar>().find(wheel)->row;
	const auto fields = fieldsOf(row);
	turned.draw_result = fields[drawStep(stepsOf(row))];
	auto &records = winners(player, row, fields);
	records.insert(records.begin(), recordOf(player.role.ga.name, turned.draw_result));
	records.resize(std::min(records.size(), REMEMBERED));
	turned.act_draw_record = {records.front()};
	tellRoulettes(player);
	return turned;
}

const Kept turns("turns", [](Player &player, Chest &chest) { chest(player.its<Turns>().paid); });

const Kept multiplied("multiplied", [](Player &player, Chest &chest) {
	auto &his = player.its<Multiplied>();
	chest(his.day, his.multi);
});

const Kept today("turnsToday", keepToday<TurnsToday, &TurnsToday::done>);

const Feature roulettes([](GameServer &server) {
	server.go([](Player &player) {
		auto &his = player.its<Multiplied>();
		if(!his.day || his.day == the<Days>().today())
			return;
		his = {};
		tellRoulettes(player);
		player.push(SCMD13450{});
	});
	const auto prizesFor = [](Player &player) {
		return [&player](const ActivityInstanceRow &row) { return prizesOf(row, player.role.ga.career); };
	};
	answerByDay<CCMD13431>(
		server, [=](Player &player) { return tell<SCMD13431>(player, ActivityKind::roulette, prizesFor(player)); });
	server.answer<CCMD13432>([=](Player &player, const CCMD13432 &) {
		const auto turned = turn<SCMD13432>(player, ActivityKind::roulette, prizesFor(player));
		if(turned.ret == NONE)
			give(player, {turned.draw_result.reward});
		return turned;
	});
	// Without answerByDay: only players who have turned this wheel get a new turn at midnight, and they are told above.
	server.answer<CCMD13448>([](Player &player, const CCMD13448 &) {
		auto told = tell<SCMD13448>(player, ActivityKind::multiplier, multipliersOf);
		told.cur_multi = player.its<Multiplied>().multi;
		return told;
	});
	server.answer<CCMD13449>([](Player &player, const CCMD13449 &) {
		const auto turned = turn<SCMD13449>(player, ActivityKind::multiplier, multipliersOf);
		if(turned.ret == NONE)
			player.its<Multiplied>() = {the<Days>().today(), turned.draw_result.multi};
		return turned;
	});
});
}

size_t drawStep(const std::vector<ActivityStep> &steps)
{
	const int all = std::accumulate(steps.begin(), steps.end(), 0, [](int sum, auto &it) { return sum + it.level; });
	int left = the<GameRandom>().fromOneTo(all);
	size_t drawn = 0;
	while(drawn + 1 < steps.size() && (left -= steps[drawn].level) > 0)
		drawn++;
	return drawn;
}

void tellRoulettes(Player &player)
{
	const Chances prizes = chancesOf(player, ActivityKind::roulette),
				  multipliers = chancesOf(player, ActivityKind::multiplier);
	player.push(SCMD13430{the<ActivityCalendar>().find(ActivityKind::roulette) != nullptr, prizes.all() > 0});
	player.push(
		SCMD13447{the<ActivityCalendar>().find(ActivityKind::multiplier) != nullptr, int16_t(multipliers.all())});
}

int extraGold(Player &player, int bought)
{
	return bought * std::max(0, player.its<Multiplied>().multi - 100) / 100;
}
