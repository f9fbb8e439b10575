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
constexpr double PATIENCE = 3, SECONDS = 60, HERO_LIFE = 2;
constexpr int KILL = 10, VICTORY = 30, DEFEAT = 10;

struct Waiting {
	double since = 0; // on the wall clock; 0 for not waiting
};
struct Record { // a player's points of the day, and victories in a row
	int total = 0, streak = 0;
};

class CityFight : public std::enable_shared_from_this<CityFight> {
public:
	CityFight(GameServer &server, Side defenders, Side attackers)
		: war(GuildWar::of(server).shared_from_this()), camps{std::move(defenders), std::move(attackers)},
		  battle(std::make_shared<Battle>(server, INSIDE))
	{
		war->fights++;
		battle->on<SCMD12011>([this](const SCMD12011 &death) { fell(death); });
		battle->left = [this](Player &who) {
			const auto alive = std::exchange(who.its<std::shared_ptr<CityFight>>(), nullptr);
			fallen.insert(who.id);
			decide();
		};
	}
	~CityFight()
	{
		if(!over)
			war->fights--;
	}

	void start()
	{
		SCMD40208 told{.remain_time = int(SECONDS + SIGN)};
		CCMD40208 sides;
		for(int camp : {0, 1})
			for(Player *who : camps[camp]) {
				(camp ? sides.attacker_player_id_list : sides.defender_player_id_list).push_back(who->id);
				const auto &role = who->role.ga;
				(camp ? told.attacker_player_list : told.defender_player_list)
					.push_back({.player_id = who->id,
								.name = role.name,
								.career = uint8_t(role.career),
								.gender = uint8_t(role.gender),
								.lv = int16_t(role.lv),
								.battle_attr = strengthIn(*who, leader(), lives(*who))});
			}
		battle->tell(sides);
		if(camps[0].empty())
			placeGuard();
		for(bool played : {false, true})
			for(int camp : {0, 1})
				for(size_t i = 0; i < camps[camp].size(); i++)
					if(Player *who = camps[camp][i]; bool(who->line) == played) {
						if(played)
							who->push(told);
						join(*who, camp, i);
					}
	}

	void goOn()
	{
		if(!begins && battle->isComplete())
			begins = now() + SIGN;
		if(!begins || over || now() < begins)
			return;
		if(!std::exchange(under, true)) {
			for(auto &camp : camps)
				for(Player *who : camp)
					if(!who->line)
						battle->wake(who->id, skillsOf(*who));
			battle->tell(CCMD12607{.flag = 1});
		}
		if(now() >= begins + SECONDS)
			end(standing(0) >= standing(1) ? 0 : 1);
	}

private:
	Player &leader() const // the player whose strength all bots get
	{
		for(auto &camp : camps)
			for(Player *who : camp)
				if(who->line)
					return *who;
		return *camps[1].front();
	}
	static double lives(Player &who) { return who.today<CityHero>().is ? HERO_LIFE : 1; }
	int campOf(ObjId who) const
	{
		return std::ranges::count(camps[0], who, [](Player *it) { return it->id; }) ? 0 : 1;
	}

	void join(Player &who, int camp, int place)
	{
		constexpr int16_t APART = 60, DEEP = 25;
		const int16_t x = camp ? DUEL_RIGHT + APART * place : DUEL_LEFT - APART * place;
		const int16_t y = DUEL_Y - DEEP + DEEP * place;
		if(who.line) {
			battle->join(who, {.x = x, .y = y, .life = lives(who)});
			who.its<std::shared_ptr<CityFight>>() = shared_from_this();
			return;
		}
		DATA_SCENE_USER robot = looksOf(who);
		robot.x = x;
		robot.y = y;
		robot.mount_id = 0;
		robot.battle_attr = strengthIn(who, leader(), 1);
		battle->join(robot);
	}

	// If no guild holds the city, a guard defends it.
	void placeGuard()
	{
		constexpr int GUARD = 42000101, HITS = 60;
		DATA_BATTLE_ATTR strength = strengthIn(leader(), leader(), 1);
		strength.hp = strength.hpLim = strength.total_attack * HITS;
		const DATA_SCENE_MON guard{
			.instance_id = Raid::BOSS, .mid = GUARD, .x = DUEL_LEFT, .y = DUEL_Y, .battle_attr = strength};
		battle->tell(CCMD12006{.mon = guard});
		battle->tell(CCMD12607{}); // the guard doesn't act before the fight begins
	}

