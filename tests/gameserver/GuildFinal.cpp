#include "core/Enums.h"
#include "gameserver/Duels.h"
#include "gameserver/GuildWar.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Raid.h"
#include "gameserver/Town.h"

// The final for a city: players who want to fight are put into teams of defenders and attackers. Bots take the places
// that stay empty.
namespace {
using Team = std::vector<Player *>;
enum Camp { DEFENDERS, ATTACKERS };
constexpr Camp CAMPS[] = {DEFENDERS, ATTACKERS};

constexpr ObjId CITY{5000007};
constexpr size_t MAX_TEAM_SIZE = 3;
constexpr double FINAL_SEARCH_SECONDS = 3, FINAL_FIGHT_SECONDS = 60, HERO_LIFE_FACTOR = 2;
constexpr int POINTS_PER_KILL = 10, POINTS_FOR_VICTORY = 30, POINTS_FOR_DEFEAT = 10;

struct FinalSearch {
	double startTime = 0; // on the wall clock; 0 if the player isn't searching
};
struct FinalRecord { // a player's points of the day, and victories in a row
	int total = 0, streak = 0;
};

Camp opposingCamp(Camp camp)
{
	return camp == DEFENDERS ? ATTACKERS : DEFENDERS;
}

class CityFight : public std::enable_shared_from_this<CityFight> {
public:
	CityFight(GameServer &server, Team defenders, Team attackers)
		: war(GuildWar::of(server).shared_from_this()), teams{std::move(defenders), std::move(attackers)},
		  battle(std::make_shared<Battle>(server, CITY))
	{
		war->runningFights++;
		battle->on<FighterDied>([this](const FighterDied &death) { onDefeated(death); });
		battle->onPlayerLeft = [this](Player &player) { onPlayerLeft(player); };
	}
	~CityFight()
	{
		if(!isOver)
			war->runningFights--;
	}

	// Bots enter first, so players find them in the scene.
	void start()
	{
		SetGuildBattleSides sides;
		for(Player *fighter : teams[DEFENDERS])
			sides.defender_player_id_list.push_back(fighter->id);
		for(Player *fighter : teams[ATTACKERS])
			sides.attacker_player_id_list.push_back(fighter->id);
		const GuildBattleMatchFound message = makeMatchMessage();
		battle->sendToHost(sides);

		if(teams[DEFENDERS].empty())
			addGuard();
		forEachFighter([this](Player &fighter, Camp camp, int place) {
			if(!fighter.line)
				addBot(fighter, camp, place);
		});
		forEachFighter([&](Player &fighter, Camp camp, int place) {
			if(fighter.line) {
				fighter.push(message);
				addPlayer(fighter, camp, place);
			}
		});
	}

	void update()
	{
		if(fightStart == 0 && battle->haveAllLoaded())
			fightStart = now() + START_SIGN_SECONDS;
		if(fightStart == 0 || isOver || now() < fightStart)
			return;

		if(!areBotsActive)
			activateBots();
		if(now() >= fightStart + FINAL_FIGHT_SECONDS) {
			const bool haveDefendersWon = countStanding(DEFENDERS) >= countStanding(ATTACKERS);
			endFight(haveDefendersWon ? DEFENDERS : ATTACKERS);
		}
	}

private:
	// ---------------------------------------------------------------- the beginning

	template <class Call> void forEachFighter(Call call) // with the camp, and the place in the team
	{
		for(const Camp camp : CAMPS)
			for(size_t place = 0; place < teams[camp].size(); place++)
				call(*teams[camp][place], camp, place);
	}

	Player &modelForBots() const // the player whose strength all bots get
	{
		for(auto &team : teams)
			for(Player *fighter : team)
				if(fighter->line)
					return *fighter;
		return *teams[ATTACKERS].front();
	}

	static double lifeFactor(Player &fighter) { return fighter.dailyData<CityHero>().isActive ? HERO_LIFE_FACTOR : 1; }

