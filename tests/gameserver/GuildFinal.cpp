#include "core/Enums.h"
#include "gameserver/Duels.h"
#include "gameserver/GuildWar.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Raid.h"
#include "gameserver/Town.h"

// The final for a city: players who want to fight are put into teams of defenders and attackers. Bots take the places
// that stay empty.
namespace {
using Side = std::vector<Player *>;

constexpr ObjId INSIDE{5000007};
constexpr size_t TEAM = 3;
constexpr double FINAL_SEARCH_SECONDS = 3, FINAL_FIGHT_SECONDS = 60, HERO_LIFE_FACTOR = 2;
constexpr int POINTS_PER_KILL = 10, POINTS_FOR_VICTORY = 30, POINTS_FOR_DEFEAT = 10;

struct FinalSearch {
	double since = 0; // on the wall clock; 0 for not waiting
};
struct FinalRecord { // a player's points of the day, and victories in a row
	int total = 0, streak = 0;
};

class CityFight : public std::enable_shared_from_this<CityFight> {
public:
	CityFight(GameServer &server, Side defenders, Side attackers)
		: war(GuildWar::of(server).shared_from_this()), camps{std::move(defenders), std::move(attackers)},
		  battle(std::make_shared<Battle>(server, INSIDE))
	{
		war->runningFights++;
		battle->on<FighterDied>([this](const FighterDied &death) { onDefeated(death); });
		battle->onPlayerLeft = [this](Player &fighter) {
			const auto alive = std::exchange(fighter.data<std::shared_ptr<CityFight>>(), nullptr);
			fallen.insert(fighter.id);
			endIfDecided();
		};
	}
	~CityFight()
	{
		if(!ended)
			war->runningFights--;
	}

	void start()
	{
		GuildBattleMatchFound message{.remain_time = int(FINAL_FIGHT_SECONDS + START_SIGN_SECONDS)};
		SetGuildBattleSides sides;
		for(int camp : {0, 1})
			for(Player *fighter : camps[camp]) {
				(camp ? sides.attacker_player_id_list : sides.defender_player_id_list).push_back(fighter->id);
				const auto &role = fighter->role.ga;
				(camp ? message.attacker_player_list : message.defender_player_list)
					.push_back({.player_id = fighter->id,
								.name = role.name,
								.career = uint8_t(role.career),
								.gender = uint8_t(role.gender),
								.lv = int16_t(role.lv),
								.battle_attr = makeDuelAttributes(*fighter, modelForBots(), lifeFactor(*fighter))});
			}
		battle->sendToHost(sides);
		if(camps[0].empty())
			placeGuard();
		for(bool played : {false, true})
			for(int camp : {0, 1})
				for(size_t i = 0; i < camps[camp].size(); i++)
					if(Player *fighter = camps[camp][i]; bool(fighter->line) == played) {
						if(played)
							fighter->push(message);
						addFighter(*fighter, camp, i);
					}
	}

	void update()
	{
		if(!fightStart && battle->haveAllLoaded())
			fightStart = now() + START_SIGN_SECONDS;
		if(!fightStart || ended || now() < fightStart)
			return;
		if(!std::exchange(fightStarted, true)) {
			for(auto &camp : camps)
				for(Player *fighter : camp)
					if(!fighter->line)
						battle->activateBot(fighter->id, skillsOf(*fighter));
			battle->sendToHost(SetMonstersActive{.flag = 1});
		}
		if(now() >= fightStart + FINAL_FIGHT_SECONDS)
			endFight(countStanding(0) >= countStanding(1) ? 0 : 1);
	}

private:
	Player &modelForBots() const // the player whose strength all bots get
	{
		for(auto &camp : camps)
			for(Player *fighter : camp)
				if(fighter->line)
					return *fighter;
		return *camps[1].front();
	}
	static double lifeFactor(Player &fighter) { return fighter.dailyData<CityHero>().isActive ? HERO_LIFE_FACTOR : 1; }
	int findCamp(ObjId who) const
	{
		return std::ranges::count(camps[0], who, [](Player *it) { return it->id; }) ? 0 : 1;
	}

	void addFighter(Player &fighter, int camp, int place)
	{
		constexpr int16_t APART = 60, DEEP = 25;
		const int16_t x = camp ? DUEL_RIGHT + APART * place : DUEL_LEFT - APART * place;
		const int16_t y = DUEL_Y - DEEP + DEEP * place;
		if(fighter.line) {
			battle->join(fighter, {.x = x, .y = y, .lifeFactor = lifeFactor(fighter)});
			fighter.data<std::shared_ptr<CityFight>>() = shared_from_this();
			return;
		}
		DATA_SCENE_USER robot = makeSceneUser(fighter);
		robot.x = x;
		robot.y = y;
		robot.mount_id = 0;
		robot.battle_attr = makeDuelAttributes(fighter, modelForBots(), 1);
		battle->join(robot);
	}

