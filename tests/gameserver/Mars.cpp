/*
 * Runs the selection duels of a tournament and answers the tournament's requests. A search passes
 * the daily limits and enters a shared queue. Its two callbacks announce the opponents, which uses
 * up a fight and a ticket, and start the duel, whose own callbacks add points to the Cup and count
 * running fights. The Cup belongs to the server and holds phase, points and matches; the limits
 * are kept for each player and day.
 */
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
constexpr int SELECTION_SECONDS = 120; // time limit for a duel
constexpr double SELECTION_LIFE_FACTOR = 5;
constexpr int POINTS_FOR_VICTORY = 3, POINTS_FOR_DEFEAT = 1;
constexpr int TICKET_GOLD = 30;

struct MarsToday {
	int fights = 10, tickets = 5; // left today
};

// ---------------------------------------------------------------- the duels of the selection

void sendSelectionTime(Player &player, int seconds)
{
	player.push(TournamentDuelTimeLeft{int16_t(seconds)});
}

// The loser gets points as well, so every finished fight moves a player up: two victories and one
// defeat make 3 + 3 + 1 = 7.
void addSelectionPoints(Player &player, Player &, bool hasWon)
{
	const int points = hasWon ? POINTS_FOR_VICTORY : POINTS_FOR_DEFEAT;
	Cup::of(player.server).addPoints(player.id, points);
	player.push(TournamentDuelResult{hasWon, uint8_t(points)});
}

constexpr DuelKind selectionDuel(int64_t scene)
{
	// `onDuelOver` lowers the counter that startSelectionDuel raises, so the two have to stay
	// paired.
	return {.scene = ObjId(scene),
			.maxSeconds = SELECTION_SECONDS,
			.introduceOpponent = nullptr,
			.onFightStarted = sendSelectionTime,
			.onFightEnded = addSelectionPoints,
			.lifeFactor = SELECTION_LIFE_FACTOR,
			.onDuelOver = [](GameServer &server) { Cup::of(server).runningFights--; }};
}
// The two kinds differ only in their scene. The phase decides between them when a duel starts.
constexpr DuelKind SELECTION = selectionDuel(5000014), CS_SELECTION = selectionDuel(5000016);

void announceSelectionOpponent(Player &player, Player &opponent, bool facesRight)
{
	// The fight and the ticket are taken here, when an opponent is found, and not when the search
	// begins. A cancelled search therefore has nothing to give back.
	auto &today = player.dailyData<MarsToday>();
	today.fights--;
	today.tickets--;
	auto opponentInfo = makeOpponentInfo<DATA_MARS_DEFENDER>(opponent, player, facesRight, SELECTION_LIFE_FACTOR);
	opponentInfo.point = Cup::of(player.server).pointsOf(opponent.id);
	// An opponent without a `line` is shown to the client as a robot.
	opponentInfo.is_robot = !opponent.line;
	player.push(TournamentOpponentFound{opponentInfo, SELECTION_SECONDS, facesRight});
}

void startSelectionDuel(Player &one, Player &other)
{
	Cup &cup = Cup::of(one.server);
	cup.runningFights++;
	startDuel(one, other, MARS_PHASE::isCrossServer(cup.phase()) ? CS_SELECTION : SELECTION);
}

constexpr DuelQueue SELECTION_QUEUE{announceSelectionOpponent, startSelectionDuel};

TournamentMatchingStarted startSearch(Player &player, const StartTournamentMatching &)
{
	enum Refusal : uint8_t { NO_FIGHTS_LEFT = 1, SELECTION_CLOSED };
	const auto &today = player.dailyData<MarsToday>();
	if(!Cup::of(player.server).isSelectionOpen())
		return {SELECTION_CLOSED};
	// Both counters must be above 0, because announceSelectionOpponent takes one from each without
	// checking again.
	if(today.fights == 0 || today.tickets == 0)
		return {NO_FIGHTS_LEFT};
	startOpponentSearch(player, SELECTION_QUEUE);
	return {};
}

