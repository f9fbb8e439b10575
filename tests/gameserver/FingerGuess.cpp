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
constexpr double BOT_OPPONENT_FOUND_AFTER = 2.5, BOT_CHOOSES_AFTER = 1.2, MAX_CHOICE_SECONDS = 15; // seconds
enum Hand { NO_HAND, PAPER = 1, SCISSORS = 2, ROCK = 4 };
constexpr Hand HANDS[] = {PAPER, SCISSORS, ROCK};
enum Result : uint8_t { LOST, DRAWN, WON = 3 };
enum Refusal : uint8_t { NONE, NO_GAME_LEFT, EVENT_CLOSED };

struct Match {
	struct Side {
		ObjId player;
		bool isPlayerChoosing; // a player chooses the hand, otherwise the server
		int hand = NO_HAND;
		int cakes = 0;
	};
	ObjId id;
	Side sides[2];
	int cakes = CAKES; // cakes that nobody has won yet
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

bool isEventOpen()
{
	return the<ActivityCalendar>().findOpenEvent(ActivityKind::fingerGuess) != nullptr;
}

int remainingGuessGames(Player &player)
{
	return GAMES_PER_DAY - player.dailyData<GamesToday>().played;
}

// ---------------------------------------------------------------- searching for an opponent

DATA_FINGERGUESS_PLAYER makeGuessPlayer(Player &player)
{
	return {player.id, player.role.ga.name, player.role.ga.career};
}

void startGuessMatch(Player &firstPlayer, Player &secondPlayer)
{
	const auto match = std::make_shared<Match>();
	match->id = ObjId(++the<Matches>().count);
	match->sides[0] = {firstPlayer.id, firstPlayer.line != nullptr};
	match->sides[1] = {secondPlayer.id, secondPlayer.line != nullptr};

	for(Player *player : {&firstPlayer, &secondPlayer}) {
		player->data<Guesser>().searchStart = 0;
		if(player->line)
			player->data<Guesser>().match = match;
		player->push(FingerGuessOpponentFound{match->id, makeGuessPlayer(firstPlayer), makeGuessPlayer(secondPlayer),
											  match->cakes});
	}
}

void updateGuessSearch(Player &player)
{
	const double searchStart = player.data<Guesser>().searchStart;
	if(searchStart == 0)
		return;

	for(auto &opponent : player.server.onlinePlayers())
		if(opponent.get() != &player && opponent->data<Guesser>().searchStart != 0)
			return startGuessMatch(player, *opponent);

	if(the<WallClock>().now() < searchStart + BOT_OPPONENT_FOUND_AFTER)
		return;
	const auto allBots = bots(player.server);
	startGuessMatch(player, *allBots[the<GameRandom>().fromOneTo(allBots.size()) - 1]);
}

// Ends the player's search or match.
void leaveGuessMatch(Player &player)
{
	auto &guesser = player.data<Guesser>();

	// If the player leaves during the search, the game doesn't count. `played` is already 0 if a new day has begun.
	int &played = player.dailyData<GamesToday>().played;
	if(guesser.searchStart != 0 && played > 0)
		played--;
	guesser.searchStart = 0;

	if(!guesser.match)
		return;
	for(auto &side : guesser.match->sides)
		if(side.player == player.id)
			side.isPlayerChoosing = false;
	guesser.match = nullptr;
	guesser.winsInARow = 0; // otherwise players would leave to avoid a defeat
}

FingerGuessOpponentSought startGuessSearch(Player &player, const FindFingerGuessOpponent &)
{
	if(!isEventOpen())
		return {EVENT_CLOSED};
	leaveGuessMatch(player);
	if(remainingGuessGames(player) <= 0)
		return {NO_GAME_LEFT};
	player.dailyData<GamesToday>().played++;
	player.data<Guesser>().searchStart = the<WallClock>().now();
	return {NONE, uint8_t(remainingGuessGames(player))};
}

// ---------------------------------------------------------------- a match

Result judgeHands(int ownHand, int opponentHand)
{
	if(ownHand == opponentHand)
		return DRAWN;
	const bool wins = (ownHand == PAPER && opponentHand == ROCK) || (ownHand == SCISSORS && opponentHand == PAPER) ||
					  (ownHand == ROCK && opponentHand == SCISSORS);
	return wins ? WON : LOST;
}

void finishGuessMatch(Player &player, bool hasWon)
{
	auto &guesser = player.data<Guesser>();
	guesser.match = nullptr;
	guesser.winsInARow = hasWon ? guesser.winsInARow + 1 : 0;
	recordBestActivityResult(player, ActivityKind::fingerGuess, guesser.winsInARow);

	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::fingerGuess);
	if(!event)
		return;
	for(auto &step : parseActivitySteps(*event->row, player.role.ga.career))
		if(step.level == guesser.winsInARow)
			giveRewards(player, step.rewards);
}

