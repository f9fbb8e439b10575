#pragma once
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

struct GuildBattleCityRow;

// The guilds' battle for the city of the day. A phase lasts until its hour is over and nobody is fighting, but always
// long enough to be played.
class GuildWar : public std::enable_shared_from_this<GuildWar> {
public:
	static GuildWar &of(GameServer &server);

	void goOn(); // enters the next phase when it is time
	void enter(int phase); // phase: a GUILD_BATTLE_STATE
	void beginDay(int city); // city 0: no battle on this day

	int city() const { return level; }
	int phase() const { return now; }
	std::shared_ptr<Guild> owner(int ofCity) const; // null if no guild holds the city
	std::shared_ptr<Guild> owner() const { return owner(level); }
	bool attacks(const std::shared_ptr<Guild> &guild) const;
	uint8_t apply(Player &player); // returns the code of the refusal, or 0
	int price() const; // in guild wealth
	// The guilds that applied for the city, or else those that fought for it last.
	std::vector<DATA_GUILD_BATTLE_GUILD_ITEM> listFor(int ofCity) const;

	struct Try { // a guild's fight for the right to attack
		int hurt = 0, seconds = -1; // seconds: duration, -1 while the guild still fights
	};
	void noteTry(const std::shared_ptr<Guild> &guild, Try its, int64_t guardsLife);
	SCMD40204 ranking() const;

	void score(const std::shared_ptr<Guild> &guild, int points); // adds points in the final
	int defenders = 0, attackers = 0; // points of both camps in the final
	int fights = 0; // running fights

	SCMD40223 state() const;

private:
	explicit GuildWar(GameServer &server) : server(&server) {}
	const GuildBattleCityRow *row() const;
	void award();

	GameServer *server;
	int level = 0, now = 0, day = 0;
	double since = 0; // start of the phase, on the wall clock
	double scoredAt = 0;
	std::map<int, std::shared_ptr<Guild>> owners;
	std::vector<std::shared_ptr<Guild>> wants; // guilds that applied; in the final, only those that may attack
	std::map<int, std::vector<DATA_GUILD_BATTLE_GUILD_ITEM>> history;
	std::map<ObjId, Try> tries;
	std::map<ObjId, int> points; // in the final, by guild
};

struct CityHero { // a defender who has twice the life for one day
	bool is = false;
};

void lookForEnemies(Player &player); // queues the player for a fight in the final