	GuildBattleMatchFound makeMatchMessage()
	{
		GuildBattleMatchFound message{.remain_time = int(FINAL_FIGHT_SECONDS + START_SIGN_SECONDS)};
		forEachFighter([&](Player &fighter, Camp camp, int) {
			auto &teamInfo = camp == ATTACKERS ? message.attacker_player_list : message.defender_player_list;
			const auto &role = fighter.role.ga;
			teamInfo.push_back({.player_id = fighter.id,
								.name = role.name,
								.career = uint8_t(role.career),
								.gender = uint8_t(role.gender),
								.lv = int16_t(role.lv),
								.battle_attr = makeDuelAttributes(fighter, modelForBots(), lifeFactor(fighter))});
		});
		return message;
	}

	static int16_t startX(Camp camp, int place)
	{
		constexpr int DISTANCE = 60;
		return camp == ATTACKERS ? DUEL_RIGHT + DISTANCE * place : DUEL_LEFT - DISTANCE * place;
	}
	static int16_t startY(int place)
	{
		constexpr int DISTANCE = 25;
		return DUEL_Y + DISTANCE * (place - 1); // the second fighter of a team stands in the middle
	}

	void addPlayer(Player &player, Camp camp, int place)
	{
		battle->join(player, {.x = startX(camp, place), .y = startY(place), .lifeFactor = lifeFactor(player)});
		player.data<std::shared_ptr<CityFight>>() = shared_from_this();
	}

	void addBot(Player &bot, Camp camp, int place)
	{
		DATA_SCENE_USER user = makeSceneUser(bot);
		user.x = startX(camp, place);
		user.y = startY(place);
		user.mount_id = 0;
		user.battle_attr = makeDuelAttributes(bot, modelForBots(), 1);
		battle->join(user);
	}

	// If no guild holds the city, a guard defends it.
	void addGuard()
	{
		constexpr int CITY_GUARD = 42000101, HITS_TO_DEFEAT = 60;
		DATA_BATTLE_ATTR strength = makeDuelAttributes(modelForBots(), modelForBots(), 1);
		strength.hp = strength.hpLim = strength.total_attack * HITS_TO_DEFEAT;
		const DATA_SCENE_MON guard{
			.instance_id = Raid::BOSS, .mid = CITY_GUARD, .x = DUEL_LEFT, .y = DUEL_Y, .battle_attr = strength};
		battle->sendToHost(AddMonsterToScene{.mon = guard});
		battle->sendToHost(SetMonstersActive{}); // the guard doesn't act before the fight begins
	}

	void activateBots()
	{
		areBotsActive = true;
		forEachFighter([this](Player &fighter, Camp, int) {
			if(!fighter.line)
				battle->activateBot(fighter.id, skillsOf(fighter));
		});
		battle->sendToHost(SetMonstersActive{.flag = 1});
	}

	// ---------------------------------------------------------------- the fight

	Camp campOf(ObjId fighterId) const
	{
		if(fighterId == Raid::BOSS)
			return DEFENDERS;
		const bool isDefender =
			std::ranges::any_of(teams[DEFENDERS], [=](const Player *fighter) { return fighter->id == fighterId; });
		return isDefender ? DEFENDERS : ATTACKERS;
	}

	int countStanding(Camp camp) const
	{
		if(teams[camp].empty()) // the guard fights alone
			return defeated.contains(Raid::BOSS) ? 0 : 1;
		return std::ranges::count_if(teams[camp],
									 [this](const Player *fighter) { return !defeated.contains(fighter->id); });
	}

	void onDefeated(const FighterDied &death)
	{
		if(isOver || defeated.contains(death.instance_id))
			return;
		defeated.insert(death.instance_id);
		for(Player *opponent : teams[opposingCamp(campOf(death.instance_id))])
			if(opponent->id == death.killer_instance_id)
				addScore(*opponent, POINTS_PER_KILL);
		endIfDecided();
	}

	void onPlayerLeft(Player &player)
	{
		// The player may hold the last reference to this fight, so keep it until the end of this function.
		const auto keepAlive = std::exchange(player.data<std::shared_ptr<CityFight>>(), nullptr);
		defeated.insert(player.id);
		if(!isOver) // leaving early counts as a defeat
			player.dailyData<FinalRecord>().streak = 0;
		endIfDecided();
	}

	void addScore(Player &fighter, int score)
	{
		if(const auto guild = Guild::of(fighter)) // the player may have left the guild meanwhile
			war->addFinalPoints(guild, score);
		scores[fighter.id] += score;
		auto &record = fighter.dailyData<FinalRecord>();
		record.total += score;
		fighter.push(
			GuildBattlePlayerScore{int16_t(scores[fighter.id]), int16_t(record.total), int16_t(record.streak)});
		battle->pushAll(GuildBattleCampScores{int16_t(war->defenderPoints), war->attackerPoints});
	}

