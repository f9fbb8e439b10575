#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"

// Rock, paper, scissors for nine cakes. A player who finds no opponent soon gets a bot. If a player leaves, the server
// chooses hands in that player's place. Several wins in a row bring rewards.
namespace {
constexpr int GAMES = 5, CAKES = 9;
constexpr int HANDS[] = {1, 2, 4}; // paper, scissors, rock
constexpr double FINDS_AFTER = 2.5, CHOOSES_AFTER = 1.2, PATIENCE = 15; // seconds
enum Result : uint8_t { LOST, DRAWN, WON = 3 };
enum Refusal : uint8_t { NONE, NO_GAME_LEFT, OVER };
enum HandRefusal : uint8_t { TOO_LATE = 1, CHOSEN, GAME_OVER = 4 };

struct Match {
	struct Side {
		ObjId player;
		bool plays; // a player chooses the hand, otherwise the server
		int hand = 0, cakes = 0;
	};
	ObjId id;
	Side sides[2];
	int cakes = CAKES;
	double since = the<WallClock>().now(); // when the players began to choose their current hands
};

struct Guesser {
	std::shared_ptr<Match> match;
	double seeks = 0; // when the search for an opponent began, 0 for none
	int row = 0; // games won in a row
};
struct GamesToday {
	int played = 0;
};
struct Matches {
	int64_t count = 0;
};

int gamesLeft(Player &player)
{
	return GAMES - player.today<GamesToday>().played;
}

DATA_FINGERGUESS_PLAYER cardFor(Player &player)
{
	return {player.id, player.role.ga.name, player.role.ga.career};
}

void begin(Player &one, Player &other)
{
	const auto match = std::make_shared<Match>();
	match->id = ObjId(++the<Matches>().count);
	match->sides[0] = {one.id, one.line != nullptr};
	match->sides[1] = {other.id, other.line != nullptr};
	for(Player *each : {&one, &other}) {
		each->its<Guesser>().seeks = 0;
		if(each->line)
			each->its<Guesser>().match = match;
		each->push(SCMD13443{match->id, cardFor(one), cardFor(other), match->cakes});
	}
}

void seek(Player &player)
{
	const double since = player.its<Guesser>().seeks, now = the<WallClock>().now();
	if(!since)
		return;
	for(auto &other : player.server.players())
		if(other.get() != &player && other->its<Guesser>().seeks)
			return begin(player, *other);
	if(now < since + FINDS_AFTER)
		return;
	const auto all = company(player.server);
	begin(player, *all[the<GameRandom>().fromOneTo(all.size()) - 1]);
}

Result compare(int mine, int his)
{
	const bool wins = (mine == 1 && his == 4) || (mine == 2 && his == 1) || (mine == 4 && his == 2);
	return mine == his ? DRAWN : wins ? WON : LOST;
}

void finish(Player &player, bool won)
{
	auto &his = player.its<Guesser>();
	his.match = nullptr;
	his.row = won ? his.row + 1 : 0;
	reachForActivities(player, ActivityKind::fingerGuess, his.row);
	if(const auto *event = the<ActivityCalendar>().find(ActivityKind::fingerGuess))
		for(auto &step : stepsOf(*event->row, player.role.ga.career))
			if(step.level == his.row)
				give(player, step.rewards);
}

void compareHands(GameServer &server, Match &match)
{
	auto &[one, other] = match.sides;
	const Result result = compare(one.hand, other.hand);
	if(result != DRAWN) {
		match.cakes--;
		(result == WON ? one : other).cakes++;
	}
	const auto winner = playerOf(server, (result == WON ? one : other).player);
	const int skill = winner ? 30000 + 100 * winner->role.ga.career : 0;
	for(auto *side : {&one, &other})
		if(const auto player = playerOf(server, side->player); player && side->plays) {
			const auto &against = side == &one ? other : one;
			player->push(SCMD13445{.game_id = match.id,
								   .new_token = match.cakes,
								   .my_finger = uint8_t(side->hand),
								   .peer_finger = uint8_t(against.hand),
								   .my_result = compare(side->hand, against.hand),
								   .winner_skill = skill});
			if(!match.cakes)
				finish(*player, side->cakes > against.cakes);
		}
	one.hand = other.hand = 0;
	match.since = the<WallClock>().now();
}

void play(Player &player)
{
	const auto match = player.its<Guesser>().match;
	if(!match)
		return;
	const double passed = the<WallClock>().now() - match->since;
	for(auto &side : match->sides)
		if(!side.hand && passed >= (side.plays ? PATIENCE : CHOOSES_AFTER))
			side.hand = HANDS[the<GameRandom>().fromOneTo(std::size(HANDS)) - 1];
	if(match->sides[0].hand && match->sides[1].hand)
		compareHands(player.server, *match);
}

void leave(Player &player)
{
	auto &his = player.its<Guesser>();
	if(int &played = player.today<GamesToday>().played; std::exchange(his.seeks, 0))
		played -= played > 0; // a game that hasn't begun doesn't count; the counter is 0 if a new day has begun
	if(const auto match = std::exchange(his.match, nullptr))
		for(auto &side : match->sides)
			side.plays &= side.player != player.id;
}

uint8_t show(Player &player, const CCMD13444 &asked)
{
	const auto match = player.its<Guesser>().match;
	if(!match || match->id != asked.game_id)
		return GAME_OVER;
	auto &side = match->sides[match->sides[0].player == player.id ? 0 : 1];
	if(match->cakes != asked.token)
		return TOO_LATE;
	if(side.hand)
		return CHOSEN;
	side.hand = std::ranges::find(HANDS, asked.finger) == std::end(HANDS) ? HANDS[0] : asked.finger;
	return 0;
}

const Kept row("guessesInARow", [](Player &player, Chest &archive) { archive(player.its<Guesser>().row); });

const Kept today("guessesToday", keepToday<GamesToday, &GamesToday::played>);

const Feature fingerGuess([](GameServer &server) {
	server.go([](Player &player) {
		seek(player);
		play(player);
	});
	answerByDay<CCMD13440>(server, [](Player &player) {
		const bool open = the<ActivityCalendar>().find(ActivityKind::fingerGuess);
		return SCMD13440{open ? NONE : OVER, uint8_t(gamesLeft(player))};
	});
	server.answer<CCMD13441>([](Player &player, const CCMD13441 &) { leave(player); });
	server.answer<CCMD13442>([](Player &player, const CCMD13442 &) {
		if(!the<ActivityCalendar>().find(ActivityKind::fingerGuess))
			return SCMD13442{OVER};
		leave(player);
		if(gamesLeft(player) <= 0)
			return SCMD13442{NO_GAME_LEFT};
		player.today<GamesToday>().played++;
		player.its<Guesser>().seeks = the<WallClock>().now();
		return SCMD13442{NONE, uint8_t(gamesLeft(player))};
	});
	server.answer<CCMD13444>([](Player &player, const CCMD13444 &asked) { return SCMD13444{show(player, asked)}; });
});
}

void tellFingerGuess(Player &player, DATA_ACT_INFO &record)
{
	record.value = {gamesLeft(player)};
}