TournamentTicketBought buyTicket(Player &player, const BuyTournamentTicket &)
{
	enum Refusal : uint8_t { NO_GOLD = 1 };
	if(!pay(player, RewardType::eGold, TICKET_GOLD))
		return {NO_GOLD};
	auto &today = player.dailyData<MarsToday>();
	today.tickets++;
	// With 2 fights and 2 tickets, a purchase makes 3 and 3. With 10 fights and 5 tickets, it
	// makes 6 tickets and the fights stay at 10.
	today.fights = std::max(today.fights, today.tickets); // the ticket is useful even if no fight was left today
	return {};
}

// ---------------------------------------------------------------- the state of the tournament

DATA_MARS_SELECTION_UI makeSelectionInfo(Player &player)
{
	const Cup &cup = Cup::of(player.server);
	const auto &today = player.dailyData<MarsToday>();
	DATA_MARS_SELECTION_UI info{.self_point = cup.pointsOf(player.id),
								.remain_fight_times = int16_t(today.fights),
								.remain_ticket = int16_t(today.tickets),
								.buy_ticket_gold = TICKET_GOLD};
	// Ranks start at 1 and follow the order of playersByPoints, so players with equal points still
	// get different ranks. `self_rank` keeps its default if the player isn't in that list.
	int rank = 0;
	for(const ObjId participantId : cup.playersByPoints()) {
		rank++;
		const auto participant = findPlayerById(player.server, participantId);
		const auto &role = participant->role.ga;
		info.rank_players.push_back({.rank = rank,
									 .id = participantId,
									 .name = role.name,
									 .career = role.career,
									 .gender = role.gender,
									 .power = participant->role.ba.power,
									 .point = cup.pointsOf(participantId)});
		if(participantId == player.id)
			info.self_rank = rank;
	}
	return info;
}

TournamentState makeTournamentState(Player &player, const RequestTournamentState &)
{
	Cup &cup = Cup::of(player.server);
	const auto *match = cup.findOpenMatch(player.id);
	// A default ObjId stands for "no open match".
	return {uint8_t(cup.phase()), makeSelectionInfo(player), cup.matches(), match ? match->match_id : ObjId()};
}

void sendPhase(Player &player)
{
	const Cup &cup = Cup::of(player.server);
	player.push(TournamentPhase{uint8_t(cup.phase()), cup.hasFights()});
}

// The ticks of players drive the tournament, so with several players online the Cup is updated
// once for each of them.
void updateTournament(Player &player)
{
	// Don't end the phase while players wait for an opponent. Their fight would begin after the selection phase.
	if(!isAnybodySearching(player.server, SELECTION_QUEUE))
		Cup::of(player.server).update(player.server);
}

// A counter that is added to MarsToday has to be listed here too, or it isn't serialized.
const Kept keptToday("marsToday", serializeToday<MarsToday, &MarsToday::fights, &MarsToday::tickets>);

const Feature mars([](GameServer &server) {
	server.callOnPlayerEntered(sendPhase);
	server.callOnPlayerTick(updateTournament);
	server.answer<RequestTournamentState>(makeTournamentState);
	server.answer<StartTournamentMatching>(startSearch);
	server.answer<StopTournamentMatching>([](Player &player, const StopTournamentMatching &) {
		cancelOpponentSearch(player);
		return TournamentMatchingStopped{};
	});
	server.answer<BuyTournamentTicket>(buyTicket);
	server.answer<RequestTournamentWinners>([](Player &player, const RequestTournamentWinners &) {
		return TournamentWinners{Cup::of(player.server).history()};
	});
	// This handler returns nothing, so whatever the player is told has to come from
	// enterKnockoutMatch.
	server.answer<EnterKnockoutMatch>([](Player &player, const EnterKnockoutMatch &) { enterKnockoutMatch(player); });
});
}
