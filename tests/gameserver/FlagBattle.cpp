/*
 * Stages a fight between two sides of players and bots, from the display of the teams to the
 * rewards. A FlagBattle has no timer of its own: its players hold it by shared pointers, and their
 * ticks drive it from phase to phase. It places the fighters, wakes the bots and watches the time,
 * while the battle's host reports the targets and the result. The fight ends for a player who
 * leaves the battle, and the object goes when nobody holds it any more.
 */
#include "gameserver/FlagBattle.h"
#include "core/Enums.h"
#include "gameserver/Duels.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Rooms.h"
#include "gameserver/Skills.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

namespace {
constexpr double TEAMS_SHOWN_SECONDS = 1.5, MAX_TEAM_LOADING_SECONDS = 15, FLAG_BATTLE_SECONDS = 420;
constexpr double FLAG_BATTLE_LIFE_FACTOR = 2; // factor for the full life of all fighters

uint8_t campOfSide(int side)
{
	return side == 0 ? CampType::RED : CampType::BLUE;
}

// A fighter counts as a player only while `line` is set, so someone who has lost the connection is
// left out like a bot.
std::vector<Player *> listPlayers(const FlagSides &sides) // without bots
{
	std::vector<Player *> players;
	for(auto &side : sides)
		for(Player *fighter : side)
			if(fighter->line)
				players.push_back(fighter);
	return players;
}

// Factor for the life of the lamps, so that a single fighter needs half a minute to destroy one.
double lampLifeFactor(const FlagSides &sides)
{
	constexpr double BLOWS_PER_LAMP = 90, LIFE_IN_TABLE = 9900;
	double highestAttack = 0;
	for(const Player *player : listPlayers(sides))
		highestAttack = std::max<double>(highestAttack, player->role.ba.total_attack);
	// An attack of 220 gives 220 * 90 / 9900 = 2, so twice the life. Below an attack of 110 the
	// lamps keep the life from the table.
	return std::max(1.0, highestAttack * BLOWS_PER_LAMP / LIFE_IN_TABLE);
}

// Must be created with make_shared, and showTeams() called afterwards: it uses shared_from_this(),
// which throws while no shared pointer owns the object, as in the constructor.
class FlagBattle : public std::enable_shared_from_this<FlagBattle> {
public:
	FlagBattle(GameServer &server, const FlagMatch &match)
		: battle(std::make_shared<Battle>(server, ObjId(TEAM_3V3_SCENE_ID),
										  Battle::FoeFactors{lampLifeFactor(match.sides), 1})),
		  match(match)
	{
		// Only the latest targets are kept, for clients that finish loading later.
		battle->on<FlagBattleTargets>([this](const FlagBattleTargets &message) { targets = message; });
		battle->on<FlagBattleHostResult>([this](const FlagBattleHostResult &result) { endFight(result); });
		battle->onPlayerLeft = [this](Player &player) { playersWhoLeft.push_back(player.id); };
	}

	// Shows the players both teams before the scene opens.
	void showTeams()
	{
		const std::array teams{makeTeamInfo(0), makeTeamInfo(1)};
		for(int side : {0, 1})
			for(Player *fighter : match.sides[side]) {
				const int enemySide = 1 - side;
				// Each fighter gets the own team first, then the enemy's.
				fighter->push(
					FlagBattleMatched{teams[side], teams[enemySide], campOfSide(side), campOfSide(enemySide)});
				// Bots get no pointer, so they neither drive the fight nor keep it alive.
				if(fighter->line)
					fighter->data<std::shared_ptr<FlagBattle>>() = shared_from_this();
			}
		battle->sendToHost(SetFlagBattleTeams{teams[0], teams[1]});
		battle->sendToHost(SetMonstersActive{}); // the lamps don't act
		enterPhase(SHOWING_TEAMS, TEAMS_SHOWN_SECONDS);
	}

