/*
 * Runs a tournament match between two players as a series of timed rounds. enterKnockoutMatch()
 * joins the fight already open for the match or creates one, and update() then moves it on
 * whenever the wall clock passes `nextChangeAt`: from entry to the first round, from a round to
 * its end, and from a pause to the next round. Events from the battle report deaths, life and
 * leaving players, and may end a round or the match early. Whichever path comes first, the result
 * is recorded once, because endRound() and endMatch() ignore repeated calls. Players are addressed
 * by side, 0 or 1, in all arrays.
 */
#include "gameserver/Knockout.h"
#include "core/Enums.h"
#include "features/mars/MarsPhase.h"
#include "gameserver/Company.h"
#include "gameserver/Cup.h"
#include "gameserver/Duels.h"
#include "gameserver/Town.h"

namespace {
constexpr ObjId ARENA{5000015}, CROSS_SERVER_ARENA{5000017};
constexpr int ENTRY_SECONDS = 8, ENTRY_SECONDS_IF_BOTH_ONLINE = 30, MAX_KNOCKOUT_LOADING_SECONDS = 15;
constexpr int ROUND_SECONDS = 30, SECONDS_BETWEEN_ROUNDS = 5;
// Used for joining players, for bots and for the attributes sent to clients, so that all of them
// agree on the fighters' life.
constexpr double KNOCKOUT_LIFE_FACTOR = 5;

// A match of the tournament. Both players may enter until the first round begins. They have more time for this if both
// are online. Once the round has begun, a player who leaves or hasn't entered loses the match.
class Knockout : public std::enable_shared_from_this<Knockout> {
public:
	// Both ids in the match must belong to existing players, because areBothOnline() dereferences
	// them during construction. The handlers capture a plain `this`: shared_from_this() can't be
	// used in a constructor, and an owning pointer would form a cycle with `battle`.
	Knockout(GameServer &server, const DATA_MARS_MATCH &match)
		: cup(Cup::of(server)), matchId(match.match_id), players{findPlayerById(server, match.player_a.id),
																 findPlayerById(server, match.player_b.id)},
		  battle(std::make_shared<Battle>(server, MARS_PHASE::isCrossServer(match.phase) ? CROSS_SERVER_ARENA : ARENA)),
		  nextChangeAt(now() + (areBothOnline() ? ENTRY_SECONDS_IF_BOTH_ONLINE : ENTRY_SECONDS))
	{
		// Matched by exactly one decrement, in endMatch() or, if the match never ended, in the
		// destructor.
		cup.runningFights++;
		battle->on<FighterDied>([this](const FighterDied &death) {
			if(death.instance_type == ObjType::eRole)
				endRound(opponentOf(sideOf(death.instance_id)));
		});
		battle->on<FighterLifeChanged>(
			[this](const FighterLifeChanged &life) { remainingLife[sideOf(life.instance_id)] = life.hp; });
		// This also ends the match during a pause between rounds, since endMatch() checks only
		// `isOver`.
		battle->onPlayerLeft = [this](Player &player) { endMatch(opponentOf(sideOf(player.id))); };
	}
	~Knockout()
	{
		if(!isOver)
			cup.runningFights--;
	}

	bool isOpenFor(const DATA_MARS_MATCH &match) const { return matchId == match.match_id && !isOver; }

	void enter(Player &player)
	{
		const int side = sideOf(player.id), opponentSide = opponentOf(side);
		player.push(KnockoutMatchEntered{.defender = makeFighterInfo(opponentSide),
										 .remain_time = int16_t(nextChangeAt - now())});
		battle->join(player, {.x = startX(side), .y = DUEL_Y, .lifeFactor = KNOCKOUT_LIFE_FACTOR});
		// Keeps the fight alive after enterKnockoutMatch() returns, and lets the opponent find it
		// there.
		player.data<std::shared_ptr<Knockout>>() = shared_from_this();
		if(!players[opponentSide]->line && !hasBotJoined)
			addBot(opponentSide);
	}

	void update()
	{
		if(isOver || now() < nextChangeAt)
			return;
		// When time runs out, the player with more life wins: 400 against 500 gives side 1. A tie
		// goes to side 0.
		if(isRoundRunning)
			return endRound(remainingLife[0] < remainingLife[1] ? 1 : 0);

		// Checked before each round. Side 0 is checked first, so side 1 wins if neither has
		// entered.
		for(int side : {0, 1})
			if(!hasEntered(side))
				return endMatch(opponentOf(side));
		// Wait until both clients have loaded the map, so that no player is hurt while loading.
		if(battle->haveAllLoaded() || now() >= nextChangeAt + MAX_KNOCKOUT_LOADING_SECONDS)
			startRound();
	}

private:
	// The first player of the match has side 0 and starts on the left, the second has side 1.
	int sideOf(ObjId fighterId) const { return fighterId == players[1]->id ? 1 : 0; }
	static int opponentOf(int side) { return 1 - side; }
	static int16_t startX(int side) { return side == 0 ? DUEL_LEFT : DUEL_RIGHT; }

	bool areBothOnline() const { return players[0]->line && players[1]->line; }

	// An online player has to be in the battle. A player who was offline when the opponent entered is replaced by a
	// bot.
	bool hasEntered(int side) const
	{
		Player &player = *players[side];
		return player.line ? Battle::of(player) == battle.get() : hasBotJoined;
	}

