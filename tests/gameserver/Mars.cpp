#include "core/Enums.h"
#include "features/mars/MarsPhase.h"
#include "gameserver/Company.h"
#include "gameserver/Cup.h"
#include "gameserver/Duels.h"
#include "gameserver/Kept.h"
#include "gameserver/Knockout.h"
#include "gameserver/Progress.h"

// The messages of the tournament, and the duels of its selection phase.
namespace {
constexpr int SECONDS = 120, TICKET = 30; // length of a duel; price of a ticket in gold
constexpr int POINTS_WON = 3, POINTS_LOST = 1;
constexpr double LIVES = 5;
enum Refusal : uint8_t { none, NO_TICKETS = 1, CLOSED = 2, NO_GOLD = 1 };

struct MarsToday {
	int fights = 10, tickets = 5; // left today
};

void tellTime(Player &player, int seconds)
{
	player.push(SCMD58006{int16_t(seconds)});
}

void settle(Player &player, Player &, bool won)
{
	const int points = won ? POINTS_WON : POINTS_LOST;
	Cup::of(player.server).addPoints(player.id, points);
	player.today<CupPoints>().won += points;
	player.push(SCMD58005{won, uint8_t(points)});
}

constexpr DuelKind duelIn(int64_t scene)
{
	return {.scene = ObjId(scene),
			.seconds = SECONDS,
			.begins = nullptr,
			.counts = tellTime,
			.ends = settle,
			.life = LIVES,
			.over = [](GameServer &server) { Cup::of(server).fights--; }};
}
constexpr DuelKind SELECTION = duelIn(5000014), CS_SELECTION = duelIn(5000016);

void introduce(Player &player, Player &opponent, bool facesRight)
{
	auto &today = player.today<MarsToday>();
	today.fights--;
	today.tickets--;
	auto told = defenderOf<DATA_MARS_DEFENDER>(opponent, player, facesRight, LIVES);
	told.point = Cup::of(player.server).pointsOf(opponent.id);
	told.is_robot = !opponent.line;
	player.push(SCMD58004{told, SECONDS, facesRight});
}

void start(Player &one, Player &other)
{
	Cup &cup = Cup::of(one.server);
	cup.fights++;
	startDuel(one, other, MARS_PHASE::isCrossServer(cup.phase()) ? CS_SELECTION : SELECTION);
}

constexpr DuelQueue QUEUE{introduce, start};

DATA_MARS_SELECTION_UI selectionOf(Player &player)
{
	const Cup &cup = Cup::of(player.server);
	const auto &today = player.today<MarsToday>();
	DATA_MARS_SELECTION_UI told{.self_point = cup.pointsOf(player.id),
								.remain_fight_times = int16_t(today.fights),
								.remain_ticket = int16_t(today.tickets),
								.buy_ticket_gold = TICKET};
	for(const ObjId id : cup.standings()) {
		const auto it = playerOf(player.server, id);
		const auto &role = it->role.ga;
		const int rank = told.rank_players.size() + 1;
		told.rank_players.push_back({.rank = rank,
									 .id = id,
									 .name = role.name,
									 .career = role.career,
									 .gender = role.gender,
									 .power = it->role.ba.power,
									 .point = cup.pointsOf(id)});
		if(id == player.id)
			told.self_rank = rank;
	}
	return told;
}

SCMD58002 lookFor(Player &player)
{
	const auto &today = player.today<MarsToday>();
	if(!Cup::of(player.server).selects())
		return {CLOSED};
	if(!today.fights || !today.tickets)
		return {NO_TICKETS};
	lookForOpponent(player, QUEUE);
	return {};
}

const Kept marsToday("marsToday", keepToday<MarsToday, &MarsToday::fights, &MarsToday::tickets>);

const Feature mars([](GameServer &server) {
	server.greet([](Player &player) {
		const Cup &cup = Cup::of(player.server);
		player.push(SCMD58000{uint8_t(cup.phase()), cup.isOn()});
	});
	server.go([](Player &player) {
		// The phase can't end while players wait for an opponent, or their fight would begin after the selection.
		if(!anybodyLooks(player.server, QUEUE))
			Cup::of(player.server).goOn(player.server);
	});
	server.answer<CCMD58001>([](Player &player, const CCMD58001 &) {
		Cup &cup = Cup::of(player.server);
		const auto *match = cup.openMatchOf(player.id);
		return SCMD58001{uint8_t(cup.phase()), selectionOf(player), cup.matches(), match ? match->match_id : ObjId()};
	});
	server.answer<CCMD58002>([](Player &player, const CCMD58002 &) { return lookFor(player); });
	server.answer<CCMD58003>([](Player &player, const CCMD58003 &) {
		stopLooking(player);
		return SCMD58003{};
	});
	server.answer<CCMD58007>([](Player &player, const CCMD58007 &) {
		if(!pay(player, RewardType::eGold, TICKET))
			return SCMD58007{NO_GOLD};
		auto &today = player.today<MarsToday>();
		// A bought ticket also allows another fight when none is left today.
		today.fights = std::max(today.fights, ++today.tickets);
		return SCMD58007{};
	});
	server.answer<CCMD58008>(
		[](Player &player, const CCMD58008 &) { return SCMD58008{Cup::of(player.server).history()}; });
	server.answer<CCMD58010>([](Player &player, const CCMD58010 &) { enterKnockout(player); });
});
}