	// If no guild holds the city, a guard defends it.
	void placeGuard()
	{
		constexpr int GUARD = 42000101, HITS = 60;
		DATA_BATTLE_ATTR strength = makeDuelAttributes(modelForBots(), modelForBots(), 1);
		strength.hp = strength.hpLim = strength.total_attack * HITS;
		const DATA_SCENE_MON guard{
			.instance_id = Raid::BOSS, .mid = GUARD, .x = DUEL_LEFT, .y = DUEL_Y, .battle_attr = strength};
		battle->sendToHost(AddMonsterToScene{.mon = guard});
		battle->sendToHost(SetMonstersActive{}); // the guard doesn't act before the fight begins
	}

	int countStanding(int camp) const
	{
		if(camps[camp].empty())
			return fallen.contains(Raid::BOSS) ? 0 : 1;
		return std::ranges::count_if(camps[camp], [this](Player *who) { return !fallen.contains(who->id); });
	}

	void onDefeated(const FighterDied &death)
	{
		if(ended || !fallen.insert(death.instance_id).second)
			return;
		const int camp = death.instance_id == Raid::BOSS ? 0 : findCamp(death.instance_id);
		for(Player *fighter : camps[1 - camp])
			if(fighter->id == death.killer_instance_id)
				addScore(*fighter, POINTS_PER_KILL);
		endIfDecided();
	}

	void endIfDecided()
	{
		for(int camp : {0, 1})
			if(!ended && countStanding(camp) == 0)
				endFight(1 - camp);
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

	void endFight(int winner)
	{
		ended = true;
		war->runningFights--;
		battle->sendToHost(SetBattlePaused{.flag = 1});
		for(int camp : {0, 1})
			for(Player *fighter : camps[camp]) {
				auto &streak = fighter->dailyData<FinalRecord>().streak;
				streak = camp == winner ? streak + 1 : 0;
				if(Battle::of(*fighter) == battle.get())
					addScore(*fighter, camp == winner ? POINTS_FOR_VICTORY : POINTS_FOR_DEFEAT);
			}
		// Sent after all points are added, so that everybody gets the same sums.
		for(Player *fighter : battle->allPlayers()) {
			const auto &record = fighter->dailyData<FinalRecord>();
			fighter->push(GuildBattleMatchResult{.result = findCamp(fighter->id) == winner,
												 .score = int16_t(scores[fighter->id]),
												 .total_score = int16_t(record.total),
												 .win_streak = int16_t(record.streak),
												 .defender_total_score = int16_t(war->defenderPoints),
												 .attacker_total_score = war->attackerPoints});
		}
	}

	const std::shared_ptr<GuildWar> war;
	const Side camps[2]; // defenders, attackers
	const std::shared_ptr<Battle> battle;
	std::set<ObjId> fallen;
	std::map<ObjId, int> scores;
	double fightStart = 0; // on the wall clock; 0 before all have loaded
	bool fightStarted = false, ended = false;
};

// Takes all waiting players into their camps while there are free places, then fills both camps with bots.
void formFinalCamps(Player &first)
{
	auto &war = GuildWar::of(first.server);
	Side camps[2];
	for(auto &player : first.server.onlinePlayers())
		if(player->data<FinalSearch>().since > 0)
			if(auto &camp = camps[Guild::of(*player) != war.owner()]; camp.size() < TEAM) {
				camp.push_back(player.get());
				player->data<FinalSearch>() = {};
			}
	const auto fillUp = [](Side &camp, const std::shared_ptr<Guild> &guild) {
		for(Player *member : guild ? guildBotsForFights(*guild) : Side())
			if(camp.size() < TEAM)
				camp.push_back(member);
	};
	fillUp(camps[0], war.owner());
	if(!camps[1].empty())
		fillUp(camps[1], Guild::of(*camps[1].front()));
	for(auto &guild : guilds(first.server))
		if(war.mayAttack(guild))
			fillUp(camps[1], guild);
	std::make_shared<CityFight>(first.server, camps[0], camps[1])->start();
}

const Feature guildFinal([](GameServer &server) {
	// A player who reconnects is no longer searching.
	server.callOnPlayerEntered([](Player &player) { player.data<FinalSearch>() = {}; });
	server.callOnPlayerTick([](Player &player) {
		if(const double since = player.data<FinalSearch>().since; since > 0 && now() >= since + FINAL_SEARCH_SECONDS)
			formFinalCamps(player);
		if(const auto fight = player.data<std::shared_ptr<CityFight>>())
			fight->update();
	});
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
