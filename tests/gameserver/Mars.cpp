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
// A duel of the selection phase lasts SELECTION_SECONDS. TICKET_PRICE is in gold.
constexpr int SELECTION_SECONDS = 120, TICKET_PRICE = 30;
constexpr int POINTS_WON = 3, POINTS_LOST = 1;
constexpr double SELECTION_LIFE_FACTOR = 5;
enum Refusal : uint8_t { none, NO_TICKETS = 1, CLOSED = 2, NO_GOLD = 1 };

struct MarsToday {
	int fights = 10, tickets = 5; // left today
};

void sendSelectionTime(Player &player, int seconds)
{
	player.push(TournamentDuelTimeLeft{int16_t(seconds)});
}

void addSelectionPoints(Player &player, Player &, bool won)
{
	const int points = won ? POINTS_WON : POINTS_LOST;
	Cup::of(player.server).addPoints(player.id, points);
	player.dailyData<CupPoints>().wonToday += points;
	player.push(TournamentDuelResult{won, uint8_t(points)});
}

constexpr DuelKind selectionDuel(int64_t scene)
{
	return {.scene = ObjId(scene),
			.maxSeconds = SELECTION_SECONDS,
			.introduceOpponent = nullptr,
			.onFightStarted = sendSelectionTime,
			.onFightEnded = addSelectionPoints,
			.lifeFactor = SELECTION_LIFE_FACTOR,
			.onDuelOver = [](GameServer &server) { Cup::of(server).runningFights--; }};
}
constexpr DuelKind SELECTION = selectionDuel(5000014), CS_SELECTION = selectionDuel(5000016);

void announceSelectionOpponent(Player &player, Player &opponent, bool facesRight)
{
	auto &today = player.dailyData<MarsToday>();
	today.fights--;
	today.tickets--;
	auto defender = makeOpponentInfo<DATA_MARS_DEFENDER>(opponent, player, facesRight, SELECTION_LIFE_FACTOR);
	defender.point = Cup::of(player.server).pointsOf(opponent.id);
	defender.is_robot = !opponent.line;
	player.push(TournamentOpponentFound{defender, SELECTION_SECONDS, facesRight});
}

void startSelectionDuel(Player &one, Player &other)
{
	Cup &cup = Cup::of(one.server);
	cup.runningFights++;
	startDuel(one, other, MARS_PHASE::isCrossServer(cup.phase()) ? CS_SELECTION : SELECTION);
}

constexpr DuelQueue QUEUE{announceSelectionOpponent, startSelectionDuel};

DATA_MARS_SELECTION_UI makeSelectionInfo(Player &player)
{
	const Cup &cup = Cup::of(player.server);
	const auto &today = player.dailyData<MarsToday>();
	DATA_MARS_SELECTION_UI info{.self_point = cup.pointsOf(player.id),
								.remain_fight_times = int16_t(today.fights),
								.remain_ticket = int16_t(today.tickets),
								.buy_ticket_gold = TICKET_PRICE};
	for(const ObjId id : cup.playersByPoints()) {
		const auto other = findPlayerById(player.server, id);
		const auto &role = other->role.ga;
		const int rank = info.rank_players.size() + 1;
		info.rank_players.push_back({.rank = rank,
									 .id = id,
									 .name = role.name,
									 .career = role.career,
									 .gender = role.gender,
									 .power = other->role.ba.power,
									 .point = cup.pointsOf(id)});
		if(id == player.id)
			info.self_rank = rank;
	}
	return info;
}

TournamentMatchingStarted startSearch(Player &player)
{
	const auto &today = player.dailyData<MarsToday>();
	if(!Cup::of(player.server).isSelectionOpen())
		return {CLOSED};
	if(!today.fights || !today.tickets)
		return {NO_TICKETS};
	startOpponentSearch(player, QUEUE);
	return {};
}

const Kept marsToday("marsToday", serializeToday<MarsToday, &MarsToday::fights, &MarsToday::tickets>);

const Feature mars([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		const Cup &cup = Cup::of(player.server);
		player.push(TournamentPhase{uint8_t(cup.phase()), cup.hasFights()});
	});
	server.callOnPlayerTick([](Player &player) {
		// Don't end the phase while players wait for an opponent. Their fight would begin after the selection phase.
		if(!isAnybodySearching(player.server, QUEUE))
			Cup::of(player.server).update(player.server);
	});
	server.answer<RequestTournamentState>([](Player &player, const RequestTournamentState &) {
		Cup &cup = Cup::of(player.server);
		const auto *match = cup.findOpenMatch(player.id);
		return TournamentState{uint8_t(cup.phase()), makeSelectionInfo(player), cup.matches(),
							   match ? match->match_id : ObjId()};
	});
	server.answer<StartTournamentMatching>(
		[](Player &player, const StartTournamentMatching &) { return startSearch(player); });
	server.answer<StopTournamentMatching>([](Player &player, const StopTournamentMatching &) {
		cancelOpponentSearch(player);
		return TournamentMatchingStopped{};
	});
	server.answer<BuyTournamentTicket>([](Player &player, const BuyTournamentTicket &) {
		if(!pay(player, RewardType::eGold, TICKET_PRICE))
			return TournamentTicketBought{NO_GOLD};
		auto &today = player.dailyData<MarsToday>();
		// A bought ticket also allows another fight when none is left today.
		today.fights = std::max(today.fights, ++today.tickets);
		return TournamentTicketBought{};
	});
	server.answer<RequestTournamentWinners>([](Player &player, const RequestTournamentWinners &) {
		return TournamentWinners{Cup::of(player.server).history()};
	});
	server.answer<EnterKnockoutMatch>([](Player &player, const EnterKnockoutMatch &) { enterKnockoutMatch(player); });
});
}