	// Runs at the tick of every player who holds the fight, so often several times in a row. Each
	// call therefore checks the phase and the clock afresh.
	void update()
	{
		const bool isTimeUp = now() >= phaseEnd;
		switch(phase) {
		case SHOWING_TEAMS:
			if(isTimeUp) {
				addFighters();
				enterPhase(LOADING, MAX_TEAM_LOADING_SECONDS);
			}
			break;
		case LOADING:
			if(isTimeUp || battle->haveAllLoaded())
				enterPhase(START_SIGN, START_SIGN_SECONDS);
			break;
		case START_SIGN:
			if(isTimeUp) {
				activateBots();
				enterPhase(FIGHTING, FLAG_BATTLE_SECONDS);
			}
			break;
		// The phase doesn't change here, so the request is repeated at every tick until endFight()
		// receives the result.
		case FIGHTING:
			if(isTimeUp)
				battle->sendToHost(FinishFlagBattle{}); // the host answers with the result
			break;
		case OVER: break;
		}
	}

	// Nobody has joined the battle while the teams are shown, so Battle::of() can't tell yet.
	// addFighters() lets the players join in the same update that ends this phase.
	bool includesPlayer(Player &player) const { return phase == SHOWING_TEAMS || Battle::of(player) == battle.get(); }

	// Called as soon as the player's client has loaded the scene.
	FlagBattleTargets sendStateTo(Player &player) const
	{
		// The client shows a fighter who leaves as defeated, but not while it is still loading. So it is told again.
		for(const ObjId fighterId : playersWhoLeft)
			player.push(ObjectLeftScene{battle->scene, fighterId});
		return targets;
	}

private:
	enum Phase { SHOWING_TEAMS, LOADING, START_SIGN, FIGHTING, OVER };

	void enterPhase(Phase newPhase, double maxSeconds)
	{
		phase = newPhase;
		phaseEnd = now() + maxSeconds;
	}

	// ---------------------------------------------------------------- the fighters

	// Bots are as strong as the strongest player.
	DATA_BATTLE_ATTR fighterAttributes(const Player &fighter) const
	{
		const auto players = listPlayers(match.sides);
		const auto strongest =
			std::ranges::max_element(players, {}, [](Player *player) { return player->role.ba.power; });
		// Without any connected player, the first fighter of side 0 serves as the model.
		const Player &modelForBots = strongest == players.end() ? *match.sides[0][0] : **strongest;
		return makeDuelAttributes(fighter, modelForBots, FLAG_BATTLE_LIFE_FACTOR);
	}

	DATA_TEAM_INFO_DETAIL makeTeamInfo(int side) const
	{
		const FlagSide &fighters = match.sides[side];
		// The first fighter leads the team, so no side may be empty.
		DATA_TEAM_INFO_DETAIL team{.leader_id = fighters[0]->id};
		for(Player *fighter : fighters) {
			team.team_members.push_back(makeTeamMember(*fighter, true));
			team.team_members.back().battle_attr = fighterAttributes(*fighter);
		}
		return team;
	}

	void addFighters()
	{
		constexpr int16_t FIRST_X[] = {340, 1580}, DISTANCE_X = 70, FIRST_Y = 75, DISTANCE_Y = 28;
		for(int side : {0, 1}) {
			const int stepX = side == 0 ? -DISTANCE_X : DISTANCE_X; // each fighter stands further back
			const FlagSide &fighters = match.sides[side];
			// The x positions are 340, 270, 200 on the left and 1580, 1650, 1720 on the right. As
			// i is unsigned, a negative step wraps around, but the conversion to int16_t gives the
			// right value again.
			for(size_t i = 0; i < fighters.size(); i++)
				addFighter(*fighters[i], FIRST_X[side] + stepX * i, FIRST_Y + DISTANCE_Y * i);
		}
	}

	// A bot takes the place of a player who has lost the connection.
	void addFighter(Player &fighter, int16_t x, int16_t y)
	{
		// Decided only now, since a player may have lost the connection while the teams were
		// shown.
		if(fighter.line) {
			battle->join(fighter, {.x = x, .y = y, .lifeFactor = FLAG_BATTLE_LIFE_FACTOR});
			return;
		}

		DATA_SCENE_USER bot = makeSceneUser(fighter);
		bot.x = x;
		bot.y = y;
		bot.mount_id = 0;
		bot.battle_attr = fighterAttributes(fighter);
		battle->join(bot);
		botsInBattle.push_back(&fighter);
	}

	// Until the start sign is over, the bots stand in the scene without acting.
	void activateBots()
	{
		for(Player *bot : botsInBattle)
			battle->activateBot(bot->id, skillsOf(*bot));
	}

