#pragma once
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

struct GuildBattleCityRow;

// The guilds' battle for the city of the day, as the server keeps it. A phase lasts until its hour is over and nobody
// fights any more, but always long enough to be played.
class GuildWar : public std::enable_shared_from_this<GuildWar> {
public:
	static GuildWar &of(GameServer &server);

	void goOn(); // to the present hour
	void enter(int phase); // GUILD_BATTLE_STATE
	void beginDay(int city); // 0 on a day without one

	int city() const { return level; }
	int phase() const { return now; }
	std::shared_ptr<Guild> owner(int ofCity) const; // null for nobody
	std::shared_ptr<Guild> owner() const { return owner(level); }
	bool attacks(const std::shared_ptr<Guild> &guild) const;
	uint8_t apply(Player &player); // a refusal, or 0
	int price() const; // in wealth
	std::vector<DATA_GUILD_BATTLE_GUILD_ITEM> listFor(int ofCity) const; // who wants it, or has fought for it

	struct Try { // for the right to attack
		int hurt = 0, seconds = -1; // -1: still fights
	};
	void noteTry(const std::shared_ptr<Guild> &guild, Try its, int64_t guardsLife);
	SCMD40204 ranking() const;

	void score(const std::shared_ptr<Guild> &guild, int points); // in the final
	int defenders = 0, attackers = 0; // their points
	int fights = 0; // that are on

	SCMD40223 state() const;

private:
	explicit GuildWar(GameServer &server) : server(&server) {}
	const GuildBattleCityRow *row() const;
	void award();

	GameServer *server;
	int level = 0, now = 0, day = 0;
	double since = 0; // the phase, on the wall clock
	double scoredAt = 0;
	std::map<int, std::shared_ptr<Guild>> owners;
	std::vector<std::shared_ptr<Guild>> wants; // that applied, later those that may attack
	std::map<int, std::vector<DATA_GUILD_BATTLE_GUILD_ITEM>> history;
	std::map<ObjId, Try> tries;
	std::map<ObjId, int> points; // in the final, by guild
};

struct CityHero { // of a day: he defends it with twice his life
	bool is = false;
};

void lookForEnemies(Player &player); // in the final
