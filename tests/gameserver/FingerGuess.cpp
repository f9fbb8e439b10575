#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Revels.h"

// Rock, paper, scissors for nine cakes. If no other player is found within a few seconds, a bot becomes the opponent.
// If a player leaves, the server chooses hands in that player's place. Several wins in a row bring rewards.
namespace {
constexpr int GAMES_PER_DAY = 5, CAKES = 9;
constexpr int HANDS[] = {1, 2, 4}; // paper, scissors, rock
constexpr double BOT_OPPONENT_FOUND_AFTER = 2.5, BOT_CHOOSES_AFTER = 1.2, MAX_CHOICE_SECONDS = 15; // seconds
enum Result : uint8_t { LOST, DRAWN, WON = 3 };
enum Refusal : uint8_t { NONE, NO_GAME_LEFT, OVER };
enum HandRefusal : uint8_t { TOO_LATE = 1, CHOSEN, GAME_OVER = 4 };

struct Match {
	struct Side {
		ObjId player;
		bool isPlayerChoosing; // a player chooses the hand, otherwise the server
		int hand = 0, cakes = 0;
	};
	ObjId id;
	Side sides[2];
	int cakes = CAKES;
	double throwStart = the<WallClock>().now(); // when the players began to choose their current hands
};

struct Guesser {
	std::shared_ptr<Match> match;
	double searchStart = 0; // when the search for an opponent began, 0 for none
	int winsInARow = 0;
};
struct GamesToday {
	int played = 0;
};
struct Matches {
	int64_t count = 0;
};

int remainingGuessGames(Player &player)
{
	return GAMES_PER_DAY - player.dailyData<GamesToday>().played;
}

DATA_FINGERGUESS_PLAYER makeGuessPlayer(Player &player)
{
	return {player.id, player.role.ga.name, player.role.ga.career};
}

void startGuessMatch(Player &one, Player &other)
{
	const auto match = std::make_shared<Match>();
	match->id = ObjId(++the<Matches>().count);
	match->sides[0] = {one.id, one.line != nullptr};
	match->sides[1] = {other.id, other.line != nullptr};
	for(Player *each : {&one, &other}) {
		each->data<Guesser>().searchStart = 0;
		if(each->line)
			each->data<Guesser>().match = match;
		each->push(FingerGuessOpponentFound{match->id, makeGuessPlayer(one), makeGuessPlayer(other), match->cakes});
	}
}

void updateGuessSearch(Player &player)
{
	const double since = player.data<Guesser>().searchStart, now = the<WallClock>().now();
	if(!since)
		return;
	for(auto &other : player.server.onlinePlayers())
		if(other.get() != &player && other->data<Guesser>().searchStart)
			return startGuessMatch(player, *other);
	if(now < since + BOT_OPPONENT_FOUND_AFTER)
		return;
	const auto all = bots(player.server);
	startGuessMatch(player, *all[the<GameRandom>().fromOneTo(all.size()) - 1]);
}

Result judgeHands(int ownHand, int opponentHand)
{
	const bool wins = (ownHand == 1 && opponentHand == 4) || (ownHand == 2 && opponentHand == 1) ||
					  (ownHand == 4 && opponentHand == 2);
	return ownHand == opponentHand ? DRAWN : wins ? WON : LOST;
}

void finishGuessMatch(Player &player, bool won)
{
	auto &guesser = player.data<Guesser>();
	guesser.match = nullptr;
	guesser.winsInARow = won ? guesser.winsInARow + 1 : 0;
	recordBestActivityResult(player, ActivityKind::fingerGuess, guesser.winsInARow);
	if(const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::fingerGuess))
		for(auto &step : parseActivitySteps(*event->row, player.role.ga.career))
			if(step.level == guesser.winsInARow)
				giveRewards(player, step.rewards);
}

void finishThrow(GameServer &server, Match &match)
{
	auto &[one, other] = match.sides;
	const Result result = judgeHands(one.hand, other.hand);
	if(result != DRAWN) {
		match.cakes--;
		(result == WON ? one : other).cakes++;
	}
	const auto winner = findPlayerById(server, (result == WON ? one : other).player);
	const int skill = winner ? 30000 + 100 * winner->role.ga.career : 0;
	for(auto *side : {&one, &other})
		if(const auto player = findPlayerById(server, side->player); player && side->isPlayerChoosing) {
			const auto &against = side == &one ? other : one;
			player->push(HandsCompared{.game_id = match.id,
									   .new_token = match.cakes,
									   .my_finger = uint8_t(side->hand),
									   .peer_finger = uint8_t(against.hand),
									   .my_result = judgeHands(side->hand, against.hand),
									   .winner_skill = skill});
			if(!match.cakes)
				finishGuessMatch(*player, side->cakes > against.cakes);
		}
	one.hand = other.hand = 0;
	match.throwStart = the<WallClock>().now();
}

void updateGuessMatch(Player &player)
{
	const auto match = player.data<Guesser>().match;
	if(!match)
		return;
	const double passed = the<WallClock>().now() - match->throwStart;
	for(auto &side : match->sides)
		if(!side.hand && passed >= (side.isPlayerChoosing ? MAX_CHOICE_SECONDS : BOT_CHOOSES_AFTER))
			side.hand = HANDS[the<GameRandom>().fromOneTo(std::size(HANDS)) - 1];
	if(match->sides[0].hand && match->sides[1].hand)
		finishThrow(player.server, *match);
}

void leaveGuessMatch(Player &player)
{
	auto &guesser = player.data<Guesser>();
	// If the player leaves during the search, the game doesn't count. `played` is already 0 if a new day has begun.
	if(int &played = player.dailyData<GamesToday>().played; std::exchange(guesser.searchStart, 0))
		played -= played > 0;
	if(const auto match = std::exchange(guesser.match, nullptr))
		for(auto &side : match->sides)
			side.isPlayerChoosing &= side.player != player.id;
}

uint8_t chooseHand(Player &player, const ShowHand &asked)
{
	const auto match = player.data<Guesser>().match;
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

const Kept row("guessesInARow", [](Player &player, Archive &archive) { archive(player.data<Guesser>().winsInARow); });

const Kept today("guessesToday", serializeToday<GamesToday, &GamesToday::played>);

const Feature fingerGuess([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		updateGuessSearch(player);
		updateGuessMatch(player);
	});
	answerAndUpdateDaily<EnterFingerGuess>(server, [](Player &player) {
		const bool open = the<ActivityCalendar>().findOpenEvent(ActivityKind::fingerGuess);
		return FingerGuessEntered{open ? NONE : OVER, uint8_t(remainingGuessGames(player))};
	});
	server.answer<LeaveFingerGuess>([](Player &player, const LeaveFingerGuess &) { leaveGuessMatch(player); });
	server.answer<FindFingerGuessOpponent>([](Player &player, const FindFingerGuessOpponent &) {
		if(!the<ActivityCalendar>().findOpenEvent(ActivityKind::fingerGuess))
			return FingerGuessOpponentSought{OVER};
		leaveGuessMatch(player);
		if(remainingGuessGames(player) <= 0)
			return FingerGuessOpponentSought{NO_GAME_LEFT};
		player.dailyData<GamesToday>().played++;
		player.data<Guesser>().searchStart = the<WallClock>().now();
		return FingerGuessOpponentSought{NONE, uint8_t(remainingGuessGames(player))};
	});
	server.answer<ShowHand>([](Player &player, const ShowHand &asked) { return HandShown{chooseHand(player, asked)}; });
});
}

void addFingerGuessState(Player &player, DATA_ACT_INFO &record)
{
	record.value = {remainingGuessGames(player)};
}
