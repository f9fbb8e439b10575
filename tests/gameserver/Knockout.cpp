#include "gameserver/Knockout.h"
#include "core/Enums.h"
#include "features/mars/MarsPhase.h"
#include "gameserver/Company.h"
#include "gameserver/Cup.h"
#include "gameserver/Duels.h"
#include "gameserver/Town.h"

namespace {
constexpr int ARENA = 5000015, CS_ARENA = 5000017;
constexpr int WAIT_SECONDS = 8, WAIT_FOR_OPPONENT_SECONDS = 30, ROUND_SECONDS = 30, SECONDS_BETWEEN_ROUNDS = 5,
			  MAX_KNOCKOUT_LOADING_SECONDS = 15;
constexpr double KNOCKOUT_LIFE_FACTOR = 5;

// A match of the tournament. Both players may enter until the first round begins. They have more time for this if both
// are online. Once the round has begun, a player who leaves or hasn't entered loses the match.
class Knockout : public std::enable_shared_from_this<Knockout> {
public:
	Knockout(GameServer &server, const DATA_MARS_MATCH &match)
		: cup(Cup::of(server)), id(match.match_id), players{findPlayerById(server, match.player_a.id),
															findPlayerById(server, match.player_b.id)},
		  battle(std::make_shared<Battle>(server, ObjId(MARS_PHASE::isCrossServer(match.phase) ? CS_ARENA : ARENA))),
		  nextChangeAt(now() + (players[0]->line && players[1]->line ? WAIT_FOR_OPPONENT_SECONDS : WAIT_SECONDS))
	{
		cup.runningFights++;
		battle->on<FighterDied>([this](const FighterDied &death) {
			if(death.instance_type == ObjType::eRole)
				endRound(death.instance_id == players[0]->id ? 1 : 0);
		});
		battle->on<FighterLifeChanged>(
			[this](const FighterLifeChanged &life) { remainingLife[life.instance_id == players[1]->id] = life.hp; });
		battle->onPlayerLeft = [this](Player &player) { endMatch(player.id == players[0]->id ? 1 : 0); };
	}
	~Knockout() { cup.runningFights -= !ended; }

	void enter(Player &player)
	{
		const int side = &player == players[1].get();
		Player &other = *players[1 - side];
		player.push(
			KnockoutMatchEntered{.defender = makeDefenderInfo(1 - side), .remain_time = int16_t(nextChangeAt - now())});
		battle->join(player, {.x = startX(side), .y = DUEL_Y, .lifeFactor = KNOCKOUT_LIFE_FACTOR});
		player.data<std::shared_ptr<Knockout>>() = shared_from_this();
		if(other.line || std::exchange(botJoined, true))
			return;
		DATA_SCENE_USER robot = makeSceneUser(other);
		robot.x = startX(1 - side);
		robot.y = DUEL_Y;
		robot.mount_id = 0;
		robot.battle_attr = makeDuelAttributes(other, player, KNOCKOUT_LIFE_FACTOR);
		battle->join(robot);
	}

	void update()
	{
		if(ended || now() < nextChangeAt)
			return;
		if(isRoundRunning)
			return endRound(remainingLife[0] < remainingLife[1] ? 1 : 0);
		for(int side : {0, 1})
			if(!hasEntered(*players[side]))
				return endMatch(1 - side);
		// Wait until both clients have loaded the map, so that no player is hurt while loading.
		if(battle->haveAllLoaded() || now() >= nextChangeAt + MAX_KNOCKOUT_LOADING_SECONDS)
			beginRound();
	}

	bool isForMatch(const DATA_MARS_MATCH &match) const { return id == match.match_id && !ended; }

private:
	// An online player has to be in the battle. A player who was offline when the opponent entered is replaced by a
	// bot.
	bool hasEntered(Player &player) const { return player.line ? Battle::of(player) == battle.get() : botJoined; }

	static int16_t startX(int side) { return side ? DUEL_RIGHT : DUEL_LEFT; }

	DATA_MARS_DEFENDER makeDefenderInfo(int side) const
	{
		auto info =
			makeOpponentInfo<DATA_MARS_DEFENDER>(*players[side], *players[1 - side], side == 1, KNOCKOUT_LIFE_FACTOR);
		info.is_robot = !players[side]->line;
		return info;
	}

	void beginRound()
	{
		const DATA_MARS_DEFENDER all[] = {makeDefenderInfo(0), makeDefenderInfo(1)};
		isRoundRunning = true;
		nextChangeAt = now() + START_SIGN_SECONDS + ROUND_SECONDS;
		for(int side : {0, 1}) {
			const auto &own = all[side], &opponent = all[1 - side];
			remainingLife[side] = own.battle_attr.hp;
			if(own.is_robot)
				battle->activateBot(own.id, own.skill_infos);
			else
				players[side]->push(KnockoutRoundStarted{.self_x = own.x,
														 .self_y = own.y,
														 .self_dir = side == 0,
														 .self_battle_attr = own.battle_attr,
														 .is_defender_robot = opponent.is_robot,
														 .defender_x = opponent.x,
														 .defender_y = opponent.y,
														 .defender_battle_attr = opponent.battle_attr,
														 .defender_skill_infos = opponent.skill_infos,
														 .remain_time = ROUND_SECONDS});
		}
		battle->sendToHost(StartKnockoutRound{all[0], all[1]});
	}

	void endRound(int winner)
	{
		if(!std::exchange(isRoundRunning, false))
			return;
		battle->sendToHost(FinishKnockoutRound{});
		if(++roundsWon[winner] == Cup::ROUNDS_TO_WIN)
			return endMatch(winner);
		nextChangeAt = now() + SECONDS_BETWEEN_ROUNDS;
		for(int side : {0, 1})
			players[side]->push(KnockoutFightResult{.fight_result = side == winner,
													.next_round = uint8_t(roundsWon[0] + roundsWon[1] + 1),
													.count_down = SECONDS_BETWEEN_ROUNDS});
	}

	void endMatch(int winner)
	{
		if(std::exchange(ended, true))
			return;
		cup.runningFights--;
		roundsWon[winner] = Cup::ROUNDS_TO_WIN;
		if(auto *match = cup.findOpenMatch(players[0]->id))
			Cup::setResult(*match, roundsWon[0], roundsWon[1]);
		for(int side : {0, 1})
			players[side]->push(KnockoutFightResult{.fight_result = side == winner,
													.match_result = uint8_t(side == winner ? 1 : 2),
													.count_down = SECONDS_BETWEEN_ROUNDS});
	}

	Cup &cup;
	const ObjId id;
	const std::shared_ptr<Player> players[2];
	const std::shared_ptr<Battle> battle;
	double nextChangeAt; // when the next round begins, or the current one ends, on the wall clock
	int64_t remainingLife[2] = {};
	int roundsWon[2] = {};
	bool isRoundRunning = false, ended = false, botJoined = false;
};

const Feature knockout([](GameServer &server) { server.callOnPlayerTick(updateFight<Knockout>); });
}

void enterKnockoutMatch(Player &player)
{
	const DATA_MARS_MATCH *match = Cup::of(player.server).findOpenMatch(player.id);
	if(!match || Battle::of(player))
		return player.push(KnockoutMatchEntered{.ret = 1});
	for(auto &other : player.server.onlinePlayers())
		if(const auto fight = other->data<std::shared_ptr<Knockout>>(); fight && fight->isForMatch(*match))
			return fight->enter(player);
	std::make_shared<Knockout>(player.server, *match)->enter(player);
}
