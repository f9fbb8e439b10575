#include "gameserver/Knockout.h"
#include "core/Enums.h"
#include "features/mars/MarsPhase.h"
#include "gameserver/Company.h"
#include "gameserver/Cup.h"
#include "gameserver/Duels.h"
#include "gameserver/Town.h"

namespace {
constexpr int ARENA = 5000015, CS_ARENA = 5000017;
constexpr int UNTIL_FIRST = 8, FOR_ANOTHER = 30, SECONDS = 30, PAUSE = 5, LOADS = 15;
constexpr double LIVES = 5;

// A match of the tournament. Both players may enter until the first round begins, for which the server waits longer
// when both are online. After that, a player who isn't there or leaves loses the match.
class Knockout : public std::enable_shared_from_this<Knockout> {
public:
	Knockout(GameServer &server, const DATA_MARS_MATCH &match)
		: cup(Cup::of(server)),
		  id(match.match_id), both{playerOf(server, match.player_a.id), playerOf(server, match.player_b.id)},
		  battle(std::make_shared<Battle>(server, ObjId(MARS_PHASE::isCrossServer(match.phase) ? CS_ARENA : ARENA))),
		  next(now() + (both[0]->line && both[1]->line ? FOR_ANOTHER : UNTIL_FIRST))
	{
		cup.fights++;
		battle->on<SCMD12011>([this](const SCMD12011 &death) {
			if(death.instance_type == ObjType::eRole)
				endRound(death.instance_id == both[0]->id ? 1 : 0);
		});
		battle->on<SCMD12012>([this](const SCMD12012 &life) { lives[life.instance_id == both[1]->id] = life.hp; });
		battle->left = [this](Player &who) { endMatch(who.id == both[0]->id ? 1 : 0); };
	}
	~Knockout() { cup.fights -= !over; }

	void enter(Player &player)
	{
		const int side = &player == both[1].get();
		Player &other = *both[1 - side];
		player.push(SCMD58010{.defender = seen(1 - side), .remain_time = int16_t(next - now())});
		battle->join(player, {.x = xOf(side), .y = DUEL_Y, .life = LIVES});
		player.its<std::shared_ptr<Knockout>>() = shared_from_this();
		if(other.line || std::exchange(robotCame, true))
			return;
		DATA_SCENE_USER robot = looksOf(other);
		robot.x = xOf(1 - side);
		robot.y = DUEL_Y;
		robot.mount_id = 0;
		robot.battle_attr = strengthIn(other, player, LIVES);
		battle->join(robot);
	}

	void goOn()
	{
		if(over || now() < next)
			return;
		if(fights)
			return endRound(lives[0] < lives[1] ? 1 : 0);
		for(int side : {0, 1})
			if(!isThere(*both[side]))
				return endMatch(1 - side);
		if(battle->isComplete() || now() >= next + LOADS) // no damage before both have loaded
			beginRound();
	}

	bool isFor(const DATA_MARS_MATCH &match) const { return id == match.match_id && !over; }

private:
	// An online player has to be in the battle. A player who was offline when the opponent entered is replaced by a
	// bot.
	bool isThere(Player &who) const { return who.line ? Battle::of(who) == battle.get() : robotCame; }

	static int16_t xOf(int side) { return side ? DUEL_RIGHT : DUEL_LEFT; }

	DATA_MARS_DEFENDER seen(int side) const
	{
		auto told = defenderOf<DATA_MARS_DEFENDER>(*both[side], *both[1 - side], side == 1, LIVES);
		told.is_robot = !both[side]->line;
		return told;
	}

	void beginRound()
	{
		const DATA_MARS_DEFENDER all[] = {seen(0), seen(1)};
		fights = true;
		next = now() + SIGN + SECONDS;
		for(int side : {0, 1}) {
			const auto &mine = all[side], &his = all[1 - side];
			lives[side] = mine.battle_attr.hp;
			if(mine.is_robot)
				battle->wake(mine.id, mine.skill_infos);
			else
				both[side]->push(SCMD58011{.self_x = mine.x,
										   .self_y = mine.y,
										   .self_dir = side == 0,
										   .self_battle_attr = mine.battle_attr,
										   .is_defender_robot = his.is_robot,
										   .defender_x = his.x,
										   .defender_y = his.y,
										   .defender_battle_attr = his.battle_attr,
										   .defender_skill_infos = his.skill_infos,
										   .remain_time = SECONDS});
		}
		battle->tell(CCMD58011{all[0], all[1]});
	}

	void endRound(int winner)
	{
		if(!std::exchange(fights, false))
			return;
		battle->tell(CCMD58013{});
		if(++won[winner] == Cup::ROUNDS_TO_WIN)
			return endMatch(winner);
		next = now() + PAUSE;
		for(int side : {0, 1})
			both[side]->push(SCMD58013{
				.fight_result = side == winner, .next_round = uint8_t(won[0] + won[1] + 1), .count_down = PAUSE});
	}

	void endMatch(int winner)
	{
		if(std::exchange(over, true))
			return;
		cup.fights--;
		won[winner] = Cup::ROUNDS_TO_WIN;
		if(auto *match = cup.openMatchOf(both[0]->id))
			Cup::decide(*match, won[0], won[1]);
		for(int side : {0, 1})
			both[side]->push(SCMD58013{
				.fight_result = side == winner, .match_result = uint8_t(side == winner ? 1 : 2), .count_down = PAUSE});
	}

	Cup &cup;
	const ObjId id;
	const std::shared_ptr<Player> both[2];
	const std::shared_ptr<Battle> battle;
	double next; // when the next round begins, or the current one ends, on the wall clock
	int64_t lives[2] = {};
	int won[2] = {};
	bool fights = false, over = false, robotCame = false;
};

const Feature knockout([](GameServer &server) { server.go(goOnWith<Knockout>); });
}

void enterKnockout(Player &player)
{
	const DATA_MARS_MATCH *match = Cup::of(player.server).openMatchOf(player.id);
	if(!match || Battle::of(player))
		return player.push(SCMD58010{.ret = 1});
	for(auto &other : player.server.players())
		if(const auto his = other->its<std::shared_ptr<Knockout>>(); his && his->isFor(*match))
			return his->enter(player);
	std::make_shared<Knockout>(player.server, *match)->enter(player);
}
