#pragma once
#include "gameserver/GuildCities.h"
#include "gameserver/GuildQualifying.h"

struct GuildBattleCityRow;

// The guilds' battle for the city of the day. A phase lasts until its hour is over and nobody is fighting, but always
// long enough to be played.
class GuildWar : public std::enable_shared_from_this<GuildWar> {
public:
	static GuildWar &of(GameServer &server);

	// ---- the day
	void update(); // enters the next phase when it is time; called while anybody is online
	void onPlayerEntered(); // leaves out what nobody has seen
	void enterPhase(int phase); // phase: a GUILD_BATTLE_STATE
	void startDay(int cityId); // city 0: no battle on this day
	int city() const { return currentCity; }
	int phase() const { return currentPhase; }
	GuildBattleState makeStateMessage() const;

	// ---- the guilds
	std::shared_ptr<Guild> owner() const { return owner(currentCity); } // null if no guild holds the city
	std::shared_ptr<Guild> owner(int cityId) const { return cities.owner(cityId); }
	bool mayAttack(const std::shared_ptr<Guild> &guild) const;
	uint8_t applyForCity(Player &player); // returns the code of the refusal, or 0
	int applicationPrice() const; // in guild wealth
	// The guilds that applied for the city, or else those that fought for it last.
	GuildCities::GuildItems listGuildsForCity(int cityId) const;

	// ---- the fights
	void addQualifyingResult(const std::shared_ptr<Guild> &guild, GuildQualifying::Result result);
	GuildQualifyingResult makeQualifyingRanking(int64_t guardLife) const
	{
		return qualifying.makeRanking(applicants, guardLife);
	}
	void addFinalPoints(const std::shared_ptr<Guild> &guild, int points);
	int defenderPoints = 0, attackerPoints = 0; // points of both camps in the final
	int runningFights = 0;

	// ---- restarts of the server
	struct SavedState {
		std::map<int, std::string> ownerByCity;
		std::vector<std::string> applicants;
		int day = 0; // for which the guilds have applied
	};
	SavedState save() const;

private:
	GuildWar(GameServer &server, const SavedState &saved);
	void skipMissedPhases();
	void restoreApplicants(const std::vector<std::string> &guildNames);
	void letBotsApply();
	const GuildBattleCityRow &cityRow() const;
	void awardCity();
	void rewardParticipants(const std::shared_ptr<Guild> &oldOwner, bool isConquered);

	GameServer &server;
	GuildCities cities;
	int currentCity = 0, currentPhase = 0, day = 0;
	double phaseStart = 0, botsScoredAt = 0, updatedAt = now(); // on the wall clock
	std::vector<std::shared_ptr<Guild>> applicants; // guilds that applied; in the final, only those that may attack
	GuildQualifying qualifying;
	std::map<ObjId, int> finalPoints; // by guild id
};

struct CityHero { // a defender who has twice the life for one day
	bool isActive = false;
};

void queueForFinal(Player &player);