// The skill with which the winner's figure strikes the loser.
int strikeSkillOf(GameServer &server, const Match::Side &winner)
{
	constexpr int FIRST_SKILL = 30000, SKILLS_PER_CAREER = 100;
	const auto player = findPlayerById(server, winner.player);
	return player ? FIRST_SKILL + SKILLS_PER_CAREER * player->role.ga.career : 0;
}

// Compares the hands of both sides, and starts the next throw.
void finishThrow(GameServer &server, Match &match)
{
	auto &[first, second] = match.sides;
	const Result firstResult = judgeHands(first.hand, second.hand);
	Match::Side &winner = firstResult == WON ? first : second; // has no meaning after a draw
	if(firstResult != DRAWN) {
		match.cakes--;
		winner.cakes++;
	}

	const int strikeSkill = strikeSkillOf(server, winner);
	for(auto *side : {&first, &second}) {
		const auto player = findPlayerById(server, side->player);
		if(!player || !side->isPlayerChoosing)
			continue;
		const Match::Side &opponent = side == &first ? second : first;
		player->push(HandsCompared{.game_id = match.id,
								   .new_token = match.cakes,
								   .my_finger = uint8_t(side->hand),
								   .peer_finger = uint8_t(opponent.hand),
								   .my_result = judgeHands(side->hand, opponent.hand),
								   .winner_skill = strikeSkill});
		if(match.cakes == 0)
			finishGuessMatch(*player, side->cakes > opponent.cakes);
	}

	first.hand = second.hand = NO_HAND;
	match.throwStart = the<WallClock>().now();
}

void updateGuessMatch(Player &player)
{
	const auto match = player.data<Guesser>().match;
	if(!match)
		return;

	const double elapsed = the<WallClock>().now() - match->throwStart;
	for(auto &side : match->sides) {
		const double choiceSeconds = side.isPlayerChoosing ? MAX_CHOICE_SECONDS : BOT_CHOOSES_AFTER;
		if(side.hand == NO_HAND && elapsed >= choiceSeconds)
			side.hand = HANDS[the<GameRandom>().fromOneTo(std::size(HANDS)) - 1];
	}
	if(match->sides[0].hand != NO_HAND && match->sides[1].hand != NO_HAND)
		finishThrow(player.server, *match);
}

HandShown chooseHand(Player &player, const ShowHand &request)
{
	enum HandRefusal : uint8_t { THROW_OVER = 1, ALREADY_CHOSEN, MATCH_OVER = 4 };

	const auto match = player.data<Guesser>().match;
	if(!match || match->id != request.game_id)
		return {MATCH_OVER};
	if(match->cakes != request.token)
		return {THROW_OVER};

	const bool isFirstSide = match->sides[0].player == player.id;
	Match::Side &side = match->sides[isFirstSide ? 0 : 1];
	if(side.hand != NO_HAND)
		return {ALREADY_CHOSEN};
	const bool isKnownHand = std::ranges::count(HANDS, request.finger) > 0;
	side.hand = isKnownHand ? Hand(request.finger) : PAPER;
	return {};
}

FingerGuessEntered enterFingerGuess(Player &player)
{
	return {isEventOpen() ? NONE : EVENT_CLOSED, uint8_t(remainingGuessGames(player))};
}

const Kept keptWinsInARow("guessesInARow", [](Player &player, Archive &archive) {
	auto &guesser = player.data<Guesser>();
	int winsInARow = guesser.match ? 0 : guesser.winsInARow; // if the server ends now, the player has left the match
	archive(winsInARow);
	if(archive.isRestoring())
		guesser.winsInARow = winsInARow;
});

const Kept keptGamesToday("guessesToday", [](Player &player, Archive &archive) {
	int &played = player.dailyData<GamesToday>().played;
	const bool isSearching = player.data<Guesser>().searchStart != 0 && played > 0;
	played -= isSearching; // if the server ends now, the game doesn't count
	serializeToday<GamesToday, &GamesToday::played>(player, archive);
	played += isSearching;
});

const Feature fingerGuess([](GameServer &server) {
	server.callOnPlayerEntered(leaveGuessMatch); // the client has forgotten it
	server.callOnPlayerTick(updateGuessSearch);
	server.callOnPlayerTick(updateGuessMatch);
	answerAndUpdateDaily<EnterFingerGuess>(server, enterFingerGuess);
	server.answer<FindFingerGuessOpponent>(startGuessSearch);
	server.answer<ShowHand>(chooseHand);
	server.answer<LeaveFingerGuess>([](Player &player, const LeaveFingerGuess &) { leaveGuessMatch(player); });
});
}

void addFingerGuessState(Player &player, DATA_ACT_INFO &info)
{
	info.value = {remainingGuessGames(player)};
}
