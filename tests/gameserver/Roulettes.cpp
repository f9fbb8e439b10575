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
// Each player can turn each wheel once a day, and VIPs more often. In addition, every 60 yuan paid during the event
// bring one turn.
namespace {
constexpr int VIP_LEVELS_PER_TURN = 4, GOLD_PER_TURN = 600;
constexpr size_t MAX_WINNERS = 20;
enum Refusal : uint8_t { NONE, NO_CHANCE, OVER };

struct Turns {
	// How many of the turns earned by recharging were used, by wheel and id of the event suite.
	std::map<std::pair<int, int>, int> usedPaidTurns;
};
struct TurnsToday {
	std::map<int, int> usedDailyTurns; // how many of the daily turns were used, by wheel
};
struct GoldMultiplier { // the multiplier that a player has won, valid until midnight
	int day = 0, percent = 0;
};

// What all players have won, the newest first. At first the list contains invented prizes of bots.
template <class Record> struct Winners {
	std::vector<Record> records;
};

struct RemainingTurns {
	int16_t vip, recharge;
	int total() const { return vip + recharge; }
};

int &usedPaidTurnsOf(Player &player, int wheel) // may only be called while the wheel's event is open
{
	return player.data<Turns>().usedPaidTurns[{wheel, the<ActivityCalendar>().findOpenEvent(wheel)->suite->id}];
}

RemainingTurns remainingTurns(Player &player, int wheel)
{
	const auto event = makeActivityInfo(player, wheel);
	if(!event)
		return {};
	const int daily = 1 + player.role.ga.vip / VIP_LEVELS_PER_TURN, bought = event->value.front() / GOLD_PER_TURN;
	return {int16_t(daily - player.dailyData<TurnsToday>().usedDailyTurns[wheel]),
			int16_t(bought - usedPaidTurnsOf(player, wheel))};
}

uint8_t useTurn(Player &player, int wheel)
{
	if(!the<ActivityCalendar>().findOpenEvent(wheel))
		return OVER;
	const RemainingTurns remaining = remainingTurns(player, wheel);
	if(remaining.total() <= 0)
		return NO_CHANCE;
	(remaining.vip > 0 ? player.dailyData<TurnsToday>().usedDailyTurns[wheel] : usedPaidTurnsOf(player, wheel))++;
	return NONE;
}

std::vector<DATA_ACT_DRAW_MULTI_ITEM> multiplierFields(const ActivityInstanceRow &row)
{
	std::vector<DATA_ACT_DRAW_MULTI_ITEM> fields;
	for(auto &part : split(row.param2, "#")) {
		const double times = std::atof(part.substr(part.find(':') + 1).c_str());
		fields.push_back({int(fields.size() + 1), times > 1 ? int(std::lround(times * 100)) : 0});
	}
	return fields;
}

std::vector<DATA_ACT_DRAW_ITEM> prizeFields(const ActivityInstanceRow &row, int career)
{
	std::vector<DATA_ACT_DRAW_ITEM> fields;
	for(auto &step : parseActivitySteps(row, career))
		if(!step.rewards.empty())
			fields.push_back({int(fields.size() + 1), step.rewards.front()});
	return fields;
}

DATA_ACT_DRAW_RECORD_ITEM makeWinRecord(const std::string &name, const DATA_ACT_DRAW_ITEM &won)
{
	return {name, won.reward};
}

DATA_ACT_DRAW_MULTI_RECORD_ITEM makeWinRecord(const std::string &name, const DATA_ACT_DRAW_MULTI_ITEM &won)
{
	return {name, won.multi};
}

template <class Field>
auto &winnerRecords(Player &player, const ActivityInstanceRow &row, const std::vector<Field> &fields)
{
	auto &all = the<Winners<decltype(makeWinRecord("", Field()))>>().records;
	if(all.empty())
		for(auto &it : bots(player.server))
			if(all.size() < MAX_WINNERS / 2)
				all.push_back(makeWinRecord(it->role.ga.name, fields[drawStepIndex(parseActivitySteps(row))]));
	return all;
}

template <class Told, class Fields> Told makeWheelInfo(Player &player, int wheel, const Fields &fieldsOf)
{
	Told info;
	const auto *event = the<ActivityCalendar>().findOpenEvent(wheel);
	if(!event)
		return info;
	const RemainingTurns remaining = remainingTurns(player, wheel);
	info.vip_draw_chance = remaining.vip;
	info.recharge_draw_chance = remaining.recharge;
	info.act_draw_conf = fieldsOf(*event->row);
	info.act_draw_record = winnerRecords(player, *event->row, info.act_draw_conf);
	return info;
}

template <class Turned, class Fields> Turned turnWheel(Player &player, int wheel, const Fields &fieldsOf)
{
	Turned result{.ret = useTurn(player, wheel)};
	const RemainingTurns remaining = remainingTurns(player, wheel);
	result.vip_draw_chance = remaining.vip;
	result.recharge_draw_chance = remaining.recharge;
	if(result.ret != NONE)
		return result;
	const auto &row = *the<ActivityCalendar>().findOpenEvent(wheel)->row;
	const auto fields = fieldsOf(row);
	result.draw_result = fields[drawStepIndex(parseActivitySteps(row))];
	auto &records = winnerRecords(player, row, fields);
	records.insert(records.begin(), makeWinRecord(player.role.ga.name, result.draw_result));
	records.resize(std::min(records.size(), MAX_WINNERS));
	result.act_draw_record = {records.front()};
	sendRouletteState(player);
	return result;
}

const Kept turns("turns", [](Player &player, Archive &chest) { chest(player.data<Turns>().usedPaidTurns); });

const Kept multiplied("multiplied", [](Player &player, Archive &chest) {
	auto &his = player.data<GoldMultiplier>();
	chest(his.day, his.percent);
});

const Kept today("turnsToday", serializeToday<TurnsToday, &TurnsToday::usedDailyTurns>);

const Feature roulettes([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		auto &his = player.data<GoldMultiplier>();
		if(!his.day || his.day == the<Days>().dayNumber())
			return;
		his = {};
		sendRouletteState(player);
		player.push(MultiplierLost{});
	});
	const auto prizesFor = [](Player &player) {
		return [&player](const ActivityInstanceRow &row) { return prizeFields(row, player.role.ga.career); };
	};
	answerAndUpdateDaily<RequestRouletteState>(server, [=](Player &player) {
		return makeWheelInfo<RouletteState>(player, ActivityKind::roulette, prizesFor(player));
	});
	server.answer<TurnRoulette>([=](Player &player, const TurnRoulette &) {
		const auto turned = turnWheel<RouletteTurned>(player, ActivityKind::roulette, prizesFor(player));
		if(turned.ret == NONE)
			giveRewards(player, {turned.draw_result.reward});
		return turned;
	});
	// At midnight, this answer only changes for players who have turned the wheel. callOnPlayerTick above notifies
	// them, so answerAndUpdateDaily isn't needed.
	server.answer<RequestMultiplierState>([](Player &player, const RequestMultiplierState &) {
		auto told = makeWheelInfo<MultiplierState>(player, ActivityKind::multiplier, multiplierFields);
		told.cur_multi = player.data<GoldMultiplier>().percent;
		return told;
	});
	server.answer<TurnMultiplier>([](Player &player, const TurnMultiplier &) {
		const auto turned = turnWheel<MultiplierTurned>(player, ActivityKind::multiplier, multiplierFields);
		if(turned.ret == NONE)
			player.data<GoldMultiplier>() = {the<Days>().dayNumber(), turned.draw_result.multi};
		return turned;
	});
});
}

size_t drawStepIndex(const std::vector<ActivityStep> &steps)
{
	const int all = std::accumulate(steps.begin(), steps.end(), 0, [](int sum, auto &it) { return sum + it.level; });
	int random = the<GameRandom>().fromOneTo(all);
	size_t drawn = 0;
	while(drawn + 1 < steps.size() && (random -= steps[drawn].level) > 0)
		drawn++;
	return drawn;
}

void sendRouletteState(Player &player)
{
	const RemainingTurns prizes = remainingTurns(player, ActivityKind::roulette),
						 multipliers = remainingTurns(player, ActivityKind::multiplier);
	player.push(
		RouletteOpen{the<ActivityCalendar>().findOpenEvent(ActivityKind::roulette) != nullptr, prizes.total() > 0});
	player.push(MultiplierOpen{the<ActivityCalendar>().findOpenEvent(ActivityKind::multiplier) != nullptr,
							   int16_t(multipliers.total())});
}

int bonusGold(Player &player, int boughtGold)
{
	return boughtGold * std::max(0, player.data<GoldMultiplier>().percent - 100) / 100;
}