	void addBot(int side)
	{
		hasBotJoined = true;
		Player &absentPlayer = *players[side];
		// The copy describes the absent player, so its position, mount and attributes are replaced
		// by those for this fight.
		DATA_SCENE_USER bot = makeSceneUser(absentPlayer);
		bot.x = startX(side);
		bot.y = DUEL_Y;
		bot.mount_id = 0;
		bot.battle_attr = makeDuelAttributes(absentPlayer, *players[opponentOf(side)], KNOCKOUT_LIFE_FACTOR);
		battle->join(bot);
	}

	DATA_MARS_DEFENDER makeFighterInfo(int side) const
	{
		const bool isOnRight = side == 1;
		auto info = makeOpponentInfo<DATA_MARS_DEFENDER>(*players[side], *players[opponentOf(side)], isOnRight,
														 KNOCKOUT_LIFE_FACTOR);
		info.is_robot = !players[side]->line;
		return info;
	}

	void startRound()
	{
		// Both records are made before the loop, since each player's message also describes the
		// opponent.
		const DATA_MARS_DEFENDER fighters[] = {makeFighterInfo(0), makeFighterInfo(1)};
		isRoundRunning = true;
		// The start sign comes on top of the fighting time, while clients are told only
		// ROUND_SECONDS.
		nextChangeAt = now() + START_SIGN_SECONDS + ROUND_SECONDS;
		for(int side : {0, 1}) {
			const auto &fighter = fighters[side], &opponent = fighters[opponentOf(side)];
			// Without this, a round without hits could be judged by the life left over from the
			// previous one.
			remainingLife[side] = fighter.battle_attr.hp;
			if(fighter.is_robot)
				battle->activateBot(fighter.id, fighter.skill_infos);
			else
				players[side]->push(KnockoutRoundStarted{.self_x = fighter.x,
														 .self_y = fighter.y,
														 .self_dir = side == 0,
														 .self_battle_attr = fighter.battle_attr,
														 .is_defender_robot = opponent.is_robot,
														 .defender_x = opponent.x,
														 .defender_y = opponent.y,
														 .defender_battle_attr = opponent.battle_attr,
														 .defender_skill_infos = opponent.skill_infos,
														 .remain_time = ROUND_SECONDS});
		}
		battle->sendToHost(StartKnockoutRound{fighters[0], fighters[1]});
	}

	void endRound(int winner)
	{
		// A death and the end of the time may both try to end the same round. Only the first
		// counts.
		if(!isRoundRunning)
			return;
		isRoundRunning = false;
		battle->sendToHost(FinishKnockoutRound{});
		roundsWon[winner]++;
		if(roundsWon[winner] == Cup::ROUNDS_TO_WIN)
			return endMatch(winner);

		nextChangeAt = now() + SECONDS_BETWEEN_ROUNDS;
		// After 1:0, for example, round 1 + 0 + 1 = 2 comes next.
		const int nextRound = roundsWon[0] + roundsWon[1] + 1;
		for(int side : {0, 1})
			players[side]->push(KnockoutFightResult{.fight_result = side == winner,
													.next_round = uint8_t(nextRound),
													.count_down = SECONDS_BETWEEN_ROUNDS});
	}

	void endMatch(int winner)
	{
		enum MatchResult : uint8_t { WON = 1, LOST };
		if(isOver)
			return;
		isOver = true;
		cup.runningFights--;
		// A win by forfeit counts as a full win, while the loser keeps the rounds won so far.
		roundsWon[winner] = Cup::ROUNDS_TO_WIN;
		// If the cup has no open match for the player any more, no result is recorded, but both
		// players are still told.
		if(auto *match = cup.findOpenMatch(players[0]->id))
			Cup::setResult(*match, roundsWon[0], roundsWon[1]);
		for(int side : {0, 1})
			players[side]->push(KnockoutFightResult{.fight_result = side == winner,
													.match_result = side == winner ? WON : LOST,
													.count_down = SECONDS_BETWEEN_ROUNDS});
	}

	Cup &cup;
	const ObjId matchId;
	// Must be declared before `nextChangeAt`, whose initializer reads the players.
	const std::shared_ptr<Player> players[2];
	const std::shared_ptr<Battle> battle;
	double nextChangeAt; // when the next round begins, or the current one ends, on the wall clock
	int64_t remainingLife[2] = {};
	int roundsWon[2] = {};
	bool isRoundRunning = false, isOver = false, hasBotJoined = false;
};

const Feature knockout([](GameServer &server) { server.callOnPlayerTick(updateFight<Knockout>); });
}

void enterKnockoutMatch(Player &player)
{
	enum Refusal : uint8_t { NO_MATCH = 1 };
	const DATA_MARS_MATCH *match = Cup::of(player.server).findOpenMatch(player.id);
	if(!match || Battle::of(player))
		return player.push(KnockoutMatchEntered{.ret = NO_MATCH});

	// The opponent may have opened the fight already. Both have to share one object, or they would
	// wait in separate battles.
	for(auto &otherPlayer : player.server.onlinePlayers()) {
		const auto knockout = otherPlayer->data<std::shared_ptr<Knockout>>();
		if(knockout && knockout->isOpenFor(*match))
			return knockout->enter(player);
	}
	std::make_shared<Knockout>(player.server, *match)->enter(player);
}
