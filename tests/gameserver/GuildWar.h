#pragma once
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

struct GuildBattleCityRow;

// The guilds' battle for the city of the day. A phase lasts until its hour is over and nobody is fighting, but always
// long enough to be played.
class GuildWar : public std::enable_shared_from_this<GuildWar> {
public:
	static GuildWar &of(GameServer &server);

	void update(); // enters the next phase when it is time
	void enterPhase(int phase); // phase: a GUILD_BATTLE_STATE
	void startDay(int cityId); // city 0: no battle on this day

	int city() const { return currentCity; }
	int phase() const { return currentPhase; }
	std::shared_ptr<Guild> owner(int cityId) const; // null if no guild holds the city
	std::shared_ptr<Guild> owner() const { return owner(currentCity); }
	std::map<int, std::string> ownerNames() const; // by city
	std::vector<std::string> applicantNames() const; // the best in the qualification first
	int battleDay() const { return day; } // the day for which the guilds have applied
	bool mayAttack(const std::shared_ptr<Guild> &guild) const;
	uint8_t applyForCity(Player &player); // returns the code of the refusal, or 0
	int applicationPrice() const; // in guild wealth
	// The guilds that applied for the city, or else those that fought for it last.
	std::vector<DATA_GUILD_BATTLE_GUILD_ITEM> listGuildsForCity(int cityId) const;

	struct QualifyingResult { // a guild's fight for the right to attack
		int damage = 0, seconds = -1; // seconds: duration, -1 while the guild still fights
	};
	void addQualifyingResult(const std::shared_ptr<Guild> &guild, QualifyingResult result, int64_t guardLife);
	GuildQualifyingResult makeQualifyingRanking() const;

	void addFinalPoints(const std::shared_ptr<Guild> &guild, int points);
	int defenderPoints = 0, attackerPoints = 0; // points of both camps in the final
	int runningFights = 0;

	GuildBattleState makeStateMessage() const;

private:
	explicit GuildWar(GameServer &server) : server(&server) {}
	const GuildBattleCityRow *cityRow() const;
	void assignCities();
	void letBotsApply();
	void restoreApplicants();
	std::vector<std::shared_ptr<Guild>> rankApplicants() const; // the best in the qualification first
	void awardCity();
	void rewardParticipants(const std::shared_ptr<Guild> &oldOwner, bool isConquered);

	GameServer *server;
	int currentCity = 0, currentPhase = 0, day = 0;
	double phaseStart = 0, botsScoredAt = 0; // on the wall clock
	std::map<int, std::shared_ptr<Guild>> owners;
	std::vector<std::shared_ptr<Guild>> applicants; // guilds that applied; in the final, only those that may attack
	std::map<int, std::vector<DATA_GUILD_BATTLE_GUILD_ITEM>> history;
	std::map<ObjId, QualifyingResult> qualifyingResults;
	std::map<ObjId, int> finalPoints; // by guild id
};

struct CityHero { // a defender who has twice the life for one day
	bool isActive = false;
};

void queueForFinal(Player &player);