	// ---------------------------------------------------------------- the result

	void endFight(const FlagBattleHostResult &result)
	{
		// The host may have been asked several times, so only its first result counts.
		if(phase == OVER)
			return;
		phase = OVER;
		// A player who has left the battle or lost the connection gets nothing.
		for(int side : {0, 1})
			for(Player *fighter : match.sides[side])
				if(fighter->line && Battle::of(*fighter) == battle.get())
					rewardPlayer(*fighter, side, result);
	}

	void rewardPlayer(Player &player, int side, const FlagBattleHostResult &result)
	{
		constexpr int FIGHTS_PER_DAY = 5; // fights that bring rewards
		constexpr int POINTS_WON = 40, POINTS_LOST = 15;
		constexpr int EXPERIENCE_PER_LEVEL = 12; // for a victory; half as much for a defeat
		const bool hasWon = result.win_camp == campOfSide(side);
		auto &remainingFights = player.dailyData<ModeTimes>().remaining[FunctionIDS::Team3v3];
		// Read before the count goes down, so that the last remaining fight still brings rewards.
		const bool bringsRewards = remainingFights > 0;
		if(bringsRewards)
			remainingFights--;

		FlagBattleResult message{.result = uint8_t(hasWon ? 1 : 2),
								 .remain_times = remainingFights,
								 .total_times = FIGHTS_PER_DAY,
								 .is_golden_match = match.isGolden};
		// A golden match ignores the daily limit, though it uses up one of the fights. It pays
		// gold instead of points and experience, and only to winners who paid the deposit: twice
		// its amount.
		if(match.isGolden) {
			const bool winsGold = hasWon && match.depositPayers.contains(player.id);
			message.gold = winsGold ? 2 * FLAG_DEPOSIT : 0;
		} else if(bringsRewards) {
			message.exp = hasWon ? POINTS_WON : POINTS_LOST;
			// At level 50, a victory brings 600 and a defeat 300.
			message.experience = EXPERIENCE_PER_LEVEL * player.role.ga.lv / (hasWon ? 1 : 2);
		}
		// Sorted from the receiver's point of view: the own side's items first, the enemy's in the
		// second list.
		for(auto &item : result.result_items)
			if(item.camp == campOfSide(side))
				message.result_items.push_back(item);
			else
				message.defender_result_items.push_back(item);

		recordFlagBattle(player, hasWon, message.exp);
		giveRewards(player, {{RewardType::eExperience, message.experience}, {RewardType::eGold, message.gold}});
		// Counts towards the daily task even if the fight brought no rewards.
		countDailyTaskProgress(player, FunctionIDS::Team3v3);
		player.push(message);
	}

	const std::shared_ptr<Battle> battle;
	const FlagMatch match;
	Phase phase = SHOWING_TEAMS;
	double phaseEnd = 0; // on the wall clock
	FlagBattleTargets targets; // the lamps and flags that can be attacked now
	std::vector<Player *> botsInBattle;
	std::vector<ObjId> playersWhoLeft;
};

// Drops the player's pointer once the player is no longer in the fight. The last one to do so
// destroys it.
void updateFlagBattle(Player &player)
{
	auto &fight = player.data<std::shared_ptr<FlagBattle>>();
	if(fight && fight->includesPlayer(player))
		std::shared_ptr<FlagBattle>(fight)->update(); // the copy keeps the fight alive if the player leaves it now
	else
		fight = nullptr;
}

std::optional<FlagBattleTargets> makeTargets(Player &player, const RequestFlagBattleTargets &)
{
	const auto fight = player.data<std::shared_ptr<FlagBattle>>();
	return fight ? std::optional(fight->sendStateTo(player)) : std::nullopt;
}

const Feature flagBattle([](GameServer &server) {
	server.callOnPlayerTick(updateFlagBattle);
	server.answer<RequestFlagBattleTargets>(makeTargets);
});
}

void startFlagBattle(GameServer &server, const FlagMatch &match)
{
	// The pointer made here is gone after this line. From then on only the players' pointers from
	// showTeams() keep the fight alive.
	std::make_shared<FlagBattle>(server, match)->showTeams();
}