	int standing(int camp) const
	{
		if(camps[camp].empty())
			return fallen.contains(Raid::BOSS) ? 0 : 1;
		return std::ranges::count_if(camps[camp], [this](Player *who) { return !fallen.contains(who->id); });
	}

	void fell(const SCMD12011 &death)
	{
		if(over || !fallen.insert(death.instance_id).second)
			return;
		const int camp = death.instance_id == Raid::BOSS ? 0 : campOf(death.instance_id);
		for(Player *who : camps[1 - camp])
			if(who->id == death.killer_instance_id)
				gain(*who, KILL);
		decide();
	}

	void decide()
	{
		for(int camp : {0, 1})
			if(!over && standing(camp) == 0)
				end(1 - camp);
	}

	void gain(Player &who, int score)
	{
		if(const auto guild = Guild::of(who)) // the player may have left the guild meanwhile
			war->score(guild, score);
		scores[who.id] += score;
		auto &record = who.today<Record>();
		record.total += score;
		who.push(SCMD40209{int16_t(scores[who.id]), int16_t(record.total), int16_t(record.streak)});
		battle->pushAll(SCMD40210{int16_t(war->defenders), war->attackers});
	}

	void end(int winner)
	{
		over = true;
		war->fights--;
		battle->tell(CCMD12606{.flag = 1});
		for(int camp : {0, 1})
			for(Player *who : camps[camp]) {
				auto &streak = who->today<Record>().streak;
				streak = camp == winner ? streak + 1 : 0;
				if(Battle::of(*who) == battle.get())
					gain(*who, camp == winner ? VICTORY : DEFEAT);
			}
		// Sent after all points are added, so that everybody gets the same sums.
		for(Player *who : battle->everybody()) {
			const auto &record = who->today<Record>();
			who->push(SCMD40212{.result = campOf(who->id) == winner,
								.score = int16_t(scores[who->id]),
								.total_score = int16_t(record.total),
								.win_streak = int16_t(record.streak),
								.defender_total_score = int16_t(war->defenders),
								.attacker_total_score = war->attackers});
		}
	}

	const std::shared_ptr<GuildWar> war;
	const Side camps[2]; // defenders, attackers
	const std::shared_ptr<Battle> battle;
	std::set<ObjId> fallen;
	std::map<ObjId, int> scores;
	double begins = 0; // on the wall clock; 0 before all have loaded
	bool under = false, over = false;
};

// Takes all waiting players into their camps while there are free places, then fills both camps with bots.
void bringTogether(Player &first)
{
	auto &war = GuildWar::of(first.server);
	Side camps[2];
	for(auto &player : first.server.players())
		if(player->its<Waiting>().since > 0)
			if(auto &camp = camps[Guild::of(*player) != war.owner()]; camp.size() < TEAM) {
				camp.push_back(player.get());
				player->its<Waiting>() = {};
			}
	const auto fillUp = [](Side &camp, const std::shared_ptr<Guild> &guild) {
		for(Player *member : guild ? helpersOf(*guild) : Side())
			if(camp.size() < TEAM)
				camp.push_back(member);
	};
	fillUp(camps[0], war.owner());
	if(!camps[1].empty())
		fillUp(camps[1], Guild::of(*camps[1].front()));
	for(auto &guild : guilds(first.server))
		if(war.attacks(guild))
			fillUp(camps[1], guild);
	std::make_shared<CityFight>(first.server, camps[0], camps[1])->start();
}

const Feature guildFinal([](GameServer &server) {
	server.greet([](Player &player) { player.its<Waiting>() = {}; }); // a new connection ends the search
	server.go([](Player &player) {
		if(const double since = player.its<Waiting>().since; since > 0 && now() >= since + PATIENCE)
			bringTogether(player);
		if(const auto fight = player.its<std::shared_ptr<CityFight>>())
			fight->goOn();
	});
	server.answer<CCMD40207>([](Player &player, const CCMD40207 &) {
		player.its<Waiting>() = {};
		return SCMD40207{};
	});
	server.answer<CCMD40213>([](Player &player, const CCMD40213 &) {
		player.today<Record>().streak = 0;
		enterScene(player, TOWN);
	});
});
}

void lookForEnemies(Player &player)
{
	player.its<Waiting>() = {now()};
}