	// ---------------------------------------------------------------- the end

	void endIfDecided()
	{
		for(const Camp camp : CAMPS)
			if(!isOver && countStanding(camp) == 0)
				endFight(opposingCamp(camp));
	}

	void endFight(Camp winner)
	{
		isOver = true;
		war->runningFights--;
		battle->sendToHost(SetBattlePaused{.flag = 1});

		forEachFighter([&](Player &fighter, Camp camp, int) {
			const bool isStillHere = Battle::of(fighter) == battle.get();
			if(!isStillHere)
				return;
			const bool hasWon = camp == winner;
			int &streak = fighter.dailyData<FinalRecord>().streak;
			streak = hasWon ? streak + 1 : 0;
			addScore(fighter, hasWon ? POINTS_FOR_VICTORY : POINTS_FOR_DEFEAT);
		});

		// Sent after all points are added, so that everybody gets the same sums.
		for(Player *player : battle->allPlayers()) {
			const auto &record = player->dailyData<FinalRecord>();
			player->push(GuildBattleMatchResult{.result = campOf(player->id) == winner,
												.score = int16_t(scores[player->id]),
												.total_score = int16_t(record.total),
												.win_streak = int16_t(record.streak),
												.defender_total_score = int16_t(war->defenderPoints),
												.attacker_total_score = war->attackerPoints});
		}
	}

	const std::shared_ptr<GuildWar> war;
	const Team teams[2]; // by Camp
	const std::shared_ptr<Battle> battle;
	std::set<ObjId> defeated; // also players who have left
	std::map<ObjId, int> scores;
	double fightStart = 0; // on the wall clock; 0 before all have loaded
	bool areBotsActive = false, isOver = false;
};

// ---------------------------------------------------------------- forming the teams

void fillWithBots(Team &team, const Guild &guild)
{
	for(Player *bot : guildBotsForFights(guild))
		if(team.size() < MAX_TEAM_SIZE)
			team.push_back(bot);
}

// Takes all waiting players into the teams while there are free places, then fills both teams with bots.
void startFinalFight(GameServer &server)
{
	auto &war = GuildWar::of(server);
	Team defenders, attackers;
	for(auto &player : server.onlinePlayers()) {
		const bool isSearching = player->data<FinalSearch>().startTime > 0;
		Team &team = Guild::of(*player) == war.owner() ? defenders : attackers;
		if(isSearching && team.size() < MAX_TEAM_SIZE) {
			team.push_back(player.get());
			player->data<FinalSearch>() = {};
		}
	}

	if(const auto owner = war.owner())
		fillWithBots(defenders, *owner);
	if(!attackers.empty())
		if(const auto guild = Guild::of(*attackers.front()))
			fillWithBots(attackers, *guild);
	for(auto &guild : guilds(server))
		if(war.mayAttack(guild))
			fillWithBots(attackers, *guild);
	std::make_shared<CityFight>(server, defenders, attackers)->start();
}

void updateFinal(Player &player)
{
	const double searchStart = player.data<FinalSearch>().startTime;
	if(searchStart > 0 && now() >= searchStart + FINAL_SEARCH_SECONDS)
		startFinalFight(player.server);
	if(const auto fight = player.data<std::shared_ptr<CityFight>>())
		fight->update();
}

const Feature guildFinal([](GameServer &server) {
	// A player who reconnects is no longer searching.
	server.callOnPlayerEntered([](Player &player) { player.data<FinalSearch>() = {}; });
	server.callOnPlayerTick(updateFinal);
	server.answer<StopGuildBattleMatching>([](Player &player, const StopGuildBattleMatching &) {
		player.data<FinalSearch>() = {};
		return GuildBattleMatchingStopped{};
	});
	server.answer<LeaveGuildBattleFinal>([](Player &player, const LeaveGuildBattleFinal &) {
		player.dailyData<FinalRecord>().streak = 0;
		enterScene(player, TOWN);
	});
});
}

void queueForFinal(Player &player)
{
	player.data<FinalSearch>() = {now()};
}
