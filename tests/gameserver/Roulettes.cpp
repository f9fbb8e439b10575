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
// bring one turn. In this file, `wheel` is the ActivityKind of the wheel's event.
namespace {
constexpr int VIP_LEVELS_PER_TURN = 4, BOUGHT_GOLD_PER_TURN = 600;
constexpr size_t MAX_WINNERS = 20;
enum Refusal : uint8_t { NONE, NO_TURN_LEFT, EVENT_CLOSED };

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

// ---------------------------------------------------------------- turns

struct RemainingTurns {
	int16_t daily = 0, paid = 0;
	int total() const { return daily + paid; }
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
	const int dailyTurns = 1 + player.role.ga.vip / VIP_LEVELS_PER_TURN;
	const int boughtGold = event->value.front();
	const int usedDailyTurns = player.dailyData<TurnsToday>().usedDailyTurns[wheel];
	return {.daily = int16_t(std::max(0, dailyTurns - usedDailyTurns)), // the VIP level may have fallen since
			.paid = int16_t(boughtGold / BOUGHT_GOLD_PER_TURN - usedPaidTurnsOf(player, wheel))};
}

Refusal useTurn(Player &player, int wheel)
{
	if(!the<ActivityCalendar>().findOpenEvent(wheel))
		return EVENT_CLOSED;
	const RemainingTurns remaining = remainingTurns(player, wheel);
	if(remaining.total() <= 0)
		return NO_TURN_LEFT;
	if(remaining.daily > 0)
		player.dailyData<TurnsToday>().usedDailyTurns[wheel]++;
	else
		usedPaidTurnsOf(player, wheel)++;
	return NONE;
}

// ---------------------------------------------------------------- the fields of the wheels

std::vector<DATA_ACT_DRAW_ITEM> readPrizeFields(const ActivityInstanceRow &row, int career)
{
	std::vector<DATA_ACT_DRAW_ITEM> fields;
	for(auto &step : parseActivitySteps(row, career))
		if(!step.rewards.empty())
			fields.push_back({int(fields.size() + 1), step.rewards.front()});
	return fields;
}

std::vector<DATA_ACT_DRAW_MULTI_ITEM> readMultiplierFields(const ActivityInstanceRow &row, int /* career */)
{
	std::vector<DATA_ACT_DRAW_MULTI_ITEM> fields;
	for(auto &part : split(row.param2, "#")) { // "weight:multiplier"
		const double multiplier = std::atof(part.substr(part.find(':') + 1).c_str());
		const int percent = multiplier > 1 ? std::lround(multiplier * 100) : 0;
		fields.push_back({int(fields.size() + 1), percent});
	}
	return fields;
}

// ---------------------------------------------------------------- winners

DATA_ACT_DRAW_RECORD_ITEM makeWinRecord(const std::string &playerName, const DATA_ACT_DRAW_ITEM &field)
{
	return {playerName, field.reward};
}

DATA_ACT_DRAW_MULTI_RECORD_ITEM makeWinRecord(const std::string &playerName, const DATA_ACT_DRAW_MULTI_ITEM &field)
{
	return {playerName, field.multi};
}

template <class Field>
auto &winnerRecords(Player &player, const ActivityInstanceRow &row, const std::vector<Field> &fields)
{
	using Record = decltype(makeWinRecord("", Field()));
	std::vector<Record> &records = the<Winners<Record>>().records;
	if(!records.empty())
		return records;

	for(auto &bot : bots(player.server)) {
		if(records.size() >= MAX_WINNERS / 2)
			break;
		records.push_back(makeWinRecord(bot->role.ga.name, fields[drawStepIndex(parseActivitySteps(row))]));
	}
	return records;
}

// ---------------------------------------------------------------- requests

// These two functions serve both wheels. `readFields` returns the fields of the wheel.
template <class Reply, class ReadFields> Reply makeWheelState(Player &player, int wheel, const ReadFields &readFields)
{
	Reply reply;
	const auto *event = the<ActivityCalendar>().findOpenEvent(wheel);
	if(!event)
		return reply;
	const RemainingTurns remaining = remainingTurns(player, wheel);
	reply.vip_draw_chance = remaining.daily;
	reply.recharge_draw_chance = remaining.paid;
	reply.act_draw_conf = readFields(*event->row, player.role.ga.career);
	reply.act_draw_record = winnerRecords(player, *event->row, reply.act_draw_conf);
	return reply;
}

template <class Reply, class ReadFields> Reply turnWheel(Player &player, int wheel, const ReadFields &readFields)
{
	Reply reply{.ret = useTurn(player, wheel)};
	const RemainingTurns remaining = remainingTurns(player, wheel);
	reply.vip_draw_chance = remaining.daily;
	reply.recharge_draw_chance = remaining.paid;
	if(reply.ret != NONE)
		return reply;

	const auto &row = *the<ActivityCalendar>().findOpenEvent(wheel)->row;
	const auto fields = readFields(row, player.role.ga.career);
	reply.draw_result = fields[drawStepIndex(parseActivitySteps(row))];

	auto &records = winnerRecords(player, row, fields);
	records.insert(records.begin(), makeWinRecord(player.role.ga.name, reply.draw_result));
	records.resize(std::min(records.size(), MAX_WINNERS));
	reply.act_draw_record = {records.front()};

	sendRouletteAvailability(player);
	return reply;
}

RouletteState makeRouletteState(Player &player)
{
	return makeWheelState<RouletteState>(player, ActivityKind::roulette, readPrizeFields);
}

RouletteTurned turnRoulette(Player &player, const TurnRoulette &)
{
	const auto reply = turnWheel<RouletteTurned>(player, ActivityKind::roulette, readPrizeFields);
	if(reply.ret == NONE)
		giveRewards(player, {reply.draw_result.reward});
	return reply;
}

MultiplierState makeMultiplierState(Player &player, const RequestMultiplierState &)
{
	auto reply = makeWheelState<MultiplierState>(player, ActivityKind::multiplier, readMultiplierFields);
	reply.cur_multi = player.data<GoldMultiplier>().percent;
	return reply;
}

MultiplierTurned turnMultiplier(Player &player, const TurnMultiplier &)
{
	const auto reply = turnWheel<MultiplierTurned>(player, ActivityKind::multiplier, readMultiplierFields);
	if(reply.ret == NONE)
		player.data<GoldMultiplier>() = {the<Days>().dayNumber(), reply.draw_result.multi};
	return reply;
}

void endMultiplierAtMidnight(Player &player)
{
	auto &multiplier = player.data<GoldMultiplier>();
	if(multiplier.day == 0 || multiplier.day == the<Days>().dayNumber())
		return;
	multiplier = {};
	sendRouletteAvailability(player);
	player.push(MultiplierLost{});
}

const Kept keptTurns("turns", [](Player &player, Archive &archive) { archive(player.data<Turns>().usedPaidTurns); });

const Kept keptMultiplier("multiplied", [](Player &player, Archive &archive) {
	auto &multiplier = player.data<GoldMultiplier>();
	archive(multiplier.day, multiplier.percent);
});

const Kept keptTurnsToday("turnsToday", serializeToday<TurnsToday, &TurnsToday::usedDailyTurns>);

const Feature roulettes([](GameServer &server) {
	server.callOnPlayerTick(endMultiplierAtMidnight);
	answerAndUpdateDaily<RequestRouletteState>(server, makeRouletteState);
	server.answer<TurnRoulette>(turnRoulette);
	// At midnight, this answer only changes for players who have turned the wheel. endMultiplierAtMidnight notifies
	// them, so answerAndUpdateDaily isn't needed.
	server.answer<RequestMultiplierState>(makeMultiplierState);
	server.answer<TurnMultiplier>(turnMultiplier);
});
}

size_t drawStepIndex(const std::vector<ActivityStep> &steps)
{
	const int totalWeight =
		std::accumulate(steps.begin(), steps.end(), 0, [](int sum, auto &step) { return sum + step.level; });
	int random = the<GameRandom>().fromOneTo(totalWeight);
	size_t index = 0;
	while(index + 1 < steps.size()) {
		random -= steps[index].level;
		if(random <= 0)
			break;
		index++;
	}
	return index;
}

void sendRouletteAvailability(Player &player)
{
	auto &calendar = the<ActivityCalendar>();
	const int rouletteTurns = remainingTurns(player, ActivityKind::roulette).total();
	const int multiplierTurns = remainingTurns(player, ActivityKind::multiplier).total();
	player.push(RouletteOpen{calendar.findOpenEvent(ActivityKind::roulette) != nullptr, rouletteTurns > 0});
	player.push(MultiplierOpen{calendar.findOpenEvent(ActivityKind::multiplier) != nullptr, int16_t(multiplierTurns)});
}

int bonusGold(Player &player, int boughtGold)
{
	const int bonusPercent = std::max(0, player.data<GoldMultiplier>().percent - 100);
	return boughtGold * bonusPercent / 100;
}
